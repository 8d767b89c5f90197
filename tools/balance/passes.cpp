// The season's pass and the flame's pass, with their packs.
#include <algorithm>
#include <cmath>

#include <fmt/format.h>

#include "balance.h"

namespace {

using Row = Numbers::Row;
constexpr int kLevels = 30, kFifth = 5;

// Numbers that are read at a glance: 7, 45, 140.
int Round(double amount) {
    const double step = amount < 20 ? 1 : amount < 200 ? 5 : 10;
    return std::max(1, static_cast<int>(std::lround(amount / step) * step));
}

// Of one, in gems.
double WorthOf(const Reward& reward, const Numbers& shop) { return shop.Number("worth " + reward.kind + (reward.kind == "money" ? "/" + reward.which : "")); }

struct Track {
    std::vector<std::string> levels;  // the cells of each reward
    Track(const Numbers& numbers, const Numbers& shop, const Row& row, int hero) {
        const auto bar = std::ranges::find(row, "|");
        const Row usual(row.begin() + 4, bar), fifth(bar + 1, row.end());
        constexpr double kShares = kLevels + 2.0 * kLevels / kFifth;  // a fifth level counts three times
        const double share = std::stod(row[3]) * numbers.Number("income") / kShares;
        size_t nextUsual = 0, nextFifth = 0;
        for (int level = 1; level <= kLevels; ++level) {
            const bool isFifth = level % kFifth == 0;
            Reward reward(isFifth ? fifth[nextFifth++ % fifth.size()] : usual[nextUsual++ % usual.size()]);
            reward.amount = Round(share * (isFifth ? 3 : 1) / WorthOf(reward, shop));
            levels.push_back(level == 1 && hero ? fmt::format("hero,{},1", hero) : reward.Cells());
        }
    }
};

double PriceOf(const Numbers& numbers, const std::string& product) {
    for (const Row& row : numbers.Rows())
        if (row[0] == "pack" && row[2] == product) return row[3] == "difference" ? PriceOf(numbers, "flame_born_pass_premium_plus") - PriceOf(numbers, "flame_born_pass_premium") : std::stod(row[3]);
    return Fail("there is no pack " + product), 0;
}

void WritePass(const Numbers& numbers, const std::string& pass, const std::string& table, int hero) {
    const std::filesystem::path folder = std::filesystem::path(SOURCE_DIR) / "tools/balance";
    const Numbers shop(folder / "shop.txt"), quests(folder / "quests.txt");
    std::vector<Track> tracks;
    for (const Row& row : numbers.Rows())
        if (row[0] == "track" && row[1] == pass) tracks.emplace_back(numbers, shop, row, row[2] == "premium" ? hero : 0);
    Table rewards(table, "rewards");
    rewards << "# One line for each track: free, premium" << (tracks.size() > 2 ? ", premium plus" : "") << ".\nlevel,rewards.resourceType,rewards.resourceId,rewards.resourceValue\n";
    for (size_t level = 0; level < kLevels; ++level)
        for (size_t track = 0; track < tracks.size(); ++track) rewards << (track ? "" : std::to_string(level + 1)) << "," << tracks[track].levels[level] << "\n";

    Table packs(table, "packs");
    packs << "gameProductId,packDes,rewards.resourceType,rewards.resourceId,rewards.resourceValue\n";
    for (const Row& row : numbers.Rows())
        if (row[0] == "pack" && row[1] == pass)
            for (size_t i = 4; i < row.size(); ++i) packs << (i == 4 ? fmt::format("{0},pack_{0},", row[2]) : ",,") << Reward(row[i]).Cells() << "\n";

    Table values(table, "values");
    values << fmt::format("name,value\nexpPerLevel,{}\nexpAdd,{}\nheroToGemValue,{}\n", numbers.Number(pass + " level"), quests.Number(pass + " pass experience"), numbers.Number(pass + " hero"));
    if (pass == "flame") values << fmt::format("heroId,{}\nlevelAddWhenBuyPlus,{}\n", hero, numbers.Number("flame plus"));
}

const WritesTables passes("passes", [](const Numbers& numbers) {
    const Row heroes = numbers.Words("season heroes");
    WritePass(numbers, "season", "BattlePassConfigData", std::stoi(heroes[0]));
    WritePass(numbers, "flame", "FlameBornPassConfigData", static_cast<int>(numbers.Number("flame comes")));
    Table seasons("BattlePassConfigData", "heroes");
    seasons << "battlePassId,heroId\n";
    for (size_t i = 0; i < heroes.size(); ++i) seasons << i << "," << heroes[i] << "\n";

    Table catalogue("IAP.IAPProductsData", "passes");
    catalogue << "gameProductId,googlePlayId,googlePlayPrice,appleAppStoreId,appleAppStorePrice,gameProductType\n";
    for (const Row& row : numbers.Rows())
        if (row[0] == "pack") catalogue << fmt::format("{0},lampfolk.{0},{1:.4g},lampfolk.{0},{1:.4g},{2}\n", row[2], PriceOf(numbers, row[2]), row[1] == "season" ? "battle_pass" : "flame_born_pass");
});

}  // namespace
