// The tables of the mine.
#include <fmt/format.h>

#include "balance.h"

namespace {

constexpr const char* kTableFolder = "Miner.Model.MinerConfigData";

const TableWriter mine("mine", [](const NumbersFile& numbers) {
    const auto number = [&numbers](const char* name) { return numbers.Number(name); };
    Table(kTableFolder, "values") << fmt::format(
        "name,value\nshopSpecialGameProductId,special_mine\nexpMineReceived,1\nmaxTimePlayFree,{}\nmaxTimePlayByAd,{}\nnumberRefresh,{}"
        "\nidleRewardsBonus,{}\n"
        "reduceHeroRecruitingSpeed,{}\ntimePlayFreeBonus,{}\n",
        number("free claims"), number("ad claims"), number("pack draws"), number("pack crystals"), number("pack runs"),
        number("pack claims"));

    Table levels(kTableFolder, "idleLevels");
    levels << "level,expRequire,rewardQuantity\n";
    for (int level = 1; level <= number("levels"); ++level)
        levels << fmt::format("{},{},{}\n", level, level - 1, number("claim") + number("claim more") * (level - 1));

    Table heroes(kTableFolder, "heroRecruits"), market(kTableFolder, "marketItemList");
    heroes << "heroId,cost,recruitRequire,timeRecruit\n";
    market << "type,rate,cost,reward.resourceType,reward.resourceId,reward.resourceValue\n";
    for (const NumbersFile::Row& row : numbers.Rows()) {
        if (row[0] == "hero") heroes << fmt::format("{},{},{},{}\n", row.at(1), row.at(3), row.at(2), ParseInteger(row.at(4)) * 3600);
        if (row[0] == "offer")
            market << (row.at(1) == "stable" ? "stable,0" : "random," + row.at(1))
                   << fmt::format(",{},{}\n", row.at(2), Reward(row.at(3)).Cells());
    }
});

}  // namespace
