#include "social/register.h"

#include "analytics/analytics.h"
#include "engine/templates.h"
#include "foundation/load_resource_service.h"
#include "foundation/questions.h"
#include "foundation/utility_game.h"
#include "social/diary/diary_views.h"
#include "social/giftcode/gift_code_claim_service.h"
#include "social/leaderboard/leaderboard_views.h"
#include "social/mail/mail_views.h"
#include "social/quests/quest_views.h"
#include "social/rateus/rate_us_service.h"
#include "start/start_game.h"

void RegisterSocial(engine::Game& game) {
    game.GetTemplates()
        .Register<QuestItemViewUI, ModalDailyQuestUI, MainQuestUIManager, ModalDiary, DiaryDayTabbarBtn, ModalMailUI, MailItemViewUI,
            ModalLeaderboard, LeaderboardItemUI, LeaderboardTopPlayerUI, LeaderboardRewardUI, ModalLeaderboardPreviewRewards, ModalGiftCode,
            ActivityRateUs>();
    PlayerService::Register<MailService>(9);
    PlayerService::Register<QuestService>(23);
    PlayerService::Register<DiaryService>(24);
    StartGame::At(StartMoment::MainMenu, []() -> Task<> {
        PlayerService::Of<RateUsService>();
        return {};
    });
    StartGame::At(StartMoment::Online, []() -> Task<> { return Singleton::Of<GiftCodeClaimService>().FinishClaims(), Task<>(); });
    StartGame::At(StartMoment::Online, [] { return BanService::CheckBanUser(); });

    auto& tables = Singleton::Of<LoadResourceService>();
    tables.AddTableToPreload<Quest::MainQuestDataConfig>();
    tables.AddTableToPreload<Quest::DailyQuestDataConfig>();
    tables.AddTableToPreload<Diary::DiaryDataConfig>();
    tables.AddTableToPreload<Mail::MailConfigData>();
    tables.AddTableToPreload<GiftCode::GiftCodeConfigData>();
    tables.AddTableToPreload<RateUs::RateUsConfigData>();

    Asked().currentMainQuestId = [] { return PlayerService::Of<QuestService>().GetCurrentMainQuestId(); };
    Analytics::SetUserProperty("max_quest", [] {
        const auto quests = PlayerSaveLoadService::Slot<PlayerQuestCollection>("player_quests").GetSnapshot();
        return std::to_string(quests ? quests->CurrentMainQuest.QuestId : 0);
    });
    Asked().isDiaryOpen = [] { return PlayerService::Of<DiaryService>().IsOpenEvent(); };
    auto& dots = Singleton::Of<NotificationService>();
    dots.SetTest(
        NotificationType::daily_quest, [] { return PlayerService::Of<QuestService>().DailyQuestNewService().IsHaveClaimableQuest(); });
    dots.SetTest(NotificationType::diary, [] { return Dot(PlayerService::Of<DiaryService>().CanShowNotification()); });
    dots.SetTest(NotificationType::mail, [] {  // without a network there are no letters to read
        return UtilityGame::CheckInternetConnection() ? PlayerService::Of<MailService>().GetShowNotificationType()
                                                      : ShowNotificationType::none;
    });
}
