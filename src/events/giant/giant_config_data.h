#pragma once
// The tables of the angry giant's league: the giant's strength and the pay at each level, the rewards for each place of a season, the
// activity of the rivals, and the goods of the sweet shop.
#include <map>

#include "economy/resource_item.h"

namespace EventAngryGiant {

ENUM(EventAngryGiantRankType, tin, bronze, silver, gold, diamond)
ENUM(EventAngryGiantPromotion, maintain, promote, demote)
ENUM(RefreshShopType, None, Free, Ad)

struct EventAngryGiantConstant {
    static constexpr EventAngryGiantRankType DEFAULT_RANK = EventAngryGiantRankType::tin;
    static constexpr int DEFAULT_LEVEL = 1;
    static constexpr int REWARD_LOWEST_LEVEL = 0;                                // the level whose row pays for a defeat at level 1
    static constexpr int GEM_BASE_TO_GET_KEY = 100, GEM_NEED_PER_USE_KEY = 100;  // gem price of a day's first key, and its rise per key
    static constexpr int BOT_NUMBER_PER_TYPE = 3;  // number of rivals of each type: easy, normal and hard to beat
    static constexpr int SHOP_DAILY_ITEM_NUMBER = 8;
};

// The length of a fight, and how many keys and new goods a day brings.
struct EventAngryGiantConfigCsv {
    float battleDuration = 30;  // seconds
    // A player with fewer keys than maxKeyReset gets the missing ones each day. maxAdReset: how many more keys a day ads can bring.
    int32_t maxKeyReset = 0, maxAdReset = 0;
    // How often a day the player can renew the shop's goods for free, and by watching ads.
    int32_t numberRefreshShopFree = 0, numberRefreshShopByAd = 0;
    DESCRIBE(EventAngryGiantConfigCsv, battleDuration, maxKeyReset, maxAdReset, numberRefreshShopFree, numberRefreshShopByAd)
};

// What the owner of the event's special pack gets on top.
struct AngryGiantSpecialPackBonus {
    int32_t bonusKey = 0, bonusRefreshShop = 0;  // more keys, and more free changes of the shop's goods, each day
    float bonusCandyBattle = 1;                  // factor for the candy of a fight
    DESCRIBE(AngryGiantSpecialPackBonus, bonusKey, bonusRefreshShop, bonusCandyBattle)
};

// The giant's attack and health at one of his levels.
struct AngryGiantBattleLevelCsv {
    int32_t level = 0;
    std::vector<Unit> attackStat, healthStat;
    DESCRIBE(AngryGiantBattleLevelCsv, level, (attackStat, Columns("attack_{0}")), (healthStat, Columns("health_{0}")))
};

// The giant's levels for the players of one rank.
struct AngryGiantBattleConfigCsv {
    EventAngryGiantRankType rankType{};
    std::vector<AngryGiantBattleLevelCsv> levelData;
    DESCRIBE(AngryGiantBattleConfigCsv, rankType, levelData)
};

// What the player wins at one of the giant's levels.
struct AngryGiantBattleRewardLevelCsv {
    int32_t level = 0, trophyReward = 0;
    std::vector<ResourceItemCsv2> rewards;
    std::vector<ResourceItem> GetRewards() const { return ToResourceItems(rewards); }
    DESCRIBE(AngryGiantBattleRewardLevelCsv, level, trophyReward, rewards)
};

// What each of the giant's levels pays the players of one rank.
struct AngryGiantBattleRewardCsv {
    EventAngryGiantRankType rankType{};
    std::vector<AngryGiantBattleRewardLevelCsv> levelData;
    DESCRIBE(AngryGiantBattleRewardCsv, rankType, levelData)
};

// What a place in the season's table brings: its rewards, and whether the player rises or falls.
struct AngryGiantRankPositionCsv {
    int32_t rankPosition = 0;              // 1 is the best
    EventAngryGiantPromotion promotion{};  // whether the player rises a rank, keeps it or falls
    std::vector<ResourceItemCsv2> rewards;
    std::vector<ResourceItem> GetRewards() const { return ToResourceItems(rewards); }
    DESCRIBE(AngryGiantRankPositionCsv, rankPosition, promotion, rewards)
};

struct AngryGiantRankCsv {
    EventAngryGiantRankType rankType{};
    std::vector<AngryGiantRankPositionCsv> rankPosition;
    DESCRIBE(AngryGiantRankCsv, rankType, rankPosition)
};

// How often the easy, normal and hard rivals of a rank fight.
struct AngryGiantRankPlayerCsv {
    EventAngryGiantRankType rankType{};
    int32_t easyPlayerPlayTime = 0, normalPlayerPlayTime = 0, hardPlayerPlayTime = 0;  // how many fights such a rival fights each day
    DESCRIBE(AngryGiantRankPlayerCsv, rankType, easyPlayerPlayTime, normalPlayerPlayTime, hardPlayerPlayTime)
};

// One of the goods that the sweet shop may offer.
struct AngryGiantShopRewardCsv {
    int32_t id = 0;
    float rate = 0;
    int32_t candyCost = 0;
    ResourceItemCsv2 reward;
    ResourceItem GetReward() const;  // draws a weapon, armour, skill or pet if the row names only a rarity
    DESCRIBE(AngryGiantShopRewardCsv, id, rate, candyCost, reward)
};

struct AngryGiantShopHeroCsv {
    int32_t heroId = 0, cost = 0;
    DESCRIBE(AngryGiantShopHeroCsv, heroId, cost)
};

struct BotName {
    std::string botName;
    DESCRIBE(BotName, botName)
};

struct EventAngryGiantConfigData {
    using Rank = EventAngryGiantRankType;
    std::vector<EventAngryGiantConfigCsv> configs;  // only the last row counts, here and in specialPackBonuses
    std::vector<AngryGiantSpecialPackBonus> specialPackBonuses;
    std::vector<AngryGiantBattleConfigCsv> battleConfigs;
    std::vector<AngryGiantBattleRewardCsv> battleRewards;
    std::vector<AngryGiantRankCsv> rankConfigs;
    std::vector<AngryGiantRankPlayerCsv> rankPlayerList;
    std::vector<AngryGiantShopRewardCsv> shopDailyRewards;
    std::vector<AngryGiantShopHeroCsv> shopHeroes;  // only the first row is used
    std::vector<BotName> names;

