#pragma once
#include "economy/resource_item.h"

namespace Resource {

// Rewards of which the player picks one.
struct ResourceCustomizeGroupCsv {
    int32_t groupId = 0;
    std::vector<ResourceItemCsv2> rewards;
    DESCRIBE(ResourceCustomizeGroupCsv, groupId, rewards)
};

// The rewards that let the player choose what he gets.
struct ResourceConfigData {
    std::vector<ResourceCustomizeGroupCsv> customizeGroups;  // of each group the player picks one reward

    // The last of two groups with one id counts; an unknown group has no rewards.
    std::vector<ResourceItem> GetCustomizeGroupRewards(int groupId) const;
    DESCRIBE(ResourceConfigData, customizeGroups)
};

}  // namespace Resource
