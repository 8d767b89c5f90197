#include "shop/summon/gacha_config_data.h"

#include <algorithm>

#include "economy/random_row.h"
#include "foundation/load_resource_service.h"
#include "foundation/singleton.h"

namespace Gacha {

RarityEnum GachaRateConfig::GetRarityGacha() const {
    const RateRarityConfig* drawn = PickRandomRow(rateRarityConfigs);
    return drawn ? drawn->rarity : RarityEnum::common;
}

const GachaConfigData& GachaConfigData::Load() { return Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<GachaConfigData>(); }

void GachaConfigData::Convert() {
    for (const GachaLevelConfig& row : levels) _levelMap[row.summonLevel] = row;
    for (const GachaRateConfig& row : rates) _rateMap[row.summonLevel] = row;
    if (!levels.empty()) _maxGachaLevel = levels.back().summonLevel;
    if (!general.empty()) _generalConfig = general.front();
    if (!priceNormal.empty()) _normalPrice = priceNormal.front();
    if (!pricePremium.empty()) _premiumPrice = pricePremium.front();
}

int GachaConfigData::GetLevelGacha(int numberSummon, int& expLeft) const {
    int level = 1;
    expLeft = numberSummon;
    for (const auto& [summonLevel, row] : _levelMap) {
        if (expLeft < row.summonRequire) break;
        expLeft -= row.summonRequire;
        level = summonLevel;
    }
    return level;
}

int GachaConfigData::GetGachaLevelUpRequire(int summonLevel) const {
    if (_levelMap.empty()) return 0;
    const auto next = _levelMap.find(std::min(_levelMap.rbegin()->first, summonLevel + 1));
    return next == _levelMap.end() ? 0 : next->second.summonRequire;
}

int GachaConfigData::GetPullsToReachLevel(int summonLevel) const {
    int pulls = 0;
    for (const auto& [level, row] : _levelMap)
        if (level <= summonLevel) pulls += row.summonRequire;
    return pulls;
}

const GachaRateConfig& GachaConfigData::GetGachaRateConfig(int summonLevel) const {
    static const GachaRateConfig none;
    if (_rateMap.empty()) return none;
    const auto row = _rateMap.upper_bound(summonLevel);
    return row == _rateMap.begin() ? row->second : std::prev(row)->second;
}

std::vector<GachaRateConfig> GachaConfigData::GetGachaRateConfigs() const {
    std::vector<GachaRateConfig> all;
    for (const auto& [level, row] : _rateMap) all.push_back(row);
    return all;
}

}  // namespace Gacha

int GachaChest::GachaChestConfigData::GetAmountGacha(int id) const {
    const auto row = std::ranges::find(chests, id, &GachaChestData::id);
    if (row != chests.end()) return row->quantity;
    LogHelper::LogError("[Gacha Chest] Id chest is not available");
    return 0;
}
