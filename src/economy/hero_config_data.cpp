#include "economy/hero_config_data.h"

#include <algorithm>

#include "foundation/load_resource_service.h"
#include "foundation/log_helper.h"
#include "foundation/singleton.h"

namespace Player {

namespace {

template <class Key, class Row>
Row FindOrDefault(const engine::Dictionary<Key, Row>& map, Key key) {
    const Row* row = map.Find(key);
    return row ? *row : Row();
}

}  // namespace

EffectData HeroEffectCsv::GetEffectData() const {
    return {effectType, effectValue, effectCalculation, effectTarget, EffectConstant::DURATION_ENDLESS, 0, effectTargetId};
}

std::string HeroAscensionConfigCsv::GetOwnedEffectDescription() const {
    Stats stats;
    stats.ReplaceStat(static_cast<StatType>(effectTargetId), BigNumber(UnitType::normal, effectValue));
    return stats.GetStatDetailInTextWithColor();
}

EffectData HeroSkillEffectDataCsv::GetEffectData() const {
    return {effectType, effectValue, effectCalculation, effectTarget, effectDuration, effectInterval, effectTargetId};
}

std::vector<EffectData> HeroDetailConfigCsv::GetOwnedEffectCanHold(int currentLevel) const {
    std::vector<EffectData> effects;
    for (const HeroOwnedEffectLevelCsv& effect : ownedEffects)
        if (effect.ownedEffectLevel <= currentLevel) effects.push_back(effect.GetEffectData());
    return effects;
}

std::vector<int> HeroDetailConfigCsv::GetUnlockLevel() const {
    std::vector<int> levels;
    for (const HeroOwnedEffectLevelCsv& effect : ownedEffects) levels.push_back(effect.ownedEffectLevel);
    return levels;
}

std::vector<HeroOwnedEffectLevelCsv> HeroDetailConfigCsv::GetOwnedEffectSortedByLevel() const {
    std::vector<HeroOwnedEffectLevelCsv> sorted = ownedEffects;
    std::ranges::stable_sort(sorted, {}, &HeroOwnedEffectLevelCsv::ownedEffectLevel);
    return sorted;
}

std::array<float, 6> HeroSkillConfigCsv::GetParam() const {
    std::array<float, 6> parameters = {skillDamage * 100, skillInterval, skillDuration, skillCooldown, 0, 0};
    if (!effects.empty()) {
        const HeroSkillEffectDataCsv& first = effects.front();
        parameters[4] = first.effectCalculation >= CalculationType::multiply_percent ? first.effectValue * 100 : first.effectValue;
        parameters[5] = first.effectDuration;
    }
    return parameters;
}

std::vector<EnhanceStatType> StatChildCsv::GetEnhanceStatTypes() const {
    std::vector<EnhanceStatType> lines;
    for (const EnhanceStatMaxLevelCsv& line : enhanceStatMaxLevelCsv) lines.push_back(line.enhanceStatType);
    return lines;
}

std::vector<EnhanceStatData> StatChildCsv::GetEnhanceStatDataList(int level) const {
    std::vector<EnhanceStatData> spread;
    for (const EnhanceStatMaxLevelCsv& line : enhanceStatMaxLevelCsv) {
        if (level < 0) break;
        spread.push_back({line.enhanceStatType, level >= line.maxLevel ? line.maxLevel : std::max(level, 1)});
        level -= line.maxLevel;
    }
    return spread;
}

const HeroConfigData& HeroConfigData::Load() { return Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<HeroConfigData>(); }

void HeroConfigData::Convert() {
    FillMap(heroLevelConfigMap, levels, &HeroLevelConfigCsv::level);
    FillMap(heroDetailConfigMap, details, &HeroDetailConfigCsv::id);
    FillMap(heroSkillConfigMap, skills, &HeroSkillConfigCsv::id);
    FillMap(heroUpgradeStatsMap, upgradeStats, &HeroUpgradeStatsCsv::enhanceStatType);
    FillMap(statChildMap, statChildren, &StatChildCsv::statType);
    FillMap(heroUnlockConditionMap, unlockConditions, &HeroUnlockConditionCsv::id);
    FillMap(heroAscensionConfigMap, ascensions, &HeroAscensionConfigCsv::heroLevel);
    for (const HeroBaseStatCsv& base : baseStats) heroBaseStatMap[base.statType] = base.value;
    if (!ads.empty()) heroAdConfigCsv = ads.front();
    if (!constants.empty()) heroStatConstantCsv = constants.back();
}

bool HeroConfigData::TryGetHeroDetailConfigCsv(int heroType, HeroDetailConfigCsv& data) const {
    data = FindOrDefault(heroDetailConfigMap, heroType);
    if (heroDetailConfigMap.Contains(heroType)) return true;
    LogHelper::LogErrorFormat("[CSV] Hero detail config not have data hero: {0}", {heroType});
    return false;
}

std::vector<HeroDetailConfigCsv> HeroConfigData::GetAllHeroesDetails() const {
    std::vector<HeroDetailConfigCsv> heroes;
    for (const auto& [id, hero] : heroDetailConfigMap) heroes.push_back(hero);
    return heroes;
}

HeroRarityType HeroConfigData::GetHeroRarity(int heroId) const { return FindOrDefault(heroDetailConfigMap, heroId).heroRarity; }

bool HeroConfigData::TryGetHeroSkillConfig(int heroId, HeroSkillConfigCsv& data) const {
    data = FindOrDefault(heroSkillConfigMap, heroId);
    return heroSkillConfigMap.Contains(heroId);
}

HeroUpgradeStatsCsv HeroConfigData::GetUpgradeStatsCsv(EnhanceStatType line) const { return FindOrDefault(heroUpgradeStatsMap, line); }
StatChildCsv HeroConfigData::GetStatChildCsv(StatType stat) const { return FindOrDefault(statChildMap, stat); }

HeroLevelConfigCsv HeroConfigData::GetHeroExpRequireOfLevel(int level) const {
    if (const HeroLevelConfigCsv* row = heroLevelConfigMap.Find(level)) return *row;
    if (levels.empty()) return {};
    return level < levels.back().level ? levels.front() : levels.back();
}

HeroConfigData::Ascension HeroConfigData::GetHeroAscensionConfig(int heroLevel) const {
    return {heroAscensionConfigMap.Contains(heroLevel), FindOrDefault(heroAscensionConfigMap, heroLevel)};
}

HeroConfigData::Ascension HeroConfigData::GetActiveAscension(int heroLevel) const {
    const auto passed = std::find_if(ascensions.rbegin(), ascensions.rend(), [=](const auto& gate) { return gate.heroLevel < heroLevel; });
    if (passed != ascensions.rend()) return {true, *passed};
    return {false, ascensions.empty() ? HeroAscensionConfigCsv() : ascensions.front()};
}

std::vector<EffectData> HeroConfigData::GetHeroOwnedEffect(int heroType, int currentLevel) const {
    HeroDetailConfigCsv hero;
    return TryGetHeroDetailConfigCsv(heroType, hero) ? hero.GetOwnedEffectCanHold(currentLevel) : std::vector<EffectData>();
}

bool HeroConfigData::IsHeroUnlockedNewOwnedEffect(int heroType, int oldLevel, int newLevel) const {
    HeroDetailConfigCsv hero;
    if (!TryGetHeroDetailConfigCsv(heroType, hero)) return false;
    for (const int level : hero.GetUnlockLevel())
        if (oldLevel < level && level <= newLevel) return true;
    return GetActiveAscension(newLevel).first;
}

}  // namespace Player
