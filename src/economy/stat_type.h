#pragma once
#include <array>

#include "engine/describe.h"

// The stats of a fighter. Attack, health and regeneration grow without bound. The rest are small factors and fractions that always fit into
// UnitType::normal.
ENUM(StatType, none, attack_speed, health, health_regen, attack, critical_chance, critical_damage, double_shot, triple_shot, adv_atk,
    damage_bonus_enemy)
inline constexpr int STAT_TYPE_COUNT = 11;

// The upgrade lines of the home screen, whose levels the player buys with gold. Four of the stats have four lines, one after the other.
ENUM(EnhanceStatType, NONE, ATTACK_1, HEALTH_1, HEALTH_REGEN_1, ATTACK_SPEED, CRITICAL_CHANCE, CRITICAL_DAMAGE_1, DOUBLE_SHOT, TRIPLE_SHOT,
    ADVANCE_ATK, DAMAGE_ON_CREEP, ATTACK_2, HEALTH_2, HEALTH_REGEN_2, CRITICAL_DAMAGE_2, ATTACK_3, HEALTH_3, HEALTH_REGEN_3,
    CRITICAL_DAMAGE_3, ATTACK_4, HEALTH_4, HEALTH_REGEN_4, CRITICAL_DAMAGE_4)
inline constexpr int ENHANCE_STAT_TYPE_COUNT = 23;

namespace StatHelper {
StatType GetParentStatType(EnhanceStatType line);  // the stat that this line of upgrades raises
}

namespace StatConstant {
inline constexpr double TRACKING_ENHANCE_COST_TIME = 120.0;  // seconds between two reports of the gold that was spent on stats
inline constexpr int NUMBER_DOUBLE_SHOOT = 2;                // bullets of a double shot
inline constexpr int NUMBER_TRIPLE_SHOOT = 3;                // bullets of a triple shot
inline constexpr int REQUIRE_ADV_ATK_LEVEL = 150;            // the level of CRITICAL_CHANCE that opens ADVANCE_ATK
inline constexpr int REQUIRE_TRIPLE_SHOT_LEVEL = 350;        // the level of DOUBLE_SHOT that opens TRIPLE_SHOT
inline constexpr std::array StatTypeViewByPercent = {StatType::critical_chance, StatType::double_shot, StatType::triple_shot,
    StatType::critical_damage, StatType::adv_atk, StatType::damage_bonus_enemy};
inline constexpr std::array StatTypeAddByPercent = {StatType::attack, StatType::health};  // stats to which bonuses add a percentage
}  // namespace StatConstant
