#include "battle/enemy/enemy_bridges.h"

#include "battle/character/character_state_controller.h"
#include "battle/enemy/boss_mark.h"
#include "battle/enemy/enemy_base_stat_data.h"
#include "battle/manager_mode_base.h"
#include "economy/effect_service.h"
#include "economy/player_stats_service.h"
#include "economy/stat_calculator.h"
#include "engine/physics.h"

// ---------------------------------------------------------------- behaviour

void EnemyBehaviour::Created() {
    if (const auto* area = Get<engine::ContactArea>()) _contactOffset = area->offset;
    Sub(
        this, MessageId::hero_change, [this](const Message&) { FindPlayer(); }, MessagePriority::NORMAL);
    Sub(this, MessageId::character_die, [this](const Message&) { StepForwardInCrowd(); });
    Sub(this, MessageId::hero_die, [this](const Message&) { Cheer(); });
}

// The number of living foes who stand before this one in the crowd.
size_t EnemyBehaviour::PlaceInCrowd() const {
    size_t before = 0;
    if (const ManagerModeBase* mode = ManagerModeBase::instance)
        for (const auto& [id, foe] : mode->aliveEnemies) {
            if (foe.Get() == CharacterBridge) break;
            if (foe && !foe->CharacterStatsBridge->IsDead()) ++before;
        }
    return before;
}

// Where the foe is drawn, relative to his Position(). His row is drawn closer to the hero's than it is (DRAWN_SHARE_OF_ROW_DISTANCE).
// x makes up for that, so that he still seems to attack from his full attack distance. Foes who arrive together are drawn a step apart.
Vec2 EnemyBehaviour::DrawnOffset() const {
    constexpr float kSteps[] = {0, 0.85f, 1.5f, 0.45f, 1.15f};
    const auto ahead = [reach = AttackDistance](float aside) { return std::sqrt(std::max(0.0f, reach * reach - aside * aside)); };
    return {kSteps[PlaceInCrowd() % std::size(kSteps)] + ahead(_row * CharacterConstant::DRAWN_SHARE_OF_ROW_DISTANCE) - ahead(_row),
        _row * (CharacterConstant::DRAWN_SHARE_OF_ROW_DISTANCE - 1)};
}

void EnemyBehaviour::JumpToPlaceInCrowd() {
    constexpr int kOrdersPerUnit = 4;
    if (!CharacterBridge->stand) return;
    _row = Enemy ? CharacterBridge->Position().y - Enemy->Position().y : 0;
    _drawnOffset = DrawnOffset();
    _crowdMoveTween.Stop();
    _hop.Stop();
    CharacterBridge->CharacterSpineBridge->Owner().JumpTo({});
    CharacterBridge->stand->JumpTo(_drawnOffset);
    CharacterBridge->stand->SetScale(1);
    _facesRight = false;
    if (auto* area = Get<engine::ContactArea>()) area->offset = _contactOffset + _drawnOffset;
    // -1: a foe on the hero's own line is drawn behind the hero's weapon.
    Owner().order = static_cast<int>(std::lround(-_row * kOrdersPerUnit)) - 1;
}

// Moves the foe forward, with a hop, when one in front of him in the crowd has died.
void EnemyBehaviour::StepForwardInCrowd() {
    if (!CharacterBridge->stand || CharacterBridge->CharacterStatsBridge->IsDead()) return;
    const Vec2 place = DrawnOffset();
    if (std::abs(place.x - _drawnOffset.x) < 0.01f) return;
    _drawnOffset = place;
    constexpr engine::Scaled kTime{0.3};
    _crowdMoveTween = MoveTo(*CharacterBridge->stand, place, kTime, {.ease = engine::EaseType::SineEaseInOut});
    if (CheckIfCurrentEnemyInRange())
        _hop = JumpTo(CharacterBridge->CharacterSpineBridge->Owner(), {}, 0.3f, 1, kTime);  // only the figure hops, not its shadow
    if (auto* area = Get<engine::ContactArea>()) area->offset = _contactOffset + place;
}

// Lets the foe hop for joy once the hero has died. Foes further back in the crowd begin a little later.
void EnemyBehaviour::Cheer() {
    if (!GetGame().IsPainted() || !CharacterBridge->stand || CharacterBridge->CharacterStatsBridge->IsDead()) return;
    _hop.Stop();
    const float delay = 0.3f + 0.12f * static_cast<float>(PlaceInCrowd() % 4);
    _hop = JumpTo(CharacterBridge->CharacterSpineBridge->Owner(), {}, IsBoss ? 0.3f : 0.5f, 4, engine::Scaled{1.5}, {.delay = delay});
}

