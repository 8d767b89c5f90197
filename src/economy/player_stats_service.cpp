#include "economy/player_stats_service.h"

#include <algorithm>

#include "economy/money_service.h"
#include "economy/resource_tracker.h"
#include "economy/stat_calculator.h"
#include "engine/format.h"
#include "foundation/singleton.h"
#include "foundation/ui/ui_service.h"
#include "foundation/utility_game.h"
#include "playerdata/rekey_by_id.h"

using UpgradeLine = EnhanceStatType;  // one of the upgrades that gold buys for the hero's stats, such as ATTACK_2

namespace {

// The stats in the order in which screens list them.
constexpr std::array STAT_ORDER = {StatType::attack, StatType::health, StatType::health_regen, StatType::attack_speed,
    StatType::critical_chance, StatType::critical_damage, StatType::double_shot, StatType::triple_shot, StatType::adv_atk,
    StatType::damage_bonus_enemy};

MoneyService& Money() { return PlayerService::Of<MoneyService>(); }

std::string PercentText(float value) { return UtilityGame::GetValueInPercent(value); }
std::string PlainText(float value) { return engine::Format("{0}", {value}); }

template <class Visit>
void ForEachStatUpgrade(Visit visit) {
    for (int line = 1; line < ENHANCE_STAT_TYPE_COUNT; ++line) visit(static_cast<UpgradeLine>(line));
}

}  // namespace

// ---------------------------------------------------------------- the order of the rows

// Looks up whether the row's stat is unlocked, and whether it has reached its top level.
void StatRowModel::UpdateModel(PlayerStatsService& service) {
    IsUnlock = service.IsUnlockStat(EnhanceStatType);
    IsMax = service.IsMaxLevel(EnhanceStatType);
}

int StatSortOrder::Compare(const StatRowModel& x, const StatRowModel& y) {
    const auto score = [](const StatRowModel& row) {
        const auto place = std::ranges::find(STAT_ORDER, StatHelper::GetParentStatType(row.EnhanceStatType)) - STAT_ORDER.begin();
        return static_cast<int>(row.EnhanceStatType) + (row.IsUnlock ? 50 * (static_cast<int>(place) + 1) : 1000) + (row.IsMax ? 2000 : 0);
    };
    const int a = score(x), b = score(y);
    return a > b ? 1 : a < b ? -1 : 0;
}

// ---------------------------------------------------------------- start and loading

PlayerStatsService::PlayerStatsService() : PlayerServiceOf("player_stats") {}

void PlayerStatsService::Initialize() {
    CreateOrLoadPlayerCollection();
    _heroConfigData = &Player::HeroConfigData::Load();
    _enhanceCostConfig = Player::LoadEnhanceCosts();
    InitializeStats();
    Listen(
        MessageId::hero_change, [this](const Message&) { UpdateCurrentPlayerStats(); }, MessagePriority::HIGHEST);
    Listen(
        MessageId::effect_passive_changed, [this](const Message&) { OnUpdateStats(); }, MessagePriority::HIGHEST);
    UpdatePower();
    SingleBehaviour::Of<TimeUpdateService>().RegisterUpdateRealTime(this);
}

void PlayerStatsService::UpdatePlayerCollection() {
    PlayerServiceOf::UpdatePlayerCollection();
    if (_heroConfigData) InitializeStats();
}

void PlayerStatsService::MendRecord(PlayerStatsCollection& record) {
    RekeyById(record.StatLevels, &PlayerStat::StatType);
    RekeyById(record.EnhanceStats, &PlayerEnhanceStat::Type);
}

void PlayerStatsService::InitializeStats() {
    CheckConvertStatData();
    InitializeFirstLevel();
    StatsEnhance::Values values;
    ForEachStatUpgrade([&](UpgradeLine line) { values[static_cast<size_t>(line)] = GetEnhanceStatValue(line); });
    StatsEnhance::BaseValues base{};
    for (const auto& [stat, value] : _heroConfigData->heroBaseStatMap) base[static_cast<size_t>(stat)] = value;
    _basePlayerStats = StatsEnhance(values, base);
    UpdateCurrentPlayerStats();
}

