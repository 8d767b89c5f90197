#pragma once

#include <array>
#include <cstdint>
#include <span>

// What a fighter is good at. Attack, health and regeneration grow without bound; the rest are small factors and
// fractions that never leave the normal unit.
enum class StatType : int32_t {
    none = 0,
    attack_speed = 1,
    health = 2,
    health_regen = 3,
    attack = 4,
    critical_chance = 5,
    critical_damage = 6,
    double_shot = 7,
    triple_shot = 8,
    adv_atk = 9,
    damage_bonus_enemy = 10,
};
inline constexpr int STAT_TYPE_COUNT = 11;

// The lines of the home screen on which gold buys levels. Four of the stats have four lines, one after the other.
enum class EnhanceStatType : int32_t {
    NONE = 0,
    ATTACK_1 = 1,
    HEALTH_1 = 2,
    HEALTH_REGEN_1 = 3,
    ATTACK_SPEED = 4,
    CRITICAL_CHANCE = 5,
    CRITICAL_DAMAGE_1 = 6,
    DOUBLE_SHOT = 7,
    TRIPLE_SHOT = 8,
    ADVANCE_ATK = 9,
    DAMAGE_ON_CREEP = 10,
    ATTACK_2 = 11,
    HEALTH_2 = 12,
    HEALTH_REGEN_2 = 13,
    CRITICAL_DAMAGE_2 = 14,
    ATTACK_3 = 15,
    HEALTH_3 = 16,
    HEALTH_REGEN_3 = 17,
    CRITICAL_DAMAGE_3 = 18,
    ATTACK_4 = 19,
    HEALTH_4 = 20,
    HEALTH_REGEN_4 = 21,
    CRITICAL_DAMAGE_4 = 22,
};
inline constexpr int ENHANCE_STAT_TYPE_COUNT = 23;

namespace StatHelper {
StatType GetParentStatType(EnhanceStatType line);
}

namespace StatConstant {
inline constexpr double TRACKING_ENHANCE_COST_TIME = 120.0;
inline constexpr int NUMBER_DOUBLE_SHOOT = 2;
inline constexpr int NUMBER_TRIPLE_SHOOT = 3;
inline constexpr int REQUIRE_ADV_ATK_LEVEL = 150;
inline constexpr int REQUIRE_TRIPLE_SHOT_LEVEL = 350;
inline constexpr std::array StatTypeViewByPercent = {StatType::critical_chance, StatType::double_shot, StatType::triple_shot,
                                                     StatType::critical_damage, StatType::adv_atk, StatType::damage_bonus_enemy};
inline constexpr std::array StatTypeAddByPercent = {StatType::attack, StatType::health};
}  // namespace StatConstant
