#include "battle/skills/explosion_object.h"

void ExplosionObject::Created() {
    damageDetector->OnEnterActionEvent.Add(this, [this](IDamageable* target) { target->TakeDamage(_damageTransfer); });
}

void ExplosionObject::Enabled() {
    _followed = nullptr;
    damageDetector->Owner().SetActive(false);
}

void ExplosionObject::Frame(float) {
    if (_followed) Owner().SetPosition(_followed->SeenPosition());
}

void ExplosionObject::SetDamageTransfer(const DamageTransfer& damageTransfer, float delayActiveDamage) {
    _damageTransfer = damageTransfer;
    if (delayActiveDamage > 0) Arm(delayActiveDamage).Forget();
    else damageDetector->Owner().SetActive(true);
}

engine::Task<> ExplosionObject::Arm(float delay) {
    co_await Delay(engine::Scaled{delay}, *this);
    damageDetector->Owner().SetActive(true);
}
