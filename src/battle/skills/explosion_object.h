#pragma once
#include "battle/character/damage_detector.h"

// An explosion: strikes everybody in its area once. GamePlayHelper::Explode places it and sets its damage. Its template says when it is removed.
class ExplosionObject : public engine::Component {
public:
    Ref<DamageDetector> damageDetector;  // on an object of its own, switched off in the template
    Ref<Object> look;                    // the picture of the explosion; may disappear before the explosion ends
    DESCRIBE(ExplosionObject, damageDetector, (look, Optional))

    // Sets the damage, and the seconds until the explosion strikes. If it is removed before that, it never strikes.
    void SetDamageTransfer(const DamageTransfer& damageTransfer, float delayActiveDamage);
    void Follow(CharacterBridge* character) { _followedCharacter = character; }  // moves along with this fighter until he dies

protected:
    void Created() override;
    void Enabled() override;
    void Frame(float seconds) override;

private:
    DamageTransfer _damageTransfer;
    CharacterRef _followedCharacter;
    float _secondsToStrike = 0;  // seconds until the explosion strikes
};
