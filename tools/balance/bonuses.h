#pragma once
// Reads lines of a file of numbers that promise a bonus, such as "skill 7  skill_damage_change  106  12". An unknown word ends the program.
#include <fmt/format.h>

#include "balance.h"
#include "economy/effect_data.h"
#include "economy/pet_type.h"

inline std::string Share(double percent) { return fmt::format("{:.4g}", percent / 100); }

// The number of what a bonus is for: "attack" is a stat, "owl" a kind of pet, "106" a skill, "-" nothing.
inline int ParseTarget(const std::string& word) {
    if (const auto stat = engine::EnumValue<StatType>(word)) return static_cast<int>(*stat);
    if (const auto pet = engine::EnumValue<PetType>(word)) return static_cast<int>(*pet);
    return word == "-" ? 0 : std::stoi(word);
}

inline void CheckEffectExists(const std::string& effect) {
    if (!engine::EnumValue<EffectType>(effect)) Fail("there is no effect \"" + effect + "\"");
}

// All lines that begin with this word.
inline std::vector<NumbersFile::Row> RowsOf(const NumbersFile& numbers, const std::string& word, size_t size) {
    std::vector<NumbersFile::Row> rows;
    for (const NumbersFile::Row& row : numbers.Rows())
        if (row[0] == word && row.size() >= size) rows.push_back(row);
    if (rows.empty()) Fail("lines are missing that begin with \"" + word + "\"");
    return rows;
}
