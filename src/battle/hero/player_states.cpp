#include "battle/hero/player_states.h"

#include "battle/character/character_stats_bridge.h"
#include "battle/game_play_helper.h"
#include "battle/hero/player_behaviour.h"
#include "battle/hero/player_bridges.h"
#include "economy/player_stats_service.h"
#include "foundation/singleton.h"
#include "foundation/sound/audio_utility.h"

using enum CharacterStateType;

void PlayerRunState::EnterBehaviour(float dt, CharacterState* fromState) {
    MovingState::EnterBehaviour(dt, fromState);
    SendNotify(true);
}

void PlayerRunState::ExitBehaviour(float dt, CharacterState* toState) {
    MovingState::ExitBehaviour(dt, toState);
    SendNotify(false);
}

void PlayerRunState::SendNotify(bool isMoving) {
    if (characterBridge->characterType == CharacterType::Player) Pub(this, MessageId::player_move, isMoving);
}

// ---------------------------------------------------------------- attack

bool PlayerAttackState::CheckEnterTransition(CharacterState*) { return characterBridge->CharacterBehaviour->Enemy; }

void PlayerAttackState::EnterBehaviour(float, CharacterState*) {
    characterBridge->CharacterSpineBridge->AnimationEvent.Add(
        this, [this](const engine::PuppetHappening& happening) { HandleAnimationEvent(happening); });
    OnNewAttack();
}

void PlayerAttackState::ExitBehaviour(float, CharacterState*) { characterBridge->CharacterSpineBridge->AnimationEvent.Remove(this); }

void PlayerAttackState::OnNewAttack() {
    characterStateController->characterActions.attack.value = false;
    EndAttack = !characterBridge->CharacterBehaviour->Enemy;
    auto* spine = characterBridge->GetCharacterSpineBridge<PlayerSpineBridge>();
    const auto entry = spine->PlayAttack(characterBridge->CharacterStatsBridge->GetCurrentAttackSpeed());
    spine->WhenComplete(entry, [this] { EndAttack = true; });
    if (showStartEffectOnSwing) ShowStartEffect();
}

void PlayerAttackState::CheckExitTransition() {
    CharacterState::CheckExitTransition();
    if (characterBridge->CharacterStatsBridge->IsDead()) characterStateController->EnqueueTransition(Die);
    else if (!EndAttack) return;
    else if (characterStateController->characterActions.attack.value) OnNewAttack();
    else characterStateController->EnqueueTransition(Idle);
}

void PlayerAttackState::HandleAnimationEvent(const engine::PuppetHappening& happening) {
    if (happening.track != CharacterConstant::ANIM_TRACK_INDEX) return;  // the clip of the hero's skill has an attack event, too
    const int numberShoot = characterBridge->CharacterStatsBridge->GetMultiShoot();
    if (happening.name == characterBridge->CharacterSpineBridge->attackEvent) FireBullet(numberShoot);
}

// ---------------------------------------------------------------- bullets

void PlayerAttackState::FireBullet(int numberShoot) {
    auto* mind = characterBridge->GetCharacterBehaviour<PlayerBehaviour>();
    if (!mind->Enemy) mind->FindEnemy();
    CharacterBridge* target = mind->Enemy;
    if (!target) return;
    if (showStartEffectOnAttackEvent) ShowStartEffect();
    LoadDamage();

    // Where one, two or three bullets start, relative to the muzzle: some way apart, so that the player sees each bullet and its damage number.
    static constexpr Vec2 kPlaces[3][3] = {{{0, 0}}, {{-DELTA_X, DELTA_Y_DOUBLE_SHOOT}, {0, -DELTA_Y_DOUBLE_SHOOT}},
        {{0, 0}, {-DELTA_X, DELTA_Y_TRIPLE_SHOOT}, {-2 * DELTA_X, -DELTA_Y_TRIPLE_SHOOT}}};
    const Vec2 muzzle = shootPos->WorldPosition(), aim = target->HitPosition();
    for (int i = 0; i < numberShoot; ++i) GamePlayHelper::Shoot(bulletAttack1, muzzle + kPlaces[numberShoot - 1][i], aim, _damageTransfer);
}

void PlayerAttackState::LoadDamage() {
    _damageTransfer.damageStat = characterBridge->CharacterStatsBridge->GetHeroAttackCalculated(_damageTransfer.isCritical);
    if (PlayerService::Of<PlayerStatsService>().IsCheatMaxDamage) _damageTransfer.damageStat = BigNumber(UnitType::Z, 999.99f);
    _damageTransfer.sourceDamage = characterBridge;
    _damageTransfer.specificTarget = characterBridge->CharacterBehaviour->Enemy;
    _damageTransfer.OnDealDamageAction = [](const DamageTransfer&) {
        SingleBehaviour::Of<Sound::SoundManager>().PlaySound(AudioUtility::GetAudioClip(AudioClipName::hit_enemy));
    };
}

void PlayerAttackState::ShowStartEffect() {
    if (!startEffect.empty())
        GamePlayHelper::SpawnEffect(startEffect, startEffectPosition ? startEffectPosition->WorldPosition() : Owner().WorldPosition());
}
