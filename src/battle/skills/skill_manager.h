#pragma once
#include "battle/skills/skill_checker.h"
#include "economy/effect_data.h"
#include "engine/object.h"

class SkillBase;
struct EquipSkillMessage;

// Casts the skills in the player's sockets, by itself or when the player taps one, and counts their cooldowns. It counts in physics steps, so
// it also works in a game without a window.
class SkillManager : public engine::Component {
public:
    static SkillManager& Of();  // the one of the present game
    void Initialize();          // called when the bar with the sockets has been made: from then on skills may be cast by themselves

    bool ActiveSkill(int skillId);            // casts a skill; false during its cooldown, or when there is no target
    void CastSoon(int skillId);               // casts a skill that is ready: at once, or as soon as there is a target
    bool CastForFree(int skillId);            // for relics and artifacts: casts a skill even during its cooldown, and starts no cooldown
    bool IsSkillCooldown(int skillId) const;  // true when the skill is ready, not while it cools down

    // The share of a skill's duration or cooldown that is left, from 1 to 0. Sockets show it.
    float DurationLeft(int skillId) const;
    float CooldownLeft(int skillId) const;
    DESCRIBE(SkillManager)

protected:
    void Created() override;
    void PhysicsStep(float seconds) override;

private:
    struct CooldownRecord : SkillChecker {
        bool isCastRunning = true;        // until the skill leaves the stage; a record is made when a cast begins
        float duration = 0, elapsed = 0;  // seconds that the cast lasts (-1: without end) and has lasted
    };
    CooldownRecord* Find(int skillId);
    const CooldownRecord* Find(int skillId) const { return const_cast<SkillManager*>(this)->Find(skillId); }
    bool Cast(int skillId, bool isFree);  // isFree: starts no cooldown
    void UpdateAutoSkill();
    void OnSkillExit(int skillId);                               // lets the cooldown run, as the cast has ended
    void OnCooldownSkillEffectActive(const EffectData& effect);  // applies a bonus that shortens the running cooldowns
    // Called when a skill is put into a socket or taken out. A skill that comes back has the cooldown again that it had when it was taken out,
    // unless that has run out meanwhile.
    void OnNewSkillEquipped(const EquipSkillMessage& message);
    void RefreshAllSkillCooldown();        // ends all cooldowns at once
    void ForgetRemovedSkill(int skillId);  // forgets the cooldown that the skill had left when it was taken out of its socket

    std::vector<CooldownRecord> _skillCooldown;
    std::vector<std::pair<int, float>> _skillRemoveWhenActive;  // skills taken out of their sockets, with the seconds of cooldown left then
    std::vector<int> _waitingForTarget;                         // what the player has tapped while there was no target
    bool _isInitialized = false;
    bool _isNoSkillReady = false;  // every skill in a socket is cooling down: no cast is tried until one is ready or the sockets change
};
