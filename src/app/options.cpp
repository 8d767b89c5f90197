#include "app/options.h"

#include <charconv>
#include <cstdlib>
#include <functional>

#include <fmt/format.h>

namespace fs = std::filesystem;

static fs::path DataHome() {
    if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data) return fs::path(data) / "lampfolk";
    if (const char* home = std::getenv("HOME"); home && *home) return fs::path(home) / ".local/share/lampfolk";
    return "lampfolk-data";
}

namespace {
struct Choice {
    const char* name;
    const char* value;  // what stands behind it; none for a switch
    const char* text;
    std::function<bool(AppOptions&, const std::string&)> take;
};
}  // namespace

template <class N>
static bool Number(const std::string& text, N& number) {
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() && number >= 0;
}

static const std::vector<Choice>& Choices() {
    static const std::vector<Choice> choices = {
        {"--offscreen", nullptr, "play without a display, as fast as the machine can",
            [](AppOptions& o, const std::string&) { return o.offscreen = true; }},
        {"--seconds", "N", "end after N seconds of game time", [](AppOptions& o, const std::string& v) { return Number(v, o.seconds); }},
        {"--picture", "FILE", "draw the last frame to a PNG file",
            [](AppOptions& o, const std::string& v) {
                o.picture = v;
                return !v.empty();
            }},
        {"--script", "FILE", "play what a text file says; see docs/playing.md",
            [](AppOptions& o, const std::string& v) {
                o.script = v;
                return !v.empty();
            }},
        {"--saves", "FOLDER", "where the player's files are",
            [](AppOptions& o, const std::string& v) {
                o.saves = v;
                return !v.empty();
            }},
        {"--cloud", "FOLDER", "where the local outside world is: accounts, cloud documents, schedules",
            [](AppOptions& o, const std::string& v) {
                o.cloud = v;
                return !v.empty();
            }},
        {"--size", "WxH", "the window's size in pixels",
            [](AppOptions& o, const std::string& v) {
                const size_t x = v.find('x');
                return x != v.npos && Number(v.substr(0, x), o.width) && Number(v.substr(x + 1), o.height) && o.width > 0 && o.height > 0;
            }},
        {"--language", "CODE", "the device's language, such as de",
            [](AppOptions& o, const std::string& v) {
                o.language = v;
                return !v.empty();
            }},
        {"--seed", "N", "the same chance every time", [](AppOptions& o, const std::string& v) { return Number(v, o.seed); }},
        {"--mute", nullptr, "without sound", [](AppOptions& o, const std::string&) { return o.mute = true; }},
        {"--no-lessons", nullptr, "neither story nor lessons for a new player",
            [](AppOptions& o, const std::string&) { return o.withoutLessons = true; }},
        {"--assets", "FOLDER", "the assets to play with",
            [](AppOptions& o, const std::string& v) {
                o.assets = v;
                return !v.empty();
            }},
        {"--art", "FOLDER", "the built pictures and sounds",
            [](AppOptions& o, const std::string& v) {
                o.art = v;
                return !v.empty();
            }},
        {"--help", nullptr, "this text", [](AppOptions& o, const std::string&) { return o.help = true; }},
    };
    return choices;
}

AppOptions ReadOptions(const std::vector<std::string>& arguments) {
    AppOptions options;
    options.saves = DataHome() / "saves";
    options.cloud = DataHome() / "cloud";
    for (size_t i = 0; i < arguments.size() && options.error.empty(); ++i) {
        std::string name = arguments[i], value;
        const size_t equals = name.find('=');
        if (equals != name.npos) value = name.substr(equals + 1), name.resize(equals);
        const Choice* choice = nullptr;
        for (const Choice& c : Choices())
            if (name == c.name) choice = &c;
        if (!choice) {
            options.error = fmt::format("There is no option {}. --help lists them.", name);
        } else if (choice->value && equals == std::string::npos && ++i >= arguments.size()) {
            options.error = fmt::format("{} wants {} behind it.", name, choice->value);
        } else {
            if (choice->value && equals == std::string::npos) value = arguments[i];
            if (!choice->take(options, value))
                options.error = fmt::format("\"{}\" does not fit {} {}.", value, name, choice->value ? choice->value : "");
        }
    }
    return options;
}

std::string HelpText() {
    std::string text = "Lampfolk: a paper hero fights by lamplight.\n\n";
    for (const Choice& c : Choices()) text += fmt::format("  {:<20} {}\n", fmt::format("{} {}", c.name, c.value ? c.value : ""), c.text);
    return text;
}
