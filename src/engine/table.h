#pragma once
// Configuration tables: a folder assets/tables/<full name of the type>/ with one CSV for each list of rows in it, and values.csv
// (name,value) for its single fields.
//
//   namespace Player { struct HeroConfigData { std::vector<HeroLevelCsv> levels; float base = 1; DESCRIBE(HeroConfigData, levels, base) }; }
//   assets/tables/Player.HeroConfigData/levels.csv        level,expRequire,cost
//                                                          1,10,12.5A
//
// A column is named like the field, or as its Columns mark says without "_{0}". Lists of plain values stand in one cell with ";"
// between them. Rows inside rows have columns "list.field" and follow with blank cells in the parent's columns. A line that
// begins with # is a remark. An unknown or missing column, or a cell that does not fit, is an error with file and line.
#include <filesystem>
#include <string>
#include <vector>

#include "engine/describe.h"

namespace engine {

bool LoadTable(const std::filesystem::path& folder, const Record& record, void* table, std::vector<std::string>& errors);

template <class T>
bool LoadTable(const std::filesystem::path& tables, T& table, std::vector<std::string>& errors) {
    return LoadTable(tables / std::string(TypeName<T>()), T::Describe(), &table, errors);
}

// Reads one CSV file into a list of rows. False when there were errors.
bool LoadRows(const std::filesystem::path& file, const Type& list, void* rows, std::vector<std::string>& errors);

}  // namespace engine
