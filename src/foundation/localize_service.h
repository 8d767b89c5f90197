#pragma once
// The texts of the game in the player's language. A key that no table has shows as "#" and the key.
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "engine/format.h"
#include "engine/strings.h"
#include "engine/task.h"

struct LocalizeService {
    static engine::Task<> Initialize();
    static void FirstInitLanguage();           // selects the language at each start: the player's choice, else the device's
    static std::string GetLanguageSelected();  // the code of the player's choice, such as "de"; empty if there was none
    static void SaveLanguageSelected(const engine::Locale& locale);
    // Changes the language of all texts, and remembers it for the next start.
    static void SelectLocalize(const engine::Locale& locale);
    static engine::Locale GetSelectedLocale();
    static const std::vector<engine::Locale>& AvailableLocales();
    static void LoadAllTables();  // loads all texts of the selected language

    static std::string GetLocalizedString(std::string_view localizeKey);
    static std::string GetLocalizedString(std::string_view localizeKey, std::initializer_list<engine::FormatArg> args);
    static bool Has(std::string_view localizeKey);
    // The text in the given language, whatever language the player has chosen; "#" and the key if it is missing.
    static std::string GetOverrideLocalize(std::string_view table, std::string_view key, std::string_view localeIdentifier);
    template <class ResourceType>
    static std::string GetLocalizeResourceName(ResourceType type, int resourceId) {
        return GetLocalizedString(std::string(engine::EnumName(type)) + "_" + std::to_string(resourceId));
    }
};

// Short for LocalizeService::GetLocalizedString.
inline std::string Localized(std::string_view key) { return LocalizeService::GetLocalizedString(key); }
inline std::string Localized(std::string_view key, std::initializer_list<engine::FormatArg> values) {
    return LocalizeService::GetLocalizedString(key, values);
}
