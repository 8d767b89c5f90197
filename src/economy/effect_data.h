#pragma once
#include <array>
#include <span>
#include <string>
#include <vector>

#include "economy/stats.h"

// What a bonus changes. Types without a comment do not use effectTargetId.
ENUM(EffectType, stat_change, base_stat_change, pet_stat_change,  // effectTargetId is a StatType
    cooldown_all_skills, regen_health, move_speed, attack_range, campaign_gold_earn, hero_dodge, boss_battle_time, hero_exp_acquisition,
    all_skill_change_attack, boss_damaged_change, mini_game_key_replenish, mini_game_key_limit, ore_obtain_amount, research_speed,
    ring_rarity_up, all_skills_cooldown_change,
    skill_damage_change,           // effectTargetId is a skill
    cooldown_longest_skill,        // effectTargetId is a skill whose cooldown is not shortened
    use_skill,                     // effectTargetId is a skill
    pet_type_attack_speed_change,  // effectTargetId is a PetType
    use_skill_type,                // effectTargetId is a rarity
    pet_type_attack_change,        // effectTargetId is a PetType
    normal_attack_damage_buff)

ENUM(EffectTarget, self, hero, enemy, other)

// How the value of a bonus changes the base value.
ENUM(CalculationType, none,
    add,               // base + value
    sub,               // base - value
    multiply_percent,  // base * value
    multiply_add,      // base + base * value
    multiply_sub)      // base - base * value

// The features whose lasting bonuses the player carries.
ENUM(EffectSource, WEAPON, SKILL, PET, COLLECTION, RELIC, ALCHEMY, HERO, MASTERY, ASCENSION, TRAIT, TRAIT_SYNERGY, BLESSING, AD_VIP, RING,
    ZODIAC_LEVEL, ZODIAC, ADVANCE_ATTACK, ARTIFACT)
inline constexpr int EFFECT_SOURCE_COUNT = 18;

namespace EffectConstant {
inline constexpr float DURATION_ENDLESS = -1.0f;
}

// One bonus, such as +5 % attack for the hero, for ever.
struct EffectData {
    EffectType effectType = EffectType::stat_change;
    EffectTarget effectTarget = EffectTarget::self;
    float effectValue = 0;  // 0.05 is 5 %
    CalculationType effectCalculation = CalculationType::none;
    float effectDuration = 0;  // in seconds
    float effectInterval = 0;  // in seconds; 0 never repeats
    int32_t effectTargetId = 0;

    EffectData() = default;
    EffectData(
        EffectType type, float value, CalculationType calculation, EffectTarget target, float duration, float interval, int32_t targetId)
        : effectType(type),
          effectTarget(target),
          effectValue(value),
          effectCalculation(calculation),
          effectDuration(duration),
          effectInterval(interval),
          effectTargetId(targetId) {}
    friend bool operator==(const EffectData&, const EffectData&) = default;

    std::string GetDescription() const;  // "Attack increases by 5%", in the player's language
    std::string GetEffectName() const;   // "stat_change_attack", for those who watch play tests
};

// A bonus that is part of a saved thing, such as a line of a ring.
struct EffectDataSave {
    ::EffectType EffectType = ::EffectType::stat_change;
    ::EffectTarget EffectTarget = ::EffectTarget::self;
    CalculationType EffectCalculation = CalculationType::none;
    int32_t EffectTargetId = 0;  // its meaning depends on EffectType
    float EffectValue = 0;
    float EffectDuration = 0;  // in seconds; EffectConstant::DURATION_ENDLESS: for ever
    float EffectInterval = 0;

    void InitData(const EffectData& effect);
    EffectData ToEffectData() const;
    int64_t GetKey() const;        // the same for two bonuses that change the same thing
    EffectDataSave Clone() const;  // without duration and interval

    DESCRIBE(EffectDataSave, (EffectType, Key("effect_type")), (EffectTarget, Key("effect_target")),
        (EffectCalculation, Key("effect_calculation")), (EffectTargetId, Key("effect_target_id")), (EffectValue, Key("effect_value")),
        (EffectDuration, Key("effect_duration")), (EffectInterval, Key("effect_interval")))
};

// The values of several bonuses, summed by how they are to be applied: two of +10 % give +20 %, not +21 %.
class EffectSums {
public:
    EffectSums() = default;
    EffectSums(CalculationType calculation, float value) { Add(calculation, value); }
    explicit EffectSums(std::span<const EffectData> effects);

    void Add(CalculationType calculation, float value);
    void Remove(CalculationType calculation, float value);  // a sum that is 0 again counts as never added
    bool IsEmpty() const { return _presentMask == 0; }
    bool Has(CalculationType calculation) const { return _presentMask >> static_cast<int>(calculation) & 1; }
    float operator[](CalculationType calculation) const { return _sums[static_cast<size_t>(calculation)]; }

private:
    std::array<float, 6> _sums{};  // by CalculationType
    uint32_t _presentMask = 0;     // one bit for each CalculationType that has a sum
};

namespace EffectHelper {
BigNumber CalculateEffectValue(const BigNumber& base, const EffectSums& sums);
float CalculateEffectValue(float base, const EffectSums& sums);
// Applies one bonus, or a list of them, to a BigNumber or a float.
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

// Bonuses that change the same thing become one with the sum of their values.
std::vector<EffectDataSave> CombineEffects(std::span<const EffectDataSave> effects);
// The base stats with stat changes applied, each to the stat it names.
Stats GetStatChangeFromEffects(std::span<const EffectData> effects, const Stats& baseStats);
}  // namespace EffectHelper
