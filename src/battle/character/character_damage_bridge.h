#pragma once
#include "battle/character/character_bridge.h"
#include "battle/character/custom_utilities.h"
#include "economy/big_number.h"

// One hit on its way from an attacker to a target. Copied wherever it goes.
struct DamageTransfer {
    BigNumber damageStat;
    bool isCritical = false;
    CharacterRef sourceDamage;                                      // says who is friend and foe, even when he is gone
    CharacterRef specificTarget;                                    // only this one can be hit; without one, every foe
    std::function<void(const DamageTransfer&)> OnDealDamageAction;  // told once it has struck
    bool isFromSkill = false;
};

// Everything that can be hit.
class IDamageable {
public:
    virtual ~IDamageable() = default;
    virtual bool TakeDamage(const DamageTransfer& damageTransfer) = 0;  // whether the hit was taken, and is used up
};

// Decides whether a hit counts, applies it and tells everybody who listens.
class CharacterDamageBridge : public engine::Component, public IDamageable {
public:
    bool TakeDamage(const DamageTransfer& damageTransfer) override;
    virtual void InitData() { isImmortal = false; }
    // A hit is on its way: others need not shoot at somebody who will be dead.
    virtual void OnDamageComingPredict(const DamageTransfer& damageTransfer);
    void SetImmortal(bool value) { isImmortal = value; }  // takes hits, and does not feel them
    bool CheckCanDealDamage(const DamageTransfer& damageTransfer) const;
    bool CheckIsAlly(CharacterType characterType) const;

    ActionEvent<const DamageTransfer&> OnBeforeTakeDamageAction, OnTakenDamageAction;
    ::CharacterBridge* CharacterBridge = nullptr;
    DESCRIBE(CharacterDamageBridge)

protected:
    virtual void ProcessTakeDamage(const DamageTransfer& damageTransfer);
    virtual void TriggerEventBeforeTakeDamage(const DamageTransfer& damageTransfer) { OnBeforeTakeDamageAction(damageTransfer); }
    virtual void TriggerEventOnTakeDamageAction(const DamageTransfer& damageTransfer) { OnTakenDamageAction(damageTransfer); }
    virtual void TriggerDealDamageAction(const DamageTransfer& damageTransfer);

    bool isImmortal = false;
};
