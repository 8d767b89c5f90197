// listen: measures how loud a game is, in its fight and on each page. --help says more.
#include <fmt/format.h>

#include <string_view>

#include "app/command_line.h"
#include "foundation/singleton.h"
#include "home/sleep/sleep_mode_manager.h"
#include "listen/audience.h"
#include "soundsmith/sound.h"
#include "support/every_page.h"

namespace fs = std::filesystem;

static void PrintLevels(std::string_view where, const SoundLevels& heard) {
    fmt::print("{:44} {:6.1f} LUFS  peak {:5.1f} dB  bent {:5.1f} a minute\n", where, heard.loudness, heard.peak, heard.softened);
}

int main(int count, char** words) {
    fs::path saves, cloud, out;
    double seconds = 60;
    bool pages = false;
    CommandLine line(
        "listen [options]\n"
        "Plays a minute of a saved game through the game's own mixer and tells how loud it is: loudness (LUFS), the highest peak, and how "
        "many\nmoments of 10 ms had to be softened in a minute. The saves stay as they are.");
    line.Option("--saves", "FOLDER", "whose game; without it a player of some months", saves)
        .Option("--cloud", "FOLDER", "and his cloud", cloud)
        .Option("--seconds", "60", "of his fight", [&](const std::string& v) { return CommandLine::ReadValue(v, seconds) && seconds > 0; })
        .Option("--out", "FILE.ogg", "keeps what was heard", out)
        .Switch("--pages", "five seconds of each page over the fight, a line each", pages);
    if (const auto end = line.Read(count, words)) return *end;
    if (saves.empty() != cloud.empty()) return fmt::print(stderr, "--saves and --cloud belong together.\n"), 2;
    const FreshFolder folder;
    GameTest::Options options;
    options.sound = true;
    if (!saves.empty()) {
        fs::copy(saves, options.saves = folder / "saves", fs::copy_options::recursive);
        fs::copy(cloud, options.cloud = folder / "cloud", fs::copy_options::recursive);
    }
    SoundMeter meter(options);
    if (pages) {
        OpenEveryPage(meter.Test(), [&](std::string_view page) {
            meter.Listen(1.5);  // until the sounds of the page before have faded
            PrintLevels(page, meter.Listen(5));
        });
        SingleBehaviour::Of<SleepModeManager>().EnterSleepMode();
        meter.Listen(1.5);
        PrintLevels("asleep", meter.Listen(5));
        return 0;
    }
    PrintLevels("the fight", meter.Listen(seconds));
    if (!out.empty()) {
        Clip clip{{Samples{}, Samples{}}};
        for (size_t i = 0; i < meter.Samples().size(); ++i) clip.channels[i % 2].push_back(meter.Samples()[i]);
        WriteClip(out, clip);
    }
    return 0;
}