void PlayerStatsService::CheckConvertStatData() {
    PlayerStatsCollection& record = GetRecord();
    if (record.IsConvertStat) return;
    record.IsConvertStat = true;
    for (const auto& [stat, old] : record.StatLevels)
        for (const Player::EnhanceStatData& part : _heroConfigData->GetEnhanceStatDataList(stat, old.Level))
            GetEnhanceStat(part.EnhanceStatType).Level += part.Level;
    SavePlayerCollection();
}

void PlayerStatsService::InitializeFirstLevel() {
    for (const UpgradeLine line : {UpgradeLine::ATTACK_1, UpgradeLine::HEALTH_1, UpgradeLine::HEALTH_REGEN_1, UpgradeLine::ATTACK_SPEED,
             UpgradeLine::CRITICAL_CHANCE, UpgradeLine::CRITICAL_DAMAGE_1})
        if (GetEnhanceStatLevel(line) <= 0) GetEnhanceStat(line).Level = 1;
}

// ---------------------------------------------------------------- levels and prices

PlayerEnhanceStat& PlayerStatsService::GetEnhanceStat(UpgradeLine line) {
    PlayerEnhanceStat& stat = GetRecord().EnhanceStats[line];
    stat.Type = line;
    return stat;
}

int PlayerStatsService::GetEnhanceStatLevel(UpgradeLine line) {
    const PlayerEnhanceStat* stat = GetRecord().EnhanceStats.Find(line);
    return stat ? stat->Level : 0;
}

const Player::HeroUpgradeStatsCsv& PlayerStatsService::GetHeroUpgradeStatsCsv(UpgradeLine line) const {
    static const Player::HeroUpgradeStatsCsv none;
    const Player::HeroUpgradeStatsCsv* row = _heroConfigData->heroUpgradeStatsMap.Find(line);
    return row ? *row : none;
}

bool PlayerStatsService::IsUnlockStat(UpgradeLine line) {
    const Player::HeroUpgradeStatsCsv& row = GetHeroUpgradeStatsCsv(line);
    return row.enhanceStatTypeUnlock == UpgradeLine::NONE || GetEnhanceStatLevel(row.enhanceStatTypeUnlock) >= row.levelUnlock;
}

bool PlayerStatsService::IsMaxLevel(UpgradeLine line) { return GetEnhanceStatLevel(line) >= GetHeroUpgradeStatsCsv(line).maxLevel; }

EnhanceStatType PlayerStatsService::GetEnhanceStatType(StatType stat) {
    UpgradeLine last = UpgradeLine::NONE;
    for (const Player::EnhanceStatMaxLevelCsv& line : _heroConfigData->GetStatChildCsv(stat).enhanceStatMaxLevelCsv) {
        last = line.enhanceStatType;
        if (GetEnhanceStatLevel(last) < line.maxLevel) break;
    }
    return last;
}

std::vector<EnhanceStatType> PlayerStatsService::GetEnhanceStatTypes(StatType stat) const {
    return _heroConfigData->GetStatChildCsv(stat).GetEnhanceStatTypes();
}

// A line without a price table costs more than a player can ever have.
BigNumber PlayerStatsService::GetCost(UpgradeLine line, int level) const {
    const Player::HeroStatConfigData* table = _enhanceCostConfig[static_cast<size_t>(line)];
    return table ? table->GetCost(level) : BigNumber(UnitType::ZZ, 999);
}

std::span<const StatType> PlayerStatsService::GetStatTypes() { return STAT_ORDER; }

// The level of each stat, summed over its lines. Levels of old saves are included, as they were moved into the lines.
engine::Dictionary<StatType, int> PlayerStatsService::GetStatLevel() {
    engine::Dictionary<StatType, int> levels;
    for (const StatType stat : STAT_ORDER) {
        int level = 0;
        for (const UpgradeLine line : GetEnhanceStatTypes(stat)) level += GetEnhanceStatLevel(line);
        levels[stat] = std::max(1, level);
    }
    return levels;
}

std::vector<StatRowModel*> PlayerStatsService::GetSortedStatRowModels() {
    std::vector<StatRowModel*> rows;
    ForEachStatUpgrade([&](UpgradeLine line) {
        auto& row = _statRowModels[static_cast<size_t>(line)];
        if (row) row->UpdateModel(*this);
        else row = std::make_unique<StatRowModel>(line, IsUnlockStat(line), IsMaxLevel(line));
        rows.push_back(row.get());
    });
    std::ranges::sort(rows, [](const StatRowModel* x, const StatRowModel* y) { return StatSortOrder::Compare(*x, *y) < 0; });
    return rows;
}

