#include "campaign/hud/boss_widgets.h"

#include "foundation/singleton.h"

void UIInGameTimeCount::InitData(float totalTime, std::function<void()> onFinish) {
    RemoveUpdateTime();
    _totalTime = totalTime;
    _onFinish = std::move(onFinish);
    StartCountTime();
}

void UIInGameTimeCount::StartCountTime() {
    _endTime = GetGame().ScaledNow() + _totalTime;
    Show();
    SingleBehaviour::Of<TimeUpdateService>().RegisterUpdateInGameTime(this);
}

void UIInGameTimeCount::UpdateInGameTime(float) {  // compares with the clock, because ticks skip frames and cannot be added up
    Show();
    if (GetGame().ScaledNow() <= _endTime) return;
    RemoveUpdateTime();  // before `finish`, which may start the countdown again
    if (const auto finish = _onFinish) finish();
}

void UIInGameTimeCount::Show() {
    const float left = std::max(0.0f, static_cast<float>(_endTime - GetGame().ScaledNow()));
    timeFill->amount = _totalTime > 0 ? left / _totalTime : 0;
    if (timeTxt) timeTxt->Set(std::to_string(static_cast<int>(std::ceil(left))));
}

void UIInGameTimeCount::RemoveUpdateTime() { SingleBehaviour::Of<TimeUpdateService>().RemoveUpdateInGameTime(this); }

void UIBossHealth::InitData(int characterInstanceId) {
    Stop();
    healthFill->amount = healthFakeFill->amount = 1;
    _characterInstanceId = characterInstanceId;
    _currentPercent = 1;
    _healthSubscription =
        Sub(this, MessageId::character_health_change, [this](const Message& m) { OnHealthChange(m.As<HealthBarChangeMessage>()); });
}

void UIBossHealth::OnHealthChange(const HealthBarChangeMessage& message) {
    if (message.InstanceId != _characterInstanceId) return;
    const float share = message.CurrentHealthPercent;
    healthFill->amount = share;
    _lostHealthTween.Stop();
    if (share > _currentPercent) healthFakeFill->amount = share;
    else
        _lostHealthTween = engine::Animate(
            Owner(), healthFakeFill->amount, share, engine::Scaled{0.5}, [this](float amount) { healthFakeFill->amount = amount; });
    _currentPercent = share;
}

void UIBossHealth::Stop() {
    _healthSubscription.Unsubscribe();
    _lostHealthTween.Stop();
}
