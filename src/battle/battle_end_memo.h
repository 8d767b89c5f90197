#pragma once
#include <set>
#include <string>

#include "analytics/analytics.h"
#include "foundation/time_service.h"

// `other`: the player left the fight before it was won or lost.
ENUM(BattleEndResultEnum, lose, win, other)

// What is reported about one attempt at a stage or level, for those who balance the game.
struct BattleEndMemo {
    int stageId = 0;      // the campaign's stage, or the dungeon's level
    int maxWave = 0;      // how far the hero came: the wave in the campaign, the won waves or levels in a dungeon
    double playTime = 0;  // in seconds
    std::set<int> heroUsed;
    DateTime lastStartTime;  // when the fight began or last went on: CountPlayTime counts from here

    std::string GetHeroUsed() const;  // the ids of the heroes who fought, such as "[101,104]"
    void Log(std::string_view battleType, BattleEndResultEnum battleResult, const Analytics::Parameters& more = {}) const;
    void CountPlayTime() { playTime += (TimeService::CurrentTime() - lastStartTime).TotalSeconds(); }
};