    EventAngryGiantConfigCsv config;
    AngryGiantSpecialPackBonus specialPackBonus;
    AngryGiantShopHeroCsv angryGiantShopHeroCsv;
    std::map<Rank, std::map<int, AngryGiantBattleLevelCsv>> battleConfigMap;
    std::map<Rank, std::map<int, AngryGiantBattleRewardLevelCsv>> battleRewardMap;
    std::map<Rank, std::vector<AngryGiantRankPositionCsv>> rankConfigMap;
    std::vector<std::string> botNames;
    void Convert();  // called after loading: fills the maps from the rows

    // An unknown rank uses the rows of tin. Levels past the last row use the last row, levels missing in between the first one.
    const AngryGiantBattleLevelCsv& GetBattleLevelData(Rank rankType, int level) const;
    const AngryGiantBattleRewardLevelCsv& GetBattleRewardLevelData(Rank rankType, int level) const;
    // What this place in the season's table brings.
    const AngryGiantRankPositionCsv& GetRankPositionData(Rank rankType, int rankPosition) const;
    const AngryGiantRankPlayerCsv& GetAngryGiantRankBot(Rank rankType) const;
    int GetBotTotalTrophyOfRank(Rank rankType, int winNumber, int loseNumber) const;
    std::vector<AngryGiantShopRewardCsv> GetNewShopDailyRewardData(int rewardNumber) const;  // draws so many goods for the sweet shop
    DESCRIBE(EventAngryGiantConfigData, configs, specialPackBonuses, battleConfigs, battleRewards, rankConfigs, rankPlayerList,
        shopDailyRewards, shopHeroes, names)
};

}  // namespace EventAngryGiant
