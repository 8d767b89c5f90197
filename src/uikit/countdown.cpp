#include "uikit/countdown.h"

#include <cmath>

#include "engine/game.h"
#include "engine/sound.h"
#include "foundation/singleton.h"

// The remaining time as text, rounded up: a second that has begun is shown until it is over.
static std::string DisplayText(Duration timeRemain, bool showDay) {
    return TimeExtension::ToStringForDisplay(Duration::FromSeconds(std::ceil(timeRemain.TotalSeconds() - 0.05)), showDay);
}

// ---------------------------------------------------------------- real time

void TimeRemainUI::SetData(Duration timeRemain, Action onFinish, bool showDay, Action onCountDown, std::string title) {
    _onFinish = std::move(onFinish);
    _onCountDownAction = std::move(onCountDown);
    _title = std::move(title);
    _showDay = showDay;
    if (timeRemain <= Duration()) return;
    _end = TimeService::CurrentTime() + timeRemain;
    _isCounting = true;
    Show();
    SingleBehaviour::Of<TimeUpdateService>().RegisterUpdateRealTime(this);
}

void TimeRemainUI::Show() { _timeRemain->Set("<color=#FFFFFF>" + _title + "</color> " + DisplayText(RemainTime(), _showDay)); }

void TimeRemainUI::UpdateRealTime(float) {
    if (!_isCounting) return;
    if (RemainTime() <= Duration()) {
        const Action finished = std::move(_onFinish);
        RemoveUpdateTime();  // before the callback, which may start this countdown anew
        if (finished) finished();
        return;
    }
    Show();
    if (const Action counted = _onCountDownAction) counted();
}

void TimeRemainUI::RemoveUpdateTime() {
    _onFinish = _onCountDownAction = nullptr;
    if (std::exchange(_isCounting, false)) SingleBehaviour::Of<TimeUpdateService>().RemoveUpdateRealTime(this);
}

// ---------------------------------------------------------------- game time

void TimeRemainUiGameTime::SetData(Duration timeRemain, Action onFinish, bool showDay, Action onCountDown, bool warningRunOutTime) {
    _onFinish = std::move(onFinish);
    _onCountDownAction = std::move(onCountDown);
    _showDay = showDay;
    _warningRunOutTime = warningRunOutTime;
    _isWarning = false;
    StopWarning();
    _end = GetGame().ScaledNow() + timeRemain.TotalSeconds();
    _isCounting = true;
    Show(timeRemain);
    SingleBehaviour::Of<TimeUpdateService>().RegisterUpdateInGameTime(this);
}

void TimeRemainUiGameTime::Show(Duration timeRemain) { _timeRemain->Set(DisplayText(timeRemain, _showDay)); }

void TimeRemainUiGameTime::StopWarning() {
    _highlight.Stop();
    _timeRemain->Owner().SetScale(1);
    _timeRemain->color = {};
}

void TimeRemainUiGameTime::DisplayTimeOnly(Duration timeRemain, bool showDay) {
    RemoveUpdateTime();
    _showDay = showDay;
    _end = GetGame().ScaledNow() + timeRemain.TotalSeconds();
    Show(timeRemain);
}

void TimeRemainUiGameTime::UpdateInGameTime(float) {
    if (!_isCounting) return;
    const Duration left = RemainTime();
    if (left <= Duration()) {
        const Action finished = std::move(_onFinish);
        RemoveUpdateTime();
        if (finished) finished();
        return;
    }
    if (left.TotalSeconds() <= kWarnsAt) Warning();
    Show(left);
    if (const Action counted = _onCountDownAction) counted();
}

void TimeRemainUiGameTime::Warning() {
    if (std::exchange(_isWarning, true) || !_warningRunOutTime) return;
    _audioId = GetGame().GetSound().PlayInterfaceSound("timer", {.loops = true});
    _timeRemain->color = warningColor;
    _highlight = engine::ScaleTo(_timeRemain->Owner(), {1.15f, 1.15f}, engine::Scaled{0.5},
        {.ease = engine::EaseType::SineEaseInOut, .loops = -1, .backAndForth = true});
}

void TimeRemainUiGameTime::RemoveUpdateTime() {
    _onFinish = _onCountDownAction = nullptr;
    if (std::exchange(_isCounting, false)) SingleBehaviour::Of<TimeUpdateService>().RemoveUpdateInGameTime(this);
    if (const int id = std::exchange(_audioId, -1); id > 0) GetGame().GetSound().Stop(id);
    StopWarning();
}
