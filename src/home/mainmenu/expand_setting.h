#pragma once
// The side menu: a button on the home screen unfolds it, each entry opens its feature and folds it again.
#include "foundation/ui/ui_service.h"
#include "uikit/tutorial_hand.h"

// The button on the home screen that unfolds the side menu.
class ExpandSettingController : public engine::Component {
public:
    void OnExpandButtonClicked() { Pub(this, MessageId::open_activity_expand_setting); }
    Ref<Button> expandBtn;
    DESCRIBE(ExpandSettingController, expandBtn)

protected:
    void Created() override {
        expandBtn->onClick = [this] { OnExpandButtonClicked(); };
    }
};

// One button of the side menu, such as the one that opens the mail.
class ExpandSettingButton : public engine::Component {
public:
    void Initialize(Action callback) { _callback = std::move(callback); }
    Ref<Button> button;
    DESCRIBE(ExpandSettingButton, button)

protected:
    void Created() override;

private:
    Action _callback;
};

// The side menu, with the buttons for the mail, the rewards of the first seven days, the ranking, sleep mode and the settings.
class ExpandSettingContainer : public engine::Component {
public:
    void Initialize();
    void Collapse() { Owner().SetActive(false); }
    Task<> ShowTutorialHandAtMail() { return ShowHandAt(mailIcon); }
    Task<> ShowTutorialHandAtSetting() { return ShowHandAt(settingIcon); }
    void HideTutorialHand() { tutorialHand->Hide(); }

    Ref<Button> collapseBtn, backBtn;
    Ref<ExpandSettingButton> mailBtn, sevenDayLoginBtn, leaderboardBtn, sleepModeBtn, settingBtn;
    Ref<Image> mailIcon, settingIcon;
    Ref<TutorialHand> tutorialHand;
    DESCRIBE(ExpandSettingContainer, collapseBtn, backBtn, mailBtn, sevenDayLoginBtn, leaderboardBtn, sleepModeBtn, settingBtn, mailIcon,
        settingIcon, tutorialHand)

protected:
    void Enabled() override { UpdateVisibleEntries(); }
    void Disabled() override;

private:
    void UpdateVisibleEntries();  // shows the buttons whose features are open, and hides the others
    void Open(ModalType modal, std::string_view logName);
    void OnSevenDayLoginButtonClicked();
    void OnLeaderboardButtonClicked();
    void OnSleepModeButtonClicked();
    Task<> ShowHandAt(Ref<Image> icon);
};

// The view that holds the side menu. It stays open as long as the home screen; only the menu in it is shown and hidden.
class ActivityExpandSetting : public Activity {
public:
    Task<> Initialize(Args args) override;
    void ShowExpandSetting();
    bool Collapse();  // false when the side menu was not open
    Ref<ExpandSettingContainer> expandSettingContainer;
    DESCRIBE(ActivityExpandSetting, expandSettingContainer)
};
