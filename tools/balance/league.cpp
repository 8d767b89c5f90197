// The tables of the angry giant's league.
#include <cmath>

#include <fmt/format.h>

#include "balance.h"

namespace {

constexpr const char* kTableFolder = "EventAngryGiant.EventAngryGiantConfigData";

// A rank of the league, and how strong the giant is there.
struct Rank {
    std::string name;
    int stage;                      // the number of the campaign stage whose boss is as strong as the giant on level 1
    double harder, harderPerLevel;  // how many percent a level is harder than the one before, and how many more with each level
    int easy, normal, hard, prize;  // fights that an easy, a normal and a hard rival fights each day; the first prize, in gems
    int leapLevels = 0;             // how many levels after the first are harder by `leap` percent each, not by `harder`
    double leap = 0;                // how many percent each of those `leapLevels` levels is harder than the level before it

    double PercentHarderThanLevelBefore(int level) const {
        return level <= 1 + leapLevels ? leap : harder + harderPerLevel * (level - 2 - leapLevels);
    }
};

std::vector<Rank> RanksOf(const NumbersFile& numbers) {
    std::vector<Rank> ranks;
    for (const NumbersFile::Row& row : numbers.Rows())
        if (row[0] == "rank")
            ranks.push_back({row.at(1), ParseInteger(row.at(2)), ParseNumber(row.at(3)), ParseNumber(row.at(4)), ParseInteger(row.at(5)),
                ParseInteger(row.at(6)), ParseInteger(row.at(7)), ParseInteger(row.at(8))});
    const auto leaps = numbers.Words("leaps");
    ranks.back().leapLevels = ParseInteger(leaps.at(0));
    ranks.back().leap = ParseNumber(leaps.at(1));
    return ranks;
}

// Writes how strong the giants are and what they pay. In both tables the name of a rank stands on its first line only.
void WriteFights(const NumbersFile& numbers, const std::vector<Rank>& ranks) {
    const int levels = static_cast<int>(numbers.Number("levels"));
    const auto trophies = numbers.Words("trophies"), candy = numbers.Words("candy");
    Table giants(kTableFolder, "battleConfigs"), pay(kTableFolder, "battleRewards");
    giants << "rankType,levelData.level,levelData.attack,levelData.health\n";
    pay << "rankType,levelData.level,levelData.trophyReward,levelData.rewards.resourceType,levelData.rewards.resourceId,levelData.rewards."
           "resourceValue\n";
    for (size_t rank = 0; rank < ranks.size(); ++rank) {
        double harder = 1;
        for (int level = 0; level <= levels; ++level) {
            const double more = 1 + numbers.Number("candy more") * static_cast<double>(rank);
            // An even number: owners of the special pack get half as many again, which has to be a whole number, too.
            const long sweets = 2 * std::lround((ParseInteger(candy[0]) + ParseInteger(candy[1]) * level) * more / 2);
            pay << fmt::format("{},{},{},{}\n", level ? "" : ranks[rank].name, level,
                ParseInteger(trophies[0]) + ParseInteger(trophies[1]) * level, Reward(fmt::format("money/candy*{}", sweets)).Cells());
            if (level == 0) continue;
            const BossStrength boss = BossBetweenStages(ranks[rank].stage);
            if (level > 1) harder *= 1 + ranks[rank].PercentHarderThanLevelBefore(level) / 100;
            giants << fmt::format("{},{},{},{}\n", level == 1 ? ranks[rank].name : "", level,
                ShortText(boss.attack * std::pow(harder, 0.6) * SecondsBetweenHits("e_angry_event", true)),
                ShortText(boss.health * harder));
        }
    }
}

// Writes the places of each rank: whether a place leads to another rank at the end of the season, and its prizes.
void WriteRankPositions(const NumbersFile& numbers, const std::vector<Rank>& ranks) {
    Table table(kTableFolder, "rankConfigs");
    table << "rankType,rankPosition.rankPosition,rankPosition.promotion,rankPosition.rewards.resourceType,rankPosition.rewards.resourceId,"
             "rankPosition.rewards.resourceValue\n";
    const auto prizes = numbers.Words("prizes");
    const int places = static_cast<int>(prizes.size());
    for (const Rank& rank : ranks) {
        if (rank.prize > numbers.Number("gems a week") * numbers.Number("most") / 100)
            Fail("the first prize of " + rank.name + " is too high");
        for (int place = 1; place <= places; ++place) {
            const bool rises = place <= numbers.Number("rise") && &rank != &ranks.back(),
                       falls = place > places - numbers.Number("fall") && &rank != &ranks.front();
            const long half = std::lround(rank.prize * ParseNumber(prizes[static_cast<size_t>(place - 1)]) / 100 / 2 / 5) * 5;
            const std::string first = fmt::format("{},{},{}", place == 1 ? rank.name : "", place,
                rises   ? "promote"
                : falls ? "demote"
                        : "maintain");
            if (half == 0) table << first << ",,,\n";
            else
                table << first << "," << Reward(fmt::format("money/gem*{}", half)).Cells() << "\n,,,"
                      << Reward(fmt::format("money/exp_shard*{}", half)).Cells() << "\n";
        }
    }
}

const TableWriter league("league", [](const NumbersFile& numbers) {
    const auto number = [&numbers](const char* name) { return numbers.Number(name); };
    const std::vector<Rank> ranks = RanksOf(numbers);
    Table(kTableFolder, "configs") << fmt::format(
        "battleDuration,maxKeyReset,maxAdReset,numberRefreshShopFree,numberRefreshShopByAd\n{},{},{},{},{}\n", number("fight seconds"),
        number("keys"), number("keys by ad"), number("refills"), number("refills by ad"));
    Table(kTableFolder, "specialPackBonuses") << fmt::format(
        "bonusKey,bonusRefreshShop,bonusCandyBattle\n{},{},{}\n", number("pack keys"), number("pack refills"), number("pack candy"));
    WriteFights(numbers, ranks);
    WriteRankPositions(numbers, ranks);

    Table rivals(kTableFolder, "rankPlayerList"), offers(kTableFolder, "shopDailyRewards"), heroes(kTableFolder, "shopHeroes"),
        names(kTableFolder, "names");
    rivals << "rankType,easyPlayerPlayTime,normalPlayerPlayTime,hardPlayerPlayTime\n";
    for (const Rank& rank : ranks) rivals << fmt::format("{},{},{},{}\n", rank.name, rank.easy, rank.normal, rank.hard);
    offers << "id,rate,candyCost,reward.resourceType,reward.resourceId,reward.resourceValue\n";
    heroes << "heroId,cost\n";
    int id = 0;
    for (const NumbersFile::Row& row : numbers.Rows()) {
        if (row[0] == "offer") offers << fmt::format("{},{},{},{}\n", ++id, row.at(1), row.at(2), Reward(row.at(3)).Cells());
        if (row[0] == "hero") heroes << fmt::format("{},{}\n", row.at(1), row.at(2));
    }
    names << "botName\n";
    for (const std::string& name : numbers.Words("names")) names << name << "\n";
});

}  // namespace
