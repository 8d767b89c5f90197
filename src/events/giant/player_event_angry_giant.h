#pragma once
#include "events/giant/giant_config_data.h"
#include "playerdata/base_player_component.h"
#include "playerdata/past_seasons.h"
#include "playerdata/schedule/event_time.h"

namespace EventAngryGiant {

// A row of the league's table: a rival, or the player himself.
struct PlayerEventAngryGiantBot {
    std::string BotName;
    int32_t TotalTrophy = 0;                // at the end of the season; a random value, set when the season begins
    bool IsPlayer = false;                  // whether this row is the player's own
    int RankNumber = 0, CurrentTrophy = 0;  // the place in the table, from 1; the part of TotalTrophy shown today
    // Works out CurrentTrophy, which grows day by day until it is TotalTrophy at the end of the season.
    void LoadCurrentTrophy(float currentSeasonDay, int totalSeasonDay);
    DESCRIBE(PlayerEventAngryGiantBot, (BotName, Key("bot_name")), (TotalTrophy, Key("total_trophy")))
};

// One of today's goods in the sweet shop.
struct PlayerEventAngryGiantShopItem {
    int32_t ItemSlot = 0;
    ResourceItem ItemSelling;  // what the player gets
    bool IsSold = true;        // true if a save lacks it
    int32_t CandyCost = 0;
    bool HasItem() const { return CandyCost > 0 && ItemSelling.ResourceBigNumber.IsGreaterThanZero(); }
    DESCRIBE(PlayerEventAngryGiantShopItem, (ItemSlot, Key("item_slot")), (ItemSelling, Key("item_selling")), (IsSold, Key("is_sold")),
        (CandyCost, Key("candy_cost")))
};

struct PlayerEventAngryGiantCollection : BasePlayerComponent {
    DateTime TimeRefresh = TimeService::TodayMidnight();  // the day to which the counts of today belong
    int32_t WatchAdNumber = 0, GemChangeKeyNumber = 0;    // keys that the player has got today for ads and for gems
    EventAngryGiantRankType Rank = EventAngryGiantConstant::DEFAULT_RANK;
    int32_t Trophy = 0, Level = EventAngryGiantConstant::DEFAULT_LEVEL;
    DateTime Season = TimeService::CurrentTime();  // when the player entered his present season
    bool IsPurchaseSpecialPack = false;            // whether the special pack was ever bought; stays true in later seasons
    std::vector<PlayerEventAngryGiantBot> BotPlayers;
    // Whether the player has got the reward for his place in the season. Prevents a second one if a clock ahead of time closed the season early.
    bool IsPlaceRewardGiven = false;
    PastSeasons Past;
    int32_t ShopRefreshItemNumber = 0, ShopRefreshItemNumberAd = 0;  // how often the shop's goods were replaced today, free and for ads
    std::vector<PlayerEventAngryGiantShopItem> ShopDailyItems;

    void OnNewDayRefresh();  // sets the day's counts back to 0
    void OnNewSeason(EventAngryGiantRankType rankType);
    int64_t GetSavedSeason(const EventTime& eventTime) const;  // the number of the season to which this record belongs
    bool IsHaveBots() const { return !BotPlayers.empty(); }
    int GetPlayerRankPosition() const;  // by the trophies that the rivals have at the end of the season
    // The player and the rivals with the trophies that they have on this day of the season, the best first.
    std::vector<PlayerEventAngryGiantBot> GetAllPlayerRanking(float currentSeasonDay, int totalSeasonDay) const;
    PlayerEventAngryGiantShopItem* GetShopDailyItem(int itemSlot);
    DESCRIBE(PlayerEventAngryGiantCollection, (TimeRefresh, Key("time_refresh")), (WatchAdNumber, Key("watch_ad_number")),
        (GemChangeKeyNumber, Key("gem_change_key_number")), (Rank, Key("rank_type")), (Trophy, Key("trophy")), (Level, Key("level")),
        (Season, Key("season")), (IsPurchaseSpecialPack, Key("is_purchased_special_pack")), (BotPlayers, Key("bot_players")),
        (ShopRefreshItemNumber, Key("shop_refresh_item_number")), (ShopRefreshItemNumberAd, Key("shop_refresh_item_number_ad")),
        (ShopDailyItems, Key("shop_daily_items")), (IsPlaceRewardGiven, Key("is_place_paid")), (Past, Key("left_seasons")))
};

// The result of a closed season, which the player is shown when he next enters the event.
struct EventAngryGiantEnterModeMessage {
    int rankNumber = 0;  // the player's place in the league; 1 is the best
    EventAngryGiantRankType oldRank{}, newRank{};
    std::vector<ResourceItem> rewards;
};

}  // namespace EventAngryGiant
