#pragma once
#include <map>

#include "economy/resource_item.h"
#include "foundation/rarity_enum.h"

namespace IdleReward {

struct IdleRewardConfigCsv {
    float idleTimeMin = 0;                   // seconds before anything can be claimed
    float idleTimeMax = 1;                   // seconds; longer times pay no more than this
    float idleTimeExtraReward = 0;           // seconds since the last claim after which an ad gives extra rewards
    std::vector<ResourceType> resourceType;  // one of these kinds is picked at random for each item
    int32_t lastCampaignIdFirstHalf = 0;     // the last stage in IdleRewardCampaignFirstHalfConfig

    ResourceType GetRandomResourceType() const;
    DESCRIBE(IdleRewardConfigCsv, idleTimeMin, idleTimeMax, idleTimeExtraReward, resourceType, lastCampaignIdFirstHalf)
};

struct IdleRewardConfigData {
    std::vector<IdleRewardConfigCsv> configs;  // only the last row is used
    IdleRewardConfigCsv config;

    void Convert() {
        if (!configs.empty()) config = configs.back();
    }
    const IdleRewardConfigCsv& GetConfig() const { return config; }
    DESCRIBE(IdleRewardConfigData, configs)
};

// What a stage pays for idleTimeMax seconds; a shorter time pays its share.
struct IdleRewardCsv {
    int32_t campaignId = 0;                     // the stage
    std::vector<Unit> goldReward, traitReward;  // an amount each, split into units such as thousands
    // How many items of each rarity.
    int32_t commonReward = 0, uncommonReward = 0, rareReward = 0, epicReward = 0, legendaryReward = 0;

    std::vector<ResourceItem> GetMoneyRewards(float share) const;      // first the gold, even if it is 0
    ResourceItem GetGoldReward(float share) const;                     // share: the idle time, as a part of the longest one that pays
    std::map<RarityEnum, int> GetItemRewardNumber(float share) const;  // share: the idle time, as a part of the longest one that pays
    DESCRIBE(IdleRewardCsv, campaignId, (goldReward, Columns("gold_{0}")), (traitReward, Columns("trait_{0}")), commonReward,
        uncommonReward, rareReward, epicReward, legendaryReward)
};

// What the idle chest pays at each stage of the campaign.
struct IdleRewardCampaignConfig {
    std::vector<IdleRewardCsv> rewards;
    std::map<int, IdleRewardCsv> rewardMap;  // by the stage's id
    int maxCampaignId = 0;                   // the last stage in the table

    void Convert();                                                  // called after loading: fills the map from the rows
    const IdleRewardCsv& GetIdleRewardCsv(int campaignLevel) const;  // the last one for a stage without a row
    const IdleRewardCsv& GetLastReward() const;                      // the last row of the table
    DESCRIBE(IdleRewardCampaignConfig, rewards)
};

// The table is long. It is split in two, because a player needs only the half that has his stage.
struct IdleRewardCampaignFirstHalfConfig : IdleRewardCampaignConfig {};   // the rows of the earlier stages
struct IdleRewardCampaignSecondHalfConfig : IdleRewardCampaignConfig {};  // the rows of the later stages

}  // namespace IdleReward
