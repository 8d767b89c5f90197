#pragma once
#include "battle/character/character_bridge.h"
#include "economy/effect_data.h"

// A fighter's mind: whom he fights and from how far. It only says what it wants; the states do it.
class CharacterBehaviour : public engine::Component {
public:
    virtual void InitData() {}  // called when a new life begins
    void SetAttackDistance(float value);
    void LoadAttackRangeWithEffectBuff();
    void OnAttackRangeEffectAdd(CalculationType calculationType, float value);
    void OnAttackRangeEffectRemove(CalculationType calculationType, float value);
    void RefreshAttackRange() { AttackDistance = attackDistance; }
    bool CheckIfCurrentEnemyInRange() const;
    bool CheckIfInRangeAttack(Vec2 position) const;
    Vec2 PositionWithMaxAttackRange() const { return CharacterBridge->Position() + Vec2{AttackDistance, 0}; }

    CharacterRef Enemy;
    float AttackDistance = 0;  // units, including the effects that run on the fighter
    ::CharacterBridge* CharacterBridge = nullptr;
    DESCRIBE(CharacterBehaviour)

protected:
    float attackDistance = 0;
    EffectSums attackRangeEffectBuff;
};

// The mind of the hero and of his pets: finds its foes itself, always the nearest one that is not as good as dead.
class SeekingBehaviour : public CharacterBehaviour {
public:
    void FindEnemy();
    void CalculateAction(float dt);  // called in each step: looks for an enemy now and then, and decides whether to attack him
    void Attack();
    DESCRIBE(SeekingBehaviour)

protected:
    virtual float SearchInterval() const = 0;
    virtual void CheckIfCanAttack() = 0;  // called in each step in which there is an enemy
    virtual void OnNobodyThere() {}

private:
    float _timerFindEnemy = 0;
};
