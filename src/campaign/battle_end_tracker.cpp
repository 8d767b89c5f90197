#include "campaign/battle_end_tracker.h"

#include "analytics/analytics.h"
#include "economy/player_stats_service.h"

void FirebaseBattleEndTracker::LogBattleEndCampaign(BattleEndResultEnum battleResult, const CampaignTrackingBattleEndMemo& memo) {
    Analytics::Log("battle_end", {{"battle_type", "CAMPAIGN"}, {"stage_id", memo.stageId}, {"win", static_cast<int>(battleResult)},
                        {"play_time", static_cast<int64_t>(memo.playTime)}, {"hero_used", memo.GetHeroUsed()}, {"max_wave", memo.maxWave},
                        {"battle_info", memo.GetBattleInfo()}});
    if (battleResult != BattleEndResultEnum::win) return;
    Analytics::Parameters stats{{"stage_id", memo.stageId}};
    for (const auto& [stat, level] : PlayerService::Of<PlayerStatsService>().GetStatLevel()) stats.emplace_back(engine::EnumName(stat), level);
    Analytics::Log("battle_stats", stats);
}
