#include "growth/zodiac/zodiac_config_data.h"

#include <algorithm>

std::vector<EffectData> ZodiacLevelCsv::GetEffectData() const {
    const auto raise = [](StatType stat, float value) {
        return EffectData(EffectType::stat_change, value, CalculationType::multiply_add, EffectTarget::hero,
            EffectConstant::DURATION_ENDLESS, 0, static_cast<int>(stat));
    };
    return {raise(StatType::attack, attackBuff), raise(StatType::health, hpBuff)};
}

EffectData ZodiacStarBuffCsv::GetEffectData(int level) const {
    const float value = level > 0 ? effectValue + enhanceEffectValue * static_cast<float>(level - 1) : 0;
    return {effectType, value, effectCalculation, effectTarget, EffectConstant::DURATION_ENDLESS, 0, effectTargetId};
}

namespace Zodiac {

template <class Row, class Member, class Key>
static const Row* Find(const std::vector<Row>& rows, Member member, Key key) {
    const auto row = std::ranges::find(rows, key, member);
    return row == rows.end() ? nullptr : &*row;
}

const ZodiacLevelCsv* ZodiacConfigData::GetZodiacMainBuffByLevel(int level) const { return Find(levels, &ZodiacLevelCsv::level, level); }
const ZodiacStarConfigCsv* ZodiacConfigData::GetStarConfigData(int starId) const { return Find(stars, &ZodiacStarConfigCsv::id, starId); }
const ZodiacStarBuffCsv* ZodiacConfigData::GetStarBuffData(int starId) const { return Find(starBuffs, &ZodiacStarBuffCsv::id, starId); }
const ZodiacTypeBuffCsv* ZodiacConfigData::GetZodiacTypeBuffData(ZodiacType type) const {
    return Find(typeBuffs, &ZodiacTypeBuffCsv::zodiacType, type);
}

void ZodiacConfigData::Convert() {
    std::ranges::sort(levels, {}, &ZodiacLevelCsv::level);
    std::ranges::sort(rollRates, {}, &ZodiacRollRateCsv::id);
    for (const ZodiacStarConfigCsv& star : stars) zodiacTypeStarMap[star.zodiacType].push_back(star.id);
}

const std::vector<int>& ZodiacConfigData::GetStars(ZodiacType zodiacType) const {
    static const std::vector<int> none;
    const auto found = zodiacTypeStarMap.find(zodiacType);
    return found == zodiacTypeStarMap.end() ? none : found->second;
}

std::vector<int> ZodiacConfigData::GetStarsByRarity(RarityEnum rarity) const {
    std::vector<int> ids;
    for (const ZodiacStarConfigCsv& star : stars)
        if (star.starRarity == rarity) ids.push_back(star.id);
    std::ranges::sort(ids);
    return ids;
}

std::map<RarityEnum, int> ZodiacConfigData::TotalStarRarityCanEarn() const {
    std::map<RarityEnum, int> room;
    for (const ZodiacStarConfigCsv& star : stars) room[star.starRarity] += ZodiacConstant::STAR_LEVEL_MAX;
    return room;
}

float ZodiacConfigData::GetTotalRate() const {
    float total = 0;
    for (const ZodiacRollRateCsv& row : rollRates) total += row.rate;
    return total;
}

}  // namespace Zodiac
