#pragma once
#include "battle/character/character_bridge.h"
#include "battle/character/custom_utilities.h"
#include "economy/big_number.h"

// One hit on its way from an attacker to a target. Copied wherever it goes.
struct DamageTransfer {
    BigNumber damageStat;  // the health that the hit costs; a foe multiplies it by the bonuses against him
    bool isCritical = false;
    CharacterRef sourceDamage;                                      // the attacker: tells friend from foe, even after he has left the stage
    CharacterRef specificTarget;                                    // the only fighter who can be hit; empty: every foe can
    std::function<void(const DamageTransfer&)> OnDealDamageAction;  // called each time the hit has struck somebody
    bool isFromSkill = false;
};

// Everything that can be hit.
class IDamageable {
public:
    virtual ~IDamageable() = default;
    virtual bool TakeDamage(const DamageTransfer& damageTransfer) = 0;  // false if the hit does not count here: a bullet then flies on
};

// Decides whether a hit on its fighter counts, takes it from his health and calls the callbacks.
class CharacterDamageBridge : public engine::Component, public IDamageable {
public:
    bool TakeDamage(const DamageTransfer& damageTransfer) override;
    virtual void InitData() { isImmortal = false; }
    // Notes that a hit is on its way, so that nobody else shoots at a fighter who will be dead by then.
    virtual void OnDamageComingPredict(const DamageTransfer& damageTransfer);
    void SetImmortal(bool value) { isImmortal = value; }  // hits still count, but cost no health
    // Whether this fighter can be hit by the damage: it is aimed at him or, if it is aimed at nobody, comes from a foe of his.
    bool CheckCanDealDamage(const DamageTransfer& damageTransfer) const;
    bool CheckIsAlly(CharacterType characterType) const;

    EventCallbacks<const DamageTransfer&> OnBeforeTakeDamageAction, OnTakenDamageAction;
    ::CharacterBridge* CharacterBridge = nullptr;
    DESCRIBE(CharacterDamageBridge)

protected:
    virtual void ProcessTakeDamage(const DamageTransfer& damageTransfer);
    virtual void TriggerEventBeforeTakeDamage(const DamageTransfer& damageTransfer) { OnBeforeTakeDamageAction(damageTransfer); }
    virtual void TriggerEventOnTakeDamageAction(const DamageTransfer& damageTransfer) { OnTakenDamageAction(damageTransfer); }
    // Calls the hit's OnDealDamageAction, which for example plays a sound.
    virtual void TriggerDealDamageAction(const DamageTransfer& damageTransfer);

    bool isImmortal = false;
};
