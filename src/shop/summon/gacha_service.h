#pragma once
#include <array>

#include "analytics/sources.h"
#include "economy/resource_item.h"
#include "foundation/result_code.h"
#include "playerdata/player_service.h"
#include "shop/summon/gacha_config_data.h"
#include "shop/summon/player_gacha_collection.h"
#include "uikit/ad_cooldown.h"
#include "uikit/ad_limit.h"
#include "uikit/ads_service.h"
#include "uikit/feature_type.h"

// What one pull has brought.
struct GachaResourceData {
    ::ResourceItem ResourceItem;
    bool IsNew = false;  // the player had none before, and it is the first of this summons
};

// The argument of the page that shows what a summons has brought.
struct GachaDataReward {
    std::vector<GachaResourceData> rewards;
    GachaType gachaType = GachaType::gear;
};

// Summons draw gear, skills or pets. Each of the three pools has a level of its own, which rises with the number of pulls from it and
// makes rare things likelier. When a call returns, the price is paid and all finds are owned; views only show them.
class GachaService final : public PlayerServiceOf<PlayerGachaCollection> {
public:
    GachaService();
    void Initialize() override;

    // ---- summons
    ResultCode GachaNormal(GachaType type, std::vector<GachaResourceData>& results);   // pays for a small summons and makes its pulls
    ResultCode GachaPremium(GachaType type, std::vector<GachaResourceData>& results);  // pays for a large summons and makes its pulls
    void GachaByAds(GachaType type, std::vector<GachaResourceData>& results);          // makes the pulls that a watched ad has paid for
    bool CanGachaNormal() { return CanPay(_config->GetPriceNormalGacha()); }
    bool CanGachaPremium() { return CanPay(_config->GetPricePremiumGacha()); }
    std::vector<ResourceItem> DrawItems(GachaType type, const Gacha::GachaRateConfig& rates, int number) const;  // draws, but gives nothing

    // ---- by ad
    AdLimit AdsOf(GachaType type);
    ResultCode CheckCanWatchAd(GachaType type) { return AdsOf(type).Check(); }
    int GetNumberOfGachaAd(GachaType type);  // pulls of the next summons by ad
    static AdPlacementType GetAdPlacement(GachaType type);

    // ---- the pools
    int GetNumberOfGacha(GachaType type) { return GetRecord().GetPlayerGachaData(type).NumberOfGacha; }  // pulls made from this pool so far
    int GetLevelGacha(int numberSummon, int& expLeft) const { return _config->GetLevelGacha(numberSummon, expLeft); }
    int GetMaxLevelGacha() { return GetRecord().GetMaxLevelGacha(); }
    bool IsMaxLevel(int level) const { return level >= _config->MaxGachaLevel(); }
    static FeatureType GetFeature(GachaType type);  // the feature that opens the pool
    const Gacha::GachaConfigData& GachaConfigData() const { return *_config; }

    // Time until midnight, when the ads that pay for summons are counted anew.
    Duration GetNextDayRefreshTime() { return TimeService::GetNextDayMidNightOfTime(GetRecord().TimeRefresh) - TimeService::CurrentTime(); }
    ShowNotificationType GetShowNotificationType();
    void CheatLevelGacha(GachaType type, int level);
    void RefreshNumberOfWatchAds();

    bool IsShowReward = false;  // the page with the summoned things is being opened; no other summons can begin now

private:
    void OnNewDay() override;
    void MendRecord(PlayerGachaCollection& record) override { RekeyById(record.GachaMap, &PlayerGacha::GachaType); }
    void FillNewRecord(PlayerGachaCollection& record) override { record.TimeRefresh = TimeService::TodayMidnight(); }
    bool CanPay(const Gacha::GachaPriceConfig& price);
    ResultCode GachaForMoney(
        GachaType type, const Gacha::GachaPriceConfig& price, int number, const char* sourceId, std::vector<GachaResourceData>& results);
    // Gives out `number` finds. The price has been paid already, and is only reported.
    std::vector<GachaResourceData> Summon(GachaType type, int number, const char* sourceId, ResourceFromType from, const BigNumber& price);
    bool IsOwned(const ResourceItem& item);
    bool IsHaveADInCountDown();  // whether the player still has to wait for the next summons by ad, in any pool

    const Gacha::GachaConfigData* _config = nullptr;
    std::array<std::map<RarityEnum, std::vector<ResourceItem>>, 3> _items;  // what can be drawn from each pool, by rarity
    AdCooldown _redDot{NotificationType::shop_summon, [this] { return IsHaveADInCountDown(); }};
};

// Draws the contents of summon chests: each thing comes from any of the three pools (GachaType).
class GachaChestService {
public:
    std::vector<ResourceItem> GetResourceItems(int id);  // draws the contents of the chest with this id
};
