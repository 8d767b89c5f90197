// Writes the tables of the two battle passes (the season's and the flame's), and of the combos in which the shop sells packs together.
#include <algorithm>
#include <cmath>
#include <map>

#include <fmt/format.h>
#include <fmt/ranges.h>

#include "balance.h"

namespace {

using Row = NumbersFile::Row;
constexpr int kLevels = 30, kBigRewardInterval = 5;

// Rounds an amount to a number that is read at a glance: 7, 45, 140.
int Round(double amount) {
    const double step = amount < 20 ? 1 : amount < 200 ? 5 : 10;
    return std::max(1, static_cast<int>(std::lround(amount / step) * step));
}

// The worth of a single piece, in gems.
double WorthOf(const Reward& reward, const NumbersFile& shop) {
    return shop.Number("worth " + reward.kind + (reward.kind == "money" ? "/" + reward.which : ""));
}

struct HeroReward {
    int hero = 0, level = 0;  // the hero whom the premium track gives, and at which level of the pass
};

struct Track {
    std::vector<std::string> levels;  // the reward of each level of the pass, as cells of the table
    Track(const NumbersFile& numbers, const NumbersFile& shop, const Row& row, HeroReward guest) {
        const auto bar = std::ranges::find(row, "|");
        const Row usual(row.begin() + 4, bar), fifth(bar + 1, row.end());
        constexpr double kShares =
            kLevels + 2.0 * kLevels / kBigRewardInterval;  // the reward of every fifth level is worth three times as much
        const double share = ParseNumber(row[3]) * numbers.Number("income") / kShares;
        size_t nextUsual = 0, nextFifth = 0;
        for (int level = 1; level <= kLevels; ++level) {
            const bool isFifth = level % kBigRewardInterval == 0;
            Reward reward(isFifth ? fifth[nextFifth++ % fifth.size()] : usual[nextUsual++ % usual.size()]);
            reward.amount = Round(share * (isFifth ? 3 : 1) / WorthOf(reward, shop));
            levels.push_back(level == guest.level ? fmt::format("hero,{},1", guest.hero) : reward.Cells());
        }
    }
};

double PriceOf(const NumbersFile& numbers, const std::string& product) {
    for (const Row& row : numbers.Rows())
        if (row[0] == "pack" && row[2] == product)
            return row[3] == "difference" ? PriceOf(numbers, "flame_born_pass_premium_plus") - PriceOf(numbers, "flame_born_pass_premium")
                                          : ParseNumber(row[3]);
    return Fail("there is no pack " + product), 0;
}

NumbersFile Read(const char* file) { return NumbersFile(std::filesystem::path(SOURCE_DIR) / "tools/balance" / file); }

// Writes the config tables of one pass. `pass`: its name in passes.txt; `guest`: the hero whom its premium track gives.
void WritePass(const NumbersFile& numbers, const std::string& pass, const std::string& table, HeroReward guest) {
    const NumbersFile shop = Read("shop.txt"), quests = Read("quests.txt");
    std::vector<Track> tracks;
    for (const Row& row : numbers.Rows())
        if (row[0] == "track" && row[1] == pass) tracks.emplace_back(numbers, shop, row, row[2] == "premium" ? guest : HeroReward());
    Table rewards(table, "rewards");
    rewards << "# One line for each track: free, premium" << (tracks.size() > 2 ? ", premium plus" : "")
            << ".\nlevel,rewards.resourceType,rewards.resourceId,rewards.resourceValue\n";
    for (size_t level = 0; level < kLevels; ++level)
        for (size_t track = 0; track < tracks.size(); ++track)
            rewards << (track ? "" : std::to_string(level + 1)) << "," << tracks[track].levels[level] << "\n";

    Table packs(table, "packs");
    packs << "gameProductId,packDes,rewards.resourceType,rewards.resourceId,rewards.resourceValue\n";
    for (const Row& row : numbers.Rows())
        if (row[0] == "pack" && row[1] == pass)
            for (size_t i = 4; i < row.size(); ++i)
                packs << (i == 4 ? fmt::format("{0},pack_{0},", row[2]) : ",,") << Reward(row[i]).Cells() << "\n";

    Table values(table, "values");
    values << fmt::format("name,value\nexpPerLevel,{}\nexpAdd,{}\nheroToGemValue,{}\n", numbers.Number(pass + " level"),
        quests.Number(pass + " pass experience"), numbers.Number(pass + " hero"));
    if (pass == "flame") values << fmt::format("heroId,{}\nlevelAddWhenBuyPlus,{}\n", guest.hero, numbers.Number("flame plus"));
}

// ---------------------------------------------------------------- combos

// One of the packs that are sold together for one price.
struct ComboPart {
    std::string product;  // empty: this part is no product, but has a price and rewards of its own
    double price = 0;
    std::vector<Reward> rewards;
    ComboPart(const NumbersFile& numbers, const NumbersFile& shop, const Row& row) {
        if (std::isdigit(row[2][0])) price = ParseNumber(row[2]), AddRewards(row, 3);
        else product = row[2];
        // A product that nobody sells yet costs and brings nothing: its combo is not offered.
        for (const Row& pack : shop.Rows())
            if (!product.empty() && pack[0] + "_" + (pack.size() > 8 ? pack[2] : "") == product)
                price = ParseNumber(pack[5]), AddRewards(pack, 8);
        for (const Row& pack : numbers.Rows())
            if (pack[0] == "pack" && pack[2] == product) price = PriceOf(numbers, product), AddRewards(pack, 4);
    }
    // Reads the rewards that begin in cell `from` of the row.
    void AddRewards(const Row& row, size_t from) {
        for (size_t i = from; i < row.size(); ++i) rewards.emplace_back(row[i]);
    }
};

void WriteComboPacks(const NumbersFile& numbers, Table& catalogue) {
    const NumbersFile shop = Read("shop.txt");
    std::map<std::string, ComboPart> parts;
    Table children("Segment.SegmentConfigData", "children");
    children << "childPackType,childPackName,childPackProductId,rewards.resourceType,rewards.resourceId,rewards.resourceValue\n";
    for (const Row& row : numbers.Rows()) {
        if (row[0] != "part") continue;
        const ComboPart& part = parts.emplace(row[1], ComboPart(numbers, shop, row)).first->second;
        children << fmt::format("{0},part_{0},{1}", row[1], part.product);
        if (part.rewards.empty()) children << ",,,\n";
        for (size_t i = 0; i < part.rewards.size(); ++i) children << (i ? ",," : "") << "," << part.rewards[i].Cells() << "\n";
    }
    Table combos("Segment.SegmentConfigData", "combos");
    combos << "saleProductId,originProductId,packType,productId,backgroundPath,childPackTypes\n";
    for (const Row& row : numbers.Rows()) {
        if (row[0] != "combo") continue;
        double alone = 0;
        for (size_t i = 5; i < row.size(); ++i) alone += parts.at(row[i]).price;
        combos << fmt::format("combo_{0}_sale,combo_{0}_parts,{1},combo_{0},combo_{2},{3}\n", row[1], row[2], row[3],
            fmt::join(row.begin() + 5, row.end(), ";"));
        catalogue << fmt::format(
            "combo_{0}_sale,lampfolk.combo_{0},{1},lampfolk.combo_{0},{1},segment\ncombo_{0}_parts,,{2:.4g},,{2:.4g},undefined\n", row[1],
            row[4], alone);
    }
    Table choices("Resource.ResourceConfigData", "customizeGroups");
    choices << "# Rewards of which the player picks one.\ngroupId,rewards.resourceType,rewards.resourceId,rewards.resourceValue\n";
    for (const Row& row : numbers.Rows())
        for (size_t i = 2; row[0] == "choice" && i < row.size(); ++i)
            choices << (i == 2 ? row[1] : "") << "," << Reward(row[i]).Cells() << "\n";
}

const TableWriter passes("passes", [](const NumbersFile& numbers) {
    const Row heroes = numbers.Words("season heroes");
    const auto flame = [&numbers](const std::string& name) { return static_cast<int>(numbers.Number("flame " + name)); };
    WritePass(numbers, "season", "BattlePass.BattlePassConfigData", {ParseInteger(heroes[0]), 1});
    WritePass(numbers, "flame", "FlameBornPass.FlameBornPassConfigData", {flame("comes"), flame("comes at")});
    Table seasons("BattlePass.BattlePassConfigData", "heroes");
    seasons << "battlePassId,heroId\n";
    for (size_t i = 0; i < heroes.size(); ++i) seasons << i << "," << heroes[i] << "\n";

    Table catalogue("IAP.IAPProductsData", "passes");
    catalogue << "gameProductId,googlePlayId,googlePlayPrice,appleAppStoreId,appleAppStorePrice,gameProductType\n";
    for (const Row& row : numbers.Rows())
        if (row[0] == "pack")
            catalogue << fmt::format("{0},lampfolk.{0},{1:.4g},lampfolk.{0},{1:.4g},{2}\n", row[2], PriceOf(numbers, row[2]),
                row[1] == "season" ? "battle_pass" : "flame_born_pass");
    WriteComboPacks(numbers, catalogue);
});

}  // namespace
