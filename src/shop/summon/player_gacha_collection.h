#pragma once
#include "economy/gacha_type.h"
#include "playerdata/base_player_component.h"

// The player's level and counts in one of the three pools of a summons: gear, skills or pets.
struct PlayerGacha {
    ::GachaType GachaType = ::GachaType::gear;
    int32_t Level = 0;
    int32_t NumberOfGacha = 0;    // pulls, ever
    int32_t NumberOfWatchAd = 0;  // summons by ad, today
    DateTime NextTimeWatchAd;
    int32_t WatchAdLevel = 0;  // summons by ad, ever: each gives one pull more than the last, up to MAX_GACHA_AD_LEVEL pulls
    DESCRIBE(PlayerGacha, (GachaType, Key("gacha_type")), (Level, Key("level")), (NumberOfGacha, Key("number_of_gacha")),
        (NumberOfWatchAd, Key("watch_ad_number")), (NextTimeWatchAd, Key("time_watch_ad")), (WatchAdLevel, Key("watch_ad_level")))
};

struct PlayerGachaCollection : BasePlayerComponent {
    engine::Dictionary<GachaType, PlayerGacha> GachaMap;  // may lack pools: read them with GetPlayerGachaData
    DateTime TimeRefresh;                                 // the day to which the pools' counts of watched ads belong

    PlayerGacha GetPlayerGachaData(GachaType type) const;  // a new record at level 1 if the player has not used the pool yet
    PlayerGacha& GetOrAdd(GachaType type);
    int GetMaxLevelGacha() const;    // the highest level of any pool
    void RefreshNumberOfWatchAds();  // allows all of a day's ads again, at once
    DESCRIBE(PlayerGachaCollection, (GachaMap, Key("gacha_map")), (TimeRefresh, Key("time_refresh")))
};
