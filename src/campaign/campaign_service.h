#pragma once
#include <optional>

#include "campaign/battle_end_memo.h"
#include "campaign/campaign_helper.h"
#include "playerdata/player_service.h"

ENUM(CampaignRewardState, LOCK, CLAIMED_ALL, CAN_CLAIM)

struct PlayerCampaignCollection : BasePlayerComponent {
    int32_t CurrentStage = CampaignHelper::GetFirstDefaultCampaignLevel();
    int32_t MaxReachedStage = CampaignHelper::GetFirstDefaultCampaignLevel();  // entered, not necessarily won
    std::vector<CampaignDifficultLevel> RewardsClaimed;

    bool OnWin(bool& newDifficulty);  // true when no stage so high was reached before
    void OnLose() { CurrentStage = CampaignHelper::GetPreviousCampaignLevel(CurrentStage); }
    void CheatStage(int stageId) { CurrentStage = MaxReachedStage = stageId; }
    void ClaimRewards(CampaignDifficultLevel level) { RewardsClaimed.push_back(level); }
    bool IsClaimedReward(CampaignDifficultLevel level) const;
    int GetCurrentStage() const { return CurrentStage; }
    int GetMaxReachedStage() const { return MaxReachedStage; }
    DESCRIBE(PlayerCampaignCollection, (CurrentStage, Key("current_stage")), (MaxReachedStage, Key("max_reached_stage")),
        (RewardsClaimed, Key("reward_claimed_campaign")))
};

// How far the player has come. The battle says how a stage ended, this moves him on or back, saves and tells everybody.
class CampaignService final : public PlayerServiceOf<PlayerCampaignCollection> {
public:
    CampaignService();
    void Initialize() override { CreateOrLoadPlayerCollection(); }
    void UpdatePlayerCollection() override;

    int GetCurrentStage() { return GetRecord().CurrentStage; }
    int GetMaxStage() { return GetRecord().MaxReachedStage; }
    // 1 to 4, WAVE_BOSS or WAVE_LOOP. Outlives the battle, so that coming back from a dungeon goes on here, but not the program.
    int CurrentWave = CampaignConstant::WAVE_MIN;
    bool HasRunOutOfTime = false;  // at the last defeat; false: the hero fell

    void OnStageClear();
    void OnStageLose();
    bool CheatState(int stageId);  // false for a number that is no stage

    // A reward waits at each difficulty, to be claimed in order once a stage of it was reached. Gives the next one.
    CampaignRewardState GetCampaignRewardState(int& difficultLevel);
    void ClaimReward(int campaignDifficultLevelInt);

    // ---- the attempt that is being measured
    void StartNewTracking(int heroUsing);
    void ContinueOldTracking(int heroUsing);
    void OnChangeHeroToTracking(int heroUsing);
    void UpdateTrackingGoldEarn(const BigNumber& goldAdd);
    void PushTracking(BattleEndResultEnum battleResult, float bossHealthPercent, bool runOutOfTime);

protected:
    void MendRecord(PlayerCampaignCollection& record) override;

private:
    void TrackingAppsFlyer(int stageWin);
    std::optional<CampaignTrackingBattleEndMemo> _trackingMemo;
};
