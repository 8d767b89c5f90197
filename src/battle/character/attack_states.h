#pragma once
#include "battle/character/character_damage_bridge.h"
#include "battle/character/character_spine_bridge.h"
#include "battle/character/character_states.h"

// Base of attacks that strike once and then pause for 1 / attack speed seconds.
class AttackState : public CharacterState {
public:
    ::CharacterStateType CharacterStateType() const override { return ::CharacterStateType::Attack; }
    void EnterBehaviour(float dt, CharacterState* fromState) override;
    void UpdateBehaviour(float dt) override;
    void ExitBehaviour(float dt, CharacterState* toState) override;
    void CheckExitTransition() override;
    bool CheckEnterTransition(CharacterState* fromState) override { return CanStartAttack(); }
    bool CanStartAttack() const { return GetGame().ScaledNow() >= _readyAt; }
    DESCRIBE(AttackState)

protected:
    void Enabled() override { _readyAt = 0; }  // a fighter may attack at once when a new life begins
    virtual void OnAttackEvent() = 0;
    void StartWait();  // begins the pause until the next attack

    DamageTransfer damageTransfer;
    bool EndAttack = false;  // whether the present attack is over

private:
    double _readyAt = 0;    // the ScaledNow() from which the next attack may begin
    bool _waiting = false;  // whether the pause after an attack still lasts
};

// Shoots one bullet at the fighter's enemy in each attack, at the attack event of the clip.
class RangeAttackState : public AttackState {
public:
    std::string bullet;                    // the key of its template
    std::string shootPosition = "muzzle";  // the bone where the bullet starts
    void EnterBehaviour(float dt, CharacterState* fromState) override;
    bool CheckEnterTransition(CharacterState* fromState) override;
    DESCRIBE(RangeAttackState, bullet, shootPosition)

protected:
    void OnAttackEvent() override;

private:
    bool Attacked = false;  // whether the present attack has shot its bullet
};
