#include "battle/skills/explosion_object.h"

void ExplosionObject::Created() {
    damageDetector->OnEnterActionEvent.Add(this, [this](IDamageable* target) { target->TakeDamage(_damageTransfer); });
}

void ExplosionObject::Enabled() {
    _followed = nullptr;
    _arming = 0;
    if (look) look->SetActive(true);
    damageDetector->Owner().SetActive(false);
}

void ExplosionObject::Frame(float seconds) {
    if (_arming > 0 && (_arming -= seconds) <= 0) damageDetector->Owner().SetActive(true);
    if (_followed) Owner().SetPosition(_followed->SeenPosition());
}

void ExplosionObject::SetDamageTransfer(const DamageTransfer& damageTransfer, float delayActiveDamage) {
    _damageTransfer = damageTransfer;
    _arming = delayActiveDamage;
    if (_arming <= 0) damageDetector->Owner().SetActive(true);
}
