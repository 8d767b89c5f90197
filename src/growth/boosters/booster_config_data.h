#pragma once
#include "economy/effect_data.h"

ENUM(BoosterType, gold = 1, attack = 2, skill_cool_down = 3)

struct BoosterBuffConfigCsv {
    int32_t id = 0;    // a BoosterType
    std::string name;  // localization key of the booster's title
    EffectType effectType = EffectType::stat_change;
    float effectValue = 0, enhanceEffectValue = 0;  // at level 1, and for each level more
    CalculationType effectCalculation = CalculationType::multiply_add;
    EffectTarget effectTarget = EffectTarget::hero;
    int32_t effectTargetId = 0;  // its meaning depends on effectType: see EffectType

    EffectData ToEffectData(int level) const;
    DESCRIBE(BoosterBuffConfigCsv, id, name, effectType, effectValue, enhanceEffectValue, effectCalculation, effectTarget, effectTargetId)
};

// How many ads the player must have watched in all to reach a VIP level.
struct BoosterVipAdsRequiredUnit {
    int32_t level = 0, adsRequired = 0;
    DESCRIBE(BoosterVipAdsRequiredUnit, level, adsRequired)
};

// The bonus at one VIP level.
struct BoosterVipEffectDataUnit {
    int32_t level = 0;
    float effectValue = 0;
    DESCRIBE(BoosterVipEffectDataUnit, level, effectValue)
};

// A bonus that grows with the VIP level.
struct BoosterVipEffectDataCsv {
    float numberUp = 0;  // what each level past the last row adds to the bonus
    StatType statType = StatType::attack;
    ::CalculationType calculationType = ::CalculationType::multiply_add;
    std::vector<BoosterVipEffectDataUnit> boosterVipEffectDataUnits;

    float GetValue(int level) const;  // the size of the bonus at this VIP level
    EffectData GetEffectData(int level) const;
    DESCRIBE(BoosterVipEffectDataCsv, numberUp, statType, calculationType, boosterVipEffectDataUnits)
};

namespace Booster {

struct BoosterConfigData {
    std::vector<BoosterBuffConfigCsv> buffs;
    int32_t maxLevel = 0;  // the level at which a booster's card says "max"
    int64_t duration = 0;  // seconds of play for which a booster runs

    const BoosterBuffConfigCsv* Find(int id) const;
    DESCRIBE(BoosterConfigData, buffs, maxLevel, duration)
};

// The VIP levels, which rise with the number of ads that the player has watched, and the bonuses that they bring.
struct BoosterVipConfigData {
    std::vector<BoosterVipAdsRequiredUnit> adsRequired;  // the total number of watched ads that each level needs
    std::vector<BoosterVipEffectDataCsv> effects;
    int32_t numberUp = 0;  // each level past the last row needs this many more ads than the one before

    int GetNumberAdsRequired(int level) const;  // ads watched in total until the level is reached
    DESCRIBE(BoosterVipConfigData, adsRequired, effects, numberUp)
};

}  // namespace Booster
