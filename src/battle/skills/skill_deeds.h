#pragma once
// Deeds: the actions of a skill during a cast. A skill's template has as many of them as it needs. Each says when it acts: as the cast begins,
// at its triggers, at an event of its clip or when a foe has come near, and how many seconds after that.
#include "battle/character/bullet.h"
#include "battle/skills/skill_base.h"

// One thing that a skill does during a cast, such as to shoot, to strike an area or to show a picture.
class SkillDeed : public engine::Component {
public:
    // When the deed acts: as the cast begins, at each of its triggers, or when enemyDetector has found a foe.
    bool atStart = false, atInterval = false, atSpotting = false;
    std::string atEvent;  // the deed acts at this event of a puppet's clip; empty: at none
    float after = 0;      // seconds by which the deed is delayed; if the cast has ended by then, the deed is left out
    DESCRIBE(SkillDeed, atStart, atInterval, atSpotting, atEvent, after)

    virtual void Begin(SkillBase& cast) {}  // called when a new cast begins
    virtual void End(SkillBase& cast) {}
    virtual void Step(SkillBase& cast, float seconds);  // called each frame of a cast: acts when the delay of DoOrSchedule is over
    bool DoOrSchedule(SkillBase& cast);                 // acts now, or later if `after` is set; false when there was no target

protected:
    virtual bool Do(SkillBase& cast) = 0;  // false when there was no target: the trigger does not count then

private:
    friend class SkillBase;
    float _delayLeft = 0;  // seconds until the deed acts, after DoOrSchedule has put it off
};

// Shoots a bullet from one place of the fight to another.
class SkillShot : public SkillDeed {
public:
    std::string bullet;       // the key of its template
    std::string otherBullet;  // replaces `bullet` in every second shot; empty: never
    SkillSpot from = SkillSpot::Cast;
    Vec2 offset;
    SkillSpot to = SkillSpot::EnemyBody;
    Vec2 aimOffset;              // from `to` to the place at which the bullet is aimed
    float scatter = 0;           // moves the aim to the right by a random distance up to this
    bool atAnyDistance = false;  // the bullet also flies to an enemy who is out of reach
    bool needsEnemy = false;     // no shot while no enemy is in reach
    DESCRIBE(SkillShot, bullet, otherBullet, from, offset, to, aimOffset, scatter, atAnyDistance, needsEnemy)

protected:
    bool Do(SkillBase& cast) override;

private:
    bool _isOtherBulletNext = false;
};

// Sets off an explosion.
class SkillBlast : public SkillDeed {
public:
    std::string explosion;
    SkillSpot at = SkillSpot::Cast;
    Vec2 offset;
    float arming = 0;            // seconds until the explosion strikes
    bool atAnyDistance = false;  // the explosion also goes off at an enemy who is out of reach
    bool endsCast = false;       // setting off the explosion ends the skill
    DESCRIBE(SkillBlast, explosion, at, offset, arming, atAnyDistance, endsCast)

protected:
    bool Do(SkillBase& cast) override;
};

// Strikes every foe who is in an area or enters it. Foes who stay there are struck again at the skill's next trigger.
class SkillArea : public SkillDeed {
public:
    Ref<DamageDetector> damageDetector;  // finds the foes in the area; on an object of its own, switched off in the template
    std::string impactEffect;            // the key of an effect that is shown on everybody struck
    std::string impactSound;             // played with the first hit of each cast
    bool showsAtFeet = false;            // whether impactEffect is shown at the feet instead of the body
    bool givesEffects = false;           // puts the skill's effects that are meant for foes on everybody struck
    bool rollsOnce = false;              // one roll for a critical hit for the whole cast
    // The key of an explosion that follows each foe found in the area and strikes him after `arming` seconds. The area itself then does no damage.
    std::string mark;
    float arming = 0;
    DESCRIBE(SkillArea, damageDetector, impactEffect, impactSound, showsAtFeet, givesEffects, rollsOnce, mark, arming)
    void Begin(SkillBase& cast) override;
    void End(SkillBase& cast) override;

protected:
    void Created() override;
    bool Do(SkillBase& cast) override;

private:
    void Strike(IDamageable& target, CharacterBridge* character);
    SkillBase* _currentCast = nullptr;
    DamageTransfer _damageTransfer;
    bool _isImpactSoundDone = false;
};

