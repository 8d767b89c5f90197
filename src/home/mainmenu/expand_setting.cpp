#include "home/mainmenu/expand_setting.h"

#include "analytics/trackers.h"
#include "events/seven_days/seven_day_login_service.h"
#include "foundation/singleton.h"
#include "home/sleep/sleep_mode_manager.h"
#include "social/leaderboard/leaderboard_service.h"
#include "uikit/feature_gate.h"

extern const ModalType modal_mail, modal_setting_2, modal_leaderboard;

void ExpandSettingButton::Created() {
    button->onClick = [this] {
        if (const auto callback = _callback) callback();
    };
}

void ExpandSettingContainer::Initialize() {
    collapseBtn->onClick = backBtn->onClick = [this] { Collapse(); };
    mailBtn->Initialize([this] { Open(modal_mail, "mail"); });
    sevenDayLoginBtn->Initialize([this] { OnSevenDayLoginButtonClicked(); });
    leaderboardBtn->Initialize([this] { OnLeaderboardButtonClicked(); });
    sleepModeBtn->Initialize([this] { OnSleepModeButtonClicked(); });
    settingBtn->Initialize([this] { Open(modal_setting_2, "setting"); });
    Sub(this, MessageId::campaign_stage_change, [this](const Message&) { UpdateVisibleEntries(); });
    Owner().SetActive(false);
    HideTutorialHand();
}

void ExpandSettingContainer::UpdateVisibleEntries() {
    const auto show = [](const Ref<ExpandSettingButton>& entry, bool open, std::string_view view) {
        entry->Owner().SetActive(open && FeatureGate::HasView(view));
    };
    show(mailBtn, FeatureGate::IsOpen(FeatureType::mail), EnumName(modal_mail));
    auto& visits = PlayerService::Of<SevenDayLoginService>();
    sevenDayLoginBtn->Owner().SetActive(visits.IsUnlock() && !visits.IsClaimAll());
    show(leaderboardBtn, FeatureGate::IsOpen(FeatureType::leader_board), EnumName(modal_leaderboard));
}

void ExpandSettingContainer::Disabled() { HideTutorialHand(); }

void ExpandSettingContainer::Open(ModalType modal, std::string_view logName) {
    if (!FeatureGate::OpenModal(modal)) return;
    FirebaseButtonClickTracker::LogButtonClick("main_menu", logName);
    Collapse();
}

void ExpandSettingContainer::OnSevenDayLoginButtonClicked() {
    UIService::OpenActivity(ActivityType::activity_seven_day_login);
    Collapse();
}

void ExpandSettingContainer::OnLeaderboardButtonClicked() {
    if (LeaderboardService::Enter()) Collapse();
}

void ExpandSettingContainer::OnSleepModeButtonClicked() {
    SingleBehaviour::Of<SleepModeManager>().EnterSleepMode();
    Collapse();
}

Task<> ExpandSettingContainer::ShowHandAt(Ref<Image> icon) {
    co_await engine::Frames(3, *this);
    tutorialHand->PointAt(icon->Owner(), TutorialHandDirection::left_up);
}

Task<> ActivityExpandSetting::Initialize(Args) {
    expandSettingContainer->Initialize();
    Sub(this, MessageId::open_activity_expand_setting, [this](const Message&) { ShowExpandSetting(); });
    return {};
}

void ActivityExpandSetting::ShowExpandSetting() {
    expandSettingContainer->Owner().SetActive(true);
    Pub(this, TutorialMessageId::tutorial_expand_setting_opened);
}

bool ActivityExpandSetting::Collapse() {
    const bool wasOpen = expandSettingContainer->IsActive();
    expandSettingContainer->Collapse();
    return wasOpen;
}
