// The tables of gear, skills and pets.
#include <array>
#include <cmath>
#include <vector>

#include <fmt/format.h>

#include "balance.h"
#include "economy/stat_type.h"
#include "foundation/rarity_enum.h"

namespace {

constexpr int RARITIES = 7, THINGS_PER_RARITY = 3;  // things after the last rarity's three belong to the last rarity, too
constexpr size_t WORDS_IN_CAST_LINE = 6;            // words after "cast" in the line that items.txt has for each skill

// The numbers of items.txt, and how many skills, pets and pieces of gear there are.
class Items {
public:
    explicit Items(const NumbersFile& numbers) : _numbers(numbers) {}
    // What follows `name` in items.txt: the words, or the first number.
    std::vector<std::string> Words(const std::string& name) const { return _numbers.Words(name); }
    double Number(const std::string& name) const { return _numbers.Number(name); }
    // How many items of a kind there are. items.txt has a line for each skill, a word for each pet, and the number of pieces of gear.
    int Count(const std::string& kind) const {
        if (kind == "skill") return static_cast<int>(Words("cast").size() / WORDS_IN_CAST_LINE);
        if (kind == "pet") return static_cast<int>(Words("pet kinds").size());
        return static_cast<int>(Number("pieces of " + kind));
    }
    // The value of the item with the number `thing`, from 0. The line `name` has a value for each rarity; the items' values rise evenly between them.
    double ValueOfItem(const std::string& name, int thing) const {
        const auto words = Words(name);
        if (words.size() != RARITIES) Fail("\"" + name + "\" needs a number for each rarity");
        const double place = (thing - 1) / double{THINGS_PER_RARITY};  // 0 is the middle of the first rarity
        const int from = std::clamp(static_cast<int>(std::floor(place)), 0, RARITIES - 2);
        const double low = ParseNumber(words[static_cast<size_t>(from)]), high = ParseNumber(words[static_cast<size_t>(from) + 1]);
        return low * std::pow(high / low, place - from);
    }

private:
    const NumbersFile& _numbers;
};

// Writes a fraction with three significant digits: 0.0115.
std::string Share(double value) { return fmt::format("{:.3g}", value); }
std::string Rarity(int thing) {
    return std::string(engine::EnumName(static_cast<RarityEnum>(std::min(thing / THINGS_PER_RARITY, RARITIES - 1))));
}

// Writes the tables of skills, pets, gear and the sets that they form.
class Writer {
public:
    explicit Writer(const Items& items) : _items(items), _growth(items.Number("a level adds") / 100) {}

    void WriteLevels(const std::string& type) const {
        auto out = Table(type, "levels");
        out << "level,fragmentRequire\n";
        for (int level = 2; level <= 100; ++level)
            out << fmt::format(
                "{},{}\n", level, static_cast<int>(_items.Number("copies") + std::floor(level / _items.Number("one more after"))));
    }
    // Writes a table with the rarity of each item of a kind, such as "weapon". The items are numbered from firstId on.
    void WriteRarities(const std::string& type, const std::string& list, const std::string& kind, int firstId) const {
        auto out = Table(type, list);
        out << "id,rarity\n";
        for (int thing = 0; thing < _items.Count(kind); ++thing) out << fmt::format("{},{}\n", firstId + thing, Rarity(thing));
    }
    // Writes what each thing gives by being owned and, with `worn`, what it gives by being worn.
    void Effects(const std::string& type, const std::string& list, const std::string& idName, int firstId, const std::string& kind,
        const std::string& stat, bool worn) const {
        auto out = Table(type, list);
        out << idName << ",statDetails.statType,statDetails.ownedEffectBaseValue,statDetails.ownedEffectEnhanceValue"
            << (worn ? ",statDetails.equipBaseValue,statDetails.equipEnhanceValue" : "") << ",statDetails.calculationType\n";
        for (int thing = 0; thing < _items.Count(kind); ++thing) {
            out << firstId + thing << "," << stat << ValueAndGrowth(kind + " owned " + stat, thing);
            if (worn) out << ValueAndGrowth(kind + " worn " + stat, thing);
            out << ",multiply_add\n";
        }
    }
    void WritePets(const std::string& type) const {
        auto commons = Table(type, "commons");
        commons << "id,rarity,petType\n";
        const auto kinds = _items.Words("pet kinds");
        auto stats = Table(type, "gameplayStats");
        stats << "petId,petStats.statType,petStats.baseValue,petStats.enhanceValue\n";
        for (int thing = 0; thing < _items.Count("pet"); ++thing) {
            commons << fmt::format("{},{},{}\n", thing + 1, Rarity(thing), kinds[static_cast<size_t>(thing)]);
            const double stroke = _items.ValueOfItem("pet stroke", thing) / 100;
            stats << fmt::format("{},attack,{},{}\n,attack_speed,{},0\n", thing + 1, Share(stroke),
                Share(stroke * _items.Number("a pet's level adds") / 100), _items.Number("pet speed"));
        }
    }

