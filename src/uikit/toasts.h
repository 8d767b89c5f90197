#pragma once
// Short messages that rise and fade by themselves: a line of text, and the player's power when it changes.
#include "economy/big_number.h"
#include "foundation/ui/ui_service.h"

class ToastNotificationItem : public engine::Component {
public:
    float timeShow = 1, timeFadeIn = 0.25f, timeFadeOut = 1, endValueY = 300;  // seconds of game time; endValueY: how far the text rises
    Ref<Text> _content;
    DESCRIBE(ToastNotificationItem, timeShow, timeFadeIn, timeFadeOut, endValueY, _content)
    void InitData(const std::string& content);

private:
    Task<> Run();
};

// Lets one new text through each 1.5 s of game time; what comes sooner is dropped.
class ActivityToastNotification : public Activity, public ToastNotificationView {
public:
    static constexpr double DELAY_TIME = 1.5;  // seconds after a text until the next one is let through
    Ref<ToastNotificationItem> _sample;        // hidden; copied for each text that is shown
    DESCRIBE(ActivityToastNotification, _sample)
    Task<> Initialize(Args args) override;
    void ShowToastNotification(const std::string& content) override;

private:
    Task<> StartCountDown();  // lets the next text through after DELAY_TIME
    bool _canShow = true;     // false for a moment after each toast: texts that come in that time are dropped
};

// The content of the power toast: the gain or loss, and the new power if the template has a text for it.
class ToastPowerItemUI : public engine::Component {
public:
    Ref<engine::Row> _container;
    Ref<Text> _powerTxt, _deltaPowerTxt;
    Ref<Image> _iconPower;
    std::vector<Ref<Image>> _arrowImages;  // all point up after a gain, and down after a loss
    engine::Vec2 _punchScale{0.2f, 0.2f};
    DESCRIBE(ToastPowerItemUI, _container, (_powerTxt, Optional), _deltaPowerTxt, _iconPower, _arrowImages, _punchScale)
    void UpdatePower(const std::string& currentPower, const std::string& deltaPower, bool isUp);
    engine::Tween DoLocalPunch();  // makes the icon swell for a moment
};

// Publishes every change of the player's power and shows it for a moment. While it is shown, further changes in the same direction are added.
class ActivityToastPower : public Activity {
public:
    float _durationFade = 0.25f, _durationShown = 0.75f;
    Ref<ToastPowerItemUI> _powerChangeUI;
    DESCRIBE(ActivityToastPower, _durationFade, _durationShown, _powerChangeUI)
    Task<> Initialize(Args args) override;
    void ShowPower(const BigNumber& power);  // shows by how much the power has changed to its new value `power`

private:
    Task<> Show(bool fadesIn, engine::Life& life);
    // _lastPower: the power that ShowPower was called with last.
    BigNumber _lastPower, _powerBeforeShownChange;
    // _isShow: whether the toast is visible. _wasGain: whether the last change raised the power.
    bool _isShow = false, _wasGain = true;
    engine::Life _currentShow{this};  // ends when the toast begins to show a newer change
    // _fade: shows and hides the toast. _tweener: makes its icon jump when the power changes.
    engine::Tween _fade, _tweener;
};

// Connects UIService with the toasts and lists of rewards that it announces. Called once, at the start.
void ConnectToasts();
