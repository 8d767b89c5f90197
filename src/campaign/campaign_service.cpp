#include "campaign/campaign_service.h"

#include <algorithm>

#include "analytics/attribution.h"
#include "analytics/tool_tracking_service.h"
#include "battle/gameplay_mode.h"
#include "campaign/battle_end_tracker.h"
#include "economy/resource_tracker.h"
#include "foundation/singleton.h"
#include "uikit/notification_service.h"

using Level = CampaignDifficultLevel;

// ---------------------------------------------------------------- the record

bool PlayerCampaignCollection::OnWin(bool& newDifficulty) {
    const int next = CampaignHelper::GetNextCampaignLevel(CurrentStage);
    newDifficulty = CampaignHelper::GetDifficulty(MaxReachedStage) < CampaignHelper::GetDifficulty(next);
    CurrentStage = next;
    if (MaxReachedStage >= next) return false;
    MaxReachedStage = next;
    return true;
}

bool PlayerCampaignCollection::IsClaimedReward(Level level) const {
    return std::ranges::find(RewardsClaimed, level) != RewardsClaimed.end();
}

CampaignService::CampaignService() : PlayerServiceOf("player_campaign") {}

void CampaignService::UpdatePlayerCollection() {
    PlayerServiceOf::UpdatePlayerCollection();
    CurrentWave = CampaignConstant::WAVE_MIN;
    _trackingMemo.reset();
}

void CampaignService::MendRecord(PlayerCampaignCollection& record) {
    if (CampaignHelper::GetDifficulty(record.CurrentStage) > CampaignConstant::DIFFICULTY_MAX) record.CurrentStage = record.MaxReachedStage;
    for (int32_t* stage : {&record.CurrentStage, &record.MaxReachedStage}) *stage = CampaignHelper::GetNearestStage(*stage);
    record.MaxReachedStage = std::max(record.MaxReachedStage, record.CurrentStage);
}

// ---------------------------------------------------------------- changing the stage

void CampaignService::OnStageClear() {
    TrackingAppsFlyer(GetCurrentStage());
    bool newDifficulty = false;
    const bool newMax = GetRecord().OnWin(newDifficulty);
    SavePlayerCollection();
    Pub(this, MessageId::campaign_stage_change, true);
    if (newMax) Pub(this, MessageId::campaign_reach_new_max_stage);
    if (newDifficulty) Singleton::Of<NotificationService>().PushNotification(NotificationType::leaderboard);
}

void CampaignService::OnStageLose() {
    GetRecord().OnLose();
    SavePlayerCollection();
    Pub(this, MessageId::campaign_stage_change, false);
}

bool CampaignService::CheatState(int stageId) {
    if (!CampaignHelper::IsStage(stageId)) return false;
    GetRecord().CheatStage(stageId);
    SavePlayerCollection();
    Pub(this, MessageId::campaign_stage_change, true);
    return true;
}

// ---------------------------------------------------------------- rewards of the difficulties

CampaignRewardState CampaignService::GetCampaignRewardState(int& difficultLevel) {
    const PlayerCampaignCollection& record = GetRecord();
    const int reached = CampaignHelper::GetDifficulty(record.MaxReachedStage), last = static_cast<int>(Level::legendary);
    for (difficultLevel = 1; difficultLevel <= last; ++difficultLevel) {
        if (difficultLevel > reached) return CampaignRewardState::LOCK;
        if (!record.IsClaimedReward(static_cast<Level>(difficultLevel))) return CampaignRewardState::CAN_CLAIM;
    }
    difficultLevel = static_cast<int>(Level::endless);
    if (reached <= last) return CampaignRewardState::LOCK;
    return record.IsClaimedReward(Level::endless) ? CampaignRewardState::CLAIMED_ALL : CampaignRewardState::CAN_CLAIM;
}

void CampaignService::ClaimReward(int campaignDifficultLevelInt) {
    GetRecord().ClaimRewards(static_cast<Level>(campaignDifficultLevelInt));
    Singleton::Of<NotificationService>().PushNotification(NotificationType::leaderboard);
    SavePlayerCollection();
}

// ---------------------------------------------------------------- the report about the present attempt

void CampaignService::StartNewTracking(int heroUsing) {
    CampaignTrackingBattleEndMemo& memo = _trackingMemo.emplace();
    memo.startTime = memo.lastStartTime = TimeService::CurrentTime();
    memo.stageId = GetCurrentStage();
    memo.startWave = CurrentWave;
    memo.heroUsed = {heroUsing};
}

void CampaignService::ContinueOldTracking(int heroUsing) {
    if (!_trackingMemo || _trackingMemo->stageId != GetCurrentStage()) return StartNewTracking(heroUsing);
    _trackingMemo->heroUsed.insert(heroUsing);
    _trackingMemo->lastStartTime = TimeService::CurrentTime();
}

void CampaignService::OnChangeHeroToTracking(int heroUsing) {
    if (_trackingMemo) _trackingMemo->heroUsed.insert(heroUsing);
}

void CampaignService::UpdateTrackingGoldEarn(const BigNumber& goldAdd) {
    if (_trackingMemo) _trackingMemo->UpdateGoldEarn(goldAdd);
}

void CampaignService::PushTracking(BattleEndResultEnum battleResult, float bossHealthPercent, bool runOutOfTime) {
    if (!_trackingMemo) return;
    CampaignTrackingBattleEndMemo memo = *std::exchange(_trackingMemo, std::nullopt);
    memo.CountPlayTime();
    memo.bossRemainHp = bossHealthPercent;
    memo.maxWave = CurrentWave;
    FirebaseBattleEndTracker::LogBattleEndCampaign(battleResult, memo);
    const ResourceItem gold = memo.GetGoldEarn();
    FirebaseResourceTracker::LogEarnResource({&gold, 1}, EarnSource::campaign, std::to_string(memo.stageId));
    if (battleResult == BattleEndResultEnum::win)
        ToolTrackingService::TrackBattleWin(engine::EnumName(GameplayMode::campaign), GetCurrentStage());
    else
        ToolTrackingService::TrackBattleLoss(engine::EnumName(GameplayMode::campaign), GetCurrentStage(),
            battleResult == BattleEndResultEnum::other ? 3
            : runOutOfTime                             ? 2
                                                       : 1);
}

// Tells the attribution service that one of the first five stages was won.
void CampaignService::TrackingAppsFlyer(int stageWin) {
    const int number = stageWin - CampaignHelper::GetFirstDefaultCampaignLevel() + 1;
    if (number >= 1 && number <= 5) Singleton::Of<AppsFlyerService>().LogEventCompleteCampaign(number);
}
