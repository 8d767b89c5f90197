#pragma once
#include <functional>
#include <memory>

#include "economy/effect_data.h"

class CharacterBridge;

// A bonus that runs on one fighter. It starts with EnterStatus, may act at intervals, and ends when its time is up or when it is removed. What it
// does depends on its EffectType: see AddKind.
class EffectBase {
public:
    virtual ~EffectBase() = default;
    virtual ::EffectType EffectType() const = 0;
    void InitData(const EffectData& data, CharacterBridge* characterBridge);
    void EnterStatus();       // starts the effect; a second call starts it anew without undoing what it has done
    void OnUpdate(float dt);  // called once in each physics step
    void ExitStatus();        // ends the effect: called when its time is up, or earlier to remove it

    CharacterBridge* ownerCharacterBridge = nullptr;  // the fighter who carries the effect
    EffectData effectData;
    float Duration = 0;          // seconds that the effect still lasts
    float IntervalDuration = 0;  // seconds since the last trigger
    bool StatusStarted = false;  // whether the effect has begun
    bool StatusExited = false;   // whether the effect has ended
    bool IsEndlessEffect = false;

protected:
    virtual void OnIntervalTrigger() = 0;
    virtual void OnEnterStatus() = 0;
    virtual void OnExitStatus() = 0;
    virtual void UpdateStatus(float dt) {}  // called in each physics step while the effect lasts
};

namespace EffectHelper {
using Creator = std::function<std::unique_ptr<EffectBase>()>;
void AddKind(EffectType type, Creator creator);  // called at the start of the game, for each type that can run on a fighter
// Null for a type that cannot run on a fighter. Bonuses of such a type only count among the player's lasting bonuses.
std::unique_ptr<EffectBase> CreateAndGetEffect(EffectType type);
}  // namespace EffectHelper
