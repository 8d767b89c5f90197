#pragma once
#include "battle/character/attack_states.h"
#include "battle/character/character_states.h"
#include "engine/random.h"
#include "engine/tween.h"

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

// The death of a foe: he is thrown back, collapses where he lands and disappears in a cloud of dust. A boss only slides back, and collapses more
// slowly.
class EnemyDieState : public DieState {
public:
    Vec2 thrown{1.05f, 0.7f};                      // how far and how high a dying foe is thrown, in units
    float lean = 26;                               // by how many degrees the foe leans back in the air
    float bossDieSpeed = 0.65f, bossSlide = 1.5f;  // the speed of a dying boss's clip, and how far the boss slides back, in units
    void SetCharacterBridge(::CharacterBridge* bridge) override;
    void EnterBehaviour(float dt, CharacterState* fromState) override;
    DESCRIBE(EnemyDieState, thrown, lean, bossDieSpeed, bossSlide)

protected:
    void Enabled() override;
    void Disabled() override;

private:
    // Throws the figure back by way.x, and up to the height way.y; with a height of 0 it slides along the ground. In units.
    void Fall(Vec2 way, float seconds);
    Object *_figure = nullptr, *_shadow = nullptr, *_healthBar = nullptr;
    Vec2 _shadowAt;  // where the shadow lies before the fall
    engine::Tween _fall, _turn, _shadowSlide, _shadowFade, _healthBarFade;
    engine::Random _random;  // only for animations, so that they don't change the random numbers of the fight
};
