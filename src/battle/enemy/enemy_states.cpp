#include "battle/enemy/enemy_states.h"

#include "battle/character/character_behaviour.h"
#include "battle/character/character_stats_bridge.h"
#include "battle/enemy/enemy_bridges.h"
#include "battle/game_play_helper.h"

using enum CharacterStateType;

void EnemyAttackState::EnterBehaviour(float, CharacterState*) {
    CharacterSpineBridge& spine = *characterBridge->CharacterSpineBridge;
    spine.AnimationEvent.Add(this, [this](const engine::PuppetHappening& happening) {
        if (happening.name == characterBridge->CharacterSpineBridge->attackEvent) OnAttackEvent();
    });
    characterStateController->characterActions.attack.value = false;
    EndAttack = _waiting = false;
    damageTransfer = {characterBridge->CharacterStatsBridge->GetCurrentAttack(), false, characterBridge, characterBridge->CharacterBehaviour->Enemy, {}};
    const auto entry = characterBridge->GetCharacterSpineBridge<EnemySpineBridge>()->PlayAttack();
    if (entry) spine.WhenComplete(entry, [this] { EndAttack = true; });
    else EndAttack = true;
}

void EnemyAttackState::StartWait() {
    const float speed = characterBridge->CharacterStatsBridge->GetCurrentAttackSpeed();
    _readyAt = GetGame().ScaledNow() + (speed > 0 ? 1 / speed : 0);
    _waiting = true;
}

void EnemyAttackState::UpdateBehaviour(float) {
    if (!_waiting || !CanStartAttack()) return;
    _waiting = false;
    if (characterStateController->characterActions.attack.value) EndAttack = true;
}

void EnemyAttackState::ExitBehaviour(float, CharacterState*) { characterBridge->CharacterSpineBridge->AnimationEvent.Remove(this); }

void EnemyAttackState::CheckExitTransition() {
    CharacterState::CheckExitTransition();
    if (characterBridge->CharacterStatsBridge->IsDead()) characterStateController->EnqueueTransition(Die);
    else if (EndAttack) characterStateController->EnqueueTransition(Idle);
}

void EnemyMeleeAttackState::OnAttackEvent() {
    if (CharacterBridge* foe = characterBridge->CharacterBehaviour->Enemy; foe && foe->CharacterDamageBridge) foe->CharacterDamageBridge->TakeDamage(damageTransfer);
    StartWait();
}

void EnemyRangeAttackState::EnterBehaviour(float dt, CharacterState* fromState) {
    Attacked = false;
    EnemyAttackState::EnterBehaviour(dt, fromState);
    if (!characterBridge->CharacterBehaviour->Enemy) EndAttack = true;
}

bool EnemyRangeAttackState::CheckEnterTransition(CharacterState* fromState) {
    return characterBridge->CharacterBehaviour->Enemy && EnemyAttackState::CheckEnterTransition(fromState);
}

void EnemyRangeAttackState::OnAttackEvent() {
    CharacterBridge* foe = characterBridge->CharacterBehaviour->Enemy;
    if (Attacked || !foe) return;
    Attacked = true;
    GamePlayHelper::Shoot(bullet, characterBridge->CharacterSpineBridge->Where(shootPosition), foe->HitPosition(), damageTransfer);
    EndAttack = true;
    StartWait();
}
