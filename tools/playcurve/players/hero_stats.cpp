// Spends gold on the hero's stats: always on the level that makes the hero strongest for its price.
#include <cmath>

#include "campaign/hero_advice.h"
#include "economy/money_service.h"
#include "economy/player_stats_service.h"
#include "playcurve/feature_player.h"
#include "social/quests/quest_service.h"

namespace {

using UpgradeLine = EnhanceStatType;

// The hero's stats that count in a fight.
struct Hero {
    double attack, health, regen, speed, critChance, critDamage, doubleShot, tripleShot, damageToMinions;  // speed: of the attacks

    static Hero GetCurrent() {
        const auto stat = [](StatType type) { return PlayerService::Of<PlayerStatsService>().GetPlayerStat(type).GetValueInDouble(); };
        return {stat(StatType::attack), stat(StatType::health), stat(StatType::health_regen), stat(StatType::attack_speed),
            stat(StatType::critical_chance), stat(StatType::critical_damage), stat(StatType::double_shot), stat(StatType::triple_shot),
            stat(StatType::damage_bonus_enemy)};
    }
    // How good these stats are, on a logarithmic scale: damage a second, and health with less weight. Recovery counts little, as it comes too
    // late against a boss who strikes hard.
    double Worth() const {
        const double shots = 1 + 2 * tripleShot + (1 - tripleShot) * doubleShot;
        const double strength = attack * speed * (1 + critChance * (critDamage - 1)) * shots * std::sqrt(damageToMinions);
        return std::log(strength) + 0.7 * std::log(health + std::min(10 * regen, 2 * health));
    }
};

// The hero's stats after gold has bought one more level of `line`.
Hero WithOneMoreLevel(Hero hero, UpgradeLine line) {
    PlayerStatsService& stats = PlayerService::Of<PlayerStatsService>();
    const double up = stats.GetHeroUpgradeStatsCsv(line).statUp;
    const auto grow = [&](double& value, StatType stat) {  // in proportion, as bonuses multiply the bought part of a stat
        const float* base = Player::HeroConfigData::Load().heroBaseStatMap.Find(stat);
        double bought = base ? *base : 0;
        for (const UpgradeLine part : stats.GetEnhanceStatTypes(stat)) bought += stats.GetEnhanceStatValue(part).GetValueInDouble();
        value *= (bought + up) / bought;
    };
    switch (StatHelper::GetParentStatType(line)) {
        case StatType::attack: grow(hero.attack, StatType::attack); break;
        case StatType::health: grow(hero.health, StatType::health); break;
        case StatType::health_regen: grow(hero.regen, StatType::health_regen); break;
        case StatType::attack_speed: hero.speed += up; break;
        case StatType::critical_chance: hero.critChance += up; break;
        case StatType::critical_damage: hero.critDamage += up; break;
        case StatType::double_shot: hero.doubleShot += up; break;
        case StatType::triple_shot: hero.tripleShot += up; break;
        case StatType::adv_atk: hero.attack *= 1 + up; break;
        case StatType::damage_bonus_enemy: hero.damageToMinions += up; break;
        case StatType::none: break;
    }
    return hero;
}

// Spends the simulated player's gold on levels of the hero's stats.
class HeroStatsPlayer : public FeaturePlayer {
public:
    HeroStatsPlayer() {
        Sub(this, MessageId::hero_die, [this](const Message&) { _hasFallen = true; });
    }

private:
    // Raises the stat that the current main quest asks for.
    static void RaiseStatOfQuest() {
        PlayerStatsService& stats = PlayerService::Of<PlayerStatsService>();
        QuestService& quests = PlayerService::Of<QuestService>();
        const QuestDataConfig* row = quests.GetMainQuestDataConfig(quests.GetCurrentMainQuestId());
        if (!row || row->questData.questType != QuestType::enhance || row->questData.questTarget != QuestTarget::stat) return;
        const UpgradeLine line = static_cast<UpgradeLine>(row->questData.targetId);
        for (int added = 1; added > 0 && !quests.IsCurrentMainQuestClaimable() && stats.IsUnlockStat(line);)
            added = 0, stats.OnStatEnhance(line, stats.GetHeroUpgradeStatsCsv(line).maxLevel, 1, added);
    }

    // After the hero has died: raises the stats that the game's advice names, until it names none.
    void RaiseAdvisedStats() {
        PlayerStatsService& stats = PlayerService::Of<PlayerStatsService>();
        for (int added = 1; _hasFallen && added > 0;) {
            const StatType forgotten = HeroAdvice::GetNeglectedStat();
            _hasFallen = forgotten != StatType::none;
            const UpgradeLine line = stats.GetEnhanceStatType(forgotten);
            if (_hasFallen) stats.OnStatEnhance(line, stats.GetHeroUpgradeStatsCsv(line).maxLevel, 1, added);
        }
    }

    void SpendAndEquip() override {
        PlayerStatsService& stats = PlayerService::Of<PlayerStatsService>();
        if (person->raisesAllStats || _questOfLastNight == PlayerService::Of<QuestService>().GetCurrentMainQuestId()) RaiseStatOfQuest();
        if (!person->raisesAllStats) RaiseAdvisedStats();
        if (_hasFallen && !person->raisesAllStats) return;
        while (true) {
            const Hero hero = Hero::GetCurrent();
            const double worth = hero.Worth();
            UpgradeLine best = UpgradeLine::NONE;
            double most = 0;
            for (int i = 1; i < ENHANCE_STAT_TYPE_COUNT; ++i) {
                const UpgradeLine line = static_cast<UpgradeLine>(i);
                if (!stats.IsUnlockStat(line) || stats.IsMaxLevel(line) ||
                    (!person->raisesAllStats && StatHelper::GetParentStatType(line) != StatType::attack))
                    continue;
                const double gain = person->buysCheapestStat ? 1 : WithOneMoreLevel(hero, line).Worth() - worth;
                const double perGold = gain / stats.GetCostEnhance(line).GetValueInDouble();
                if (perGold > most) most = perGold, best = line;
            }
            // Saves for the best level rather than buying the next best. Of a stat with many levels several are bought at once, as by holding the
            // button.
            if (best == UpgradeLine::NONE ||
                !PlayerService::Of<MoneyService>().IsHaveEnoughMoney(MoneyType::gold, stats.GetCostEnhance(best)))
                return;
            int added = 0;
            stats.OnStatEnhance(best, stats.GetHeroUpgradeStatsCsv(best).maxLevel, 1 + stats.GetEnhanceStatLevel(best) / 100, added);
            if (added == 0) return;
        }
    }
    std::string DescribeProgress() override {
        _questOfLastNight = PlayerService::Of<QuestService>().GetCurrentMainQuestId();
        PlayerStatsService& stats = PlayerService::Of<PlayerStatsService>();
        std::string told = "bought";
        for (int i = 1; i < ENHANCE_STAT_TYPE_COUNT; ++i)
            if (const UpgradeLine line = static_cast<UpgradeLine>(i); stats.IsUnlockStat(line) && !stats.IsMaxLevel(line))
                told += fmt::format("  {} {}", engine::EnumName(line), stats.GetEnhanceStatLevel(line));
        return told;
    }
    bool _hasFallen = false;  // whether the hero has died since the player last followed the game's advice
    // The main quest that was open at the end of the last day. By now the tutorial's hand has shown the player how to fulfil it.
    static inline int _questOfLastNight = -1;
};
const RegisterFeaturePlayer<HeroStatsPlayer> heroStats;

}  // namespace
