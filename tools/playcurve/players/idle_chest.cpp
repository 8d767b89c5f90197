// The night's chest: he claims it when he comes back, and every hour of a long evening.
#include "campaign/idle/idle_reward_service.h"
#include "playcurve/feature_player.h"

namespace {

class IdleChestPlayer : public FeaturePlayer {
    engine::Task<> Return() override {
        PlayerService::Of<IdleRewardService>().OnClickClaimReward();
        co_return;
    }
    void Spend() override {
        IdleRewardService& idle = PlayerService::Of<IdleRewardService>();
        if (idle.GetCurrentIdleTime() >= 3600) idle.OnClickClaimReward();
    }
};
const TakesPart<IdleChestPlayer> idleChest;

}  // namespace