// ---------------------------------------------------------------- changes

bool PlayerStatsService::OnStatEnhance(UpgradeLine line, int maxLevel, int levelAdd, int& totalLevelAdd) {
    totalLevelAdd = 0;
    if (IsMaxLevel(line)) return false;

    const int level = GetEnhanceStatLevel(line);
    std::vector<BigNumber> totals{BigNumber()};  // what the first n levels cost together
    for (int next = level; next < GetLevelEnhance(maxLevel, level, levelAdd); ++next) {
        totals.push_back(totals.back() + GetCost(line, next));
        if (!Money().IsHaveEnoughMoney(MoneyType::gold, totals.back())) {
            totals.pop_back();
            break;
        }
    }
    totalLevelAdd = static_cast<int>(totals.size()) - 1;
    const BigNumber& price = totals.back();

    Money().SubMoney(MoneyType::gold, price, SpendSource::none, engine::EnumName(line));
    _totalGoldEnhanceSpend = _totalGoldEnhanceSpend + price;
    GetEnhanceStat(line).Level += totalLevelAdd;
    SavePlayerCollection();
    ModifyBasePlayerStat(line);
    UpdatePower();
    PublishStatEnhanced(line);
    return true;
}

void PlayerStatsService::PublishStatEnhanced(UpgradeLine line) {
    const StatType stat = StatHelper::GetParentStatType(line);
    Pub(this, MessageId::player_stat_enhance_success, PlayerStatEnhanceMessage{line, GetPlayerStat(stat)});
    if (stat == StatType::attack || stat == StatType::adv_atk)  // this may have opened another upgrade line for attack
        for (const UpgradeLine attackLine : GetEnhanceStatTypes(StatType::attack))
            if (const auto& row = _statRowModels[static_cast<size_t>(attackLine)]) row->NotifyUpdate();
    if (IsMaxLevel(line)) Pub(this, MessageId::player_stat_reach_max_level);
}

void PlayerStatsService::UnlockNewEnhanceStat(UpgradeLine line) {
    if (GetRecord().EnhanceStats.Contains(line)) return;
    GetEnhanceStat(line).Level = 1;
    ModifyBasePlayerStat(line);
    SavePlayerCollection();
}

void PlayerStatsService::ModifyBasePlayerStat(UpgradeLine line) {
    _basePlayerStats.SetValue(line, GetEnhanceStatValue(line));
    UpdateCurrentPlayerStats();
}

void PlayerStatsService::UpdateCurrentPlayerStats() { _currentPlayerStats = StatCalculator::CalculateStat(_basePlayerStats); }

void PlayerStatsService::OnUpdateStats() {
    UpdateCurrentPlayerStats();
    Pub(this, MessageId::player_stat_change, true);
    UpdatePower();
    UIService::ShowToastPowerChange(Power);
}

void PlayerStatsService::CheatStatLevel(UpgradeLine line, int level) {
    GetEnhanceStat(line).Level = level;
    SavePlayerCollection();
    ModifyBasePlayerStat(line);
    PublishStatEnhanced(line);
}

// Gold goes on upgrades many times a second, so it is reported as one sum every two minutes.
void PlayerStatsService::UpdateRealTime(float dt) {
    _timerTrackingGoldEnhance += dt;
    if (_timerTrackingGoldEnhance <= StatConstant::TRACKING_ENHANCE_COST_TIME) return;
    _timerTrackingGoldEnhance = 0;
    if (_totalGoldEnhanceSpend.IsEmpty()) return;
    FirebaseResourceTracker::LogSpendResource({MoneyType::gold, _totalGoldEnhanceSpend}, SpendSource::enhance_stat, {});
    _totalGoldEnhanceSpend = BigNumber();
}

// ---------------------------------------------------------------- power and texts

