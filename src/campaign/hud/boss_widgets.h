#pragma once
// Widgets for a fight against a boss: the time left and the boss's health. The campaign and the dungeons share them.
#include "battle/character/battle_widgets.h"
#include "foundation/messages.h"
#include "foundation/time_update_service.h"

// Counts down in game time, and calls onFinish once when the time is over.
class UIInGameTimeCount : public engine::Component, public IUpdateInGameTime {
public:
    void InitData(float totalTime, std::function<void()> onFinish);
    void StartCountTime();  // starts the countdown again from the full time
    void UpdateInGameTime(float dt) override;
    void Stop() { RemoveUpdateTime(); }  // without calling onFinish
    void RemoveUpdateTime();             // stops the countdown

    Ref<engine::Image> timeFill;
    Ref<engine::Text> timeTxt;  // whole seconds
    DESCRIBE(UIInGameTimeCount, timeFill, (timeTxt, Optional))

protected:
    void Disabled() override { RemoveUpdateTime(); }

private:
    void Show();
    float _totalTime = 0;  // seconds from which it counts down
    double _endTime = 0;   // the moment at which the countdown ends, by Game::ScaledNow()
    std::function<void()> _onFinish;
};

// The health bar of one fighter. Health that was just lost stays visible for a moment.
class UIBossHealth : public engine::Component {
public:
    void InitData(int characterInstanceId);
    void OnHealthChange(const HealthBarChangeMessage& message);
    void Stop();

    Ref<engine::Image> healthFill, healthFakeFill;  // healthFakeFill: the health that was just lost
    DESCRIBE(UIBossHealth, healthFill, healthFakeFill)

protected:
    void Disabled() override { Stop(); }

private:
    int _characterInstanceId = 0;
    float _currentPercent = 1;  // the share of its health that the fighter had at the last change, 0 to 1
    ISubscription _healthSubscription;
    engine::Tween _lostHealthTween;
};
