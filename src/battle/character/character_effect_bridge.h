#pragma once
#include "battle/character/character_bridge.h"
#include "economy/effect_base.h"

// The effects that run on one fighter. `instanceId` says who gave an effect: the same one from two givers runs twice, from the same
// giver it begins anew. Effects that change different things, or in different ways, never replace each other.
class CharacterEffectBridge : public engine::Component {
public:
    void ActiveEffect(const EffectData& effectData, int instanceId);
    void AddEffects(std::span<const EffectData> effects);  // given by the fighter himself; equal ones count together
    void RemoveEffect(EffectType effectType, int instanceId);
    void RemoveAllEffect();
    void InitData() { RemoveAllEffect(); }
    bool TryGetCurrentEffect(EffectType effectType, int instanceId, EffectBase*& effect) const;  // the first, if there are several
    int Count() const;

    ::CharacterBridge* CharacterBridge = nullptr;
    DESCRIBE(CharacterEffectBridge)

protected:
    void PhysicsStep(float seconds) override;
    void Disabled() override;

private:
    struct Running {
        int instanceId;
        std::unique_ptr<EffectBase> effect;  // none once it has ended
    };
    void End(Running& running);
    void Tidy();
    std::vector<Running> _effects;
    std::vector<std::unique_ptr<EffectBase>> _ended;  // one may still be at work while it is taken off
    bool _updating = false;
};
