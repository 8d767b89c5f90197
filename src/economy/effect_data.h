#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "economy/stats.h"

// What a bonus changes. What effectTargetId means is said behind each; where nothing is said it is not read.
enum class EffectType : int32_t {
    stat_change = 0,       // a StatType
    base_stat_change = 1,  // a StatType
    pet_stat_change = 2,   // a StatType
    cooldown_all_skills = 3,
    regen_health = 4,
    move_speed = 5,
    attack_range = 6,
    campaign_gold_earn = 7,
    hero_dodge = 8,
    boss_battle_time = 9,
    hero_exp_acquisition = 10,
    all_skill_change_attack = 11,
    boss_damaged_change = 12,
    mini_game_key_replenish = 13,
    mini_game_key_limit = 14,
    ore_obtain_amount = 15,
    research_speed = 16,
    ring_rarity_up = 17,
    all_skills_cooldown_change = 18,
    skill_damage_change = 19,           // a skill
    cooldown_longest_skill = 20,        // a skill that is passed over
    use_skill = 21,                     // a skill
    pet_type_attack_speed_change = 22,  // a PetType
    use_skill_type = 23,                // a rarity
    pet_type_attack_change = 24,        // a PetType
    normal_attack_damage_buff = 25,
};

enum class EffectTarget : int32_t {
    self = 0,
    hero = 1,
    enemy = 2,
    other = 3,
};

// How a value v changes a base b.
enum class CalculationType : int32_t {
    none = 0,              // b
    add = 1,               // b + v
    sub = 2,               // b - v
    multiply_percent = 3,  // b * v
    multiply_add = 4,      // b + b * v
    multiply_sub = 5,      // b - b * v
};

// The features whose lasting bonuses the player carries.
enum class EffectSource : int32_t {
    WEAPON = 0,
    SKILL = 1,
    PET = 2,
    COLLECTION = 3,
    RELIC = 4,
    ALCHEMY = 5,
    HERO = 6,
    MASTERY = 7,
    ASCENSION = 8,
    TRAIT = 9,
    TRAIT_SYNERGY = 10,
    BLESSING = 11,
    AD_VIP = 12,
    RING = 13,
    ZODIAC_LEVEL = 14,
    ZODIAC = 15,
    ADVANCE_ATTACK = 16,
    ARTIFACT = 17,
};
inline constexpr int EFFECT_SOURCE_COUNT = 18;

namespace EffectConstant {
inline constexpr float DURATION_ENDLESS = -1.0f;
}

// One bonus: +5 % attack for the hero, for ever.
struct EffectData {
    EffectType effectType = EffectType::stat_change;
    EffectTarget effectTarget = EffectTarget::self;
    float effectValue = 0;  // 0.05 is 5 %
    CalculationType effectCalculation = CalculationType::none;
    float effectDuration = 0;  // in seconds
    float effectInterval = 0;  // in seconds; 0 never repeats
    int32_t effectTargetId = 0;

    EffectData() = default;
    EffectData(EffectType type, float value, CalculationType calculation, EffectTarget target, float duration, float interval, int32_t targetId)
        : effectType(type), effectTarget(target), effectValue(value), effectCalculation(calculation),
          effectDuration(duration), effectInterval(interval), effectTargetId(targetId) {}
    friend bool operator==(const EffectData&, const EffectData&) = default;

    std::string GetDescription() const;
    std::string GetEffectName() const;
};

// The values of several bonuses, summed by how they are to be applied: two of +10 % give +20 %, not +21 %.
class EffectSums {
public:
    EffectSums() = default;
    EffectSums(CalculationType calculation, float value) { Add(calculation, value); }
    explicit EffectSums(std::span<const EffectData> effects);

    void Add(CalculationType calculation, float value);
    bool Has(CalculationType calculation) const { return _present >> static_cast<int>(calculation) & 1; }
    float operator[](CalculationType calculation) const { return _sums[static_cast<size_t>(calculation)]; }

private:
    std::array<float, 6> _sums{};
    uint32_t _present = 0;
};

namespace EffectHelper {
BigNumber CalculateEffectValue(const BigNumber& base, const EffectSums& sums);
float CalculateEffectValue(float base, const EffectSums& sums);
// The same for one bonus or a list of them, on a BigNumber or a float.
template <class Number>
Number CalculateEffectValue(const Number& base, const EffectData& effect) {
    return CalculateEffectValue(base, EffectSums(effect.effectCalculation, effect.effectValue));
}
template <class Number>
Number CalculateEffectValue(const Number& base, std::span<const EffectData> effects) {
    return CalculateEffectValue(base, EffectSums(effects));
}
template <class Number>
Number CalculateEffectValue(const Number& base, CalculationType calculation, float value) {
    return CalculateEffectValue(base, EffectSums(calculation, value));
}

// The base stats with stat changes applied, each to the stat it names.
Stats GetStatChangeFromEffects(std::span<const EffectData> effects, const Stats& baseStats);
}  // namespace EffectHelper
