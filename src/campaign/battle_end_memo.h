#pragma once
#include "battle/battle_end_memo.h"
#include "economy/resource_item.h"

struct CampaignTrackingBattleEndMemo : BattleEndMemo {  // its playing time leaves out what was spent in other battles
    DateTime startTime;
    int startWave = 0;
    float bossRemainHp = 1;
    BigNumber totalGoldEarn;

    std::string GetBattleInfo() const;
    ResourceItem GetGoldEarn() const { return {MoneyType::gold, totalGoldEarn}; }
    void UpdateGoldEarn(const BigNumber& goldAdd) { totalGoldEarn = totalGoldEarn + goldAdd; }
};