// Puts the skill's effects on the hero.
class SkillBoon : public SkillDeed {
public:
    // Whether the hero also gets effects that are meant for others, such as pets. He passes those on with messages (effect_kinds.h).
    bool all = false;
    DESCRIBE(SkillBoon, all)

protected:
    bool Do(SkillBase& cast) override;
};

// Shows or hides a part of the skill's object, and shows an effect from the pool.
class SkillShow : public SkillDeed {
public:
    std::string part;       // the name of an object below the skill's
    bool on = true;         // true shows the part, false hides it
    bool untilEnd = false;  // the shown part is hidden again, or the hidden one shown, before the last clip of the cast
    std::string effect;
    SkillSpot at = SkillSpot::Cast;
    Vec2 offset;
    DESCRIBE(SkillShow, part, on, untilEnd, effect, at, offset)
    void Begin(SkillBase& cast) override;
    void End(SkillBase& cast) override;

protected:
    void Created() override;
    bool Do(SkillBase& cast) override;

private:
    Ref<Object> _toggledObject;  // the object that `part` names
};

// Bullets that hover around the hero, at the places of the children of `bulletPositions`, and fly off one by one. The cast ends when none is left.
class SkillMagazine : public SkillDeed {
public:
    std::string bullet;
    Ref<Object> bulletPositions;  // each child of it is a place for a bullet
    std::string leave;            // the key of the effect that is shown in place of each bullet left at the end of the cast
    DESCRIBE(SkillMagazine, bullet, bulletPositions, leave)
    void Begin(SkillBase& cast) override;
    void End(SkillBase& cast) override;

protected:
    bool Do(SkillBase& cast) override;

private:
    std::vector<Ref<Bullet>> _bullets;  // not yet flown, the next one last
};

// Lets every child of `shooters` shoot skillInterval times a second, independently of the cast's own triggers.
class SkillBattery : public SkillDeed {
public:
    std::string bullet;
    Ref<Object> shooters;  // contains the objects from which bullets fly
    DESCRIBE(SkillBattery, bullet, shooters)
    void Begin(SkillBase& cast) override { _isShooting = false; }
    void Step(SkillBase& cast, float seconds) override;

protected:
    bool Do(SkillBase& cast) override;

private:
    bool _isShooting = false;
    float _timer = 0;  // seconds until the next shots
};

// Whoever strikes the hero is struck back.
class SkillThorns : public SkillDeed {
public:
    Ref<Object> startEffect;  // an effect, shown from the first hit that the hero takes during the cast
    DESCRIBE(SkillThorns, startEffect)
    void Begin(SkillBase& cast) override;
    void End(SkillBase& cast) override;

protected:
    bool Do(SkillBase& cast) override { return true; }  // nothing to do at a trigger: OnTakeDamage strikes back

private:
    void OnTakeDamage(SkillBase& cast, const DamageTransfer& damageTransfer);
    Ref<CharacterDamageBridge> _hero;
};

// Sends helpers from behind the hero, one after the other. They appear even if the cast has ended meanwhile.
class SkillMarch : public SkillDeed {
public:
    std::string helper;  // the key of the helpers' template, which has a SkillMarcher
    int32_t count = 3;
    float gap = 0.25f;  // seconds between two helpers
    Vec2 offset;
    float spread = 0;  // each helper walks at a random height, up to this far above or below `offset`
    DESCRIBE(SkillMarch, helper, count, gap, offset, spread)

protected:
    bool Do(SkillBase& cast) override;
};
