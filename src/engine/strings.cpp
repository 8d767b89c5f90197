#include "engine/strings.h"

#include <algorithm>
#include <fstream>

#include <fmt/format.h>

namespace engine {

const std::string* StringTable::Find(std::string_view key) const {
    const auto it = texts.find(key);
    return it == texts.end() ? nullptr : &it->second;
}

std::vector<Locale> LoadLocales(const std::filesystem::path& strings) {
    std::vector<Locale> locales;
    std::ifstream in(strings / "locales.txt");
    for (std::string line; std::getline(in, line);) {
        const size_t space = line.find(' ');
        if (line.empty() || line[0] == '#' || space == line.npos) continue;
        locales.push_back({line.substr(0, space), line.substr(space + 1)});
    }
    return locales;
}

std::vector<StringTable> LoadStringTables(const std::filesystem::path& strings, std::string_view locale, std::vector<std::string>& errors) {
    std::vector<std::filesystem::path> files;
    std::error_code ignored;
    for (const auto& entry : std::filesystem::directory_iterator(strings / locale, ignored))
        if (entry.path().extension() == ".txt") files.push_back(entry.path());
    std::sort(files.begin(), files.end());
    if (files.empty()) errors.push_back(fmt::format("{}: has no string tables", (strings / locale).string()));

    std::vector<StringTable> tables;
    for (const auto& file : files) {
        StringTable& table = tables.emplace_back();
        table.name = file.stem().string();
        std::ifstream in(file);
        int number = 0;
        for (std::string line; std::getline(in, line);) {
            ++number;
            if (!line.empty() && line.back() == '\r') line.pop_back();
            if (line.empty() || line[0] == '#') continue;
            const size_t equals = line.find(" = ");
            if (equals == line.npos) {
                if (line.ends_with(" =")) table.texts.emplace(line.substr(0, line.size() - 2), "");
                else errors.push_back(fmt::format("{}:{}: no \" = \" between key and text", file.string(), number));
                continue;
            }
            std::string text = line.substr(equals + 3);
            for (size_t at = 0; (at = text.find("\\n", at)) != text.npos; ++at) text.replace(at, 2, "\n");
            if (!table.texts.emplace(line.substr(0, equals), std::move(text)).second)
                errors.push_back(fmt::format("{}:{}: key \"{}\" stands there twice", file.string(), number, line.substr(0, equals)));
        }
    }
    return tables;
}

}  // namespace engine
