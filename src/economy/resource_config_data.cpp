#include "economy/resource_config_data.h"

#include <algorithm>

std::vector<ResourceItem> Resource::ResourceConfigData::GetCustomizeGroupRewards(int groupId) const {
    const auto group = std::ranges::find(customizeGroups.rbegin(), customizeGroups.rend(), groupId, &ResourceCustomizeGroupCsv::groupId);
    return group == customizeGroups.rend() ? std::vector<ResourceItem>() : ToResourceItems(group->rewards);
}
