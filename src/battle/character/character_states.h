#pragma once
// The states that all fighters share.
#include "battle/character/character_state_controller.h"
#include "engine/physics.h"

class IdleState : public CharacterState {
public:
    ::CharacterStateType CharacterStateType() const override { return ::CharacterStateType::Idle; }
    void EnterBehaviour(float dt, CharacterState* fromState) override;
    void UpdateBehaviour(float dt) override {}
    void CheckExitTransition() override;
    DESCRIBE(IdleState)
};

// Walks in the direction that characterActions.movement says. A fighter without a Body is moved directly.
class MovingState : public CharacterState {
public:
    ::CharacterStateType CharacterStateType() const override { return ::CharacterStateType::Run; }
    void SetCharacterBridge(::CharacterBridge* bridge) override;
    void EnterBehaviour(float dt, CharacterState* fromState) override;
    void UpdateBehaviour(float dt) override;
    void ExitBehaviour(float dt, CharacterState* toState) override;
    void CheckExitTransition() override;
    DESCRIBE(MovingState)

protected:
    engine::Body* _body = nullptr;
    Vec2 direction;
};

// Plays the death of a fighter. The hero lies there until his next life.
class DieState : public CharacterState {
public:
    ::CharacterStateType CharacterStateType() const override { return ::CharacterStateType::Die; }
    void EnterBehaviour(float dt, CharacterState* fromState) override;
    void UpdateBehaviour(float dt) override {}
    DESCRIBE(DieState)
};

class FreezeState : public CharacterState {
public:
    ::CharacterStateType CharacterStateType() const override { return ::CharacterStateType::Freeze; }
    void EnterBehaviour(float dt, CharacterState* fromState) override;
    void UpdateBehaviour(float dt) override {}
    void ExitBehaviour(float dt, CharacterState* toState) override;
    void CheckExitTransition() override;
    DESCRIBE(FreezeState)
};
