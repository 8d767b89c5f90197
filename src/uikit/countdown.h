#pragma once
// Countdowns. TimeRemainUI counts real time, also while the game is in the background. TimeRemainUiGameTime counts game time, and can warn near
// its end. Both keep the moment at which they end, so that late ticks don't make them longer. A countdown that is hidden stops: its view has to
// start it again.
#include "foundation/time_service.h"
#include "foundation/time_update_service.h"
#include "foundation/ui/view.h"

class TimeRemainUI : public engine::Component, public IUpdateRealTime {
public:
    Ref<Text> _timeRemain;
    DESCRIBE(TimeRemainUI, _timeRemain)
    // Starts the countdown, unless `timeRemain` is 0 or less.
    void SetData(Duration timeRemain, Action onFinish = {}, bool showDay = false, Action onCountDown = {}, std::string title = {});
    Duration RemainTime() const { return _end - TimeService::CurrentTime(); }
    void UpdateRealTime(float dt) override;

protected:
    void Disabled() override { RemoveUpdateTime(); }

private:
    void Show();
    void RemoveUpdateTime();  // stops the countdown
    DateTime _end;
    Action _onCountDownAction, _onFinish;  // called at each update before the end, and at the end
    bool _showDay = false, _isCounting = false;
    std::string _title;
};

class TimeRemainUiGameTime : public engine::Component, public IUpdateInGameTime {
public:
    static constexpr double kWarnsAt = 16;  // seconds before the end
    Ref<Text> _timeRemain;
    engine::Color warningColor = engine::Color::FromHex(0xff5a5a);  // the text's colour during the last kWarnsAt seconds
    DESCRIBE(TimeRemainUiGameTime, _timeRemain, warningColor)
    void SetData(Duration timeRemain, Action onFinish = {}, bool showDay = false, Action onCountDown = {}, bool warningRunOutTime = false);
    void DisplayTimeOnly(Duration timeRemain, bool showDay = false);  // shows this time without counting down
    void AddTime(Duration timeAdd) { _end += timeAdd.TotalSeconds(); }
    Duration RemainTime() const { return Duration::FromSeconds(_end - GetGame().ScaledNow()); }
    void UpdateInGameTime(float dt) override;

protected:
    void Disabled() override { RemoveUpdateTime(); }

private:
    void Show(Duration timeRemain);
    void StopWarning();                    // gives the text its usual look again
    void Warning();                        // makes the text red and pulsing and plays a ticking, if SetData has asked for a warning
    void RemoveUpdateTime();               // stops the countdown
    double _end = 0;                       // in game time
    Action _onCountDownAction, _onFinish;  // called at each update before the end, and at the end
    // _warningRunOutTime: whether to warn shortly before the end. _isWarning: the last seconds have begun.
    bool _showDay = false, _warningRunOutTime = false, _isWarning = false, _isCounting = false;
    int _audioId = -1;         // the warning sound that is playing; -1: none
    engine::Tween _highlight;  // makes the text swell while the time runs out
};
