#include "campaign/battle_end_tracker.h"

#include "analytics/analytics.h"
#include "economy/player_stats_service.h"

void FirebaseBattleEndTracker::LogBattleEndCampaign(BattleEndResultEnum battleResult, const CampaignTrackingBattleEndMemo& memo) {
    memo.Log("CAMPAIGN", battleResult, {{"battle_info", memo.GetBattleInfo()}});
    if (battleResult != BattleEndResultEnum::win) return;
    Analytics::Parameters stats{{"stage_id", memo.stageId}};
    for (const auto& [stat, level] : PlayerService::Of<PlayerStatsService>().GetStatLevel())
        stats.emplace_back(engine::EnumName(stat), level);
    Analytics::Log("battle_stats", stats);
}
