#pragma once
#include "battle/character/character_damage_bridge.h"
#include "battle/character/character_spine_bridge.h"
#include "battle/character/character_states.h"

class EnemyRunState : public MovingState { public: DESCRIBE(EnemyRunState) };

// One stroke, then a pause of one over the attack speed before the next may begin.
class EnemyAttackState : public CharacterState {
public:
    ::CharacterStateType CharacterStateType() const override { return ::CharacterStateType::Attack; }
    void EnterBehaviour(float dt, CharacterState* fromState) override;
    void UpdateBehaviour(float dt) override;
    void ExitBehaviour(float dt, CharacterState* toState) override;
    void CheckExitTransition() override;
    bool CheckEnterTransition(CharacterState* fromState) override { return CanStartAttack(); }
    bool CanStartAttack() const { return GetGame().ScaledNow() >= _readyAt; }
    DESCRIBE(EnemyAttackState)

protected:
    void Enabled() override { _readyAt = 0; }  // a new life begins rested
    virtual void OnAttackEvent() = 0;
    void StartWait();

    DamageTransfer damageTransfer;
    bool EndAttack = false;

private:
    double _readyAt = 0;
    bool _waiting = false;
};

class EnemyMeleeAttackState : public EnemyAttackState {
public:
    DESCRIBE(EnemyMeleeAttackState)

protected:
    void OnAttackEvent() override;
};

// Shoots once in each attack.
class EnemyRangeAttackState : public EnemyAttackState {
public:
    std::string bullet;            // the key of its template
    std::string shootPosition = "muzzle";  // the bone where the shot begins
    void EnterBehaviour(float dt, CharacterState* fromState) override;
    bool CheckEnterTransition(CharacterState* fromState) override;
    DESCRIBE(EnemyRangeAttackState, bullet, shootPosition)

protected:
    void OnAttackEvent() override;

private:
    bool Attacked = false;
};
