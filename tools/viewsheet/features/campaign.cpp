// Sets up the campaign for pictures: the stage that the player has reached, his money, and the levels that gold has bought.
#include "campaign/campaign_service.h"
#include "campaign/idle/idle_reward_service.h"
#include "economy/money_service.h"
#include "economy/player_stats_service.h"
#include "viewsheet/feature_views.h"

namespace {

const SampleProgress campaign([] {
    auto& money = PlayerService::Of<MoneyService>();
    money.SetMoney(MoneyType::gold, BigNumber(UnitType::B, 18.7f));
    money.SetMoney(MoneyType::gem, BigNumber(UnitType::normal, 12450));
    auto& stats = PlayerService::Of<PlayerStatsService>();
    constexpr std::pair<EnhanceStatType, int> levels[] = {{EnhanceStatType::ATTACK_1, 1000}, {EnhanceStatType::ATTACK_2, 214},
        {EnhanceStatType::HEALTH_1, 1000}, {EnhanceStatType::HEALTH_2, 190}, {EnhanceStatType::CRITICAL_DAMAGE_1, 300},
        {EnhanceStatType::CRITICAL_DAMAGE_2, 88}};
    for (const auto& [line, level] : levels) stats.CheatStatLevel(line, level);
    PlayerService::Of<CampaignService>().CheatState(40605);
    PlayerService::Of<IdleRewardService>();  // creates the service: its chest fills from now on
});

}  // namespace
