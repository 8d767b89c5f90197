#include "app/options.h"

#include <cstdlib>

#include "app/command_line.h"

namespace fs = std::filesystem;

static fs::path DataHome() {
    if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data) return fs::path(data) / "lampfolk";
    if (const char* home = std::getenv("HOME"); home && *home) return fs::path(home) / ".local/share/lampfolk";
    return "lampfolk-data";
}

static CommandLine MakeCommandLine(AppOptions& o) {
    CommandLine line("Lampfolk: a paper hero fights by lamplight.");
    line.Switch("--offscreen", "play without a display, as fast as the machine can", o.offscreen)
        .Option("--seconds", "N", "end after N seconds of game time", o.seconds)
        .Option("--picture", "FILE", "draw the last frame to a PNG file", o.picture)
        .Option("--script", "FILE", "play what a text file says; see docs/playing.md", o.script)
        .Option("--saves", "FOLDER", "where the player's files are", o.saves)
        .Option("--cloud", "FOLDER", "where accounts, cloud, store and gift codes are; see docs/operating.md", o.cloud)
        .Option("--size", "WxH", "the window's size in pixels",
            [&o](const std::string& v) { return CommandLine::ReadSize(v, o.width, o.height); })
        .Option("--language", "CODE", "the device's language, such as de", o.language)
        .Option("--seed", "N", "the same chance every time", o.seed)
        .Switch("--mute", "without sound", o.mute)
        .Option("--no-lessons", "", "neither story nor lessons for a new player",
            [&o](const std::string&) { return o.withoutLessonsBecause = "the command line says so", true; })
        .Option("--assets", "FOLDER", "the assets to play with", o.assets)
        .Option("--art", "FOLDER", "the built pictures and sounds", o.art);
    return line;
}

AppOptions ReadOptions(const std::vector<std::string>& arguments) {
    AppOptions options;
    CommandLine line = MakeCommandLine(options);
    options.error = line.Parse(arguments);
    options.help = line.IsHelpWanted();
    if (options.error.empty() && !options.help && !options.script.empty()) {
        if (!options.offscreen) options.error = "--script plays without a window: it needs --offscreen, too.";
        else if (options.saves.empty() || options.cloud.empty())
            options.error = "--script needs --saves and --cloud, too, or it would play on in your own game.";
    }
    if (options.saves.empty()) options.saves = DataHome() / "saves";
    if (options.cloud.empty()) options.cloud = DataHome() / "cloud";
    options.watched = !options.offscreen || !options.picture.empty() || !options.script.empty();
    return options;
}

std::string HelpText() {
    AppOptions any;
    return MakeCommandLine(any).Help();
}
