// The echo of the hall, which is mixed into the music.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <string>

#include "soundsmith/score.h"

namespace {

// The score of a music box in a hall with the longest echo: one note in each bar, from semitone `from` to `to`. `room` is the echo's
// strength.
std::string MusicBoxScore(int from, int to, double room) {
    std::string bars;
    for (int semitone = from; semitone <= to; ++semitone) {
        static constexpr const char* names[] = {"c", "c#", "d", "d#", "e", "f", "f#", "g", "g#", "a", "a#", "b"};
        bars += fmt::format(" {}{}:6 -:18 |", names[semitone % 12], semitone / 12 - 1);
    }
    std::string chords;
    for (int semitone = from; semitone <= to; ++semitone) chords += " G |";
    return fmt::format(
        "music\ntempo 240\nmeter 3 1\ngrid 8\nroom {} 1.9\ninstrument box comb decay 2.4 hard 0.36 knock 0.04 level -7 far 1.3\n"
        "section scale\n  chords |{}\n  box |{}\nplay scale\n",
        room, chords, bars);
}

}  // namespace

TEST(Hall, SwallowsNoNoteAndAddsToNone) {
    const int from = 67, to = 91;
    const Clip clip = MakeMusic(PatchReader("scale", MusicBoxScore(from, to, 0.18)));
    const size_t bar = clip.Length() / (to - from + 1);
    for (const bool oneLoudspeaker : {false, true}) {
        double least = 1e9, most = -1e9;
        for (size_t note = 0; note * bar + bar <= clip.Length(); ++note) {
            double energy = 0;
            for (size_t i = note * bar; i < (note + 1) * bar; ++i) {
                const double left = clip.channels[0][i], right = clip.channels[1][i];
                energy += oneLoudspeaker ? (left + right) * (left + right) / 2 : left * left + right * right;
            }
            least = std::min(least, 10 * std::log10(energy));
            most = std::max(most, 10 * std::log10(energy));
        }
        EXPECT_LT(most - least, 6) << (oneLoudspeaker ? "of a phone" : "of two loudspeakers");
    }
}

TEST(Hall, StaysBehindWhatIsPlayedOrTheMusicIsNotMade) {
    EXPECT_THROW(MakeMusic(PatchReader("scale", MusicBoxScore(67, 79, 0.6))), PatchError);
}
