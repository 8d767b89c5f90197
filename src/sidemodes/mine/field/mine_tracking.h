#pragma once
#include "battle/battle_end_memo.h"

// The names under which MineTrackingAreaEnd counts the cash, the items and the obstacles.
struct MineParamTracking {
    static constexpr const char *MAX_CASH = "cash", *DYNAMITE = "ite10", *SPACE_STONE = "ite11", *MIRACLE_DUST = "ite12",
                                *MYSTIC_ORB = "ite13", *RAT = "obs1", *BOMB_BARREL = "obs2", *RAT_WITH_DIAMOND_S = "obs3",
                                *MONSTER = "obs4", *EXPLOSIVE_RAT = "obs5", *MAGIC_BLOCK = "obs6", *ICE_SHELL = "obs7", *SLIME = "obs8",
                                *POISON = "obs9";
};

// Records how a play of one area went, for balancing the game.
struct MineTrackingAreaEnd : BattleEndMemo {
    MineTrackingAreaEnd();
    void SetBattleInfo(const std::string& key, int value) { _battleInfo[key] = value; }
    void AddBattleInfo(const std::string& key, int value) { _battleInfo[key] += value; }
    std::string GetBattleInfo() const;  // such as {"cash":0,"ite10":0,…}
    void LogEnd(BattleEndResultEnum result) const;

private:
    engine::Dictionary<std::string, int> _battleInfo;  // what GetBattleInfo reports, by the names in MineParamTracking
};
