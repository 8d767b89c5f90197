#include "battle/character/character_states.h"

#include "battle/character/character_spine_bridge.h"
#include "battle/character/character_stats_bridge.h"

using enum CharacterStateType;

void IdleState::EnterBehaviour(float, CharacterState*) { characterBridge->CharacterSpineBridge->PlayIdle(); }

void IdleState::CheckExitTransition() {
    CharacterState::CheckExitTransition();
    const CharacterActions& wanted = characterStateController->characterActions;
    if (characterBridge->CharacterStatsBridge->IsDead()) characterStateController->EnqueueTransition(Die);
    else if (wanted.attack.value) characterStateController->EnqueueTransition(Attack);
    else if (wanted.movement.Detected()) characterStateController->EnqueueTransition(Run);
}

void MovingState::SetCharacterBridge(::CharacterBridge* bridge) {
    CharacterState::SetCharacterBridge(bridge);
    _body = bridge->Get<engine::Body>();
}

void MovingState::EnterBehaviour(float, CharacterState*) {
    direction = characterStateController->characterActions.movement.value;
    characterBridge->CharacterSpineBridge->PlayRun();
}

void MovingState::UpdateBehaviour(float dt) {
    // The fighter may turn round while he walks.
    if (const Vector2Action& wanted = characterStateController->characterActions.movement; wanted.Detected()) direction = wanted.value;
    characterBridge->CharacterSpineBridge->SetTimeScale(
        characterStateController->WalkClipSpeed());  // otherwise the fighter's feet would seem to slide
    const Vec2 way = direction * characterStateController->MoveSpeed * dt;
    if (_body) _body->velocity = way;
    else characterBridge->Owner().SetPosition(characterBridge->Position() + way);
}

void MovingState::ExitBehaviour(float, CharacterState*) {
    characterBridge->CharacterSpineBridge->SetTimeScale(1);
    if (_body) _body->velocity = {};
}

void MovingState::CheckExitTransition() {
    CharacterState::CheckExitTransition();
    const CharacterActions& wanted = characterStateController->characterActions;
    if (characterBridge->CharacterStatsBridge->IsDead()) characterStateController->EnqueueTransition(Die);
    else if (wanted.attack.value) characterStateController->EnqueueTransition(Attack);
    else if (!wanted.movement.Detected()) characterStateController->EnqueueTransition(Idle);
}

void DieState::EnterBehaviour(float, CharacterState*) {
    characterBridge->CharacterSpineBridge->PlayDie();
    Pub(this, MessageId::hero_die);
}

void FreezeState::EnterBehaviour(float, CharacterState*) { characterBridge->CharacterSpineBridge->SetTimeScale(0); }
void FreezeState::ExitBehaviour(float, CharacterState*) { characterBridge->CharacterSpineBridge->SetTimeScale(1); }

void FreezeState::CheckExitTransition() {
    CharacterState::CheckExitTransition();
    if (!characterStateController->characterActions.freeze.value) characterStateController->EnqueueTransition(Idle);
}
