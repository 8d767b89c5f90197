#include "dungeons/strongman.h"

#include "battle/character/battle_widgets.h"
#include "battle/game_play_helper.h"
#include "dungeons/dungeon_service.h"

static const Gameplay::Dungeon::DungeonConfigData& Levels() { return DungeonService::Config(GameplayMode::trait_dungeon); }

void EnemyBehaviourDungeonTrait::Enabled() {
    EnemyBehaviour::Enabled();
    CharacterBridge->GetCharacterStatsBridge<EnemyStatsBridge>()->Level = 1;
    CharacterBridge->CharacterDamageBridge->OnTakenDamageAction.Add(
        this, [this](const DamageTransfer& felt) { CalculateDamage(felt.damageStat); });
}

void EnemyBehaviourDungeonTrait::Disabled() {
    CharacterBridge->CharacterDamageBridge->OnTakenDamageAction.Remove(this);
    EnemyBehaviour::Disabled();
}

void EnemyBehaviourDungeonTrait::InitData() {
    EnemyBehaviour::InitData();
    _level = CharacterBridge->GetCharacterStatsBridge<EnemyStatsBridge>()->Level;
    ReloadStat();
    _health = _fullHealth;
    Pub(this, MessageId::dungeon_trait_level_change, DungeonTraitBossLevelChangeMessage{_fullHealth, _health, _level});
}

void EnemyBehaviourDungeonTrait::ReloadStat() {
    BigNumber attack;
    Levels().GetSpawnStat(_level, _fullHealth, attack);
    auto* stats = CharacterBridge->GetCharacterStatsBridge<EnemyStatsBridge>();
    stats->Level = _level;
    Stats own;
    own.ReplaceStat(StatType::health, _fullHealth);
    own.ReplaceStat(StatType::attack, attack);
    stats->InitStatCustom(own);
}

void EnemyBehaviourDungeonTrait::PublishHealth() {
    Pub(this, MessageId::character_health_change,
        HealthBarChangeMessage{CharacterBridge->InstanceId(), _health / _fullHealth, _health.GetValueTextInNormal()});
}

void EnemyBehaviourDungeonTrait::CalculateDamage(BigNumber amount) {
    const int before = _level;
    BigNumber attack;
    while (amount >= _health && _level < DungeonConstant::DUNGEON_TRAIT_BOSS_MAX_LEVEL) {
        BigNumber next;
        Levels().GetSpawnStat(_level + 1, next, attack);
        if (!next.IsGreaterThanZero()) break;  // the table is empty: every further level would have no health
        amount = amount - _health;
        ++_level;
        _health = _fullHealth = next;
    }
    _health = amount >= _health ? BigNumber::Zero() : _health - amount;
    if (_level == before) return PublishHealth();
    ReloadStat();
    PublishHealth();
    Pub(this, MessageId::dungeon_trait_level_change, DungeonTraitBossLevelChangeMessage{_fullHealth, _health, _level});
    if (_level >= DungeonConstant::DUNGEON_TRAIT_BOSS_MAX_LEVEL) Pub(this, MessageId::dungeon_trait_win);
}

void EnemyDamageBridgeDungeonTrait::ProcessTakeDamage(const DamageTransfer& damageTransfer) {
    if (damageTransfer.damageStat.IsGreaterThanZero())
        GamePlayHelper::ShowHpTextInGame(CharacterBridge->TextPosition(), damageTransfer.damageStat, damageTransfer.isCritical);
}
