// The night's chest: he claims it when he comes back, and every hour of a long evening.
#include "campaign/idle/idle_reward_service.h"
#include "playcurve/feature_player.h"

namespace {

class IdleChestPlayer : public FeaturePlayer {
    engine::Task<> Return() override {
        Claim();
        co_return;
    }
    static void Claim() {
        IdleRewardService& idle = PlayerService::Of<IdleRewardService>();
        if (idle.OnClickClaimReward().LogicCode == static_cast<int>(LogicCode::IDLE_REWARD_SUCCESS_WITH_EXTRA_REWARDS) && who->watchesAds)
            idle.OnWatchAdSuccessClaimExtraReward();
    }
    void Spend() override {
        if (PlayerService::Of<IdleRewardService>().GetCurrentIdleTime() >= 3600) Claim();
    }
};
const TakesPart<IdleChestPlayer> idleChest;

}  // namespace
