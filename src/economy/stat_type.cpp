#include "economy/stat_type.h"

using enum StatType;

StatType StatHelper::GetParentStatType(EnhanceStatType line) {
    static constexpr std::array<StatType, ENHANCE_STAT_TYPE_COUNT> PARENTS = {
        none, attack, health, health_regen, attack_speed, critical_chance, critical_damage, double_shot, triple_shot, adv_atk,
        damage_bonus_enemy, attack, health, health_regen, critical_damage,  // from ATTACK_2 on: the second upgrade lines of these stats
        attack, health, health_regen, critical_damage,                      // the third upgrade lines of these four stats
        attack, health, health_regen, critical_damage,                      // the fourth upgrade lines of these four stats
    };
    const auto index = static_cast<size_t>(line);
    return index < PARENTS.size() ? PARENTS[index] : none;
}