    // Writes the table of what skills do when they are cast. A line "cast" names the skill, whom it is for, and then numbers; see
    // items.txt.
    void WriteSkillCasts(const std::string& type) const {
        const auto casts = _items.Words("cast");
        if (casts.size() % WORDS_IN_CAST_LINE) Fail("every skill needs a line \"cast\" with six words");
        const double growth = _items.Number("a skill's level strengthens") / 100;
        auto out = Table(type, "casts");
        out << "skillId,skillTarget,skillDamage,enhanceSkillDamage,skillDuration,skillInterval,skillCooldown,effects.effectType,effects."
               "effectTarget,effects.effectValue,"
               "effects.enhanceEffectValue,effects.effectCalculation,effects.effectDuration,effects.effectInterval,effects."
               "effectTargetId\n";
        for (int thing = 0; thing < _items.Count("skill"); ++thing) {
            const std::string* cast = &casts[WORDS_IN_CAST_LINE * static_cast<size_t>(thing)];
            const double hits = ParseNumber(cast[2]), whole = _items.ValueOfItem("skill strength", thing) / 100 * ParseNumber(cast[5]);
            const auto [share, seconds] = AttackBonusOf(cast[0]);
            const double each = hits > 0 ? whole * (1 - share) / hits : 0;
            out << fmt::format("{},{},{},{},{},{},{}", cast[0], cast[1], Share(each), Share(each * growth), cast[3], cast[4], cast[5]);
            if (share > 0) {
                const double more = whole * share / seconds / _items.Number("strokes of a hero in a second");
                out << fmt::format(",stat_change,self,{},{},multiply_add,{},0,{}", Share(more), Share(more * growth), seconds,
                    static_cast<int>(StatType::attack));
            } else {
                out << ",,,,,,,,";
            }
            out << "\n";
        }
    }
    void WriteSets(const NumbersFile& numbers, const std::string& kind) const {
        auto out = Table("ItemLinking.ItemLinkingConfigData", kind + "s");
        out << "id,type,itemId,linkingEffectStatCsv.effectType,linkingEffectStatCsv.effectTarget,linkingEffectStatCsv.effectTargetId,"
               "linkingEffectStatCsv.effectValue,linkingEffectStatCsv.calculationType\n";
        int id = 0;
        for (const NumbersFile::Row& row : numbers.Rows()) {
            if (row[0] != "set" || row[1] != kind) continue;
            std::string ids;
            for (size_t i = 3; i < row.size(); ++i) ids += (ids.empty() ? "" : ";") + row[i];
            out << fmt::format("{},{},{},{}\n", ++id, kind == "weapon" ? "gear_weapon" : kind, ids, EffectOfSet(row[2]));
        }
    }

private:
    struct AttackBonus {
        double share = 0, seconds = 0;  // share: of the skill's strength, from 0 to 1; that much is added to the hero's attack
    };
    // The part of a skill's strength that it gives as a bonus to the hero's attack, and for how many seconds.
    AttackBonus AttackBonusOf(const std::string& id) const {
        const auto boons = _items.Words("boon");
        for (size_t i = 0; i + 2 < boons.size(); i += 3)
            if (boons[i] == id) return {ParseNumber(boons[i + 1]) / 100, ParseNumber(boons[i + 2])};
        return {};
    }
    // The cells of a table that describe the bonus of a set. gives: what the set raises, such as "boss", "pet_speed" or a StatType.
    std::string EffectOfSet(const std::string& gives) const {
        const std::string value = Share(_items.Number("a set gives " + gives) / 100);
        if (gives == "boss") return "boss_damaged_change,hero,0," + value + ",multiply_add";
        const bool isForPets = gives == "pet_speed";
        const std::optional<StatType> stat = isForPets ? StatType::attack_speed : engine::EnumValue<StatType>(gives);
        if (!stat) Fail("a set cannot give \"" + gives + "\"");
        return fmt::format("{},hero,{},{},multiply_add", isForPets ? "pet_stat_change" : "stat_change", static_cast<int>(*stat), value);
    }
    // Two cells of a table, each after a comma: the item's bonus at level 1, and what each further level adds.
    std::string ValueAndGrowth(const std::string& line, int thing) const {
        const double first = _items.ValueOfItem(line, thing) / 100;
        return "," + Share(first) + "," + Share(first * _growth);
    }
    const Items& _items;
    double _growth;
};

const TableWriter items("items", [](const NumbersFile& numbers) {
    const Items items(numbers);
    const Writer writer(items);
    for (const char* type : {"Gear.GearConfigData", "Skill.SkillConfigData", "Pet.PetConfigData"}) writer.WriteLevels(type);

    writer.WriteRarities("Gear.GearConfigData", "weaponRarities", "weapon", 1);
    writer.WriteRarities("Gear.GearConfigData", "armorRarities", "armor", 1);
    writer.Effects("Gear.GearConfigData", "weaponEffects", "id", 1, "weapon", "attack", true);
    writer.Effects("Gear.GearConfigData", "armorEffects", "id", 1, "armor", "health", true);

    writer.WriteRarities("Skill.SkillConfigData", "commons", "skill", 101);
    writer.Effects("Skill.SkillConfigData", "ownedEffects", "id", 101, "skill", "attack", false);

    writer.WriteSkillCasts("Skill.SkillConfigData");

    writer.WritePets("Pet.PetConfigData");
    writer.Effects("Pet.PetConfigData", "ownedEffects", "petId", 1, "pet", "attack", false);

    for (const char* kind : {"weapon", "pet", "skill"}) writer.WriteSets(numbers, kind);
});

}  // namespace
