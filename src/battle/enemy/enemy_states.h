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

// The last blow throws him off his feet. Where he comes down he folds up, and dust covers the rest. A boss is too heavy to fly: he
// skids back, and takes his time to fall.
class EnemyDieState : public DieState {
public:
    Vec2 thrown{1.05f, 0.7f};  // how far and how high
    float lean = 26;           // backwards, in the air
    float bossPace = 0.65f, bossSkids = 1.5f;
    void SetCharacterBridge(::CharacterBridge* bridge) override;
    void EnterBehaviour(float dt, CharacterState* fromState) override;
    DESCRIBE(EnemyDieState, thrown, lean, bossPace, bossSkids)

protected:
    void Enabled() override;
    void Disabled() override;

private:
    void Fall(Vec2 way, float seconds);
    Object *_figure = nullptr, *_shadow = nullptr, *_healthBar = nullptr;
    Vec2 _shadowAt;
    engine::Tween _fall, _turn, _slide, _shade, _empty;
    engine::Random _chance;  // its own: a fight is the same however they fall
};
