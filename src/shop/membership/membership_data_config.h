#pragma once
#include "economy/resource_item.h"

struct MembershipConfigCsv {
    std::string gameProductId;
    float duration = 0;  // seconds that one purchase adds
    // For members: how many more ads a floor of the ring dungeon offers, each for a new choice of doors; and by how many levels the dungeon's
    // foes and its ring are higher.
    int32_t ringDungeonFreeRefresh = 0, ringDungeonLevel = 0;
    int32_t minigameUnlockLevel = 0;  // from this floor of the tower on members can let it be cleared automatically
    std::vector<ResourceItemCsv2> dailyBonus;
    std::vector<ResourceItem> GetDailyBonusRewards() const;
    DESCRIBE(MembershipConfigCsv, gameProductId, duration, ringDungeonFreeRefresh, ringDungeonLevel, minigameUnlockLevel, dailyBonus)
};

namespace Membership {

struct MembershipDataConfig {
    std::vector<MembershipConfigCsv> rows;
    MembershipConfigCsv config;  // the last row, the only one that is used
    void Convert() {
        if (!rows.empty()) config = rows.back();
    }
    DESCRIBE(MembershipDataConfig, rows)
};

}  // namespace Membership
