#include "economy/effect_base.h"

#include <map>

#include "foundation/singleton.h"

void EffectBase::InitData(const EffectData& data, CharacterBridge* characterBridge) {
    effectData = data;
    ownerCharacterBridge = characterBridge;
}

void EffectBase::EnterStatus() {
    Duration = effectData.effectDuration;
    IsEndlessEffect = effectData.effectDuration == EffectConstant::DURATION_ENDLESS;
    IntervalDuration = 0;
    StatusStarted = true;
    StatusExited = false;
    OnEnterStatus();
}

void EffectBase::OnUpdate(float dt) {
    if (!StatusStarted || StatusExited) return;
    if (!IsEndlessEffect) Duration -= dt;
    UpdateStatus(dt);
    if (effectData.effectInterval > 0) {
        if (IntervalDuration >= effectData.effectInterval) {
            IntervalDuration = 0;
            OnIntervalTrigger();
        } else {
            IntervalDuration += dt;
        }
    }
    // OnIntervalTrigger may have killed the fighter, which ends all his effects.
    if (!IsEndlessEffect && Duration <= 0 && !StatusExited) ExitStatus();
}

void EffectBase::ExitStatus() {
    StatusExited = true;
    OnExitStatus();
}

namespace {
struct EffectCreators : std::map<EffectType, EffectHelper::Creator> {};
}  // namespace

void EffectHelper::AddKind(EffectType type, Creator creator) { Singleton::Of<EffectCreators>()[type] = std::move(creator); }

std::unique_ptr<EffectBase> EffectHelper::CreateAndGetEffect(EffectType type) {
    const auto& creators = Singleton::Of<EffectCreators>();
    const auto creator = creators.find(type);
    return creator == creators.end() ? nullptr : creator->second();
}
