#pragma once
#include <vector>

#include "economy/resource_item.h"

// Gathers rewards: while an object of this class lives no list of rewards is shown, and when it is destroyed all of them are shown as one
// list.
class RewardsTogether {
public:
    RewardsTogether();
    RewardsTogether(const RewardsTogether&) = delete;
    ~RewardsTogether();

private:
    std::vector<ResourceItem> _rewards;
};
