#include "heroes/collectible/collectible_config.h"

int CollectibleConfig::GetFragmentRequireOfLevel(const std::map<int32_t, CollectibleLevelCsv>& levels, int level) {
    if (levels.empty()) return 0;
    if (const auto row = levels.find(level); row != levels.end()) return row->second.fragmentRequire;
    return (level < levels.rbegin()->first ? levels.begin()->second : levels.rbegin()->second).fragmentRequire;
}

EffectData CollectibleConfig::LastingEffect(StatType stat, float value, CalculationType calculation) {
    return {
        EffectType::stat_change, value, calculation, EffectTarget::hero, EffectConstant::DURATION_ENDLESS, 0, static_cast<int32_t>(stat)};
}

Stats CollectibleConfig::ToStats(std::span<const EffectData> effects) {
    Stats stats;
    for (const EffectData& effect : effects)
        stats.ReplaceStat(static_cast<StatType>(effect.effectTargetId), BigNumber(UnitType::normal, effect.effectValue));
    return stats;
}

void CollectibleConfig::AddStats(Stats& total, const Stats& more) {
    for (const StatType stat : more.GetStatTypes()) total.AddStat(stat, more.GetStat(stat));
}
