#pragma once
// Skills: those that the player puts into his sockets, and the one that belongs to each hero. A skill is an object from the pool that lives for
// one cast. Its SkillBase says when it may be cast, where it is placed and how it moves. The deeds beside it say what it does (skill_deeds.h).
//
//   <object>
//     <has.SkillBase skillId="110" needs="EnemyInReach" times="8"/>
//     <has.SkillShot atInterval="true" bullet="skill_110_bullet" from="Aim" offset="0 12" scatter="4"/>
//   </object>
#include "battle/character/character_effect_bridge.h"
#include "battle/character/damage_detector.h"
#include "engine/widgets.h"
#include "heroes/skills/skill_config_data.h"

class SkillDeed;

ENUM(SkillNeeds, Hero, EnemyInReach)
// A place in the fight. Without an enemy in reach, the enemy's places are the point that is as far ahead as the hero can strike (Reach).
// Road: below the enemy, on the hero's line. Aim: where a shot flies to.
ENUM(SkillSpot, None, Cast, Hero, HeroBody, Enemy, EnemyBody, Road, Reach, Aim)
// How a skill on the stage follows its place when that moves. Stays: not at all; Sticks: at once; Follows: about a quarter of a second
// behind; Glides: about half a second behind.
ENUM(SkillMover, Stays, Sticks, Follows, Glides)
// Whom a skill's hits can strike: only the hero's present enemy, or every foe who is hit. Enemy: always only the present enemy; Anybody: always
// every foe; ByTarget: only the enemy if the skill's skillTarget is `single`; UnlessAoe: every foe if it is `aoe`.
ENUM(SkillAim, ByTarget, UnlessAoe, Enemy, Anybody)

class SkillBase : public engine::Component {
public:
    int32_t skillId = 0;
    SkillNeeds needs = SkillNeeds::EnemyInReach;  // what has to be on the stage for a cast
    SkillSpot place = SkillSpot::None;
    Vec2 offset;
    SkillMover mover = SkillMover::Stays;  // how the skill follows its place when that moves
    float speed = 0;                       // to the right, units a second
    SkillAim aim = SkillAim::ByTarget;
    bool isRate = false;               // whether skillInterval is the number of triggers a second, not the seconds between two
    int32_t times = 0;                 // the cast ends after this many triggers; 0: no limit
    bool endsWithLast = false;         // the cast ends with its last trigger, not one interval later
    bool endsAtOnce = false;           // the cast ends as soon as it has begun; its bullets and effects go on
    std::string endClip;               // the clip that the skill's puppet plays after the cast, before the skill leaves the stage
    bool lastsThroughEndClip = false;  // the cooldown begins after endClip, not before it
    std::string heroClip;              // the clip that the hero plays during the cast
    bool endsWithClip = false;         // the cast ends with its puppet's first clip or, without a puppet, with heroClip
    float endsAfterSpotting = 0;       // seconds that the cast still lasts once enemyDetector has found a foe
    Ref<engine::PuppetView> spine;
    Ref<DamageDetector> enemyDetector;  // reports foes who come near
    DESCRIBE(SkillBase, skillId, needs, place, offset, mover, speed, aim, isRate, times, endsWithLast, endsAtOnce, endClip,
        lastsThroughEndClip, heroClip, endsWithClip, endsAfterSpotting, (spine, Optional), (enemyDetector, Optional))

    // ---- the steps of a cast, in this order. GamePlayHelper::SpawnSkill takes the first one, its caller the next two.
    virtual bool CanActiveSkill();  // whether the hero can cast it now; asked before the skill leaves the object pool
    void InitData(const SkillEffectDataMessage& message) { skillData = message; }
    virtual void EnterStatus();  // begins the cast
    virtual void ExitStatus();   // ends the cast, and plays endClip if there is one
    void DeSpawnSkill();         // goes back to the pool at once

    float GetCooldownTime() const { return skillData.skillCooldown; }
    CharacterBridge* GetCaster() const { return ownedCharacterBridge; }
    virtual EffectGiver Giver() const { return {EffectGiver::Skill, skillId}; }

    // ---- for the skill's deeds (skill_deeds.h)
    BigNumber GetCalculatedDamage(bool& isCritical) const;
    DamageTransfer LoadDamage() const;  // rolls for a critical hit
    // The spot's place in the world. atAnyDistance: a spot at the hero's enemy is found even if the enemy is out of reach.
    Vec2 PositionOf(SkillSpot spot, bool atAnyDistance = false) const;
    CharacterBridge* EnemyInReach() const;
    virtual void TriggerEffectForSelf();  // puts the effects on the hero that are meant for himself
    void TriggerAllEffects();             // puts all effects on the hero, also those meant for others
    void TriggerEffectForEnemy(CharacterBridge* target);

    SkillEffectDataMessage skillData;
    bool isFree = false;         // cast by a relic or an artifact: the cooldown and the player's own cast of this skill are not affected
    float Duration = 0;          // seconds that the cast still lasts
    float IntervalDuration = 0;  // seconds until the next trigger
    // Whether the cast has begun, has ended, and has no time limit.
    bool StatusStarted = false, StatusExited = false, IsEndlessSkill = false;

protected:
    void Created() override;
    void PhysicsStep(float seconds) override;
    virtual void UpdateStatus(float dt);    // moves the skill on at its speed, or along with the hero
    virtual void UpdateInterval(float dt);  // counts down to the next trigger, and runs it when it is due
    virtual void OnIntervalTrigger();
    virtual void SetInterval();  // sets IntervalDuration to the whole time between two triggers
    virtual void OnForceRemoveActiveSkill();
    virtual void AnnounceExit();            // publishes that the cast has ended, unless a relic or an artifact has cast the skill
    virtual std::string SoundName() const;  // the sound clip that is played when the cast begins
    void OnHeroChange();                    // goes on with the hero who has taken the caster's place; ends the cast if there is none

private:
    void AnnounceExitOnce();  // calls AnnounceExit(), unless that has been done for this cast
    void AnnounceExitAndDeSpawn();
    void OnPuppetEvent(const engine::PuppetHappening& happening);
    void PlayHeroClip();                            // plays the animation heroClip on the hero
    void StopHeroClip();                            // stops the animation that the hero plays for this skill
    void OnFoeSpotted(CharacterBridge* character);  // runs the deeds marked atSpotting when enemyDetector has found the first foe

    CharacterRef ownedCharacterBridge;  // the hero who casts the skill
    Ref<CharacterSpineBridge> _heroSpine;
    std::vector<SkillDeed*> _deeds;                         // the actions of the skill during a cast
    uint32_t _endClipEntry = 0, _heroClipEntry = 0;         // ids of this cast's playing of endClip and of heroClip; 0: none
    int _triggersDone = 0;                                  // at how many intervals of this cast the skill has done something
    bool _hasSpottedFoe = false, _isExitAnnounced = false;  // _isExitAnnounced: whether this cast has called AnnounceExit()
};
