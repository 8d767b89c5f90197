#include "growth/boosters/booster_config_data.h"

#include <algorithm>

EffectData BoosterBuffConfigCsv::ToEffectData(int level) const {
    return {effectType, effectValue + enhanceEffectValue * static_cast<float>(level - 1), effectCalculation, effectTarget,
        EffectConstant::DURATION_ENDLESS, 0, effectTargetId};
}

// The value of a level. Each level past the last row adds `numberUp`.
template <class Unit, class Number>
static Number ValueAtLevel(const std::vector<Unit>& units, Number Unit::*figure, Number numberUp, int level) {
    if (level < 1 || units.empty()) return 0;
    const int last = static_cast<int>(units.size());
    return level <= last ? units[static_cast<size_t>(level - 1)].*figure
                         : units.back().*figure + numberUp * static_cast<Number>(level - last);
}

float BoosterVipEffectDataCsv::GetValue(int level) const {
    return ValueAtLevel(boosterVipEffectDataUnits, &BoosterVipEffectDataUnit::effectValue, numberUp, level);
}

EffectData BoosterVipEffectDataCsv::GetEffectData(int level) const {
    return {EffectType::stat_change, GetValue(level), calculationType, EffectTarget::hero, EffectConstant::DURATION_ENDLESS, 0,
        static_cast<int>(statType)};
}

namespace Booster {

const BoosterBuffConfigCsv* BoosterConfigData::Find(int id) const {
    const auto row = std::ranges::find(buffs, id, &BoosterBuffConfigCsv::id);
    return row == buffs.end() ? nullptr : &*row;
}

int BoosterVipConfigData::GetNumberAdsRequired(int level) const {
    return ValueAtLevel(adsRequired, &BoosterVipAdsRequiredUnit::adsRequired, numberUp, level);
}

}  // namespace Booster
