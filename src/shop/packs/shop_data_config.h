#pragma once
#include "economy/resource_item.h"
#include "playerdata/schedule/event_time.h"
#include "uikit/feature_type.h"

ENUM(ShopResetType, none, daily, weekly)
ENUM(ShopGroup, bundle, limited, special, gem)

struct ShopConstant {
    static constexpr int UNLIMIT_NUMBER = -1;
    // Seconds of play after which the surprise parcels come.
    static constexpr float SURPRISE_GIFT_1_START_TIME = 7200, SURPRISE_GIFT_2_START_TIME = 12000, SURPRISE_GIFT_3_START_TIME = 16800,
                           SURPRISE_GIFT_TIME_NONE = -1;
};

// A pack: what is in it, how often it is sold and when.
struct ShopIAPCsv {
    int32_t id = 0;
    std::string gameProductId, packName, packDes;  // packName: the localization key of its name; packDes is not shown anywhere
    float packProfit = 0;                          // how many times its price the pack is worth, for its badge; 0: no badge
    int32_t limitNumber = 0;                       // how often the pack can be bought in a day, in a week or ever; -1: any number of times
    ShopResetType resetType = ShopResetType::none;
    std::vector<ResourceItemCsv2> rewards;
    bool isFree = false;         // costs nothing but an ad
    std::string backgroundPath;  // picture of the pack
    PackType packType = PackType::none;
    // When the sale begins, in Unix seconds (0: the pack is always sold), and how many seconds it lasts. The operators' schedule replaces both.
    int64_t startTime = 0, duration = 0;

    std::vector<ResourceItem> GetRewards() const;
    bool IsHaveReward(ResourceType type) const;
    bool IsHaveRemoveAdReward() const { return IsHaveReward(ResourceType::remove_ads); }
    bool IsHaveAutoBoosterReward() const { return IsHaveReward(ResourceType::auto_booster); }
    bool IsHaveTimeLimit() const { return startTime > 0; }
    engine::DateTime GetStartTime() const { return engine::DateTime::FromUnixSeconds(startTime); }
    engine::DateTime GetEndTime() const { return engine::DateTime::FromUnixSeconds(startTime + duration); }
    bool IsSaleRunning(engine::DateTime now) const { return !IsHaveTimeLimit() || (GetStartTime() <= now && now < GetEndTime()); }
    DESCRIBE(ShopIAPCsv, id, gameProductId, packName, packDes, packProfit, limitNumber, resetType, rewards, isFree, backgroundPath,
        packType, startTime, duration)
};

// A hero whom the buyer of the hero pack can choose.
struct HeroIdInHeroPack {
    int32_t heroId = 0;
    DESCRIBE(HeroIdInHeroPack, heroId)
};

// The feature in which a reward is used. Packs with this reward are sold only to players who have opened that feature.
struct FeatureThatUsesReward {
    ResourceType resourceType = ResourceType::money;
    int32_t resourceId = 0;  // -1: all rewards of this type
    FeatureType featureType = FeatureType::none;
    std::string page;  // the view in which the reward is used
    DESCRIBE(FeatureThatUsesReward, resourceType, resourceId, featureType, page)
};

namespace Shop {

struct ShopDataConfig {
    std::vector<ShopIAPCsv> bundles, limited, specials, gems;  // limited: packs that can be bought again each day or week
    std::vector<HeroIdInHeroPack> heroIdInHeroPacks;           // the heroes that can be chosen in the hero pack
    std::vector<ResourceItemCsv2> firstPurchaseRewards;
    std::vector<FeatureThatUsesReward> places;  // where each reward is used
    int32_t firstRewardHeroId = 0;              // the hero among firstPurchaseRewards
    engine::Dictionary<int32_t, ShopIAPCsv> bundlePacks, limitedPacks, specialPacks, gemPacks;

    const engine::Dictionary<int32_t, ShopIAPCsv>& Packs(ShopGroup group) const;
    const ShopIAPCsv* Find(ShopGroup group, const std::string& gameProductId) const;
    void Convert();  // called after loading: fills the maps from the rows
    DESCRIBE(ShopDataConfig, bundles, limited, specials, gems, heroIdInHeroPacks, firstPurchaseRewards, places, firstRewardHeroId)
};

}  // namespace Shop
