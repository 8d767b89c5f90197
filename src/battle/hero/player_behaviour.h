#pragma once
#include "battle/character/character_behaviour.h"
#include "battle/character/character_damage_bridge.h"

// The hero runs right until the nearest foe is in reach.
class PlayerBehaviour : public SeekingBehaviour {
public:
    bool InWave = false;  // whether the hero has met a foe since the last wave was won
    void InitData() override;
    void LoadData();
    void EstimateMovementTarget();  // makes the hero run right, or stand still if the enemy is behind him
    DESCRIBE(PlayerBehaviour)

protected:
    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void PhysicsStep(float seconds) override { CalculateAction(seconds); }

    float SearchInterval() const override { return 0.25f; }  // seconds from one search for an enemy to the next
    void CheckIfCanAttack() override;  // attacks the enemy if he is in reach; otherwise the hero runs on or waits for him
    void OnNoEnemy() override { EstimateMovementTarget(); }

private:
    void OnTakeDamageAction();  // lets the hero flinch, unless he has died
};
