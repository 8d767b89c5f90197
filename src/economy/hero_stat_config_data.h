#pragma once
#include "economy/big_number.h"
#include "economy/stat_type.h"

namespace Player {

struct HeroStatEnhanceCostLevelCsv {
    int32_t level = 0;
    Unit cost;  // the price of the step from `level` to the next one
    DESCRIBE(HeroStatEnhanceCostLevelCsv, level, cost)
};

// The price in gold of each level of one upgrade line. Past the listed levels, each level costs more than the one before by the same factor.
struct HeroStatEnhanceCostCsv {
    float numberUp = 0;     // past the listed levels, each level costs so many times as much as the one before
    Unit lastCostUnit;      // the price of lastLevel, as the table writes it
    int32_t lastLevel = 0;  // the first level past the listed ones; the growth by numberUp begins at its price
    int32_t plusLevel = 0;  // added to the level when a price past the listed levels is computed
    std::vector<HeroStatEnhanceCostLevelCsv> statEnhanceCostLevels;
    std::map<int, BigNumber> costLevelMap;  // statEnhanceCostLevels, by level
    BigNumber lastCost;                     // the price of lastLevel

    void Convert();                      // called after loading: turns the costs in the rows into BigNumbers
    BigNumber GetCost(int level) const;  // the price of the step from `level` to the next one
    DESCRIBE(HeroStatEnhanceCostCsv, numberUp, (lastCostUnit, Columns("last_cost_{0}")), lastLevel, plusLevel, statEnhanceCostLevels)
};

struct HeroStatConfigData {
    std::vector<HeroStatEnhanceCostCsv> statEnhanceCostConfig;  // only the last row is used

    void Convert();                      // called after loading: turns the costs in the rows into BigNumbers
    BigNumber GetCost(int level) const;  // the price of the step from `level` to the next one
    DESCRIBE(HeroStatConfigData, statEnhanceCostConfig)
};

// The price table of each upgrade line. The numbers 1 to 4 tell apart the lines that raise the same stat.
struct HeroAttack1EnhanceCostConfigData : HeroStatConfigData {};
struct HeroAttack2EnhanceCostConfigData : HeroStatConfigData {};
struct HeroAttack3EnhanceCostConfigData : HeroStatConfigData {};
struct HeroAttack4EnhanceCostConfigData : HeroStatConfigData {};
struct HeroHealth1EnhanceCostConfigData : HeroStatConfigData {};
struct HeroHealth2EnhanceCostConfigData : HeroStatConfigData {};
struct HeroHealth3EnhanceCostConfigData : HeroStatConfigData {};
struct HeroHealth4EnhanceCostConfigData : HeroStatConfigData {};
struct HeroHealthRegen1EnhanceCostConfigData : HeroStatConfigData {};
struct HeroHealthRegen2EnhanceCostConfigData : HeroStatConfigData {};
struct HeroHealthRegen3EnhanceCostConfigData : HeroStatConfigData {};
struct HeroHealthRegen4EnhanceCostConfigData : HeroStatConfigData {};
struct HeroCritDamage1EnhanceCostConfigData : HeroStatConfigData {};
struct HeroCritDamage2EnhanceCostConfigData : HeroStatConfigData {};
struct HeroCritDamage3EnhanceCostConfigData : HeroStatConfigData {};
struct HeroCritDamage4EnhanceCostConfigData : HeroStatConfigData {};
struct HeroAttackSpeedStatConfigData : HeroStatConfigData {};
struct HeroCritChanceStatConfigData : HeroStatConfigData {};
struct HeroDoubleShotStatConfigData : HeroStatConfigData {};
struct HeroTripleShotStatConfigData : HeroStatConfigData {};
struct HeroAdvAttackStatConfigData : HeroStatConfigData {};         // prices of the attack bonus
struct HeroDamageBonusEnemyStatConfigData : HeroStatConfigData {};  // prices of more damage to foes other than bosses

// The price table of each upgrade line; null for NONE and for a table that cannot be read.
std::array<const HeroStatConfigData*, ENHANCE_STAT_TYPE_COUNT> LoadEnhanceCosts();
void PreloadEnhanceCosts();  // adds these tables to those that are loaded at the start of the game

}  // namespace Player
