// The tables of the zodiac: its levels, its rolls and its stars.
#include "bonuses.h"
#include "growth/zodiac/zodiac_config_data.h"

namespace {

constexpr const char* TYPE = "Zodiac.ZodiacConfigData";

void WriteLevels(const NumbersFile& numbers) {
    auto out = Table(TYPE, "levels");
    out << "level,expRequire,attackBuff,hpBuff\n";
    for (int level = 1; level <= static_cast<int>(numbers.Number("levels")); ++level)
        out << fmt::format("{0},{1},{2},{2}\n", level, numbers.Number("level first") + level * numbers.Number("level more"),
            Share(level * numbers.Number("level bonus")));
}

// Writes what a draw in the zodiac can bring, with the chances.
void WriteRolls(const NumbersFile& numbers) {
    auto out = Table(TYPE, "rollRates");
    out << "id,rate,reward.resourceType,reward.resourceId,reward.resourceValue\n";
    int id = 0;
    for (const auto& row : RowsOf(numbers, "roll", 3)) {
        const auto rarity = engine::EnumValue<RarityEnum>(row[1]);
        out << fmt::format("{},{},{}\n", ++id, row[2],
            rarity ? fmt::format("zodiac_star_random,{},1", static_cast<int>(*rarity)) : Reward(row[1]).Cells());
    }
}

// The table's cells for a bonus such as "stat_change attack 3", which begins at this word of the row. `more`: percent of it that each
// further copy adds.
std::string BonusCells(const NumbersFile::Row& row, size_t at, double more = -1) {
    CheckEffectExists(row[at]);
    const double value = ParseNumber(row[at + 2]);
    const bool isPlain = row[at] == "boss_battle_time";
    return fmt::format("{},{}{},{},hero,{}", row[at], Share(value), more < 0 ? "" : "," + Share(value * more / 100),
        isPlain ? "add" : "multiply_add", ParseTarget(row[at + 1]));
}

// Writes the zodiac's stars: what each accepts, and its bonus. Each figure of stars has a bonus, too.
void WriteStars(const NumbersFile& numbers) {
    auto stars = Table(TYPE, "stars"), buffs = Table(TYPE, "starBuffs"), figures = Table(TYPE, "typeBuffs");
    stars << "id,zodiacType,starRarity,equipItemType,equipItemId,equipItemLevel\n";
    buffs << "id,effectType,effectValue,enhanceEffectValue,effectCalculation,effectTarget,effectTargetId\n";
    figures << "zodiacType,effectType,effectValue,effectCalculation,effectTarget,effectTargetId\n";
    std::string figure;
    for (const auto& row : numbers.Rows()) {
        if (row[0] == "figure") figures << (figure = row.at(1)) << "," << BonusCells(row, 2) << "\n";
        if (row[0] != "star" || row.size() < 9) continue;
        const auto rarity = engine::EnumValue<RarityEnum>(row[4]);
        stars << fmt::format(
            "{},{},{},{},{},{}\n", row[1], figure, row[2], row[3], rarity ? static_cast<int>(*rarity) : ParseTarget(row[4]), row[5]);
        buffs << row[1] << "," << BonusCells(row, 6, numbers.Number("star more")) << "\n";
    }
}

const TableWriter stars("stars", [](const NumbersFile& numbers) {
    WriteLevels(numbers);
    WriteRolls(numbers);
    WriteStars(numbers);
});

}  // namespace
