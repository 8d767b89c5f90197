// The tables of relics and artifacts.
#include <cmath>

#include <fmt/format.h>

#include "balance.h"
#include "economy/effect_data.h"
#include "economy/pet_type.h"
#include "growth/relics/curio_types.h"

namespace {

constexpr int FIRST = 101, RELICS_OF_A_TIER = 4, ARTIFACTS_OF_A_GOD = 2;

double Given(const std::string& word) { return word == "-" ? 0 : std::stod(word); }

// "attack" is a stat, "wolf" a type of pets, "106" a skill.
int Target(const std::string& effect, const std::string& word) {
    if (word == "-") return 0;
    if (const auto stat = engine::EnumValue<StatType>(word); stat && effect.ends_with("stat_change")) return static_cast<int>(*stat);
    if (const auto pets = engine::EnumValue<PetType>(word)) return static_cast<int>(*pets);
    return std::stoi(word);
}

std::string Effect(std::span<const std::string> words) {  // what, of, first, more, lasts, each
    if (!engine::EnumValue<EffectType>(words[0])) Fail("there is no effect \"" + words[0] + "\"");
    const bool isPlain = words[0] == "stat_change" && words[1] == "attack_speed" && words[4] == "-";  // strokes a second
    return fmt::format("{:.4g},{:.4g},{},hero,{},{},{},{}", Given(words[2]) / 100, Given(words[3]) / 100, words[0],
        isPlain ? "add" : "multiply_add", words[4] == "-" ? -1 : Given(words[4]), Given(words[5]), Target(words[0], words[1]));
}

std::string Trigger(std::span<const std::string> words) {  // with, whom, how many
    if (words[0] == "always") return "none,0,0";
    if (words[0] == "skill") return "skill_active," + words[1] + ",0";
    if (words[0] == "pet") return "equip_pet_id," + words[1] + ",0";
    return fmt::format("equip_pet_type,{},{}", Target("", words[1]), words[2]);
}

void WriteSkills(const Numbers& numbers, const std::string& type, const std::string& bonus, const std::string& deed) {
    auto skills = Table(type, "skills");
    skills << "id,triggerType,triggerTargetId,triggerValue,isPassive,skillValue,skillEnhanceValue,effects.effectValue,effects."
              "effectEnhanceValue,effects.effectType,effects.effectTarget,"
              "effects.effectCalculation,effects.effectDuration,effects.effectInterval,effects.effectTargetId\n";
    bool isOurs = false;
    for (const Numbers::Row& row : numbers.Rows()) {
        const std::span words(row);
        if (row[0] == "and" && isOurs) skills << ",,,,,,," << Effect(words.subspan(2)) << "\n";
        if (row.size() != 13) continue;
        isOurs = row[0] == bonus || row[0] == deed;
        if (!isOurs) continue;
        const double first = Given(row[5]) / (row[5].ends_with('%') ? 100 : 1);
        skills << fmt::format("{},{},{},{:.4g},{:.4g},{}\n", row[1], Trigger(words.subspan(2)), row[0] == bonus, first, Given(row[6]),
            Effect(words.subspan(7)));
    }
}

void WriteOwned(const std::string& type, int count, const std::function<std::pair<double, double>(int number)>& percent) {
    auto owned = Table(type, "ownedEffects");
    owned << "id,statDetails.statType,statDetails.ownedEffectBaseValue,statDetails.ownedEffectEnhanceValue,statDetails.calculationType\n";
    for (int number = 0; number < count; ++number) {
        const auto [first, more] = percent(number);
        const std::string values = fmt::format("{:.4g},{:.4g},multiply_add", first / 100, more / 100);
        owned << fmt::format("{},attack,{}\n,health,{}\n", FIRST + number, values, values);
    }
}

// The kinds of a table, and what each of their things is called there.
template <class Kind>
int WriteKinds(const std::string& type, const std::string& column, int ofEach) {
    auto commons = Table(type, "commons");
    commons << "id," << column << "\n";
    int id = FIRST;
    for (const auto& kind : engine::EnumMembers<Kind>())
        for (int i = 0; i < ofEach && kind.name != "None" && kind.name != "none"; ++i) commons << fmt::format("{},{}\n", id++, kind.name);
    return id - FIRST;
}

void WriteRelics(const Numbers& numbers) {
    const std::string type = "Relic.RelicConfigData";
    const auto tier = [](int number) { return number / RELICS_OF_A_TIER; };
    const int count = WriteKinds<RelicType>(type, "relicType", RELICS_OF_A_TIER);
    WriteOwned(type, count, [&](int number) {
        const double more = 1 + tier(number) * numbers.Number("a tier adds") / 100;
        return std::pair(numbers.Number("relic owned") * more, numbers.Number("relic owned more") * more);
    });
    auto finds = Table(type, "unlockCosts");
    finds << "turn,cost\n";
    for (int turn = 1; turn <= count; ++turn)
        finds << fmt::format("{},{}\n", turn, Text(numbers.Number("find") * std::pow(numbers.Number("find dearer"), turn - 1)));
    auto levels = Table(type, "enhanceCosts");
    levels << "id,enhance_base,enhanceCostMultiply\n";
    for (int number = 0; number < count; ++number)
        levels << fmt::format("{},{},{}\n", FIRST + number,
            Text(numbers.Number("relic level") * std::pow(numbers.Number("a tier dearer"), tier(number))),
            numbers.Number("a level dearer"));
    WriteSkills(numbers, type, "bonus", "deed");
}

void WriteArtifacts(const Numbers& numbers) {
    const std::string type = "Artifact.ArtifactConfigData";
    const int count = WriteKinds<ArtifactType>(type, "artifactType", ARTIFACTS_OF_A_GOD);
    WriteOwned(type, count, [&](int) { return std::pair(numbers.Number("artifact owned"), numbers.Number("artifact owned more")); });
    auto unlocks = Table(type, "unlocks");
    unlocks << "artifactId,landIdRequire,landLevelRequire,buy_price\n";
    auto levels = Table(type, "enhanceCosts");
    levels << "id,enhance_base,enhance_cost_add\n";
    const Numbers::Row landLevels = numbers.Words("land level");
    for (int number = 0; number < count; ++number) {
        const int land = number / ARTIFACTS_OF_A_GOD, place = number % ARTIFACTS_OF_A_GOD;
        const double price = Amount(numbers.Words("artifact costs")[0]) * std::pow(numbers.Number("a land dearer"), land) *
                             (place ? numbers.Number("second artifact") : 1);
        unlocks << fmt::format("{},{},{},{}\n", FIRST + number, land + 1, landLevels[static_cast<size_t>(place)], Text(price));
        levels << fmt::format("{},{},{}\n", FIRST + number, Text(price * numbers.Number("artifact level more") / 100),
            Text(price * numbers.Number("artifact level") / 100));
    }
    WriteSkills(numbers, type, "gift", "wish");
}

const WritesTables relics("relics", [](const Numbers& numbers) {
    WriteRelics(numbers);
    WriteArtifacts(numbers);
});

}  // namespace