void EnemyBehaviour::FindPlayer() {
    const ManagerModeBase* mode = ManagerModeBase::instance;
    Enemy = mode ? mode->Player.Get() : nullptr;
}

void EnemyBehaviour::InitData() {
    auto* mark = Owner().GetBelow<BossMark>();
    CharacterBridge->Owner().SetScale(IsBoss && mark ? mark->larger : 1);
    if (mark) mark->PutOnHat(IsBoss);
    SetAttackDistance(Enemy::EnemyBaseStatData::Load().GetEnemyBaseStats(CharacterBridge->enemyType).attackDistance);
    FindPlayer();
    JumpToPlaceInCrowd();
}

void EnemyBehaviour::Frame(float) {
    if (!Enemy) FindPlayer();  // `Enemy` is empty once the hero has gone back to the pool: he may have been spawned again since
    if (!Enemy || Enemy->CharacterStatsBridge->IsDead()) return;
    CharacterActions& actions = CharacterBridge->CharacterStateController->characterActions;
    // A foe whom the hero has passed follows him. The foe attacks from behind only while the hero could reach him, too.
    const bool isPast = CharacterBridge->Position().x < Enemy->Position().x;
    actions.attack.value =
        CheckIfCurrentEnemyInRange() && (!isPast || Enemy->CharacterBehaviour->CheckIfInRangeAttack(CharacterBridge->Position()));
    actions.movement.value = actions.attack.value ? Vec2{} : Vec2{isPast ? 1.0f : -1.0f, 0};
    if (!CharacterBridge->stand || isPast == _facesRight) return;
    _facesRight = isPast;
    CharacterBridge->stand->SetScale({isPast ? -1.0f : 1.0f, 1});
}

// ---------------------------------------------------------------- stats

// The player's effects that change the stats of foes.
static EffectList BonusesAgainstFoes() {
    return PlayerService::Of<EffectService>().GetEffectData(EffectTarget::enemy, EffectType::stat_change);
}

void EnemyStatsBridge::Created() {
    CharacterStatsBridge::Created();
    Sub(this, MessageId::effect_passive_changed, [this](const Message&) { ReloadStatWithEffects(); });
}

void EnemyStatsBridge::InitStats() {
    const auto* mind = CharacterBridge->GetCharacterBehaviour<EnemyBehaviour>();
    const bool isBoss = mind && mind->IsBoss;
    const auto& table = Enemy::EnemyBaseStatData::Load();
    constantStats = Stats(table.GetEnemyBaseStats(CharacterBridge->enemyType).GetStatData(isBoss));
    if (Level > 1)
        for (const StatData& step : table.GetEnemyIncrementStats(CharacterBridge->enemyType).GetStatData(isBoss))
            constantStats.AddStat(step.statType, BigNumber(step.allValues) * (Level - 1));
    currentStats = constantStats;
    CurrentHealth = PredictHealth = currentStats.GetStat(StatType::health);
    NotifyCharacterHealthBar();
    CharacterStatsBridge::InitStats();
}

void EnemyStatsBridge::InitStatCustom(const Stats& statReplace) {
    InitStats();
    for (const StatType stat : statReplace.GetStatTypes()) constantStats.ReplaceStat(stat, statReplace.GetStat(stat));
    ReloadStatWithEffects();
    CurrentHealth = PredictHealth = currentStats.GetStat(StatType::health);
    NotifyCharacterHealthBar();
}

void EnemyStatsBridge::ReloadStatWithEffects() { RebuildCurrentStats(); }

Stats EnemyStatsBridge::BaseOfCurrentStats() const {
    const EffectList bonuses = BonusesAgainstFoes();
    return bonuses.empty() ? constantStats : EffectHelper::GetStatChangeFromEffects(bonuses, constantStats);
}

// ---------------------------------------------------------------- hits

bool EnemyDamageBridge::TakeDamage(const DamageTransfer& damageTransfer) {
    DamageTransfer felt = damageTransfer;
    const auto* mind = CharacterBridge->GetCharacterBehaviour<EnemyBehaviour>();
    if (mind && mind->IsBoss) felt.damageStat = felt.damageStat * StatCalculator::CalculateBossDamagedBuff();
    else felt.damageStat = felt.damageStat * PlayerService::Of<PlayerStatsService>().GetPlayerStat(StatType::damage_bonus_enemy);
    return CharacterDamageBridge::TakeDamage(felt);
}

void EnemyDamageBridge::TriggerEventOnTakeDamageAction(const DamageTransfer& damageTransfer) {
    if (!CharacterBridge->CharacterStatsBridge->IsDead()) CharacterBridge->CharacterSpineBridge->PlayHurt();
    CharacterDamageBridge::TriggerEventOnTakeDamageAction(damageTransfer);
}
