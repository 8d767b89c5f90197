#pragma once
#include "playerdata/base_player_component.h"
#include "playerdata/payment.h"
#include "shop/packs/shop_data_config.h"

// What the player has bought of one pack since its day or week began.
struct PlayerShop {
    DateTime PackCreateTime = TimeService::CurrentTime();  // since when NumberBought has been counted
    int32_t PackId = 0, NumberBought = 0;
    ShopIAPCsv PackData;  // the pack's row of the table, with the dates that the operators have set

    void OnRefresh();  // called when the pack can be bought anew: its purchases are counted from 0 again
    bool IsCanPurchaseByLimit() const {
        return PackData.limitNumber == ShopConstant::UNLIMIT_NUMBER || NumberBought < PackData.limitNumber;
    }
    // Whether the shop's table still has this pack.
    bool IsInTable() const { return PackData.id == PackId && !PackData.gameProductId.empty(); }
    DESCRIBE(PlayerShop, (PackCreateTime, Key("pack_create_time")), (PackId, Key("pack_id")), (NumberBought, Key("number_bought")))
};

// A surprise parcel, and for how long it is still on sale.
struct PlayerSurprisePack {
    PackType SurprisePackType = PackType::none;
    float SurpriseGiftRemainTime = 0;  // seconds of play until the parcel is no longer sold
    DESCRIBE(PlayerSurprisePack, (SurprisePackType, Key("surprise_pack_type")), (SurpriseGiftRemainTime, Key("surprise_gift_remain_time")))
};

// A payment that the store has reported. When it reports the same one again, nothing more is given out.
struct PaidPurchase : Receipt {
    bool IsGranted = false, IsDone = false;  // done: the store has noted that the goods were given out
    DESCRIBE(PaidPurchase, (IsGranted, Key("is_granted")), (IsDone, Key("is_done")))
};

// A gift code that was sent to the operators' server and whose gift is not saved yet. When the game starts, it sends the same
// request again, and the server answers with the same gift.
struct GiftClaim {
    std::string Code, Player;
    int64_t CreateTime = 0;
    DESCRIBE(GiftClaim, (Code, Key("code")), (Player, Key("player")), (CreateTime, Key("create_time")))
};

struct PlayerShopCollection : BasePlayerComponent {
    DateTime TimeRefreshDaily, TimeRefreshWeekly;  // the days on which the shop's day and its week last began
    // The packs of each ShopGroup by their id, with the number of times that the player has bought them.
    engine::Dictionary<int32_t, PlayerShop> BundlePacks, LimitedPacks, SpecialPacks, GemPacks;
    bool IsFirstPurchase = false, IsFirstShowFirstPurchase = false, IsClaimedFirstPurchase = false;
    int32_t HeroSelectedInHeroPack = -1;                             // the id of the hero whom the player has chosen; -1: none
    engine::Dictionary<PackType, PlayerSurprisePack> SurprisePacks;  // the surprise parcels that have been shown
    std::vector<PaidPurchase> Purchases;                             // every purchase that the player has ever made
    std::vector<GiftClaim> GiftClaims;                   // claims that the server has not answered yet; FinishClaims sends them again
    std::vector<std::string> ReceivedGifts;              // the gift codes that the server has accepted for this saved game
    engine::Dictionary<PackType, DateTime> OffersShown;  // when each offer last showed itself

    engine::Dictionary<int32_t, PlayerShop>& Packs(ShopGroup group);
    bool IsSurprisePackShowed(PackType type) const { return SurprisePacks.Contains(type); }
    float GetSurprisePackRemainTime(PackType type) const;  // -1: never shown
    void SetSurprisePackRemainTime(PackType type, float seconds);
    void OnPurchasePack(ShopGroup group, int packId);  // counts one more purchase of the pack
    void KeepPurchase(PaidPurchase purchase);          // adds it to Purchases, in place of an older entry for the same payment
    DESCRIBE(PlayerShopCollection, (TimeRefreshDaily, Key("time_refresh_daily")), (TimeRefreshWeekly, Key("time_refresh_weekly")),
        (BundlePacks, Key("bundle_packs")), (LimitedPacks, Key("limited_packs")), (SpecialPacks, Key("special_packs")),
        (GemPacks, Key("gem_packs")), (IsFirstPurchase, Key("is_first_purchase")),
        (IsFirstShowFirstPurchase, Key("is_first_show_first_purchase")), (IsClaimedFirstPurchase, Key("is_claimed_first_purchase")),
        (HeroSelectedInHeroPack, Key("hero_selected_in_hero_pack")), (SurprisePacks, Key("surprise_packs")), (Purchases, Key("purchases")),
        (GiftClaims, Key("gift_claims")), (ReceivedGifts, Key("received_gifts")), (OffersShown, Key("offers_shown")))
};
