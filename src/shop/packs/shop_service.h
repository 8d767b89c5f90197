#pragma once
#include <array>

#include "economy/resource_service.h"
#include "foundation/result_code.h"
#include "foundation/time_update_service.h"
#include "playerdata/player_service.h"
#include "shop/packs/player_shop.h"
#include "uikit/notification_service.h"

class HeroService;

// What holds for a kind of pack: the feature that has to be open, and whether the player owns for good what it brings. Then it is not
// offered any more.
struct PackRule {
    FeatureType feature = FeatureType::none;                            // has to be open before the pack is sold
    std::function<bool()> isOwned = {};                                 // whether the player owns for good what the pack brings
    LogicCode refusal = LogicCode::SHOP_PACK_BUY_REACH_LIMITED_NUMBER;  // CanPurchase's answer for a pack that the player owns for good
};

// What the shop sells, how often each pack may still be bought, and what is in it. The purchase itself is the store's business
// (iap_service.h); here its goods are counted and given out. It also keeps the surprise parcels, which come with the time of play,
// and the reward of the first purchase.
class ShopService final : public PlayerServiceOf<PlayerShopCollection>, public IUpdateRealTime {
public:
    ShopService();
    void Initialize() override;
    void UpdatePlayerCollection() override;
    void UpdateRealTime(float dt) override;
    const Shop::ShopDataConfig& ShopData() const { return *_shopData; }

    // ---- packs
    void InitPacks();  // brings the player's records of all packs in line with the shop's table and the operators' schedule
    // The player's records of all packs of the group. Valid until another copy of the save, such as the cloud's, is loaded.
    std::vector<const PlayerShop*> GetPacks(ShopGroup group);
    std::vector<const PlayerShop*> GetShopBundlePacks() { return GetPacks(ShopGroup::bundle); }
    std::vector<const PlayerShop*> GetShopLimitedPacks() { return GetPacks(ShopGroup::limited); }
    std::vector<const PlayerShop*> GetShopSpecialPacks() { return GetPacks(ShopGroup::special); }
    std::vector<const PlayerShop*> GetShopGemPacks() { return GetPacks(ShopGroup::gem); }
    const PlayerShop* FindPack(ShopGroup group, int packId) { return GetRecord().Packs(group).Find(packId); }
    // Sets the rule for a kind of pack. Called by the feature to which the packs belong, in its Register function.
    static void SetRule(PackType type, PackRule rule);
    // Whether the shop shows this pack now: its sale is running, its feature is open, and the player can use all that is in it.
    bool IsForSale(ShopGroup group, const PlayerShop& pack);
    ResultCode CanPurchase(ShopGroup group, const std::string& gameProductId);
    bool CanBuy(ShopGroup group, const PlayerShop& pack);  // for sale, not bought too often yet, and no purchase of it is on its way
    bool CanUse(const ResourceItemCsv2& reward) const;     // whether the reward can be given out, and is used in a feature that is open
    ResultCode CanPurchaseShopBundle(const std::string& id) { return CanPurchase(ShopGroup::bundle, id); }
    ResultCode CanPurchaseShopLimitedPack(const std::string& id) { return CanPurchase(ShopGroup::limited, id); }
    ResultCode CanPurchaseShopSpecialPack(const std::string& id) { return CanPurchase(ShopGroup::special, id); }
    ResultCode CanPurchaseShopGemPack(const std::string& id) { return CanPurchase(ShopGroup::gem, id); }
    Duration GetRemainTimeToDailyRefresh();
    Duration GetRemainTimeToWeeklyRefresh();
    ShowNotificationType GetShowNotificationTypeShopLimted();

    // ---- delivery. OnPurchase… gives the player the pack that has just been bought. False: the group has no such product.
    bool OnPurchase(ShopGroup group, const std::string& gameProductId, const Payment& payment = {});  // gives the player its goods
    bool OnPurchaseShopBundles(const std::string& id) { return OnPurchase(ShopGroup::bundle, id); }
    bool OnPurchaseShopLimitedPack(const std::string& id) { return OnPurchase(ShopGroup::limited, id); }
    bool OnPurchaseShopSpecialPack(const std::string& id, const Payment& payment = {}) {
        return OnPurchase(ShopGroup::special, id, payment);
    }
    bool OnPurchaseShopGemsPack(const std::string& id) { return OnPurchase(ShopGroup::gem, id); }
    // Gives out paid goods and returns what the player got: chests are opened, and a hero whom the player already owns is replaced by gems.
    std::vector<ResourceItem> GiveGoods(
        const std::vector<ResourceItem>& goods, EarnSource source, const std::string& id, const Payment& payment = {}) const;
    ResourceItem GetGemsInsteadOfHero() const;                    // the highest price of any hero that is sold for gems
    const PaidPurchase* FindPurchase(const std::string& number);  // finds the purchase with this payment number; null if there is none
    void KeepPurchase(PaidPurchase purchase);
    std::vector<GiftClaim>& GiftClaims() { return GetRecord().GiftClaims; }
    std::vector<std::string>& ReceivedGifts() { return GetRecord().ReceivedGifts; }
    // Saves all records now, and returns whether they are on the disk. In developer mode nothing is saved.
    static bool SaveToDiskNow();

