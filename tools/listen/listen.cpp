// What does a player hear? Plays a minute of a saved game through the game's own mixer and tells how loud it is.
//
//   listen [--saves FOLDER --cloud FOLDER] [--seconds 60] [--out minute.ogg]     his fight; without a folder, a player of some months
//   listen --pages                                                                five seconds of each page over it, a line each
//
// Prints loudness (LUFS), the highest peak, and how many moments of 10 ms had to be softened in a minute. The saves stay as they are.
#include <fmt/format.h>

#include <cstdlib>
#include <string_view>

#include "foundation/singleton.h"
#include "home/sleep/sleep_mode_manager.h"
#include "listen/audience.h"
#include "soundsmith/sound.h"
#include "support/every_page.h"

namespace fs = std::filesystem;

static void Tell(std::string_view where, const Heard& heard) {
    fmt::print("{:44} {:6.1f} LUFS  peak {:5.1f} dB  bent {:5.1f} a minute\n", where, heard.loudness, heard.peak, heard.bent);
}

int main(int count, char** words) {
    fs::path saves, cloud, out;
    double seconds = 60;
    bool pages = false, wrong = false;
    for (int i = 1; i < count; ++i) {
        const std::string_view word = words[i];
        if (word == "--pages") pages = true;
        else if (word == "--saves" && i + 1 < count) saves = words[++i];
        else if (word == "--cloud" && i + 1 < count) cloud = words[++i];
        else if (word == "--out" && i + 1 < count) out = words[++i];
        else if (word == "--seconds" && i + 1 < count) seconds = std::atof(words[++i]);
        else wrong = true;
    }
    if (wrong || saves.empty() != cloud.empty() || seconds <= 0) {
        fmt::print(stderr, "usage: listen [--saves FOLDER --cloud FOLDER] [--seconds 60] [--out FILE.ogg] [--pages]\n");
        return 2;
    }
    const FreshFolder folder;
    GameTest::Options options;
    options.sound = true;
    if (!saves.empty()) {
        fs::copy(saves, options.saves = folder / "saves", fs::copy_options::recursive);
        fs::copy(cloud, options.cloud = folder / "cloud", fs::copy_options::recursive);
    }
    Audience audience(options);
    if (pages) {
        OpenEveryPage(audience.Test(), [&](std::string_view page) {
            audience.Listen(1.5);  // what was heard before has faded
            Tell(page, audience.Listen(5));
        });
        SingleBehaviour::Of<SleepModeManager>().EnterSleepMode();
        audience.Listen(1.5);
        Tell("asleep", audience.Listen(5));
        return 0;
    }
    Tell("the fight", audience.Listen(seconds));
    if (!out.empty()) {
        Clip clip{{Samples{}, Samples{}}};
        for (size_t i = 0; i < audience.Samples().size(); ++i) clip.channels[i % 2].push_back(audience.Samples()[i]);
        WriteClip(out, clip);
    }
    return 0;
}
