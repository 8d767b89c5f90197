#pragma once
#include <set>
#include <string>

#include "economy/resource_item.h"
#include "foundation/time_service.h"

// `other`: the player left before it was decided.
ENUM(BattleEndResultEnum, lose, win, other)

// One attempt at a stage, measured for those who balance the game.
struct CampaignTrackingBattleEndMemo {
    DateTime startTime, lastStartTime;
    int startWave = 0, maxWave = 0;
    int stageId = 0;
    double playTime = 0;  // without the time spent in other battles
    std::set<int> heroUsed;
    float bossRemainHp = 1;
    BigNumber totalGoldEarn;

    std::string GetHeroUsed() const;    // "[101,104]"
    std::string GetBattleInfo() const;
    ResourceItem GetGoldEarn() const { return {MoneyType::gold, totalGoldEarn}; }
    void UpdateGoldEarn(const BigNumber& goldAdd) { totalGoldEarn = totalGoldEarn + goldAdd; }
};
