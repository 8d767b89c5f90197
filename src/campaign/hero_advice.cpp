#include "campaign/hero_advice.h"

#include "campaign/campaign_service.h"
#include "economy/money_service.h"
#include "economy/player_stats_service.h"

static PlayerStatsService& PlayerStats() { return PlayerService::Of<PlayerStatsService>(); }

StatType HeroAdvice::GetNeglectedStat() {
    if (PlayerService::Of<CampaignService>().HasRunOutOfTime) return StatType::none;
    const auto bought = [](StatType stat) {  // what the player has bought for the stat, converted into levels of its first upgrade line
        double worth = 0;
        for (const EnhanceStatType line : PlayerStats().GetEnhanceStatTypes(stat))
            worth += PlayerStats().GetEnhanceStatValue(line).GetValueInDouble();
        return worth / PlayerStats().GetHeroUpgradeStatsCsv(PlayerStats().GetEnhanceStatTypes(stat).front()).statUp;
    };
    const double attack = bought(StatType::attack);
    return bought(StatType::health) < attack / 2          ? StatType::health
           : bought(StatType::health_regen) < attack / 15 ? StatType::health_regen
                                                          : StatType::none;
}

EnhanceStatType HeroAdvice::GetMostHelpfulUpgrade() {
    if (const StatType forgotten = GetNeglectedStat(); forgotten != StatType::none) return PlayerStats().GetEnhanceStatType(forgotten);
    const BigNumber gold = PlayerService::Of<MoneyService>().GetMoney(MoneyType::gold);
    const bool hasRunOutOfTime = PlayerService::Of<CampaignService>().HasRunOutOfTime;  // only more damage on bosses helps then
    EnhanceStatType best = PlayerStats().GetEnhanceStatType(StatType::attack);
    std::pair most(false, 0.0);
    for (int i = 1; i < ENHANCE_STAT_TYPE_COUNT; ++i) {
        const auto line = static_cast<EnhanceStatType>(i);
        const StatType stat = StatHelper::GetParentStatType(line);
        const bool hurtsNoBoss = stat == StatType::health || stat == StatType::health_regen || stat == StatType::damage_bonus_enemy;
        if (!PlayerStats().IsUnlockStat(line) || PlayerStats().IsMaxLevel(line) || (hurtsNoBoss && hasRunOutOfTime)) continue;
        const BigNumber price = PlayerStats().GetCostEnhance(line);
        const std::pair helps(gold >= price, PlayerStats().GetPowerGain(line) / price.GetValueInDouble());
        if (helps > most) most = helps, best = line;
    }
    return best;
}
