#pragma once
#include "campaign/idle/idle_reward_config_data.h"
#include "foundation/logic_code.h"
#include "playerdata/player_service.h"

struct PlayerIdleRewardCollection : BasePlayerComponent {
    DateTime LastClaimedTime;
    std::vector<ResourceItem> ExtraRewards;  // offered with the last claim and not yet taken; gone when the game closes

    DESCRIBE(PlayerIdleRewardCollection, (LastClaimedTime, Key("last_claimed_time")))
};

// What a claim gave, and what an ad would add.
struct IdleRewardResultCode {
    std::vector<ResourceItem> rewards, rewardExtra;
    int LogicCode = 0;
};

// Pays gold, trait keys and items for the time since the last claim, up to a limit, whether or not the game was running. How much depends on
// the highest stage that the player has reached.
class IdleRewardService final : public PlayerServiceOf<PlayerIdleRewardCollection> {
public:
    // The second half of the reward table is loaded once the player is at most this many stages from the end of the first half.
    static constexpr int MAX_CAMPAIGN_DIFF = 3;

    IdleRewardService();
    void Initialize() override;

    bool IsCanActiveIdleReward();                                   // whether the rewards can be claimed now
    double GetTimeUntilReward();                                    // seconds until the rewards can be claimed
    bool CanHaveExtraRewards();                                     // whether a claim would now offer extra rewards for an ad
    double GetCurrentIdleTime();                                    // seconds
    double GetIdleTimeMax() const { return Config().idleTimeMax; }  // seconds

    std::vector<ResourceItem> GetCurrentIdleReward();  // random: each call may return other items
    std::vector<ResourceItem> GetIdleReward(int campaignLevel, double idleTime);
    ResourceItem GetGoldReward(float idleTime);

    IdleRewardResultCode OnClickClaimReward();
    IdleRewardResultCode OnWatchAdSuccessClaimExtraReward();

private:
    void FillNewRecord(PlayerIdleRewardCollection& record) override;
    IdleReward::IdleRewardCsv GetIdleRewardCsv(int campaignLevel);
    void LoadTablesAhead();  // loads the second half of the reward table if the player will need it soon
    std::vector<ResourceItem> RandomItemRewards(const std::map<RarityEnum, int>& counts);

    static const IdleReward::IdleRewardConfigCsv& Config();
};
