#pragma once
#include <functional>

#include "economy/stat_type.h"

class PlayerStatsService;

// What a row of the home screen's list shows of its line: whether it is open and whether it is full.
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

// Open lines first, stat by stat, then the locked ones, then those that are full.
struct StatSortOrder {
    static int Compare(const StatRowModel& x, const StatRowModel& y);
};
