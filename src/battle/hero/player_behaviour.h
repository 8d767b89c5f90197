#pragma once
#include "battle/character/character_behaviour.h"
#include "battle/character/character_damage_bridge.h"

// The hero finds his foes himself: the nearest one that is not as good as dead. He runs right until it is in reach.
class PlayerBehaviour : public CharacterBehaviour {
public:
    bool InWave = false;  // has met a foe since the last wave was won
    void InitData() override;
    void LoadData();
    void FindEnemy();
    void CalculateAction(float dt);
    void Attack();
    void EstimateMovementTarget();
    DESCRIBE(PlayerBehaviour)

protected:
    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void PhysicsStep(float seconds) override { CalculateAction(seconds); }

private:
    void CheckIfCanAttack();
    void OnTakeDamageAction();
    float _timerFindEnemy = 0;
};
