// The night's chest: he claims it when he comes back, and every hour of a long evening.
#include "campaign/idle/idle_reward_service.h"
#include "playcurve/feature_player.h"
#include "social/quests/quest_service.h"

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
        QuestService& quests = PlayerService::Of<QuestService>();
        const QuestDataConfig* asked = quests.GetMainQuestDataConfig(quests.GetCurrentMainQuestId());
        if ((asked && asked->questData.questType == QuestType::obtain_idle_reward) ||
            PlayerService::Of<IdleRewardService>().GetCurrentIdleTime() >= 3600)
            Claim();
    }
};
const TakesPart<IdleChestPlayer> idleChest;

}  // namespace
