#pragma once
#include <optional>

#include "economy/resource_item.h"

ENUM(MinerMarketItemType, stable, random)  // offered every day, or drawn

// A hero who can be recruited. That takes `recruitRequire` runs of the cart, each for `cost` crystals.
struct MinerHeroRecruitCsv {
    int32_t heroId = 0, cost = 0, recruitRequire = 0;  // cost: crystals for a run of the cart; recruitRequire: how many runs
    float timeRecruit = 0;                             // seconds that a run of the cart takes
    DESCRIBE(MinerHeroRecruitCsv, heroId, cost, recruitRequire, timeRecruit)
};

struct MinerMarketItemCsv {
    MinerMarketItemType type = MinerMarketItemType::stable;
    float rate = 0;
    int32_t cost = 0;
    ResourceItemCsv2 reward;
    ResourceItem GetReward() const;  // draws a weapon, armour, skill or pet if the row names only a rarity
    DESCRIBE(MinerMarketItemCsv, type, rate, cost, reward)
};

// A level of the mine.
struct MineIdleConfigCsv {
    int32_t level = 0;
    int32_t expRequire = 0;      // to rise from the level before
    int32_t rewardQuantity = 0;  // crystals in a cart
    DESCRIBE(MineIdleConfigCsv, level, expRequire, rewardQuantity)
};

namespace Miner::Model {

struct MinerConfigData {
    static constexpr int MARKET_ITEM_MAX_RANDOM_ITEM = 4;  // offers that are drawn for the market at once

    std::string shopSpecialGameProductId;              // the special pack, whose benefits stand below
    int32_t expMineReceived = 0;                       // the mine's experience for each cart
    int32_t maxTimePlayFree = 0, maxTimePlayByAd = 0;  // carts of crystals that can be claimed in a day: free ones, and more for ads
    // Benefits of the special pack.
    int32_t numberRefresh = 0;            // how many times a day an owner of the pack can replace the market's offers
    float idleRewardsBonus = 0;           // 0.5: 50 % more crystals
    float reduceHeroRecruitingSpeed = 1;  // 0.5: a hero needs only half the runs of the cart
    int32_t timePlayFreeBonus = 0;        // more free carts a day for owners of the special pack
    std::vector<MinerHeroRecruitCsv> heroRecruits;
    std::vector<MinerMarketItemCsv> marketItemList;
    std::vector<MineIdleConfigCsv> idleLevels;  // the levels of the mine

    engine::Dictionary<int32_t, MinerHeroRecruitCsv> heroRecruitMap;
    engine::Dictionary<int32_t, MineIdleConfigCsv> mineIdleConfigCsv;  // idleLevels, by the level of the mine
    int32_t maxMineIdleLevel = 0;
    void Convert();  // called after loading: fills the maps from the rows

    // The goods for a new day: all that are always on sale, and as many random ones as are asked for.
    std::vector<MinerMarketItemCsv> GetNewMarketItemData(int randomRewardNumber) const;
    std::optional<int> GetExpRequireNextLevel(int currentLevel) const;
    int GetMineIdleReward(int currentLevel) const;  // the crystals in a cart
    DESCRIBE(MinerConfigData, shopSpecialGameProductId, expMineReceived, maxTimePlayFree, maxTimePlayByAd, numberRefresh, idleRewardsBonus,
        reduceHeroRecruitingSpeed, timePlayFreeBonus, heroRecruits, marketItemList, idleLevels)
};

}  // namespace Miner::Model
