#pragma once
// The tables of the fruit events: for how many pulls a fruit opens, what may be in it, and the chests on the progress bar that fills with
// all pulls of a season.
#include "economy/resource_item.h"

struct SummonLevelRequired {
    int32_t level = 0, summonRequired = 0;  // the n-th fruit of a day opens after so many pulls
    DESCRIBE(SummonLevelRequired, level, summonRequired)
};

// How likely a fruit's reward is to be drawn, compared with those of the other fruits.
struct FruitRewardRate {
    int32_t fruitId = 0;
    float rate = 0;
    DESCRIBE(FruitRewardRate, fruitId, rate)
};

struct FruitRewardDataCsv {
    int32_t id = 0;
    std::vector<ResourceItemCsv2> rewards;
    std::vector<ResourceItem> GetRewards() const { return ToResourceItems(rewards); }
    DESCRIBE(FruitRewardDataCsv, id, rewards)
};

// A chest on the season's progress bar.
struct WealthyBarDataCsv {
    int32_t id = 0, summonRequired = 0;  // summonRequired identifies the chest in a player's record
    std::vector<ResourceItemCsv2> rewards;
    std::vector<ResourceItem> GetRewards() const { return ToResourceItems(rewards); }
    DESCRIBE(WealthyBarDataCsv, id, summonRequired, rewards)
};

// The tables of an event in which the player gets fruits for summons. Each such event has a type of its own, below.
struct FruitConfigData {
    std::vector<SummonLevelRequired> levels;  // how many pulls each fruit of a day requires
    std::vector<FruitRewardRate> rates;
    std::vector<FruitRewardDataCsv> fruits;
    std::vector<WealthyBarDataCsv> wealthyBar;                             // the chests on the season's progress bar
    engine::Dictionary<int32_t, SummonLevelRequired> summonLevelRequired;  // `levels` by their level
    engine::Dictionary<int32_t, FruitRewardDataCsv> fruitRewardDataCsv;    // `fruits` by their id
    // How many fruits the player can pick in a day, and the pulls that the last chest on the bar asks for.
    int maxNumberFruit = 0, maxSummonRequiredBonusReward = 0;
    void Convert();                                                // called after loading: fills the maps from the rows
    int NumberSummonRequired(int currentNumberGetFruit) const;     // pulls needed today for the next fruit; 0 when no fruit is left
    const WealthyBarDataCsv* FindBonus(int summonRequired) const;  // the chest for exactly so many pulls; null if there is none
    DESCRIBE(FruitConfigData, levels, rates, fruits, wealthyBar)
};

namespace EventSummon::Model::DataCsv {
struct EventSummonConfigData : FruitConfigData {
    DESCRIBE(EventSummonConfigData)
};
}  // namespace EventSummon::Model::DataCsv
namespace EventNewYear::Model {
struct EventNewYearConfigData : FruitConfigData {
    DESCRIBE(EventNewYearConfigData)
};
}  // namespace EventNewYear::Model
namespace EventLunarNewYear {
struct EventLunarNewYearConfigData : FruitConfigData {
    DESCRIBE(EventLunarNewYearConfigData)
};
}  // namespace EventLunarNewYear
