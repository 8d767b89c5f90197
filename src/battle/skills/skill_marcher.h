#pragma once
#include "battle/character/damage_detector.h"
#include "engine/widgets.h"

class SkillBase;

// A helper who walks to the right until he meets a foe, then stops and strikes. If he meets nobody, he is removed after `farthest` units.
class SkillMarcher : public engine::Component {
public:
    float moveSpeed = 6;  // units a second
    float farthest = 24;  // units that a helper walks at most
    std::string runAnim = "run", attackAnim = "attack", attackEvent = "attack";
    std::string explosion;  // the template of the explosion with which the helper hits foes
    Vec2 reach;             // where the explosion goes off, relative to the helper
    Ref<engine::PuppetView> spine;
    DESCRIBE(SkillMarcher, moveSpeed, farthest, runAnim, attackAnim, attackEvent, explosion, reach, spine)

    // Lets the helper appear after `delay` seconds, at `offset` from where the hero is then.
    void InitData(const SkillBase& cast, float delay, Vec2 offset, float spread);

protected:
    void Created() override;
    void Enabled() override;
    void Frame(float seconds) override;

private:
    void Appear();                                 // shows the helper next to the hero, running
    void StartAttack(CharacterBridge* character);  // lets the helper strike, if `character` is a living foe
    void Explosion();                              // hurts the foes in front of the helper
    DamageTransfer _damageTransfer;
    CharacterRef _hero;                             // the hero who cast the skill
    Vec2 _offset;                                   // where the helper appears, relative to the hero
    float _secondsToWait = 0, _walkedDistance = 0;  // _secondsToWait: until the helper appears and starts to walk
    bool _slash = false, _isBoom = false;           // whether the helper has begun to strike, and whether the explosion has gone off
};
