#include "battle/character/character_effect_bridge.h"

#include <algorithm>

// Whether both effects change the same thing in the same way. Their size and duration may differ.
static bool IsSameChange(const EffectData& a, const EffectData& b) {
    return a.effectType == b.effectType && a.effectTargetId == b.effectTargetId && a.effectCalculation == b.effectCalculation;
}

void CharacterEffectBridge::ActiveEffect(const EffectData& effectData, EffectGiver giver) {
    for (RunningEffect& running : _effects) {
        if (!running.effect || running.giver != giver || !IsSameChange(running.effect->effectData, effectData)) continue;
        if (!running.effect->StatusExited) running.effect->ExitStatus();  // undoes the old effect before it begins anew
        running.effect->InitData(effectData, CharacterBridge);
        running.effect->EnterStatus();
        return;
    }
    std::unique_ptr<EffectBase> effect = EffectHelper::CreateAndGetEffect(effectData.effectType);
    if (!effect) return;
    EffectBase& started = *effect;
    started.InitData(effectData, CharacterBridge);
    _effects.push_back({giver, std::move(effect)});
    started.EnterStatus();
}

void CharacterEffectBridge::AddEffects(std::span<const EffectData> effects, EffectGiver giver) {
    std::vector<EffectData> sums;
    for (const EffectData& effect : effects) {
        const auto same = std::ranges::find_if(sums, [&](const EffectData& sum) { return IsSameChange(sum, effect); });
        if (same == sums.end()) sums.push_back(effect);
        else same->effectValue += effect.effectValue;
    }
    for (const EffectData& effect : sums) ActiveEffect(effect, giver);
}

void CharacterEffectBridge::End(RunningEffect& running) {
    if (!running.effect) return;
    EffectBase& effect = *running.effect;
    _ended.push_back(std::move(running.effect));
    if (effect.StatusStarted && !effect.StatusExited) effect.ExitStatus();
}

void CharacterEffectBridge::RemoveEffect(EffectType effectType, EffectGiver giver) {
    for (size_t i = 0; i < _effects.size(); ++i)
        if (_effects[i].effect && _effects[i].giver == giver && _effects[i].effect->effectData.effectType == effectType) End(_effects[i]);
    EraseEndedEffects();
}

void CharacterEffectBridge::RemoveAllEffect() {
    for (size_t i = 0; i < _effects.size(); ++i) End(_effects[i]);
    EraseEndedEffects();
}

bool CharacterEffectBridge::TryGetCurrentEffect(EffectType effectType, EffectGiver giver, EffectBase*& effect) const {
    for (const RunningEffect& running : _effects)
        if (running.effect && running.giver == giver && running.effect->effectData.effectType == effectType) {
            effect = running.effect.get();
            return true;
        }
    return false;
}

int CharacterEffectBridge::Count() const {
    return static_cast<int>(
        std::ranges::count_if(_effects, [](const RunningEffect& running) { return running.effect && !running.effect->StatusExited; }));
}

void CharacterEffectBridge::EraseEndedEffects() {
    if (_updating) return;
    std::erase_if(_effects, [](const RunningEffect& running) { return !running.effect; });
    _ended.clear();
}

void CharacterEffectBridge::PhysicsStep(float seconds) {
    if (_effects.empty()) return;
    _updating = true;
    const size_t end = _effects.size();  // effects that are added meanwhile begin with the next step
    for (size_t i = 0; i < end; ++i) {
        EffectBase* effect = _effects[i].effect.get();
        if (!effect) continue;
        if (effect->StatusExited) End(_effects[i]);
        else effect->OnUpdate(seconds);
    }
    _updating = false;
    EraseEndedEffects();
}

// A fighter who leaves the stage loses his effects, so that his next life begins without them.
void CharacterEffectBridge::Disabled() { RemoveAllEffect(); }
