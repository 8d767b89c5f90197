// Writes the tables of summons, of the chests that give summons, and of the wheel.
#include <cmath>

#include <fmt/format.h>

#include "balance.h"
#include "economy/chest_type.h"
#include "economy/money_type.h"
#include "foundation/rarity_enum.h"

namespace {

constexpr const char* GACHA = "Gacha.GachaConfigData";

void WriteChances(const NumbersFile& numbers, int levels) {
    auto out = Table(GACHA, "rates");
    out << "summonLevel,rateRarityConfigs.rarity,rateRarityConfigs.rate\n";
    for (int level = 1; level <= levels; ++level) {
        int common = 10'000;  // the chance of common items, in hundredths of a percent: what the other rarities leave
        std::string rest;
        for (const char* rarity : {"uncommon", "rare", "epic", "legendary", "mythic", "exotic"}) {
            const auto row = numbers.Words(std::string("chance ") + rarity);
            const double first = ParseNumber(row.at(0)), last = ParseNumber(row.at(1)), from = std::max(1.0, ParseNumber(row.at(2)) - 1);
            const double way = std::max(0.0, (level - from) / (levels - from));
            const int chance = static_cast<int>(std::lround(100 * (first + (last - first) * way)));
            common -= chance;
            rest += fmt::format(",{},{}\n", rarity, chance / 100.0);
        }
        out << fmt::format("{},common,{}\n", level, common / 100.0) << rest;
    }
}

// Writes the price that stands in a line such as "normal 11 pulls for 50 gem".
void WritePrice(const NumbersFile& numbers, const std::string& name, const std::string& list) {
    const auto words = numbers.Words(name);
    auto out = Table(GACHA, list);
    out << "moneyType,price\n" << words.at(4) << "," << words.at(3) << "\n";
}

// The number that a table has for a kind of chest or of money.
std::string IdOf(const std::string& name) {
    if (const auto chest = engine::EnumValue<GachaChestType>(name)) return std::to_string(static_cast<int>(*chest));
    const auto money = engine::EnumValue<MoneyType>(name);
    if (!money) Fail("nobody knows \"" + name + "\"");
    return std::to_string(static_cast<int>(*money));
}

const TableWriter summons("summons", [](const NumbersFile& numbers) {
    const auto steps = numbers.Words("levels");
    {
        auto out = Table(GACHA, "levels");
        out << "summonLevel,summonRequire\n1,0\n";
        for (size_t i = 0; i < steps.size(); ++i) out << i + 2 << "," << steps[i] << "\n";
    }
    WriteChances(numbers, static_cast<int>(steps.size()) + 1);
    WritePrice(numbers, "normal", "priceNormal");
    WritePrice(numbers, "premium", "pricePremium");
    Table(GACHA, "general") << "numberOfGachaNormal,numberOfGachaPremium,numberOfGachaByAdsMin,maxNumberOfWatchAds\n"
                            << fmt::format("{},{},{},{}\n", numbers.Number("normal"), numbers.Number("premium"),
                                   numbers.Number("first for an ad"), numbers.Number("ads a day"));

    auto chests = Table("GachaChest.GachaChestConfigData", "chests");
    chests << "id,quantity\n";
    for (const char* chest : {"summon", "large", "mega", "special"})
        chests << IdOf(chest) << "," << numbers.Number(std::string("chest ") + chest) << "\n";

    auto wheel = Table("Roulette.RouletteDataConfig", "spins");
    wheel << "id,rewards.resourceType,rewards.resourceId,rewards.rewardQuantity\n";
    int id = 0;
    for (const NumbersFile::Row& row : numbers.Rows())
        if (row.size() == 4 && row[0] == "wheel" && row[1] != "pause")
            wheel << fmt::format("{},{},{},{}\n", ++id, row[1], IdOf(row[2]), row[3]);
    Table("Roulette.RouletteDataConfig", "constants")
        << fmt::format("maxNumberOfWatchAds,timeWatchAdInterval\n{},{}\n", numbers.Number("wheel ads"), numbers.Number("wheel pause"));
});

}  // namespace
