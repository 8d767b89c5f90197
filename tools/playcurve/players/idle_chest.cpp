// Claims the idle reward when the player opens the game, every hour, and when the main quest asks for it.
#include "campaign/idle/idle_reward_service.h"
#include "economy/money_service.h"
#include "economy/player_stats_service.h"
#include "playcurve/feature_player.h"
#include "social/quests/quest_service.h"

namespace {

class IdleChestPlayer : public FeaturePlayer {
    engine::Task<> ClaimAndPlay() override {
        const BigNumber before = PlayerService::Of<MoneyService>().GetMoney(MoneyType::gold);
        const double hours = PlayerService::Of<IdleRewardService>().GetCurrentIdleTime() / 3600;
        Claim();
        if (hours > 5) _nightReport = DescribeNightGold(PlayerService::Of<MoneyService>().GetMoney(MoneyType::gold) - before);
        co_return;
    }
    // Returns a text that says how many levels of attack the night's gold buys. The gold should be worth opening the game for, but no more than
    // an hour of play in the evening.
    static std::string DescribeNightGold(const BigNumber& gold) {
        PlayerStatsService& stats = PlayerService::Of<PlayerStatsService>();
        EnhanceStatType line = EnhanceStatType::NONE;
        for (const EnhanceStatType next : stats.GetEnhanceStatTypes(StatType::attack))
            if (stats.IsUnlockStat(next) && !stats.IsMaxLevel(next)) line = next;
        return fmt::format("night's chest {} gold, {:.0f} levels of {}", gold.GetValueTextInNormal(),
            gold.GetValueInDouble() / stats.GetCostEnhance(line).GetValueInDouble(), engine::EnumName(line));
    }
    static void Claim() {
        IdleRewardService& idle = PlayerService::Of<IdleRewardService>();
        if (idle.OnClickClaimReward().LogicCode == static_cast<int>(LogicCode::IDLE_REWARD_SUCCESS_WITH_EXTRA_REWARDS) &&
            person->watchesAds)
            idle.OnWatchAdSuccessClaimExtraReward();
    }
    void SpendAndEquip() override {
        QuestService& quests = PlayerService::Of<QuestService>();
        const QuestDataConfig* asked = quests.GetMainQuestDataConfig(quests.GetCurrentMainQuestId());
        if ((asked && asked->questData.questType == QuestType::obtain_idle_reward) ||
            PlayerService::Of<IdleRewardService>().GetCurrentIdleTime() >= 3600)
            Claim();
    }
    std::string DescribeProgress() override { return std::exchange(_nightReport, ""); }
    static inline std::string _nightReport;  // text: how much gold the idle reward of the night had, and what it buys
};
const RegisterFeaturePlayer<IdleChestPlayer> idleChest;

}  // namespace
