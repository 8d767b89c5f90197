#include "events/seven_days/seven_day_login_service.h"

#include "economy/resource_service.h"
#include "foundation/load_resource_service.h"
#include "foundation/questions.h"
#include "uikit/turns.h"
#include "uikit/tutorial_service.h"

// Updates the red dot of the seven days' rewards.
static void PushNotification() { Singleton::Of<NotificationService>().PushNotification(NotificationType::seven_day_login); }

void SevenDayLogin::SevenDayLoginDataConfig::Convert() { FillMap(dayLoginConfigs, days, &LoginReward::dayIndex); }

SevenDayLoginService::SevenDayLoginService() : PlayerServiceOf("player_seven_day_login") {}

void SevenDayLoginService::Initialize() {
    _config = &Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<SevenDayLogin::SevenDayLoginDataConfig>();
    CreateOrLoadPlayerCollection();
    Listen(MessageId::new_day, [](const Message&) { PushNotification(); });
    Listen(MessageId::on_main_quest_new_created, [this](const Message& m) {
        if (!CheckUnlockEvent(m.As<int>())) return;
        PlayerService::Of<TutorialService>().AddNewFeature(FeatureType::event_7days_login);
        Turns::Wait(ViewQueueTurn::Reward, &OpenUnlessCheckedIn);
    });
    CheckUnlockEvent(Asked().currentMainQuestId());
}

Task<> SevenDayLoginService::OpenUnlessCheckedIn() {
    if (PlayerService::Of<TutorialService>().IsNew(FeatureType::event_7days_login) &&
        PlayerService::Of<SevenDayLoginService>().CanCheckIn())
        co_await Turns::Open(ActivityType::activity_seven_day_login);
}

void SevenDayLoginService::UpdatePlayerCollection() {
    PlayerServiceOf::UpdatePlayerCollection();
    CheckUnlockEvent(Asked().currentMainQuestId());
}

bool SevenDayLoginService::CheckUnlockEvent(int mainQuestId) {
    PlayerSevenDayLoginCollection& record = GetRecord();
    if (record.IsUnlock || mainQuestId < SevenDayLoginConstant::MAIN_QUEST_ID_CONDITION) return false;
    record.IsUnlock = true;
    record.TimeRefresh = TimeService::TodayMidnight();
    record.CurrentDayIndexCheckIn = -1;
    SavePlayerCollection();
    PushNotification();
    return true;
}

bool SevenDayLoginService::CanCheckIn() {
    const PlayerSevenDayLoginCollection& record = GetRecord();
    return record.IsUnlock && !IsClaimAll() && (!record.IsCheckIn || TimeService::IsOnNewDay(record.TimeRefresh));
}

std::vector<ResourceItem> SevenDayLoginService::CheckIn() {
    if (!CanCheckIn()) return {};
    PlayerSevenDayLoginCollection& record = GetRecord();
    record.IsCheckIn = true;
    record.TimeRefresh = TimeService::TodayMidnight();
    const LoginReward* day = _config->dayLoginConfigs.Find(++record.CurrentDayIndexCheckIn);
    const auto rewards = day ? ResourceService::GetRewardConverted(day->GetRewards()) : std::vector<ResourceItem>();
    ResourceService::AddAll(rewards, EarnSource::seven_day_login, "day_" + std::to_string(record.CurrentDayIndexCheckIn + 1));
    SavePlayerCollection();
    PushNotification();
    return rewards;
}
