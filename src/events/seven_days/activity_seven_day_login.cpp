#include "events/seven_days/activity_seven_day_login.h"

#include "foundation/sound/audio_utility.h"
#include "uikit/tutorial_service.h"

static SevenDayLoginService& SevenDays() { return PlayerService::Of<SevenDayLoginService>(); }

void ActivitySevenDayLogin::Created() {
    _closeBtn->onClick = [this] { UIService::CloseActivityAsync(Key()); };
    for (const MessageId id : {MessageId::new_day, MessageId::select_snapshot_finish})
        Sub(this, id, [this](const Message&) { ShowItem(); });
}

Task<> ActivitySevenDayLogin::Initialize(Args) {
    ShowItem();
    return {};
}

void ActivitySevenDayLogin::DidShow(Args args) {
    Activity::DidShow(args);
    PlayerService::Of<TutorialService>().RemoveNewFeature(FeatureType::event_7days_login);
}

void ActivitySevenDayLogin::ShowItem() {
    for (const auto& [index, day] : SevenDays().GetDayConfigs()) {
        const auto rewards = day.GetRewards();
        if (index < 0 || static_cast<size_t>(index) >= _itemUIs.size() || rewards.empty()) continue;
        const auto state = SevenDays().IsClaim(index)    ? EventLoginRewardState::Claimed
                           : SevenDays().CanClaim(index) ? EventLoginRewardState::Claimable
                                                         : EventLoginRewardState::Normal;
        _itemUIs[static_cast<size_t>(index)]->InitData({index + 1, rewards.front(), state}, [this] { HandleOnCheckIn(); });
    }
    _closeBtn->SetButtonName(LocalizeService::GetLocalizedString(SevenDays().CanCheckIn() ? "take_present" : "ok"));
}

void ActivitySevenDayLogin::HandleOnCheckIn() {
    const auto rewards = SevenDays().CheckIn();
    if (rewards.empty()) return;
    Sound::PlayUISound(AudioClipName::stamp);
    ShowItem();
    UIService::ShowRewards(rewards);
}

Task<> ActivitySevenDayLogin::WillHide(Args) {
    HandleOnCheckIn();
    return {};
}
