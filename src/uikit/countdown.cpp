#include "uikit/countdown.h"

#include "engine/game.h"
#include "engine/sound.h"
#include "foundation/singleton.h"

// ---------------------------------------------------------------- real time

void TimeRemainUI::SetData(Duration timeRemain, Action onFinish, bool showDay, Action onCountDown, std::string title) {
    _onFinish = std::move(onFinish);
    _onCountDownAction = std::move(onCountDown);
    _title = std::move(title);
    _showDay = showDay;
    if (timeRemain <= Duration()) return;
    _remainTime = timeRemain;
    _counts = true;
    Show();
    SingleBehaviour::Of<TimeUpdateService>().RegisterUpdateRealTime(this);
}

void TimeRemainUI::Show() { _timeRemain->Set("<color=#FFFFFF>" + _title + "</color> " + TimeExtension::ToStringForDisplay(_remainTime, _showDay)); }

void TimeRemainUI::UpdateRealTime(float dt) {
    if (!_counts) return;
    _remainTime = _remainTime - Duration::FromSeconds(dt);
    if (_remainTime <= Duration()) {
        const Action finished = std::move(_onFinish);
        RemoveUpdateTime();  // first: what is called may start this countdown anew
        if (finished) finished();
        return;
    }
    Show();
    if (const Action counted = _onCountDownAction) counted();
}

void TimeRemainUI::RemoveUpdateTime() {
    _onFinish = _onCountDownAction = nullptr;
    if (std::exchange(_counts, false)) SingleBehaviour::Of<TimeUpdateService>().RemoveUpdateRealTime(this);
}

void TimeRemainUI::Paused(bool paused) {
    if (!_counts) return;
    if (paused) _currenTimePause = TimeService::CurrentTime();
    else if (_currenTimePause.IsSet()) _remainTime = _remainTime - (TimeService::CurrentTime() - std::exchange(_currenTimePause, {}));
}

// ---------------------------------------------------------------- game time

void TimeRemainUiGameTime::SetData(Duration timeRemain, Action onFinish, bool showDay, Action onCountDown, bool warningRunOutTime) {
    _onFinish = std::move(onFinish);
    _onCountDownAction = std::move(onCountDown);
    _showDay = showDay;
    _warningRunOutTime = warningRunOutTime;
    _isWarning = false;
    Calm();
    _remainTime = timeRemain;
    _counts = true;
    Show();
    SingleBehaviour::Of<TimeUpdateService>().RegisterUpdateInGameTime(this);
}

void TimeRemainUiGameTime::Show() { _timeRemain->Set(TimeExtension::ToStringForDisplay(_remainTime, _showDay)); }

void TimeRemainUiGameTime::Calm() {
    _highlight.Stop();
    _timeRemain->Owner().SetScale(1);
    _timeRemain->color = {};
}

void TimeRemainUiGameTime::DisplayTimeOnly(Duration timeRemain, bool showDay) {
    RemoveUpdateTime();
    _showDay = showDay;
    _remainTime = timeRemain;
    Show();
}

void TimeRemainUiGameTime::UpdateInGameTime(float dt) {
    if (!_counts) return;
    _remainTime = _remainTime - Duration::FromSeconds(dt);
    if (_remainTime <= Duration()) {
        const Action finished = std::move(_onFinish);
        RemoveUpdateTime();
        if (finished) finished();
        return;
    }
    if (_remainTime.TotalSeconds() <= kWarnsAt) Warning();
    Show();
    if (const Action counted = _onCountDownAction) counted();
}

void TimeRemainUiGameTime::Warning() {
    if (std::exchange(_isWarning, true) || !_warningRunOutTime) return;
    _audioId = GetGame().GetSound().PlayInterface("timer");
    _timeRemain->color = warningColor;
    _highlight = engine::ScaleTo(_timeRemain->Owner(), {1.15f, 1.15f}, engine::Scaled{0.5}, {.ease = engine::EaseType::SineEaseInOut, .loops = -1, .backAndForth = true});
}

void TimeRemainUiGameTime::RemoveUpdateTime() {
    _onFinish = _onCountDownAction = nullptr;
    if (std::exchange(_counts, false)) SingleBehaviour::Of<TimeUpdateService>().RemoveUpdateInGameTime(this);
    if (const int id = std::exchange(_audioId, -1); id > 0) GetGame().GetSound().Stop(id);
    Calm();
}
