// The tables of the boosters, which players know as bouquets, and of the VIP level, which rises with the number of watched ads.
#include "bonuses.h"

namespace {

const TableWriter boosters("boosters", [](const NumbersFile& numbers) {
    const double last = numbers.Number("last level");
    Table("Booster.BoosterConfigData", "values")
        << fmt::format("name,value\nmaxLevel,{}\nduration,{}\n", last, numbers.Number("minutes") * 60);
    auto buffs = Table("Booster.BoosterConfigData", "buffs");
    buffs << "id,name,effectType,effectValue,enhanceEffectValue,effectCalculation,effectTarget,effectTargetId\n";
    for (const auto& row : RowsOf(numbers, "bouquet", 7)) {
        CheckEffectExists(row[3]);
        const double first = ParseNumber(row[5]);
        buffs << fmt::format("{},{},{},{},{},multiply_add,hero,{}\n", row[1], row[2], row[3], Share(first),
            Share((ParseNumber(row[6]) - first) / (last - 1)), ParseTarget(row[4]));
    }

    const char* vip = "Booster.BoosterVipConfigData";
    const auto ads = numbers.Words("ads");
    auto needed = Table(vip, "adsRequired");
    needed << "level,adsRequired\n";
    for (size_t i = 0; i < ads.size(); ++i) needed << i + 1 << "," << ads[i] << "\n";
    Table(vip, "values") << fmt::format("name,value\nnumberUp,{}\n", numbers.Number("more ads"));
    auto effects = Table(vip, "effects");
    effects << "numberUp,statType,calculationType,boosterVipEffectDataUnits.level,boosterVipEffectDataUnits.effectValue\n";
    for (const auto& row : RowsOf(numbers, "vip", 3)) {
        ParseTarget(row[1]);
        effects << fmt::format("{0},{1},multiply_add,1,{0}\n", Share(ParseNumber(row[2])), row[1]);
    }
});

}  // namespace
