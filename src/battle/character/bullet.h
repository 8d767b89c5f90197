#pragma once
#include "battle/character/character_damage_bridge.h"

ENUM(BulletPath, Straight, Arc)
// Where the flight of a straight bullet ends. Touch: only at somebody whom it touches; Target: as soon as it has reached or
// passed its target; Aim: at the point it was aimed at. Any bullet that has a DamageDetector strikes whom it touches on the way.
ENUM(BulletHit, Touch, Target, Aim)
// What a bullet does when everything that skills have left on the stage is removed: it flies on, ends without damage, or strikes at once.
ENUM(BulletCleared, FliesOn, Goes, Strikes)

// Anything that flies at a fighter: see GamePlayHelper::Shoot. It returns to the pool once it has struck or can strike nobody any more. A
// hit that is meant for one fighter always reaches him once, even when the bullet is removed in flight, unless he has gone back to the pool
// before.
//
// A bullet may have several looks, one of which is taken for each shot: children of an object `bullets`, each with a `bulletEffect`
// that flies and an `impactEffect` that shows when it strikes.
class Bullet : public engine::Component {
public:
    float speed = 10;  // units a second; on an arc only the horizontal speed
    BulletPath path = BulletPath::Straight;
    BulletHit hit = BulletHit::Target;               // where a straight flight ends
    BulletCleared cleared = BulletCleared::FliesOn;  // what the bullet does when the bullets and effects of skills are removed
    float arcHeight = 0, arcBend = 0;                // an arc is arcHeight + arcBend * length² / 4 units high
    float throwAngle = 0;    // degrees; above 0 the bullet flies like a thrown stone, and its speed and arc height follow from the angle
    float turnBackTime = 0;  // seconds after which the bullet turns back; 0: never
    bool pierces = false;    // the bullet strikes everybody whom it touches, and flies on
    float flyTime = 0;       // seconds after which the flight ends; 0: no limit
    float stay = 0;          // seconds for which the bullet stays after the hit and shows the impact
    std::string startEffect, impactEffect;  // keys of templates
    bool atEdge = false;                    // shows the impact at the near edge of the target instead of its middle
    std::string explosion;                  // the key of an ExplosionObject that goes off where the bullet strikes, and deals its damage
    Ref<Object> effectBullet;               // this part of the bullet is turned in the direction of the shot
    Ref<Object> bullets;                    // holds the looks, one of which is chosen for each shot
    bool turnsLook = false;                 // whether the look chosen from `bullets` is turned in the direction of the shot
    DESCRIBE(Bullet, speed, path, hit, cleared, arcHeight, arcBend, throwAngle, turnBackTime, pierces, flyTime, stay, startEffect,
        impactEffect, atEdge, explosion, (effectBullet, Optional), (bullets, Optional), turnsLook)

    // Starts the flight from the bullet's present place. A single target is told that the hit comes, so that others aim elsewhere; not
    // when the bullet explodes.
    void Launch(Vec2 targetPosition, const DamageTransfer& damageTransfer, bool rotateToTarget);
    bool IsFlied() const { return _launched; }  // whether it has been shot, also when its flight is over
    void EndWithoutDamage();                    // ends the flight at once, without damage

protected:
    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void Frame(float seconds) override;

private:
    void AnnounceHit();  // lowers the target's predicted health at the start of the flight
    void ChooseLook();   // shows one of the pictures below `bullets`, at random
    void ComputeThrow();
    void Touch(IDamageable& target);  // damages a fighter whom the flying bullet touches
    // Whether the bullet is where its flight ends. A straight shot with BulletHit::Touch never arrives.
    bool HasArrived() const;
    void Move(float seconds);
    void End();
    void DeliverHit();
    Vec2 ImpactPosition() const;

    DamageTransfer _damageTransfer;
    Vec2 _start, _aim, _direction;  // _aim: where the bullet is meant to hit
    // _time: seconds since the shot; _left: seconds until the bullet disappears after its hit.
    float _targetX = 0, _flownDistance = 0, _time = 0, _left = 0;
    float _speed = 0, _height = 0;            // units a second and height of the arc, for the present flight
    bool _launched = false, _flying = false;  // _launched: stays true after the flight has ended
    bool _delivered = true;                   // the target has been hit, or needs no hit
    Ref<Object> _shownLook;                   // the look that was chosen for the present shot
};
