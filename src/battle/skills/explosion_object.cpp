#include "battle/skills/explosion_object.h"

void ExplosionObject::Created() {
    damageDetector->OnEnterActionEvent.Add(this, [this](IDamageable* target) { target->TakeDamage(_damageTransfer); });
}

void ExplosionObject::Enabled() {
    _followedCharacter = nullptr;
    _secondsToStrike = 0;
    if (look) look->SetActive(true);
    damageDetector->Owner().SetActive(false);
}

void ExplosionObject::Frame(float seconds) {
    if (_secondsToStrike > 0 && (_secondsToStrike -= seconds) <= 0) damageDetector->Owner().SetActive(true);
    if (_followedCharacter) Owner().SetPosition(_followedCharacter->SeenPosition());
}

void ExplosionObject::SetDamageTransfer(const DamageTransfer& damageTransfer, float delayActiveDamage) {
    _damageTransfer = damageTransfer;
    _secondsToStrike = delayActiveDamage;
    if (_secondsToStrike <= 0) damageDetector->Owner().SetActive(true);
}
