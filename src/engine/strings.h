#pragma once
// The game's texts: assets/strings/<locale>/<table>.txt, one "key = text" a line; \n breaks a line, # begins a remark.
#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// The texts of one file of a language, by their keys.
struct StringTable {
    std::string name;
    std::map<std::string, std::string, std::less<>> texts;
    const std::string* Find(std::string_view key) const;
};

// A language of the game, as a line of assets/strings/locales.txt names it ("en English", "de Deutsch").
struct Locale {
    std::string code, name;
};
// Returns the locales that have a folder, in the order of locales.txt.
std::vector<Locale> LoadLocales(const std::filesystem::path& strings);
std::vector<StringTable> LoadStringTables(const std::filesystem::path& strings, std::string_view locale, std::vector<std::string>& errors);

}  // namespace engine
