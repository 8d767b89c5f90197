#pragma once
#include "economy/resource_item.h"
#include "playerdata/base_player_component.h"
#include "sidemodes/mine/field/mine_field.h"

ENUM(MinerHeroRecruitState, available_to_recruit, recruiting, done_not_claim, done)

// How far the player has come in recruiting a hero.
struct PlayerMinerHeroRecruit {
    int32_t HeroType = 0;           // the hero's id
    int32_t HeroRecruitNumber = 0;  // the cart's finished runs for this hero
    DateTime HeroRecruitTimeFinish = TimeConstant::TimeBase;
    MinerHeroRecruitState HeroRecruitState = MinerHeroRecruitState::available_to_recruit;
    DESCRIBE(PlayerMinerHeroRecruit, (HeroType, Key("hero_type")), (HeroRecruitNumber, Key("hero_recruit_number")),
        (HeroRecruitTimeFinish, Key("hero_recruit_time_finish")), (HeroRecruitState, Key("hero_recruit_state")))
};

// One of the market's present offers.
struct PlayerMinerMarketItem {
    int32_t ItemSlot = 0;
    ResourceItem ItemSelling;  // what the player gets
    bool IsSold = true;        // a save without this field counts as sold
    int32_t Cost = 0;          // in crystals
    bool IsSameOffer(const PlayerMinerMarketItem& other) const {
        return ItemSelling == other.ItemSelling && ItemSelling.ResourceBigNumber == other.ItemSelling.ResourceBigNumber &&
               Cost == other.Cost;
    }
    DESCRIBE(PlayerMinerMarketItem, (ItemSlot, Key("item_slot")), (ItemSelling, Key("item_selling")), (IsSold, Key("is_sold")),
        (Cost, Key("cost")))
};

struct PlayerMinerCollection : BasePlayerComponent {
    // ---- the carts of crystals
    int32_t TimePlayFree = 0, TimePlayByAd = 0;  // carts of crystals claimed today: free ones, and those for an ad
    int32_t MineLevel = 1, MineLevelExp = 0;
    DateTime TimeRefresh;  // the day on which the daily counts were last set to 0
    // ---- recruits and market
    engine::Dictionary<int32_t, PlayerMinerHeroRecruit> HeroRecruits;
    std::vector<PlayerMinerMarketItem> MarketItems;
    int32_t MarketItemRefreshNumber = 0;  // how often the player has replaced the market's offers today
    bool IsPurchasedSpecialPack = false;
    // ---- the field
    // NumberFailedArea and IdleRewardsQuantity are saved, but nothing uses them.
    int32_t Gold = 0, HeroSelected = 0, NumberReRoll = 0, NumberFailedArea = 0, IdleRewardsQuantity = 0;
    // IsTutorialMerchantActivated: whether the merchant's page was explained to the player. The others are saved, but nothing reads them.
    bool IsUseFreeTicket = false, IsPause = false, IsClaimIdleRewards = false, IsFirstTutorialActivated = false,
         IsTutorialMerchantActivated = false;
    engine::Dictionary<int32_t, int32_t> ItemNonConsumableLevels,
        ItemConsumableQuantities;  // by ItemNonConsumableType and ItemConsumableType
    engine::Dictionary<int32_t, PlayerMinerArea> PlayerMinerAreas;
    engine::Dictionary<int32_t, PlayerMineMerchantItem> MerchantItems;
    PlayerMinerArea CurrentArea;               // the highest area that the player has reached; id 0: none
    PlayerMineAreaProcess CurrentAreaProcess;  // the area that the player entered last, and the level reached there

    void OnNewDay();  // resets what is counted by day, and empties the market
    int GetItemNonConsumableLevel(ItemNonConsumableType type) const { return Value(ItemNonConsumableLevels, type); }
    int GetItemConsumable(ItemConsumableType type) const { return Value(ItemConsumableQuantities, type); }
    void AddItemConsumable(ItemConsumableType type, int quantity) { ItemConsumableQuantities[static_cast<int32_t>(type)] += quantity; }
    bool SubItemConsumable(ItemConsumableType type);  // uses up one item of this type; false when the player has none
    void OnEnterArea(int areaId) { CurrentAreaProcess = {.AreaId = areaId}; }
    DESCRIBE(PlayerMinerCollection, (TimePlayFree, Key("time_play_free")), (TimePlayByAd, Key("time_play_by_ad")),
        (MineLevel, Key("mine_level")), (MineLevelExp, Key("mine_level_exp")), (TimeRefresh, Key("time_refresh")),
        (HeroRecruits, Key("hero_recruit")), (MarketItems, Key("market_items")),
        (MarketItemRefreshNumber, Key("market_item_refresh_number")), (IsPurchasedSpecialPack, Key("is_purchased_special_pack")),
        (Gold, Key("gold")), (HeroSelected, Key("hero_selected")), (NumberReRoll, Key("number_re_roll")),
        (NumberFailedArea, Key("number_failed_area")), (IdleRewardsQuantity, Key("idle_rewards_quantity")),
        (IsUseFreeTicket, Key("use_free_ticket")), (IsPause, Key("is_pause")), (IsClaimIdleRewards, Key("is_claim_idle_rewards")),
        (IsFirstTutorialActivated, Key("is_tutorial_first_activated")),
        (IsTutorialMerchantActivated, Key("is_tutorial_merchant_activated")), (ItemNonConsumableLevels, Key("item_non_comsumable_level")),
        (ItemConsumableQuantities, Key("item_consumable")), (PlayerMinerAreas, Key("player_mine_area")),
        (MerchantItems, Key("merchant_items")), (CurrentArea, Key("current_area")), (CurrentAreaProcess, Key("current_process")))

private:
    template <class E>
    static int Value(const engine::Dictionary<int32_t, int32_t>& values, E type) {
        const int32_t* value = values.Find(static_cast<int32_t>(type));
        return value ? *value : 0;
    }
};
