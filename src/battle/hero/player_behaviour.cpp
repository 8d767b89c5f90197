#include "battle/hero/player_behaviour.h"

#include "battle/character/character_spine_bridge.h"
#include "battle/character/character_state_controller.h"
#include "battle/character/character_stats_bridge.h"
#include "economy/hero_config_data.h"
#include "economy/stat_calculator.h"

void PlayerBehaviour::Created() {
    InitData();
    Sub(this, MessageId::effect_passive_changed, [this](const Message&) { LoadData(); });
}

void PlayerBehaviour::Enabled() {
    if (CharacterBridge->CharacterDamageBridge)
        CharacterBridge->CharacterDamageBridge->OnTakenDamageAction.Add(this, [this](const DamageTransfer&) { OnTakeDamageAction(); });
}

void PlayerBehaviour::Disabled() {
    if (CharacterBridge->CharacterDamageBridge) CharacterBridge->CharacterDamageBridge->OnTakenDamageAction.Remove(this);
}

void PlayerBehaviour::InitData() {
    LoadData();
    Enemy = nullptr;
}

void PlayerBehaviour::LoadData() {
    SetAttackDistance(StatCalculator::CalculateAttackRangeBuff(Player::HeroConfigData::Load().heroStatConstantCsv.attackDistance));
}

void PlayerBehaviour::OnTakeDamageAction() {
    if (!CharacterBridge->CharacterStatsBridge->IsDead()) CharacterBridge->CharacterSpineBridge->PlayHurt();
}

// ---------------------------------------------------------------- walking and attacking

void PlayerBehaviour::CheckIfCanAttack() {
    if (!CheckIfCurrentEnemyInRange()) {
        CharacterBridge->CharacterStateController->characterActions.attack.value = false;
        return EstimateMovementTarget();
    }
    if (!std::exchange(InWave, true)) CharacterBridge->ReloadMoveSpeed(false);  // the fast walk between two waves is over
    Attack();
}

// Lets the hero run to the right, or wait while the nearest foe is behind the hero and has to catch up.
void PlayerBehaviour::EstimateMovementTarget() {
    const bool isBehind = Enemy && Enemy->Position().x < CharacterBridge->Position().x;
    CharacterBridge->CharacterStateController->characterActions.movement.value = {isBehind ? 0.0f : 1.0f, 0};
}
