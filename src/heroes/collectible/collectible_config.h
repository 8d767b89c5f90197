#pragma once
// What the tables of weapons, armour, skills and pets have in common: the price of each level in copies, the rarity of each thing and
// the lasting bonuses that it gives, which grow with its level.
#include <map>
#include <span>

#include "economy/effect_data.h"
#include "foundation/rarity_enum.h"

// A row of the price table: the copies needed to reach `level` from the level before.
struct CollectibleLevelCsv {
    int32_t level = 0;
    int32_t fragmentRequire = 0;
    DESCRIBE(CollectibleLevelCsv, level, fragmentRequire)
};

// A bonus that the hero gets as long as the player owns the thing.
struct OwnedEffectStatCsv {
    StatType statType = StatType::none;
    float ownedEffectBaseValue = 0;
    float ownedEffectEnhanceValue = 0;  // for each level above the first
    CalculationType calculationType = CalculationType::none;
    DESCRIBE(OwnedEffectStatCsv, statType, ownedEffectBaseValue, ownedEffectEnhanceValue, calculationType)
};

namespace CollectibleConfig {

// The copies that a level costs. A level missing in the table costs as much as the first row; one past the end, as much as the last row.
int GetFragmentRequireOfLevel(const std::map<int32_t, CollectibleLevelCsv>& levels, int level);

// A bonus that is `base` at level 1, and grows by `enhance` with each further level.
inline float ValueOfLevel(float base, float enhance, int level) {
    return level < 2 ? base : base + enhance * static_cast<float>(level - 1);
}

// Makes an effect that changes a stat of the hero without an end.
EffectData LastingEffect(StatType stat, float value, CalculationType calculation);

template <class Lines>
std::vector<EffectData> GetOwnedEffect(const Lines& statDetails, int level) {
    std::vector<EffectData> effects;
    for (const OwnedEffectStatCsv& line : statDetails)
        effects.push_back(LastingEffect(
            line.statType, ValueOfLevel(line.ownedEffectBaseValue, line.ownedEffectEnhanceValue, level), line.calculationType));
    return effects;
}

// The bonuses as Stats, which pages write as "Attack +15%".
Stats ToStats(std::span<const EffectData> effects);
void AddStats(Stats& total, const Stats& more);

// The ids of each rarity, in the order of the table.
template <class Rows>
std::map<RarityEnum, std::vector<int>> GetRarityData(const Rows& rowsById) {
    std::map<RarityEnum, std::vector<int>> ids;
    for (const auto& [id, row] : rowsById) ids[row.rarity].push_back(id);
    return ids;
}

template <class Rows>
std::vector<int> GetIds(const Rows& rowsById) {
    std::vector<int> ids;
    for (const auto& [id, row] : rowsById) ids.push_back(id);
    return ids;
}

}  // namespace CollectibleConfig
