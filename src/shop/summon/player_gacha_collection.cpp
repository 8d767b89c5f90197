#include "shop/summon/player_gacha_collection.h"

PlayerGacha PlayerGachaCollection::GetPlayerGachaData(GachaType type) const {
    const PlayerGacha* used = GachaMap.Find(type);
    return used ? *used : PlayerGacha{.GachaType = type, .Level = 1};
}

PlayerGacha& PlayerGachaCollection::GetOrAdd(GachaType type) {
    if (!GachaMap.Contains(type)) GachaMap[type] = GetPlayerGachaData(type);
    return GachaMap[type];
}

int PlayerGachaCollection::GetMaxLevelGacha() const {
    int highest = 1;
    for (const auto& [type, pool] : GachaMap) highest = std::max(highest, pool.Level);
    return highest;
}

void PlayerGachaCollection::RefreshNumberOfWatchAds() {
    for (auto& [type, pool] : GachaMap) {
        pool.NumberOfWatchAd = 0;
        pool.NextTimeWatchAd = {};
    }
}
