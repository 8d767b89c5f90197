#pragma once
#include "battle/character/character_bridge.h"
#include "economy/effect_base.h"

// Who gives an effect: a skill of the player's, a hero's own, a relic, an artifact or a run through a dungeon, and which one. Never the
// fighter who carries it.
struct EffectGiver {
    enum Kind : uint8_t { Skill, HeroSkill, Relic, Artifact, Run } kind;  // Run: one run through a dungeon
    int number;  // the id of the skill, hero, relic or artifact; for a run through a dungeon, a number that the dungeon's mode chooses
    bool operator==(const EffectGiver&) const = default;
};

// The effects that run on one fighter. An effect that comes from two givers runs twice. One that comes again from the same giver starts anew.
// Effects that change different things, or in different ways, never replace each other.
class CharacterEffectBridge : public engine::Component {
public:
    // Starts the effect. One that the same giver has given before is ended first, and starts anew.
    void ActiveEffect(const EffectData& effectData, EffectGiver giver);
    void AddEffects(std::span<const EffectData> effects, EffectGiver giver);  // effects that change the same thing are added up to one
    void RemoveEffect(EffectType effectType, EffectGiver giver);
    void RemoveAllEffect();
    void InitData() { RemoveAllEffect(); }
    bool TryGetCurrentEffect(EffectType effectType, EffectGiver giver, EffectBase*& effect) const;  // the first, if there are several
    int Count() const;

    ::CharacterBridge* CharacterBridge = nullptr;
    DESCRIBE(CharacterEffectBridge)

protected:
    void PhysicsStep(float seconds) override;
    void Disabled() override;

private:
    struct RunningEffect {
        EffectGiver giver;
        std::unique_ptr<EffectBase> effect;  // null once the effect has ended
    };
    void End(RunningEffect& running);
    void EraseEndedEffects();
    std::vector<RunningEffect> _effects;
    std::vector<std::unique_ptr<EffectBase>> _ended;  // kept for the rest of the step, as an effect may be removed by its own code
    bool _updating = false;                           // while the effects take their step; those that end are erased after it
};
