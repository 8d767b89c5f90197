#pragma once
#include "battle/skills/skill_base.h"
#include "battle/skills/skill_checker.h"

// The skill that belongs to a hero, not to a socket. A cast ends early when its hero leaves the stage, but not when the casts of the
// sockets are removed. Its skillId is the hero's id.
class HeroSkillBase : public SkillBase {
public:
    EffectGiver Giver() const override { return {EffectGiver::HeroSkill, skillId}; }
    DESCRIBE(HeroSkillBase)

protected:
    void Created() override;
    virtual void OnSkillHeroForceEnd(int heroId);  // ends the skill if it is this hero's; -1: any hero's
    void OnForceRemoveActiveSkill() override {}    // a hero's own skill goes on when all others are removed
    void AnnounceExit() override { Pub(this, MessageId::hero_skill_exit, skillId); }
    std::string SoundName() const override;
};

// For bullets and other things that a hero's skill has sent out: removes them, without damage, when the hero leaves the stage.
class GoesWithHero : public engine::Component {
public:
    int32_t heroId = 0;
    DESCRIBE(GoesWithHero, heroId)

protected:
    void Created() override;
};

// Casts a hero's own skill by itself whenever its cooldown is over, once the hero's level has unlocked it.
class HeroSkillController : public engine::Component {
public:
    bool ActiveSkill();  // casts the skill; false during its cooldown, or when there is no target
    bool IsSkillCooldown() const { return !_skillChecker || _skillChecker->remainTime <= 0; }  // true when the cooldown is over
    DESCRIBE(HeroSkillController)

protected:
    void Enabled() override;
    void Started() override;
    void Disabled() override;
    void PhysicsStep(float seconds) override;

private:
    void CheckSkillIsUnlocked();     // brings _isSkillUnlocked up to date
    void UpdateAutoSkill(float dt);  // tries to cast the hero's skill, four times a second
    void UpdateCooldown(float dt);

    std::optional<SkillChecker> _skillChecker;  // counts the cooldown of the last cast; dropped one second after its end
    CharacterBridge* _characterBridge = nullptr;
    float _autoSkillTimer = 0;  // seconds until the next attempt to cast the skill
    bool _isSkillUnlocked = false;
};
