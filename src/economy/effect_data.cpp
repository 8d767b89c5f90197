#include "economy/effect_data.h"

#include <algorithm>

using enum CalculationType;

EffectSums::EffectSums(std::span<const EffectData> effects) {
    for (const EffectData& effect : effects) Add(effect.effectCalculation, effect.effectValue);
}

void EffectSums::Add(CalculationType calculation, float value) {
    const auto index = static_cast<size_t>(calculation);
    if (index >= _sums.size()) return;
    _sums[index] += value;
    _present |= 1u << index;
}

BigNumber EffectHelper::CalculateEffectValue(const BigNumber& base, const EffectSums& sums) {
    BigNumber value = base;
    if (sums.Has(add)) value = value + BigNumber(UnitType::normal, sums[add]);
    if (sums.Has(sub)) value = value - BigNumber(UnitType::normal, sums[sub]);
    if (sums.Has(multiply_percent)) value = value * sums[multiply_percent];
    if (sums.Has(multiply_add)) value = value + value * sums[multiply_add];
    if (sums.Has(multiply_sub)) value = value - value * sums[multiply_sub];
    return value;
}

float EffectHelper::CalculateEffectValue(float base, const EffectSums& sums) {
    float value = base;
    if (sums.Has(add)) value += sums[add];
    if (sums.Has(sub)) value -= sums[sub];
    if (sums.Has(multiply_percent)) value *= sums[multiply_percent];
    if (sums.Has(multiply_add)) value += value * sums[multiply_add];
    if (sums.Has(multiply_sub)) value = std::max(value - value * sums[multiply_sub], 0.0f);
    return value;
}

Stats EffectHelper::GetStatChangeFromEffects(std::span<const EffectData> effects, const Stats& baseStats) {
    Stats stats = baseStats;
    std::array<EffectSums, STAT_TYPE_COUNT> sums;
    std::vector<StatType> changed;
    for (const EffectData& effect : effects) {
        const auto index = static_cast<size_t>(effect.effectTargetId);
        if (index >= sums.size()) continue;
        const auto stat = static_cast<StatType>(index);
        if (std::ranges::find(changed, stat) == changed.end()) changed.push_back(stat);
        sums[index].Add(effect.effectCalculation, effect.effectValue);
    }
    for (const StatType stat : changed)
        stats.ReplaceStat(stat, CalculateEffectValue(stats.GetStat(stat), sums[static_cast<size_t>(stat)]));
    return stats;
}
