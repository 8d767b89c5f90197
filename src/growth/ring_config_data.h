#pragma once
#include <map>

#include "economy/effect_data.h"
#include "foundation/rarity_enum.h"

// A stat that a worn ring raises.
struct RingEquippedConfigCsv {
    StatType statType = StatType::none;
    float baseValue = 0, enhanceValue = 0;  // at level 1, and for each level or star more

    EffectData GetEquippedEffect(int totalLevel) const;  // totalLevel: level and stars added up
    DESCRIBE(RingEquippedConfigCsv, statType, baseValue, enhanceValue)
};

// A skill that a ring has besides its stats. The id also selects the ring's name and picture.
struct RingSkillEffectCsv {
    int32_t ringSkillId = 0;
    float skillBaseValue = 0, skillEnhanceValue = 0;  // the skill's value at level 1, and what each further level adds
    EffectType effectType = EffectType::stat_change;
    CalculationType effectCalculation = CalculationType::multiply_add;
    int32_t effectTargetId = 0;  // its meaning depends on effectType: see EffectType

    EffectData GetRingSkillEffect(int ringLevel) const;
    DESCRIBE(RingSkillEffectCsv, ringSkillId, skillBaseValue, skillEnhanceValue, effectType, effectCalculation, effectTargetId)
};

// The skills of one rarity, from which a ring gets one at random.
struct RingSkillRarityConfigCsv {
    RarityEnum rarity = RarityEnum::common;
    std::vector<RingSkillEffectCsv> ringSkillEffects;
    DESCRIBE(RingSkillRarityConfigCsv, rarity, ringSkillEffects)
};

struct RingCostDetailCsv {
    int32_t ringStar = 0, enhanceCost = 0, dismantleReward = 0;  // enhanceCost and dismantleReward: ring dust
    DESCRIBE(RingCostDetailCsv, ringStar, enhanceCost, dismantleReward)
};

namespace Ring {
struct RingConfigData {
    std::vector<RingEquippedConfigCsv> equipped;
    std::vector<RingSkillRarityConfigCsv> skills;
    std::vector<RingCostDetailCsv> costs;  // the dust for the next star and from dismantling: a row for each star, from 0 on
    float numberUpEnhanceCost = 0, numberUpDismantleReward = 0;  // added for each star past the last row

    std::vector<EffectData> GetEquippedStats(int totalLevel) const;  // a worn ring's bonuses; totalLevel: its level plus its stars
    float GetEquippedStat(StatType statType, int totalLevel) const;  // the worn ring's bonus to this stat; 0 if it has none
    int GetRingSkillId(RarityEnum rarity) const;                     // a random one of that rarity
    bool TryGetRingSkillEffectData(RarityEnum rarity, int ringSkillId, int level, EffectData& effect) const;
    BigNumber GetRingEnhanceCost(int ringStar) const;      // the cost of reaching this star
    BigNumber GetRingDismantleReturn(int ringStar) const;  // the dust that dismantling a ring with so many stars pays
    DESCRIBE(RingConfigData, equipped, skills, costs, numberUpEnhanceCost, numberUpDismantleReward)

private:
    const RingSkillRarityConfigCsv* SkillsOf(RarityEnum rarity) const;  // the row of the highest rarity if this one has none
    // The cell `amount` of the row for this star. Past the last row it grows by `numberUp` with each star.
    BigNumber GetAmountAtStar(int ringStar, int32_t RingCostDetailCsv::*amount, float numberUp) const;
};
}  // namespace Ring
using Ring::RingConfigData;
