#include "foundation/localize_service.h"

#include <set>

#include "engine/files.h"
#include "engine/log.h"
#include "engine/number_marks.h"
#include "engine/templates.h"
#include "foundation/preferences.h"
#include "foundation/singleton.h"

using engine::Game;
using engine::Locale;

static constexpr const char* kLanguageSelected = "language_selected";  // the key of the chosen language in DevicePreferences()

namespace {
struct Texts {
    std::vector<Locale> locales = engine::LoadLocales(Game::Current().GetOptions().assets / "strings");
    Locale selected = locales.empty() ? Locale{"en", "English"} : locales.front();
    std::vector<engine::StringTable> tables;

    const std::string* Find(std::string_view key) const {
        for (const auto& table : tables)
            if (const std::string* text = table.Find(key)) return text;
        return nullptr;
    }

    // The text that is shown for a key that no table has. Each is logged once.
    std::string TextForMissing(std::string_view key) {
        if (!tables.empty() && missing.emplace(key).second) engine::LogError("assets/strings lacks {}", key);
        return "#" + std::string(key);
    }
    std::set<std::string, std::less<>> missing;
};
}  // namespace

static Texts& State() { return Singleton::Of<Texts>(); }

engine::Task<> LocalizeService::Initialize() {
    FirstInitLanguage();
    LoadAllTables();
    Game::Current().GetTemplates().translate = [](std::string_view key, std::string& text) {
        const std::string* found = State().Find(key);
        text = found ? *found : "#" + std::string(key);
        return found != nullptr;
    };
    co_return;
}

void LocalizeService::FirstInitLanguage() {
    std::string culture = GetLanguageSelected();
    if (culture.empty()) culture = Game::Current().GetDevice().Culture();
    const auto language = [](const std::string& code) { return code.substr(0, code.find_first_of("-_")); };
    for (const Locale& locale : State().locales) {
        const bool fits = locale.code.find("zh") != std::string::npos ? locale.code == culture : language(locale.code) == language(culture);
        if (!fits) continue;
        State().selected = locale;
        return;
    }
}

std::string LocalizeService::GetLanguageSelected() { return DevicePreferences().GetText(kLanguageSelected); }
void LocalizeService::SaveLanguageSelected(const Locale& locale) { DevicePreferences().Set(kLanguageSelected, locale.code); }
Locale LocalizeService::GetSelectedLocale() { return State().selected; }
const std::vector<Locale>& LocalizeService::AvailableLocales() { return State().locales; }

void LocalizeService::SelectLocalize(const Locale& locale) {
    State().selected = locale;
    LoadAllTables();
    SaveLanguageSelected(locale);
}

void LocalizeService::LoadAllTables() {
    std::vector<std::string> errors;
    State().tables = engine::LoadStringTables(Game::Current().GetOptions().assets / "strings", State().selected.code, errors);
    for (const auto& error : errors) engine::LogError("{}", error);
    const std::string* marks = State().Find("number_marks");
    Singleton::Of<engine::NumberMarks>() =
        marks && marks->size() == 2 ? engine::NumberMarks{(*marks)[0], (*marks)[1]} : engine::NumberMarks();
}

bool LocalizeService::Has(std::string_view key) { return State().Find(key) != nullptr; }

std::string LocalizeService::GetLocalizedString(std::string_view key) { return GetLocalizedString(key, {}); }

std::string LocalizeService::GetLocalizedString(std::string_view key, std::initializer_list<engine::FormatArg> args) {
    const std::string* text = State().Find(key);
    if (!text) return State().TextForMissing(key);
    return args.size() ? engine::Format(*text, args) : *text;
}

std::string LocalizeService::GetOverrideLocalize(std::string_view table, std::string_view key, std::string_view localeIdentifier) {
    std::vector<std::string> errors;
    for (const auto& t : engine::LoadStringTables(Game::Current().GetOptions().assets / "strings", localeIdentifier, errors))
        if (t.name == table)
            if (const std::string* text = t.Find(key)) return *text;
    return "#" + std::string(key);
}