    // ---- offers outside the shop. Each shows itself once a day, while something of it can be bought.
    bool HasOffer(PackType type);         // whether the player can buy such a pack now
    bool ShowsOfferToday(PackType type);  // true once a day, at the first call while the player can buy such a pack

    // ---- the first purchase
    bool IsFirstPurchase() { return GetRecord().IsFirstPurchase; }  // whether the player has ever bought anything
    bool IsClaimedFirstPurchase() { return GetRecord().IsClaimedFirstPurchase; }
    bool IsFirstShowFirstPurchase() {  // whether the offer for the first purchase was shown, or is no longer needed
        return IsClaimedFirstPurchase() || IsFirstPurchase() || GetRecord().IsFirstShowFirstPurchase;
    }
    bool CanClaimFirstPurchase() { return IsFirstPurchase() && !IsClaimedFirstPurchase(); }
    void SetFirstPurchase();                // notes that the player has bought something
    void SetShowFirstPurchase(bool value);  // notes whether the offer for the first purchase was shown
    std::vector<ResourceItem> ClaimFirstPurchase();
    int GetHeroIdFirstPurchase() const { return _shopData->firstRewardHeroId; }

    // ---- the hero pack
    int GetFirstHeroInPool(HeroService& heroes) const;    // id of the first hero of the hero pack whom the player doesn't own; -1: none
    int GetSelectedHeroInHeroPack();                      // id of the hero chosen for the pack, else of the first in the pool
    engine::Value GetChosenHero(const ShopIAPCsv& pack);  // sent along with the purchase; empty if the pack lets the player choose no hero
    std::vector<int> GetPoolHeroInHeroPack();             // the heroes that the hero pack can offer: those that the player doesn't own
    bool CanShowHeroPack();                               // whether there is a hero left for the pack to offer
    // Whether the player can choose another hero for the hero pack: not while one is paid and not delivered yet.
    bool CanSwapHero();
    bool IsPaidHeroPackUndelivered() const;
    void SelectHeroInHeroPack(int heroId);
    // Whether a hero pack among the bundles contains this hero, even if the player cannot buy the pack now.
    bool IsHeroInShopBundle(int heroId) const;

    // ---- surprise parcels
    // Whether the pack is on offer. It first comes when the player has played for some time, and stays until its time is up or it is sold out.
    bool CheckCanShowSurprisePack(PackType type);
    bool CanShowSurpriseGiftActivity();  // whether any surprise parcel can be offered now
    float GetSurprisePackRemainTime(PackType type) { return GetRecord().GetSurprisePackRemainTime(type); }
    static float GetSurprisePackStartTime(PackType type);   // seconds of play after which the parcel comes; -1 for other packs
    void OnActiveSurprisePack(PackType type);               // starts the offer of this surprise pack, which ends after some time
    void OnPurchaseSurpriseGiftPackSuccess(PackType type);  // ends the offer of this surprise pack, which the player has bought
    bool CheckEndTimeAllSurprisePacks();                    // whether no surprise pack has any time left
    static bool IsSurprisePack(PackType type) { return type >= PackType::surprise_gift_1 && type <= PackType::surprise_gift_3; }

protected:
    void FillNewRecord(PlayerShopCollection&) override { SavePlayerCollection(); }
    void MendRecord(PlayerShopCollection& record) override { RekeyById(record.SurprisePacks, &PlayerSurprisePack::SurprisePackType); }

private:
    void OnNewDay() override;
    bool UpdatePacks(ShopGroup group);  // brings the record in line with the tables, the schedule and the day; returns whether it changed
    bool IsWithinSellingPeriod(const ShopIAPCsv& row);
    bool HasPackSellingPeriodBegun() const;  // whether one of the operators' sales has begun since InitPacks last ran
    // Takes `seconds` off the time for which a surprise parcel is still sold or, if it isn't, off the time until the next check whether it is due.
    void UpdateSurprisePack(PackType type, float seconds);

    static constexpr float kCheckEvery = 10;  // seconds between two checks whether a surprise parcel is due
    const Shop::ShopDataConfig* _shopData = nullptr;
    int64_t _packsUpdatedAt = 0;                         // when InitPacks last ran, in Unix seconds
    std::vector<std::string> _shopLimitedPackAds;        // products of the limited packs that cost only an ad
    std::array<float, 3> _secondsToSurprisePackCheck{};  // for surprise_gift_1 to surprise_gift_3
};
