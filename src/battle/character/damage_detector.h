#pragma once
#include "battle/character/character_damage_bridge.h"
#include "engine/physics.h"

// Reports everything that can be hit when it enters the contact area of the same object. Whether a hit counts is decided by the target's
// TakeDamage.
class DamageDetector : public engine::Component {
public:
    // Three events for the same moment, which differ in what the listener gets.
    EventCallbacks<IDamageable*> OnEnterActionEvent;                             // a target has entered the area
    EventCallbacks<IDamageable*, Object*> OnEnterActionEventWithTransformEvent;  // a target has entered the area; with the target's object
    // A target has entered the area; with the fighter to whom it belongs, or null.
    EventCallbacks<IDamageable*, CharacterBridge*> OnEnterActionWithCharacterBridgeEvent;
    DESCRIBE(DamageDetector)

protected:
    void Touched(const engine::Contact& contact) override;
    // Called when the area first touches a target.
    virtual void ProcessEnterAction(IDamageable& target) { OnEnterActionEvent(&target); }
    // Called when the area first touches a target. `object`: the target's object.
    virtual void ProcessEnterActionWithTransform(IDamageable& target, Object& object) {
        OnEnterActionEventWithTransformEvent(&target, &object);
    }
    // Called when the area first touches a target. `character`: the fighter to whom the target belongs, null if it belongs to none.
    virtual void ProcessEnterActionWithCharacterBridge(IDamageable& target, CharacterBridge* character) {
        OnEnterActionWithCharacterBridgeEvent(&target, character);
    }
    virtual void ProcessStayAction(IDamageable& target) {}  // called in each step for a target that stays, if reportsStayContacts is set
    virtual void ProcessExitAction(IDamageable& target) {}  // called when a target leaves the area
};
