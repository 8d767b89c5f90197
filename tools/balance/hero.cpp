// The tables of the stats that gold buys on the home screen, and of the heroes' levels.
#include <cmath>
#include <iostream>
#include <map>

#include <fmt/format.h>

#include "balance.h"
#include "economy/player_stats_service.h"

namespace {

constexpr int LISTED_LEVELS = 100;  // levels with a price in the table; the game computes the prices of later ones

// An upgrade line: the levels of a stat that the player buys with gold.
struct StatLine {
    EnhanceStatType type{}, openedBy{};
    double gives = 0, firstPrice = 0, priceGrowth = 0;  // gives: what each level adds to the stat
    int levels = 0, openedAtLevel = 0;                  // openedAtLevel: the level of the line `openedBy` that opens this one

    double Price(int level) const {
        const double early = std::pow(std::max(1, std::min(level, LISTED_LEVELS)), 1.3);
        return firstPrice * early * std::pow(1 + priceGrowth, std::max(0, level - LISTED_LEVELS));
    }
};

std::vector<StatLine> ReadLines(const NumbersFile& numbers) {
    std::vector<StatLine> lines;
    for (const NumbersFile::Row& row : numbers.Rows()) {
        const auto type = engine::EnumValue<EnhanceStatType>(row[0]);
        if (!type) continue;
        if (row.size() != 5 && row.size() != 7) Fail(row[0] + " needs four numbers, and maybe what opens it");
        StatLine line{.type = *type,
            .gives = ParseNumber(row[1]),
            .firstPrice = ParseAmount(row[2]),
            .priceGrowth = ParseNumber(row[3]) / 100,
            .levels = ParseInteger(row[4])};
        if (row.size() == 7) {
            line.openedBy = engine::EnumValue<EnhanceStatType>(row[5]).value_or(EnhanceStatType::NONE);
            line.openedAtLevel = ParseInteger(row[6]);
        }
        // All cards of a stat show the same number. Were two of them open, one would always be the worse buy, and nobody could see which.
        for (const StatLine& before : lines)
            if (before.type == line.openedBy && StatHelper::GetParentStatType(before.type) == StatHelper::GetParentStatType(line.type) &&
                before.levels != line.openedAtLevel)
                Fail(row[0] + " has to open where " + row[5] + " ends");
        lines.push_back(line);
    }
    return lines;
}

std::string CostTableName(EnhanceStatType type) {
    using enum EnhanceStatType;
    switch (type) {
        case ATTACK_SPEED: return "HeroAttackSpeedStatConfigData";
        case CRITICAL_CHANCE: return "HeroCritChanceStatConfigData";
        case DOUBLE_SHOT: return "HeroDoubleShotStatConfigData";
        case TRIPLE_SHOT: return "HeroTripleShotStatConfigData";
        case ADVANCE_ATK: return "HeroAdvAttackStatConfigData";
        case DAMAGE_ON_CREEP: return "HeroDamageBonusEnemyStatConfigData";
        default: break;
    }
    static const std::map<StatType, std::string> names = {{StatType::attack, "Attack"}, {StatType::health, "Health"},
        {StatType::health_regen, "HealthRegen"}, {StatType::critical_damage, "CritDamage"}};
    return "Hero" + names.at(StatHelper::GetParentStatType(type)) + engine::EnumName(type).back() + "EnhanceCostConfigData";
}

void WriteLines(const std::vector<StatLine>& lines) {
    auto upgrades = Table("Player.HeroConfigData", "upgradeStats");
    upgrades << "enhanceStatType,statUp,maxLevel,enhanceStatTypeUnlock,levelUnlock\n";
    for (const StatLine& line : lines) {
        upgrades << fmt::format(
            "{},{},{},{},{}\n", engine::EnumName(line.type), line.gives, line.levels, engine::EnumName(line.openedBy), line.openedAtLevel);

        auto costs = Table("Player." + CostTableName(line.type), "statEnhanceCostConfig");
        costs << "numberUp,last_cost,lastLevel,plusLevel,statEnhanceCostLevels.level,statEnhanceCostLevels.cost\n";
        for (int level = 0; level < std::min(LISTED_LEVELS, line.levels); ++level)
            costs << (level == 0 ? fmt::format("{},{},{},0", 1 + line.priceGrowth, ShortText(line.Price(LISTED_LEVELS)), LISTED_LEVELS)
                                 : ",,,")
                  << fmt::format(",{},{}\n", level, ShortText(line.Price(level)));
    }

    auto children = Table("Player.HeroConfigData", "statChildren");
    children << "statType,enhanceStatMaxLevelCsv.enhanceStatType,enhanceStatMaxLevelCsv.maxLevel\n";
    for (const auto& stat : engine::EnumMembers<StatType>()) {
        std::string name(stat.name);
        for (const StatLine& line : lines)
            if (StatHelper::GetParentStatType(line.type) == static_cast<StatType>(stat.value))
                children << fmt::format("{},{},{}\n", std::exchange(name, ""), engine::EnumName(line.type), line.levels);
    }
}

void WriteHeroLevels(const NumbersFile& numbers) {
    std::map<int, double> marks;
    for (const NumbersFile::Row& row : numbers.Rows())
        if (row[0] == "shards") marks[ParseInteger(row[1])] = ParseNumber(row[2]);
    const int last = marks.rbegin()->first;
    const int stonesFrom = static_cast<int>(numbers.Number("elder stones from"));
    auto levels = Table("Player.HeroConfigData", "levels");
    levels << "level,expRequire,elderStoneRequire\n";
    for (int level = 1, stones = static_cast<int>(numbers.Number("elder stones")); level <= last; ++level) {
        const auto next = marks.lower_bound(level), before = next == marks.begin() ? next : std::prev(next);
        const double way = next == before ? 0 : static_cast<double>(level - before->first) / (next->first - before->first);
        const double shards = before->second + (next->second - before->second) * way;
        const bool asksForStones = level >= stonesFrom && level % 10 == 0;
        levels << fmt::format("{},{},{}\n", level, 50 * static_cast<int>(std::round(shards)), asksForStones ? stones : 0);
        if (asksForStones) stones += static_cast<int>(numbers.Number("elder stones more"));
    }
}

// Prints the hero's stats after more and more gold has been spent, always on what adds most power for its price.
void PrintGrowth() {
    auto& player = PlayerService::Of<PlayerStatsService>();
    const auto text = [&](StatType stat) { return player.GetValueText(stat); };
    fmt::print("{:>8}{:>10}{:>10}{:>10}{:>8}{:>9}{:>9}{:>9}  {}\n", "gold", "power", "attack", "health", "speed", "critical", "damage",
        "double", "levels of attack, health, critical chance, mastered attack");
    BigNumber spent;
    for (BigNumber until(UnitType::normal, 100); until < BigNumber(UnitType::F, 1); until = until * 10) {
        for (;;) {
            EnhanceStatType best = EnhanceStatType::NONE;
            BigNumber bestPrice;
            double most = 0;
            int bestLevels = 0;
            const double before = std::log(player.GetPower().GetValueInDouble());
            for (const StatRowModel* row : player.GetSortedStatRowModels()) {
                if (!row->IsUnlock || row->IsMax) continue;
                const EnhanceStatType line = row->EnhanceStatType;
                const int level = player.GetEnhanceStatLevel(line), levels = 1 + level / 50;
                const BigNumber price = player.GetCostEnhance(line) * levels;
                if (spent + price > until) continue;
                player.CheatStatLevel(line, level + levels);
                const double worth = (std::log(player.GetPower().GetValueInDouble()) - before) / price.GetValueInDouble();
                player.CheatStatLevel(line, level);
                if (worth > most) most = worth, best = line, bestPrice = price, bestLevels = levels;
            }
            if (best == EnhanceStatType::NONE) break;
            player.CheatStatLevel(best, player.GetEnhanceStatLevel(best) + bestLevels);
            spent = spent + bestPrice;
        }
        using enum StatType;
        const auto level = [&](StatType stat) {
            int sum = 0;
            for (const EnhanceStatType line : player.GetEnhanceStatTypes(stat)) sum += player.GetEnhanceStatLevel(line);
            return sum;
        };
        fmt::print("{:>8}{:>10}{:>10}{:>10}{:>8}{:>9}{:>9}{:>9}  {} {} {} {}\n", until.GetValueTextInNormal(),
            player.GetPower().GetValueTextInNormal(), text(attack), text(health), text(attack_speed), text(critical_chance),
            text(critical_damage), text(double_shot), level(attack), level(health), level(critical_chance), level(adv_atk));
    }
}

const TableWriter hero("hero", [](const NumbersFile& numbers) {
    WriteLines(ReadLines(numbers));
    WriteHeroLevels(numbers);
});
const ReportPrinter growth(&PrintGrowth);

}  // namespace