double PlayerStatsService::PowerOf(const Stats& stats) {
    const auto stat = [&stats](StatType type) { return stats.GetStat(type).GetValueInDouble(); };
    const double attack = stat(StatType::attack), health = stat(StatType::health);
    const float normal = StatCalculator::CalculateNormalAttackDamageBuff() + 1;
    const float shots = stats.GetDoubleShot() + 1 + stats.GetTripleShot();
    const float skill = StatCalculator::CalculateAllSkillDamage() + 1;
    const float cooldown = 1 - StatCalculator::CalculateAllSkillCooldownReduction();
    const float pets = StatCalculator::CalculateAllPetDamageBuff() * StatCalculator::CalculatePetAttackSpeedBuff();
    const float boss = StatCalculator::CalculateBossDamagedBuff() + 1;
    // Fights apply the same limit: see PlayerDamageBridge.
    const float hit = 1 - std::min(StatCalculator::CalculateHeroDodgeBuff(0), HeroConstant::HERO_DODGE_MAX);

    const double strength = (stat(StatType::critical_damage) * stats.GetCriticalChance() + 1) *
                            (1.5 * attack * stats.GetAttackSpeed() * normal * shots + 2 * attack * skill / cooldown + pets) *
                            (stat(StatType::damage_bonus_enemy) + 1) * boss;
    const double endurance = health + stat(StatType::health_regen) + health / hit;
    return 0.5 * std::sqrt(strength) * std::sqrt(endurance);
}

double PlayerStatsService::GetPowerGain(UpgradeLine line) {
    StatsEnhance raised = _basePlayerStats;
    raised.SetValue(line, GetHeroUpgradeStatsCsv(line).GetStatValue(GetEnhanceStatLevel(line) + 1));
    return PowerOf(StatCalculator::CalculateStat(raised)) - PowerOf(_currentPlayerStats);
}

bool PlayerStatsService::IsCritical() const {
    return _currentPlayerStats.GetCriticalChance() >= engine::Game::Current().GetRandom().Range(0.0001f, 1.0f);
}

std::string PlayerStatsService::GetValueText(StatType stat) const {
    const BigNumber& value = GetPlayerStat(stat);
    if (std::ranges::find(StatConstant::StatTypeViewByPercent, stat) != StatConstant::StatTypeViewByPercent.end())
        return value.GetValueTextInPercent();
    return value.GetValueTextInNormal(stat == StatType::attack_speed);
}

PlayerStatsService::StatDetails PlayerStatsService::GetOffensiveStatDetails() const {
    using namespace StatCalculator;
    return {
        {"attack", GetValueText(StatType::attack)},
        {"attack_speed", GetValueText(StatType::attack_speed)},
        {"normal_attack_damage", PercentText(CalculateNormalAttackDamageBuff())},
        {"critical_chance", GetValueText(StatType::critical_chance)},
        {"critical_damage", GetValueText(StatType::critical_damage)},
        {"double_shot", GetValueText(StatType::double_shot)},
        {"triple_shot", GetValueText(StatType::triple_shot)},
        {"damage_bonus_enemy", GetValueText(StatType::damage_bonus_enemy)},
        {"damage_on_boss", PercentText(CalculateBossDamagedBuff())},
        {"all_skill_damage", PercentText(CalculateAllSkillDamage())},
        {"all_skill_cooldown_reduction", PercentText(CalculateAllSkillCooldownReduction())},
        {"all_pet_damage", PercentText(CalculateAllPetDamageBuff())},
        {"all_pet_attack_speed", PercentText(CalculatePetAttackSpeedBuff())},
    };
}

PlayerStatsService::StatDetails PlayerStatsService::GetDefensiveStatDetails() const {
    return {{"health", GetValueText(StatType::health)}, {"health_regen", GetValueText(StatType::health_regen)},
        {"evasion", PercentText(StatCalculator::CalculateHeroDodgeBuff(0))}};
}

PlayerStatsService::StatDetails PlayerStatsService::GetUtilityStatDetails() const {
    using namespace StatCalculator;
    return {
        {"move_speed_name", PlainText(CalculatePlayerMoveSpeed(1))},
        {"campaign_gold_earn_name", PercentText(CalculateCampaignGoldEarn())},
        {"hero_exp_gain", PercentText(CalculateHeroExpAcquisition(1))},
        {"attack_range_name", PlainText(CalculateAttackRangeBuff(400))},
        {"key_recharge_speed", PercentText(CalculateKeyReplenish())},
        {"key_limit", PlainText(CalculateKeyLimit(0))},
        {"ore_gain", PercentText(CalculateOreGain())},
        {"alchemy_time_reduction", PercentText(CalculateAlchemyUpdateTime())},
    };
}
