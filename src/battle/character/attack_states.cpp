#include "battle/character/attack_states.h"

#include "battle/character/character_behaviour.h"
#include "battle/character/character_stats_bridge.h"
#include "battle/game_play_helper.h"

using enum CharacterStateType;

void AttackState::EnterBehaviour(float, CharacterState*) {
    CharacterSpineBridge& spine = *characterBridge->CharacterSpineBridge;
    spine.AnimationEvent.Add(this, [this](const engine::PuppetHappening& happening) {
        if (happening.name == characterBridge->CharacterSpineBridge->attackEvent) OnAttackEvent();
    });
    characterStateController->characterActions.attack.value = false;
    EndAttack = _waiting = false;
    damageTransfer = {
        characterBridge->CharacterStatsBridge->GetCurrentAttack(), false, characterBridge, characterBridge->CharacterBehaviour->Enemy, {}};
    const auto entry = spine.PlayAttack();
    if (entry) spine.WhenComplete(entry, [this] { EndAttack = true; });
    else EndAttack = true;
}

void AttackState::StartWait() {
    const float speed = characterBridge->CharacterStatsBridge->GetCurrentAttackSpeed();
    _readyAt = GetGame().ScaledNow() + (speed > 0 ? 1 / speed : 0);
    _waiting = true;
}

void AttackState::UpdateBehaviour(float) {
    if (!_waiting || !CanStartAttack()) return;
    _waiting = false;
    if (characterStateController->characterActions.attack.value) EndAttack = true;
}

void AttackState::ExitBehaviour(float, CharacterState*) { characterBridge->CharacterSpineBridge->AnimationEvent.Remove(this); }

void AttackState::CheckExitTransition() {
    CharacterState::CheckExitTransition();
    if (characterBridge->CharacterStatsBridge->IsDead()) characterStateController->EnqueueTransition(Die);
    else if (EndAttack) characterStateController->EnqueueTransition(Idle);
}

void RangeAttackState::EnterBehaviour(float dt, CharacterState* fromState) {
    Attacked = false;
    AttackState::EnterBehaviour(dt, fromState);
    if (!characterBridge->CharacterBehaviour->Enemy) EndAttack = true;
}

bool RangeAttackState::CheckEnterTransition(CharacterState* fromState) {
    return characterBridge->CharacterBehaviour->Enemy && AttackState::CheckEnterTransition(fromState);
}

void RangeAttackState::OnAttackEvent() {
    CharacterBridge* foe = characterBridge->CharacterBehaviour->Enemy;
    if (Attacked || !foe) return;
    Attacked = true;
    GamePlayHelper::Shoot(bullet, characterBridge->CharacterSpineBridge->BonePosition(shootPosition), foe->HitPosition(), damageTransfer);
    EndAttack = true;
    StartWait();
}
