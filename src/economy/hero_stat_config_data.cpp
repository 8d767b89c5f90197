#include "economy/hero_stat_config_data.h"

#include "economy/row_of_level.h"
#include "foundation/load_resource_service.h"
#include "foundation/singleton.h"

namespace Player {

void HeroStatEnhanceCostCsv::Convert() {
    for (const HeroStatEnhanceCostLevelCsv& row : statEnhanceCostLevels)
        costLevelMap.emplace(row.level, BigNumber(std::span(&row.cost, 1)));
    lastCost = BigNumber(std::span(&lastCostUnit, 1));
}

BigNumber HeroStatEnhanceCostCsv::GetCost(int level) const {
    return RowOfLevel(costLevelMap, level, [&](auto&&...) { return AmountAfterLevels(lastCost, numberUp, level + plusLevel - lastLevel); });
}

void HeroStatConfigData::Convert() {
    for (HeroStatEnhanceCostCsv& row : statEnhanceCostConfig) row.Convert();
}

BigNumber HeroStatConfigData::GetCost(int level) const {
    return statEnhanceCostConfig.empty() ? BigNumber() : statEnhanceCostConfig.back().GetCost(level);
}

namespace {

// How the table with the upgrade prices of one stat is loaded.
struct EnhanceCostTable {
    EnhanceStatType line;
    const HeroStatConfigData* (*load)();
    void (*preload)();
};

template <class Data>
constexpr EnhanceCostTable Table(EnhanceStatType line) {
    return {line, []() -> const HeroStatConfigData* { return Singleton::Of<LoadResourceService>().LoadCsv<Data>(); },
        [] { Singleton::Of<LoadResourceService>().AddTableToPreload<Data>(); }};
}

using enum EnhanceStatType;
constexpr EnhanceCostTable TABLES[] = {
    Table<HeroAttack1EnhanceCostConfigData>(ATTACK_1),
    Table<HeroAttack2EnhanceCostConfigData>(ATTACK_2),
    Table<HeroAttack3EnhanceCostConfigData>(ATTACK_3),
    Table<HeroAttack4EnhanceCostConfigData>(ATTACK_4),
    Table<HeroHealth1EnhanceCostConfigData>(HEALTH_1),
    Table<HeroHealth2EnhanceCostConfigData>(HEALTH_2),
    Table<HeroHealth3EnhanceCostConfigData>(HEALTH_3),
    Table<HeroHealth4EnhanceCostConfigData>(HEALTH_4),
    Table<HeroHealthRegen1EnhanceCostConfigData>(HEALTH_REGEN_1),
    Table<HeroHealthRegen2EnhanceCostConfigData>(HEALTH_REGEN_2),
    Table<HeroHealthRegen3EnhanceCostConfigData>(HEALTH_REGEN_3),
    Table<HeroHealthRegen4EnhanceCostConfigData>(HEALTH_REGEN_4),
    Table<HeroCritDamage1EnhanceCostConfigData>(CRITICAL_DAMAGE_1),
    Table<HeroCritDamage2EnhanceCostConfigData>(CRITICAL_DAMAGE_2),
    Table<HeroCritDamage3EnhanceCostConfigData>(CRITICAL_DAMAGE_3),
    Table<HeroCritDamage4EnhanceCostConfigData>(CRITICAL_DAMAGE_4),
    Table<HeroAttackSpeedStatConfigData>(ATTACK_SPEED),
    Table<HeroCritChanceStatConfigData>(CRITICAL_CHANCE),
    Table<HeroDoubleShotStatConfigData>(DOUBLE_SHOT),
    Table<HeroTripleShotStatConfigData>(TRIPLE_SHOT),
    Table<HeroAdvAttackStatConfigData>(ADVANCE_ATK),
    Table<HeroDamageBonusEnemyStatConfigData>(DAMAGE_ON_CREEP),
};

}  // namespace

std::array<const HeroStatConfigData*, ENHANCE_STAT_TYPE_COUNT> LoadEnhanceCosts() {
    std::array<const HeroStatConfigData*, ENHANCE_STAT_TYPE_COUNT> costs{};
    for (const EnhanceCostTable& table : TABLES) costs[static_cast<size_t>(table.line)] = table.load();
    return costs;
}

void PreloadEnhanceCosts() {
    for (const EnhanceCostTable& table : TABLES) table.preload();
}

}  // namespace Player
