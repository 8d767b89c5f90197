// The tables of relics and artifacts.
#include <cmath>
#include <map>

#include <fmt/format.h>

#include "balance.h"
#include "economy/effect_data.h"
#include "economy/pet_type.h"
#include "growth/relics/curio_types.h"

namespace {

constexpr size_t WORDS_PER_LINE = 15;  // words in the line that relics.txt has for each relic and artifact

double NumberOrZero(const std::string& word) { return word == "-" ? 0 : ParseNumber(word); }

// The number by which the tables name what a bonus improves: "attack" is a stat, "wolf" a type of pets, "106" a skill.
int ParseEffectTarget(const std::string& effect, const std::string& word) {
    if (word == "-") return 0;
    if (const auto stat = engine::EnumValue<StatType>(word); stat && effect.ends_with("stat_change")) return static_cast<int>(*stat);
    if (const auto pets = engine::EnumValue<PetType>(word)) return static_cast<int>(*pets);
    return ParseInteger(word);
}

// A table's cells for an effect. The words: effect, its target, value at level 1, more for each level, seconds, interval.
std::string EffectCells(std::span<const std::string> words) {
    if (!engine::EnumValue<EffectType>(words[0])) Fail("there is no effect \"" + words[0] + "\"");
    return fmt::format("{:.4g},{:.4g},{},hero,multiply_add,{},{},{}", NumberOrZero(words[2]) / 100, NumberOrZero(words[3]) / 100, words[0],
        words[4] == "-" ? -1 : NumberOrZero(words[4]), NumberOrZero(words[5]), ParseEffectTarget(words[0], words[1]));
}

// A table's cells for what triggers a skill. The words: kind of trigger, its target, how many of them.
std::string TriggerCells(std::span<const std::string> words) {
    if (words[0] == "always") return "none,0,0";
    if (words[0] == "skill") return "skill_active," + words[1] + ",0";
    if (words[0] == "pet") return "equip_pet_id," + words[1] + ",0";
    return fmt::format("equip_pet_type,{},{}", ParseEffectTarget("", words[1]), words[2]);
}

// The lines of all relics or of all artifacts, as `word` says, in the order of their ids.
std::vector<NumbersFile::Row> Things(const NumbersFile& numbers, const std::string& word) {
    std::vector<NumbersFile::Row> things;
    for (const NumbersFile::Row& row : numbers.Rows())
        if (row[0] == word && row.size() == WORDS_PER_LINE) things.push_back(row);
    return things;
}

// Writes the table with the skills of all relics or of all artifacts, as `word` says.
void WriteSkills(const NumbersFile& numbers, const std::string& type, const std::string& word) {
    auto skills = Table(type, "skills");
    skills << "id,triggerType,triggerTargetId,triggerValue,isPassive,deed,skillValue,skillEnhanceValue,effects.effectValue,effects."
              "effectEnhanceValue,effects.effectType,effects.effectTarget,"
              "effects.effectCalculation,effects.effectDuration,effects.effectInterval,effects.effectTargetId\n";
    bool isOurs = false;
    for (const NumbersFile::Row& row : numbers.Rows()) {
        const std::span words(row);
        if (row[0] == "and" && isOurs) skills << ",,,,,,,," << EffectCells(words.subspan(2)) << "\n";
        if (row.size() != WORDS_PER_LINE) continue;
        isOurs = row[0] == word;
        if (!isOurs) continue;
        const std::string deed = row[3] == "-" ? "none" : row[3];
        if (!engine::EnumValue<CurioDeedType>(deed)) Fail("there is no deed \"" + deed + "\"");
        const double first = NumberOrZero(row[7]) / (row[7].ends_with('%') ? 100 : 1);
        skills << fmt::format("{},{},{},{},{:.4g},{:.4g},{}\n", row[1], TriggerCells(words.subspan(4)), deed == "none", deed, first,
            NumberOrZero(row[8]), EffectCells(words.subspan(9)));
    }
}

// Writes how much attack and health each owned thing gives, in percent: `first` at level 1, and `more` for each level above. Both are
// multiplied by what `times` returns for the thing.
void WriteOwnedEffects(const std::string& type, const std::vector<NumbersFile::Row>& things, double first, double more,
    const std::function<double(const NumbersFile::Row&)>& times) {
    auto owned = Table(type, "ownedEffects");
    owned << "id,statDetails.statType,statDetails.ownedEffectBaseValue,statDetails.ownedEffectEnhanceValue,statDetails.calculationType\n";
    for (const NumbersFile::Row& thing : things) {
        const std::string values = fmt::format("{:.4g},{:.4g},multiply_add", first * times(thing) / 100, more * times(thing) / 100);
        owned << fmt::format("{},attack,{}\n,health,{}\n", thing[1], values, values);
    }
}

// The index, from 0, of a relic's tier or of an artifact's god. `first` is the tier or god with index 0.
template <class Kind>
int GetTierOrGodIndex(const NumbersFile::Row& thing, Kind first) {
    const std::optional<Kind> kind = engine::EnumValue<Kind>(thing[2]);
    if (!kind) Fail("there is no \"" + thing[2] + "\"");
    return static_cast<int>(*kind) - static_cast<int>(first);
}

// Writes the table that says to which tier or god each relic or artifact belongs.
void WriteKindOfEachThing(const std::string& type, const std::string& column, const std::vector<NumbersFile::Row>& things) {
    auto commons = Table(type, "commons");
    commons << "id," << column << "\n";
    for (const NumbersFile::Row& thing : things) commons << fmt::format("{},{}\n", thing[1], thing[2]);
}

void WriteRelics(const NumbersFile& numbers) {
    const std::string type = "Relic.RelicConfigData";
    const auto things = Things(numbers, "relic");
    WriteKindOfEachThing(type, "relicType", things);
    WriteOwnedEffects(type, things, numbers.Number("relic owned"), numbers.Number("relic owned more"),
        [&](const NumbersFile::Row& relic) { return 1 + GetTierOrGodIndex(relic, RelicType::R1) * numbers.Number("a tier adds") / 100; });
    auto finds = Table(type, "unlockCosts");
    finds << "turn,cost\n";
    for (size_t turn = 0; turn < things.size(); ++turn)
        finds << fmt::format(
            "{},{}\n", turn + 1, ShortText(numbers.Number("find") * std::pow(numbers.Number("find dearer"), static_cast<double>(turn))));
    auto levels = Table(type, "enhanceCosts");
    levels << "id,enhance_base,enhanceCostMultiply\n";
    for (const NumbersFile::Row& relic : things)
        levels << fmt::format("{},{},{}\n", relic[1],
            ShortText(numbers.Number("relic level") * std::pow(numbers.Number("a tier dearer"), GetTierOrGodIndex(relic, RelicType::R1))),
            numbers.Number("a level dearer"));
    WriteSkills(numbers, type, "relic");
}

void WriteArtifacts(const NumbersFile& numbers) {
    const std::string type = "Artifact.ArtifactConfigData";
    const auto things = Things(numbers, "artifact");
    WriteKindOfEachThing(type, "artifactType", things);
    WriteOwnedEffects(type, things, numbers.Number("artifact owned"), numbers.Number("artifact owned more"), [](const auto&) { return 1; });
    auto unlocks = Table(type, "unlocks");
    unlocks << "artifactId,landIdRequire,landLevelRequire,buy_price\n";
    auto levels = Table(type, "enhanceCosts");
    levels << "id,enhance_base,enhance_cost_add\n";
    const NumbersFile::Row landLevels = numbers.Words("land level");
    std::map<int, size_t> ofLand;
    for (const NumbersFile::Row& artifact : things) {
        const int land = GetTierOrGodIndex(artifact, ArtifactType::hephaestus);
        const size_t place = ofLand[land]++;
        if (place >= landLevels.size()) Fail("\"land level\" needs a word for each artifact of a god");
        const double price = ParseAmount(numbers.Words("artifact costs")[0]) * std::pow(numbers.Number("a land dearer"), land) *
                             std::pow(numbers.Number("second artifact"), static_cast<double>(place));
        unlocks << fmt::format("{},{},{},{}\n", artifact[1], land + 1, landLevels[place], ShortText(price));
        levels << fmt::format("{},{},{}\n", artifact[1], ShortText(price * numbers.Number("artifact level more") / 100),
            ShortText(price * numbers.Number("artifact level") / 100));
    }
    WriteSkills(numbers, type, "artifact");
}

const TableWriter relics("relics", [](const NumbersFile& numbers) {
    WriteRelics(numbers);
    WriteArtifacts(numbers);
});

}  // namespace
