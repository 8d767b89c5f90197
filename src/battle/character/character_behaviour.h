#pragma once
#include "battle/character/character_bridge.h"
#include "economy/effect_data.h"

// Decides whom a fighter attacks and from how far. It only sets his CharacterActions; his states (character_state_controller.h) carry them
// out.
class CharacterBehaviour : public engine::Component {
public:
    virtual void InitData() {}             // called for each new fighter, and when the hero is reset for a boss or a new stage
    void SetAttackDistance(float value);   // value: without the effects that run on the fighter, which are added here
    void LoadAttackRangeWithEffectBuff();  // applies the effects that run on the fighter to AttackDistance
    void OnAttackRangeEffectAdd(CalculationType calculationType, float value);
    void OnAttackRangeEffectRemove(CalculationType calculationType, float value);
    void RefreshAttackRange() { AttackDistance = attackDistance; }  // takes the effects that run on the fighter out of AttackDistance
    bool CheckIfCurrentEnemyInRange() const;
    bool CheckIfInRangeAttack(Vec2 position) const;
    Vec2 PositionWithMaxAttackRange() const { return CharacterBridge->Position() + Vec2{AttackDistance, 0}; }

    CharacterRef Enemy;
    float AttackDistance = 0;  // units, including the effects that run on the fighter
    ::CharacterBridge* CharacterBridge = nullptr;
    DESCRIBE(CharacterBehaviour)

protected:
    float attackDistance = 0;  // units, without the effects that run on the fighter
    EffectSums attackRangeEffectBuff;
};

// The behaviour of the hero and of his pets. It chooses the nearest foe who is neither dead nor about to be killed by shots in flight.
class SeekingBehaviour : public CharacterBehaviour {
public:
    void FindEnemy();                // sets Enemy to the nearest foe that can be attacked, or to null
    void CalculateAction(float dt);  // called in each step: looks for an enemy now and then, and decides whether to attack him
    void Attack();
    DESCRIBE(SeekingBehaviour)

protected:
    virtual float SearchInterval() const = 0;
    virtual void CheckIfCanAttack() = 0;  // decides whether to attack; called in each step in which there is an enemy
    virtual void OnNoEnemy() {}           // called in each step in which there is no enemy

private:
    float _timerFindEnemy = 0;  // seconds until the next search for an enemy
};
