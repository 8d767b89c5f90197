// The tables of the traits, which players know as masks.
#include <algorithm>
#include <cmath>

#include "bonuses.h"

namespace {

constexpr const char* TYPE = "Trait.TraitConfigData";
constexpr const char* RANKS[] = {"E", "D", "C", "B", "A", "S", "SS"};  // F, the lowest, is left out: its chance is what remains

void WriteLevels(const NumbersFile& numbers) {
    const auto steps = numbers.Words("step");
    const int last = static_cast<int>(numbers.Number("last level")), stands = static_cast<int>(numbers.Number("stands"));
    auto out = Table(TYPE, "rarityRates");
    out << "traitLevel,traitPointRequire,slotUnlock,f,e,d,c,b,a,s,ss\n";
    double keys = 0;
    for (int level = 1; level <= last; ++level) {
        const auto step = static_cast<size_t>(level - 1);
        keys = step < steps.size() ? ParseNumber(steps[step]) : std::ceil(keys * numbers.Number("steps more") / 5) * 5;
        int common = 10'000;  // the chance of rank F, in hundredths of a percent: what the other ranks leave
        std::string rest;
        for (const char* rank : RANKS) {
            const auto row = numbers.Words(std::string("chance ") + rank);
            const int chance =
                static_cast<int>(std::lround(100 * std::lerp(ParseNumber(row.at(0)), ParseNumber(row.at(1)), (level - 1) / (last - 1.0))));
            common -= chance;
            rest += fmt::format(",{}", chance / 10'000.0);
        }
        out << fmt::format("{},{},{},{}{}\n", level, keys, std::min(level, stands), common / 10'000.0, rest);
    }
}

void WriteTraits(const NumbersFile& numbers) {
    auto out = Table(TYPE, "buffs");
    out << "id,buffDetails.traitRarity,buffDetails.effectType,buffDetails.effectTarget,buffDetails.minEffectValue,buffDetails."
           "maxEffectValue,buffDetails.effectCalculation,buffDetails.effectTargetId\n";
    for (const auto& mask : RowsOf(numbers, "mask", 5)) {
        CheckEffectExists(mask[2]);
        std::string id = mask[1];
        const double best = ParseNumber(mask[4]);
        for (const auto& rank : RowsOf(numbers, "rank", 4))
            out << fmt::format("{},{},{},hero,{},{},multiply_add,{}\n", std::exchange(id, ""), rank[1], mask[2],
                Share(best * ParseNumber(rank[2]) / 100), Share(best * ParseNumber(rank[3]) / 100), ParseTarget(mask[3]));
    }
}

// Writes the extra bonuses for several masks of one race.
void WriteSets(const NumbersFile& numbers) {
    auto out = Table(TYPE, "synergyBuffs");
    out << "traitSynergy,buffRequired.setRequired,buffRequired.buffDetails.effectType,buffRequired.buffDetails.effectValue,buffRequired."
           "buffDetails.effectCalculation,"
           "buffRequired.buffDetails.effectTarget,buffRequired.buffDetails.effectInterval,buffRequired.buffDetails.effectTargetId\n";
    std::string race, needed;
    for (const auto& row : RowsOf(numbers, "set", 6)) {
        CheckEffectExists(row[3]);
        const bool isNewRace = row[1] != race, isNewSet = isNewRace || row[2] != needed;
        out << fmt::format("{},{},{},{},multiply_add,hero,0,{}\n", isNewRace ? row[1] : "", isNewSet ? row[2] : "", row[3],
            Share(ParseNumber(row[5])), ParseTarget(row[4]));
        race = row[1], needed = row[2];
    }
}

const TableWriter traits("traits", [](const NumbersFile& numbers) {
    WriteLevels(numbers);
    WriteTraits(numbers);
    WriteSets(numbers);
    Table(TYPE, "values") << fmt::format("name,value\ntraitPointRequire,{}\ntraitOrbRequire,{}\noldUserLevel,{}\n",
        numbers.Number("roll keys"), numbers.Number("roll orbs"), numbers.Number("old level"));
});

}  // namespace
