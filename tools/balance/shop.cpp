// Writes the tables of what is sold for money: the packs, the catalogue and the membership.
#include <cmath>
#include <map>

#include <fmt/format.h>

#include "balance.h"

namespace {

using Row = NumbersFile::Row;

struct PackTable {
    const char *list, *product;  // the table with the group's packs, and their type of product
};
const std::map<std::string, PackTable> kPackTables = {{"bundle", {"bundles", "shop_bundle"}}, {"limited", {"limited", "shop_limited"}},
    {"special", {"specials", "shop_special"}}, {"gem", {"gems", "shop_gems"}}};

struct Pack {
    std::string group, id, name, cover, kind;  // cover: the picture behind the pack
    double price = 0;
    std::string limit, period;  // how often the pack can be bought, and when that count starts again
    std::vector<Reward> rewards;
    explicit Pack(const Row& row)
        : group(row[0]), id(row[1]), name(row[2]), cover(row[3]), kind(row[4]), price(ParseNumber(row[5])), limit(row[6]), period(row[7]) {
        for (size_t i = 8; i < row.size(); ++i) rewards.emplace_back(row[i]);
    }
    std::string Product() const { return group + "_" + name; }
    // The type of product in the shop's table. Some special packs have a type of their own, as their feature gives them out.
    std::string ProductType() const {
        static const std::map<std::string, std::string> owners = {{"membership", "membership"}, {"mine", "mine_special_pack"},
            {"world_land", "world_land_pack"}, {"zodiac", "zodiac_pack"}, {"event_angry_giant", "ultimate_guardian_pack"}};
        return group == "special" && owners.contains(kind) ? owners.at(kind) : kPackTables.at(group).product;
    }
};

double Worth(const NumbersFile& numbers, const Pack& pack) {
    double worth = 0;
    for (const Reward& reward : pack.rewards) {
        if (reward.kind.starts_with("membership") || reward.kind.starts_with("zodiac_pack") || reward.kind.starts_with("mine_pack") ||
            reward.kind.starts_with("world_pack") || reward.kind.starts_with("ultimate_guardian_pack"))
            continue;
        worth += std::max(0, reward.amount) * numbers.Number("worth " + reward.kind + (reward.kind == "money" ? "/" + reward.which : ""));
    }
    return worth;
}

// How many times its price a pack is worth, for its badge. "0", which means no badge, below one and a half.
std::string Badge(const NumbersFile& numbers, const Pack& pack) {
    if (pack.price <= 0) return "0";
    const double times = Worth(numbers, pack) / (pack.price * numbers.Number("worth dollar"));
    return times >= 1.45 ? fmt::format("{:.1f}", times) : "0";
}

std::vector<Pack> PacksOf(const NumbersFile& numbers) {
    std::vector<Pack> packs;
    for (const Row& row : numbers.Rows())
        if (kPackTables.contains(row[0]) && row.size() > 8) packs.emplace_back(row);
    return packs;
}

std::string StartAndDuration(const NumbersFile& numbers, const Pack& pack) {
    if (pack.kind.starts_with("surprise")) return fmt::format("0,{}", numbers.Number("surprise lasts"));
    const bool isSeason = pack.group == "bundle" && pack.kind != "none" && pack.kind != "hero";
    return isSeason ? "1,1" : "0,0";  // dates long past: the operators' schedule has the real ones
}

void WritePacks(const NumbersFile& numbers, const std::vector<Pack>& packs) {
    for (const auto& [group, about] : kPackTables) {
        Table table("Shop.ShopDataConfig", about.list);
        table << "id,gameProductId,packName,packDes,packProfit,limitNumber,resetType,rewards.resourceType,rewards.resourceId,rewards."
                 "resourceValue,isFree,backgroundPath,packType,startTime,duration\n";
        for (const Pack& pack : packs) {
            if (pack.group != group) continue;
            table << fmt::format("{},{},pack_{},,{},{},{},{},{},{},{},{}\n", pack.id, pack.Product(), pack.name, Badge(numbers, pack),
                pack.limit, pack.period, pack.rewards[0].Cells(), pack.kind == "ad" ? 1 : 0, pack.cover, pack.kind,
                StartAndDuration(numbers, pack));
            for (size_t i = 1; i < pack.rewards.size(); ++i) table << ",,,,,,," << pack.rewards[i].Cells() << ",,,,,\n";
        }
    }
}

const TableWriter shop("shop", [](const NumbersFile& numbers) {
    const std::vector<Pack> packs = PacksOf(numbers);
    WritePacks(numbers, packs);

    Table catalogue("IAP.IAPProductsData", "rows");
    catalogue << "gameProductId,googlePlayId,googlePlayPrice,appleAppStoreId,appleAppStorePrice,gameProductType\n";
    for (const Pack& pack : packs)
        catalogue << fmt::format("{0},lampfolk.{0},{1},lampfolk.{0},{1},{2}\n", pack.Product(), pack.price, pack.ProductType());

    Table pool("Shop.ShopDataConfig", "heroIdInHeroPacks");
    pool << "heroId\n";
    for (const std::string& hero : numbers.Words("hero pool")) pool << hero << "\n";
    const int first = static_cast<int>(numbers.Number("first purchase"));
    Table("Shop.ShopDataConfig", "firstPurchaseRewards") << "resourceType,resourceId,resourceValue\nhero," << first << ",1\n";
    Table("Shop.ShopDataConfig", "values") << "name,value\nfirstRewardHeroId," << first << "\n";
    Table places("Shop.ShopDataConfig", "places");
    places << "resourceType,resourceId,featureType,page\n";
    for (const Row& row : numbers.Rows())
        if (row[0] == "place") places << fmt::format("{},{},{},{}\n", Reward(row[1]).kind, Reward(row[1]).Id(), row[2], row[3]);

    Table members("Membership.MembershipDataConfig", "rows");
    const auto ring = numbers.Words("membership ring");
    members << "gameProductId,duration,ringDungeonFreeRefresh,ringDungeonLevel,minigameUnlockLevel,dailyBonus.resourceType,dailyBonus."
               "resourceId,dailyBonus.resourceValue\n"
            << fmt::format("special_membership,{},{},{},{}", numbers.Number("membership days") * 86400, ring[0], ring[1],
                   numbers.Number("membership tower"));
    const auto bonus = numbers.Words("membership bonus");
    for (size_t i = 0; i < bonus.size(); ++i) members << (i ? ",,,," : "") << "," << Reward(bonus[i]).Cells() << "\n";
});

}  // namespace
