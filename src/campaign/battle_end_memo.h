#pragma once
#include "battle/battle_end_memo.h"
#include "economy/resource_item.h"

struct CampaignTrackingBattleEndMemo : BattleEndMemo {  // playTime leaves out the time that was spent in other modes
    DateTime startTime;
    int startWave = 0;
    float bossRemainHp = 1;  // the share of the boss's health that is left
    BigNumber totalGoldEarn;

    std::string GetBattleInfo() const;  // JSON for the report: start time, first wave, the boss's remaining health
    ResourceItem GetGoldEarn() const { return {MoneyType::gold, totalGoldEarn}; }
    void UpdateGoldEarn(const BigNumber& goldAdd) { totalGoldEarn = totalGoldEarn + goldAdd; }
};
