#pragma once
#include <functional>

#include "economy/stat_type.h"

class PlayerStatsService;

// The state of an upgrade line in the home screen's list: whether it is unlocked and whether it has its last level.
class StatRowModel {
public:
    StatRowModel(::EnhanceStatType line, bool isUnlock, bool isMax) : EnhanceStatType(line), IsUnlock(isUnlock), IsMax(isMax) {}
    void UpdateModel(PlayerStatsService& service);
    void RegisterEvent(std::function<void()> onUpdate) { _onUpdate = std::move(onUpdate); }
    void NotifyUpdate() const {
        if (const auto update = _onUpdate) update();
    }

    const ::EnhanceStatType EnhanceStatType;
    bool IsUnlock;
    bool IsMax;

private:
    std::function<void()> _onUpdate;
};

// Sorts unlocked lines first, stat by stat, then the locked ones, then those that have their last level.
struct StatSortOrder {
    static int Compare(const StatRowModel& x, const StatRowModel& y);
};
