#pragma once
#include "battle/skills/skill_checker.h"
#include "economy/effect_data.h"
#include "engine/object.h"

class SkillBase;
struct EquipSkillMessage;

// Casts the skills of the player's sockets, by itself or when he asks for one, and keeps the time that each has to rest. It counts in the
// steps of the fight, so it also works in a game without a window.
class SkillManager : public engine::Component {
public:
    static SkillManager& Of();  // the one of the present game
    void Initialize();          // called once the bar with the sockets is there: from then on it may cast by itself

    bool ActiveSkill(int skillId);            // false when it still rests, or has nobody to be used on
    bool CastForFree(int skillId);            // for relics and artifacts: without cooldown, and whatever the player's own cast of it does
    bool IsSkillCooldown(int skillId) const;  // whether the skill is ready

    // The share of its duration (WorkOf) or of its cooldown (RestOf) that a skill still has left, from 1 to 0. Sockets show it.
    float WorkOf(int skillId) const;
    float RestOf(int skillId) const;
    DESCRIBE(SkillManager)

protected:
    void Created() override;
    void PhysicsStep(float seconds) override;

private:
    struct Record : SkillChecker {
        bool isWorking = true;
        float duration = 0, worked = 0;  // seconds; -1 lasts without end
    };
    Record* Find(int skillId);
    const Record* Find(int skillId) const { return const_cast<SkillManager*>(this)->Find(skillId); }
    bool Cast(int skillId, bool isFree);
    void UpdateAutoSkill();
    void OnSkillExit(int skillId);
    void OnCooldownSkillEffectActive(const EffectData& effect);
    void OnNewSkillEquipped(const EquipSkillMessage& message);
    void RefreshAllSkillCooldown();
    void Forget(int skillId);  // drops its entry in _skillRemoveWhenActive

    std::vector<Record> _skillCooldown;
    std::vector<std::pair<int, float>> _skillRemoveWhenActive;  // the rest that a skill had left when it was taken out of its socket
    bool _isInitialized = false;
    bool _doAllRest = false;  // no skill in a socket is ready: nothing is tried until one is, or the sockets change
};
