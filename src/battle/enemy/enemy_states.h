#pragma once
#include "battle/character/attack_states.h"

class EnemyRunState : public MovingState {
public:
    DESCRIBE(EnemyRunState)
};
class EnemyRangeAttackState : public RangeAttackState {
public:
    DESCRIBE(EnemyRangeAttackState)
};

class EnemyMeleeAttackState : public AttackState {
public:
    DESCRIBE(EnemyMeleeAttackState)

protected:
    void OnAttackEvent() override;
};
