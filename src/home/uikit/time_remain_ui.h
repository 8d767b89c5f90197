#pragma once
#include "engine/widgets.h"
#include "foundation/time_service.h"
#include "foundation/time_update_service.h"

// A countdown in real time. It stops for good when it is hidden; time spent in the background counts.
class TimeRemainUI : public engine::Component, public IUpdateRealTime {
public:
    void SetData(Duration timeRemain, std::function<void()> onFinish, bool showDay);
    void UpdateRealTime(float dt) override;
    engine::Ref<engine::Text> _timeRemain;
    DESCRIBE(TimeRemainUI, _timeRemain)

protected:
    void Disabled() override { Leave(); }
    void Paused(bool paused) override;

private:
    void Leave();
    void Show();
    Duration _remainTime{};
    DateTime _pausedAt;
    std::function<void()> _onFinish;
    bool _showDay = false;
};
