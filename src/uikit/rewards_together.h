#pragma once
#include <vector>

#include "economy/resource_item.h"

// While one lives, lists of rewards do not show themselves: they come as one list when it ends.
class RewardsTogether {
public:
    RewardsTogether();
    RewardsTogether(const RewardsTogether&) = delete;
    ~RewardsTogether();

private:
    std::vector<ResourceItem> _rewards;
};
