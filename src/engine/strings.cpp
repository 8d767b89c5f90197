#include "engine/strings.h"

#include <algorithm>

#include <fmt/format.h>

#include "engine/log.h"
#include "engine/text_lines.h"

namespace engine {

const std::string* StringTable::Find(std::string_view key) const {
    const auto it = texts.find(key);
    return it == texts.end() ? nullptr : &it->second;
}

std::vector<Locale> LoadLocales(const std::filesystem::path& strings) {
    std::vector<Locale> locales;
    const std::filesystem::path file = strings / "locales.txt";
    for (const auto& [number, line] : TextLines(file)) {
        if (line[0] == '#') continue;
        const size_t space = std::min(line.find(' '), line.size());
        const std::string code = line.substr(0, space), name = line.substr(std::min(space + 1, line.size()));
        if (name.empty()) LogError("{}:{}: what is \"{}\" called in its own language?", file.string(), number, code);
        else if (!std::filesystem::is_directory(strings / code))
            LogError("{}:{}: there is no folder \"{}\" beside it", file.string(), number, code);
        else locales.push_back({code, name});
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
        for (const auto& [number, line] : TextLines(file)) {
            if (line[0] == '#') continue;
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
