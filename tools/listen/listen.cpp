// What does a player hear? Plays a minute of a saved game through the game's own mixer and tells how loud it is.
//
//   listen [--saves FOLDER --cloud FOLDER] [--seconds 60] [--out minute.wav]     his fight; without a folder, a player of some months
//   listen --pages                                                                five seconds of each page over it, a line each
//
// Prints loudness (LUFS), the highest peak, and how many moments of 10 ms had to be softened in a minute. The saves stay as they are.
#include <fmt/format.h>

#include <cstdlib>
#include <string_view>

#include "engine/sound.h"
#include "listen/loudness.h"
#include "soundsmith/sound.h"
#include "support/every_page.h"
#include "support/recorder.h"
#include "uikit/turns.h"

namespace fs = std::filesystem;

namespace {

class Evening {
public:
    explicit Evening(GameTest::Options options) : _test(options) {
        _test.afterStep = [this] {  // what the game lives is heard at once
            const std::vector<float> more = _recorder.Hear(1.0 / 60);
            _heard.insert(_heard.end(), more.begin(), more.end());
        };
    }
    ~Evening() { _recorder.Leave(); }
    GameTest& Test() { return _test; }
    void BeginAnew() {
        _heard.clear();
        _bent = _test.Game().GetSound().BentMoments();
    }
    const std::vector<float>& Heard() const { return _heard; }
    std::string Tell() {
        float peak = 0;
        for (const float sample : _heard) peak = std::max(peak, std::abs(sample));
        const double minutes = static_cast<double>(_heard.size()) / 2 / kRate / 60;
        return fmt::format("{:6.1f} LUFS  peak {:5.1f} dB  bent {:5.1f} a minute", loudness::Of(_heard), ToDecibels(peak),
            (_test.Game().GetSound().BentMoments() - _bent) / minutes);
    }

private:
    Recorder _recorder;  // before the game that it hears
    GameTest _test;
    std::vector<float> _heard;
    int _bent = 0;
};

}  // namespace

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
        fmt::print(stderr, "usage: listen [--saves FOLDER --cloud FOLDER] [--seconds 60] [--out FILE.wav] [--pages]\n");
        return 2;
    }
    const FreshFolder folder;
    GameTest::Options options{.saves = folder / "saves", .cloud = folder / "cloud", .sound = true};
    if (!saves.empty()) {
        fs::copy(saves, options.saves, fs::copy_options::recursive);
        fs::copy(cloud, options.cloud, fs::copy_options::recursive);
    }
    Evening evening(options);
    GameTest& test = evening.Test();
    test.Start();
    if (saves.empty())
        for (const auto& play : AfterMonths::All()) play();
    Turns::Clear();
    test.Play(10);
    evening.BeginAnew();
    if (pages) {
        OpenEveryPage(test, [&](std::string_view page) {
            test.Play(1.5);  // what was heard before has faded
            evening.BeginAnew();
            test.Play(5);
            fmt::print("{:44} {}\n", page, evening.Tell());
        });
        return 0;
    }
    test.Play(seconds);
    fmt::print("{}\n", evening.Tell());
    if (!out.empty()) {
        Clip clip{{Samples{}, Samples{}}};
        for (size_t i = 0; i < evening.Heard().size(); ++i) clip.channels[i % 2].push_back(evening.Heard()[i]);
        WriteClip(out, clip);
    }
    return 0;
}
