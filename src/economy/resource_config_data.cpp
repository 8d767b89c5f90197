#include "economy/resource_config_data.h"

#include <algorithm>

std::vector<ResourceItem> Resource::ResourceConfigData::GetCustomizeGroupRewards(int groupId) const {
    std::vector<ResourceItem> rewards;
    const auto group = std::ranges::find(customizeGroups.rbegin(), customizeGroups.rend(), groupId, &ResourceCustomizeGroupCsv::groupId);
    if (group != customizeGroups.rend())
        for (const ResourceItemCsv2& reward : group->rewards) rewards.push_back(reward.ToResourceItem());
    return rewards;
}
