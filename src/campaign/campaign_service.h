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

    // Goes on to the next stage, and returns whether it was never reached before. `newDifficulty`: whether its difficulty is new, too.
    bool OnWin(bool& newDifficulty);
    void OnLose() { CurrentStage = CampaignHelper::GetPreviousCampaignLevel(CurrentStage); }
    void CheatStage(int stageId) { CurrentStage = MaxReachedStage = stageId; }
    void ClaimRewards(CampaignDifficultLevel level) { RewardsClaimed.push_back(level); }  // only notes the claim
    bool IsClaimedReward(CampaignDifficultLevel level) const;
    int GetCurrentStage() const { return CurrentStage; }
    int GetMaxReachedStage() const { return MaxReachedStage; }
    DESCRIBE(PlayerCampaignCollection, (CurrentStage, Key("current_stage")), (MaxReachedStage, Key("max_reached_stage")),
        (RewardsClaimed, Key("reward_claimed_campaign")))
};

// Keeps how far the player has come in the campaign. The battle reports how a stage ended. The service moves the player on or back, saves, and
// publishes the change.
class CampaignService final : public PlayerServiceOf<PlayerCampaignCollection> {
public:
    CampaignService();
    void Initialize() override { CreateOrLoadPlayerCollection(); }
    void UpdatePlayerCollection() override;

    int GetCurrentStage() { return GetRecord().CurrentStage; }
    int GetMaxStage() { return GetRecord().MaxReachedStage; }  // the farthest stage that the player has entered, won or not
    // 1 to 4, WAVE_BOSS or WAVE_LOOP. Kept while the player fights in another mode, so that the campaign goes on with this wave. Not saved.
    int CurrentWave = CampaignConstant::WAVE_MIN;
    bool HasRunOutOfTime = false;  // whether the last defeat came from the clock; false: the hero was killed

    void OnStageClear();           // records the win and makes the next stage the current one
    void OnStageLose();            // moves the player back by one stage
    bool CheatState(int stageId);  // puts the player on any stage; false for a number that is no stage

    // There is one reward for each difficulty, claimed in order once a stage of that difficulty was reached. Sets `difficultLevel` to the
    // difficulty of the next reward.
    CampaignRewardState GetCampaignRewardState(int& difficultLevel);
    void ClaimReward(int campaignDifficultLevelInt);  // only notes the claim: the caller gives the reward

    // ---- the report about the present attempt
    void StartNewTracking(int heroUsing);                   // begins the report about a new attempt at the present stage
    void ContinueOldTracking(int heroUsing);                // goes on with the analytics report about this stage, or begins one
    void OnChangeHeroToTracking(int heroUsing);             // notes for the battle's report that this hero has fought
    void UpdateTrackingGoldEarn(const BigNumber& goldAdd);  // counts gold for the report on the present attempt
    // Ends the report on the present attempt at a stage, and sends it to analytics.
    void PushTracking(BattleEndResultEnum battleResult, float bossHealthPercent, bool runOutOfTime);

protected:
    void MendRecord(PlayerCampaignCollection& record) override;

private:
    void TrackingAppsFlyer(int stageWin);                        // reports each of the first five stages that is won
    std::optional<CampaignTrackingBattleEndMemo> _trackingMemo;  // the report on the present attempt at a stage, until it is sent
};
