#pragma once
#include "campaign/battle_end_memo.h"

struct FirebaseBattleEndTracker {
    static void LogBattleEndCampaign(BattleEndResultEnum battleResult, const CampaignTrackingBattleEndMemo& memo);
};
