#include "home/uikit/time_remain_ui.h"

#include "foundation/singleton.h"

static TimeUpdateService& Ticks() { return SingleBehaviour::Of<TimeUpdateService>(); }

void TimeRemainUI::SetData(Duration timeRemain, std::function<void()> onFinish, bool showDay) {
    if (timeRemain <= Duration{}) return;
    _remainTime = timeRemain;
    _onFinish = std::move(onFinish);
    _showDay = showDay;
    Show();
    Ticks().RegisterUpdateRealTime(this);
}

void TimeRemainUI::Show() { _timeRemain->Set(TimeExtension::ToStringForDisplay(_remainTime, _showDay)); }

void TimeRemainUI::Leave() {
    _onFinish = {};
    if (GetGame().Interface().GetBelow<TimeUpdateService>() || GetGame().World().GetBelow<TimeUpdateService>()) Ticks().RemoveUpdateRealTime(this);
}

void TimeRemainUI::UpdateRealTime(float dt) {
    _remainTime = _remainTime - Duration::FromSeconds(dt);
    if (_remainTime > Duration{}) return Show();
    const auto finish = std::move(_onFinish);  // it may start the next countdown
    Leave();
    if (finish) finish();
}

void TimeRemainUI::Paused(bool paused) {
    if (paused) _pausedAt = TimeService::CurrentTime();
    else _remainTime = _remainTime - (TimeService::CurrentTime() - _pausedAt);
}
