#pragma once
#include <functional>
#include <memory>

#include "economy/effect_data.h"

class CharacterBridge;

// A bonus at work on one fighter. It starts when entered, may act at intervals and ends when its time is up or when it is
// taken off. What it does is said by its kind.
class EffectBase {
public:
    virtual ~EffectBase() = default;
    virtual ::EffectType EffectType() const = 0;
    void InitData(const EffectData& data, CharacterBridge* characterBridge);
    void EnterStatus();       // called again, it begins anew without undoing first what it has done
    void OnUpdate(float dt);  // once a physics step
    void ExitStatus();        // when its time is up, or earlier if it is taken off

    CharacterBridge* ownerCharacterBridge = nullptr;
    EffectData effectData;
    float Duration = 0;  // seconds left
    float IntervalDuration = 0;
    bool StatusStarted = false;
    bool StatusExited = false;
    bool IsEndlessEffect = false;

protected:
    virtual void OnIntervalTrigger() = 0;
    virtual void OnEnterStatus() = 0;
    virtual void OnExitStatus() = 0;
    virtual void UpdateStatus(float dt) {}
};

namespace EffectHelper {
using Creator = std::function<std::unique_ptr<EffectBase>()>;
void AddKind(EffectType type, Creator creator);  // when the game is put together
// None for a type that has no kind: it only counts as a lasting bonus.
std::unique_ptr<EffectBase> CreateAndGetEffect(EffectType type);
}  // namespace EffectHelper
