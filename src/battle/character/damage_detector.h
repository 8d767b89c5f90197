#pragma once
#include "battle/character/character_damage_bridge.h"
#include "engine/physics.h"

// Reports everything that can be hit when it enters the contact area of the same object. Whether a hit counts is decided by the target's
// TakeDamage.
class DamageDetector : public engine::Component {
public:
    // All three are called when a target enters the area: the second one also gets the target's object, the third one the fighter to whom it
    // belongs, or null.
    ActionEvent<IDamageable*> OnEnterActionEvent;
    ActionEvent<IDamageable*, Object*> OnEnterActionEventWithTransformEvent;
    ActionEvent<IDamageable*, CharacterBridge*> OnEnterActionWithCharacterBridgeEvent;
    DESCRIBE(DamageDetector)

protected:
    void Touched(const engine::Contact& contact) override;
    virtual void ProcessEnterAction(IDamageable& target) { OnEnterActionEvent(&target); }
    // Called when the area first touches a target. `object`: the target's object.
    virtual void ProcessEnterActionWithTransform(IDamageable& target, Object& object) {
        OnEnterActionEventWithTransformEvent(&target, &object);
    }
    // Called when the area first touches a target. `character`: the fighter to whom it belongs, null if there is none.
    virtual void ProcessEnterActionWithCharacterBridge(IDamageable& target, CharacterBridge* character) {
        OnEnterActionWithCharacterBridgeEvent(&target, character);
    }
    virtual void ProcessStayAction(IDamageable& target) {}  // called in each step for a target that stays, if reportsStayContacts is set
    virtual void ProcessExitAction(IDamageable& target) {}  // called when a target leaves the area
};
