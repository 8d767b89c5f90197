#pragma once
#include "economy/hero_config_data.h"
#include "playerdata/base_player_component.h"

struct PlayerHero {
    int32_t HeroType = 0;  // the hero's id
    int32_t Level = 0;
    int32_t HeroExpOwned = 0;  // towards the next level
    DESCRIBE(PlayerHero, (HeroType, Key("hero_type")), (Level, Key("level")), (HeroExpOwned, Key("hero_exp_owned")))
};

// The heroes the player owns, and which of them fights.
struct PlayerHeroCollection : BasePlayerComponent {
    int32_t HeroUsing = HeroConstant::HERO_DEFAULT;
    DateTime TimeRefresh;          // the day for which NumberOfWatchAds counts
    int32_t NumberOfWatchAds = 0;  // ads watched today for experience shards
    engine::Dictionary<int32_t, PlayerHero> HeroOwned;
    std::vector<int32_t> PreviewHeroGiftIds;  // the heroes whose preview gift the player has received
    std::vector<int32_t> HeroesBought;        // paid for with real money: kept when the player chooses another copy of his game

    int GetTotalHeroLevel() const;
    bool IsHeroOwned(int heroId) const { return HeroOwned.Contains(heroId); }
    PlayerHero GetPlayerHero(int heroId) const;  // a hero who is not owned is returned at his starting level
    int GetHeroLevel(int heroId) const { return GetPlayerHero(heroId).Level; }
    int GetHeroExp(int heroId) const { return GetPlayerHero(heroId).HeroExpOwned; }  // towards the next level
    bool OnEarnNewHero(int heroId);                                                  // returns false if the hero was already owned
    void OnEnhanceHeroLevel(int heroId, int levelAdd, int heroExpOwnedNew);

    DESCRIBE(PlayerHeroCollection, (HeroUsing, Key("hero_using")), (TimeRefresh, Key("time_refresh")),
        (NumberOfWatchAds, Key("number_of_watch_ad")), (HeroOwned, Key("hero_owned")), (PreviewHeroGiftIds, Key("preview_hero_gift_id")),
        (HeroesBought, Key("heroes_bought")))
};
