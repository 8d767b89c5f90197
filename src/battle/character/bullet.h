#pragma once
#include "battle/character/character_damage_bridge.h"

ENUM(BulletPath, Straight, Arc)
// When a bullet strikes: at whatever it touches, when it has reached or passed its target, or where it was aimed at.
ENUM(BulletHit, Touch, Target, Aim)

// Everything that flies at somebody. From the pool, placed, launched; back to the pool once it has struck or can strike nobody any
// more. A hit that is meant for one fighter always reaches him once, even when the bullet is taken away in flight, but never his
// next life.
//
// A bullet may have several looks, one of which is taken for each shot: children of an object `bullets`, each with a `bulletEffect`
// that flies and an `impactEffect` that shows when it strikes.
class Bullet : public engine::Component {
public:
    float speed = 10;                        // units a second; of an arc, sideways
    BulletPath path = BulletPath::Straight;
    BulletHit hit = BulletHit::Target;
    float arcHeight = 0, arcBend = 0;        // how high an arc rises, and how much more for the square of its length
    float stay = 0;                          // seconds until it goes back after it has struck, for what its own look still shows
    std::string startEffect, impactEffect;   // keys of templates
    Ref<Object> effectBullet;                // turned to where it flies
    Ref<Object> bullets;
    bool turnsLook = false;                  // the chosen look, too, is turned to where it flies
    DESCRIBE(Bullet, speed, path, hit, arcHeight, arcBend, stay, startEffect, impactEffect, (effectBullet, Optional), (bullets, Optional), turnsLook)

    void Launch(Vec2 targetPosition, const DamageTransfer& damageTransfer, bool rotateToTarget);

protected:
    void Enabled() override;
    void Disabled() override;
    void Frame(float seconds) override;

private:
    void ChooseLook();
    void Touch(IDamageable& target);
    bool HasArrived() const;
    void Move(float seconds);
    void Strike();
    void End();
    void Deliver();

    DamageTransfer _damageTransfer;
    Vec2 _start, _aim, _direction;
    float _targetX = 0, _flown = 0, _left = 0;
    bool _flying = false, _takeDamage = false;
    Ref<Object> _look;
};
