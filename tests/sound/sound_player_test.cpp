#include "engine/sound.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/game.h"
#include "soundsmith/sound.h"
#include "support/bare_assets.h"
#include "support/fresh_folder.h"
#include "support/recorder.h"

using namespace engine;
namespace fs = std::filesystem;

namespace {

// A folder with clips of a plain tone, and a game to give the time.
class Sounds : public ::testing::Test {
protected:
    void SetUp() override {
        std::filesystem::create_directories(folder / "sounds");
        WriteTone("hit", 0.25);
        WriteSong("song", 440);
    }

    // A sine tone at a quarter of the full level. To loop without a click it needs whole periods: `seconds` * `pitch` has to be whole.
    static Samples Tone(double seconds, double pitch) {
        Samples tone(static_cast<size_t>(seconds * kRate));
        for (size_t i = 0; i < tone.size(); ++i)
            tone[i] = static_cast<float>(0.25 * std::sin(2 * std::numbers::pi * pitch * static_cast<double>(i) / kRate));
        return tone;
    }

    // Writes a clip with a tone of 440 Hz. `share`: the tone's level, as a share of the usual one.
    void WriteTone(const std::string& name, double seconds, float share = 1) {
        Samples tone = Tone(seconds, 440);
        for (float& sample : tone) sample *= share;
        WriteClip(folder / "sounds" / (name + ".wav"), {{tone}});
    }

    void WriteSong(const std::string& name, double pitch) {
        WriteClip(folder / "sounds" / (name + ".ogg"), {{Tone(0.1, pitch), Tone(0.1, pitch)}});
    }

    Game::Options SilentOptions() {
        return {.assets = MakeBareAssets(folder.path), .art = folder.path, .saves = folder.path, .cloud = folder.path};
    }
    const FreshFolder folder;
};

// Records what the game plays, so that the tests can measure how loud it is.
class Recording : public Sounds {
protected:
    void SetUp() override {
        Sounds::SetUp();
        Game::Options options = SilentOptions();
        options.sound = true;
        game = std::make_unique<Game>(options);
    }
    // The loudest sample of each 10 ms from now on.
    std::vector<int> ListenToPeaks(double seconds) {
        const std::vector<float> samples = recorder.Read(seconds);
        EXPECT_EQ(samples.size(), static_cast<size_t>(seconds * 44100) * 2) << "the loudspeaker has gone";
        std::vector<int> peaks;
        for (size_t i = 0; i + 882 <= samples.size(); i += 882) {
            float peak = 0;
            for (size_t k = i; k < i + 882; ++k) peak = std::max(peak, std::abs(samples[k]));
            peaks.push_back(static_cast<int>(peak * 32768));
        }
        return peaks;
    }
    bool DoesLoudspeakerClose() {  // waits for it
        for (int moment = 0; moment < 10000; ++moment, SDL_Delay(1))
            if (recorder.GetStatus() == SDL_AUDIO_STOPPED) return true;
        return false;
    }
    Recorder recorder;
    std::unique_ptr<Game> game;
};

}  // namespace

TEST_F(Sounds, WithoutALoudspeakerASoundLastsAsLongAsItWould) {
    Game game(SilentOptions());
    SoundPlayer& sound = game.GetSound();
    EXPECT_EQ(sound.PlayInterfaceSound("nothing"), 0);
    const int first = sound.PlayInterfaceSound("hit");
    ASSERT_NE(first, 0);
    EXPECT_EQ(sound.PlayInterfaceSound("hit"), first) << "in the same moment they are one";
    game.Step(0.02);
    const int second = sound.PlayInterfaceSound("hit");
    ASSERT_NE(first, second);
    sound.Stop(first);
    EXPECT_FALSE(sound.IsPlaying(first));
    game.Step(0.2);
    EXPECT_TRUE(sound.IsPlaying(second));
    game.Step(0.2);
    EXPECT_FALSE(sound.IsPlaying(second));
}

TEST_F(Sounds, AButtonHeldDownDoesNotEndTheFanfare) {
    WriteTone("fanfare", 2);
    Game game(SilentOptions());
    SoundPlayer& sound = game.GetSound();
    const int fanfare = sound.PlayInterfaceSound("fanfare");
    for (int press = 0; press < 36; ++press) {
        EXPECT_NE(sound.PlayInterfaceSound("hit"), 0);
        game.Step(0.02);
    }
    EXPECT_TRUE(sound.IsPlaying(fanfare));
}

// The clip is a constant level instead of a tone: so sounds that play together always add up, whenever each of them begins within the loudspeaker's
// next 23 ms.
TEST_F(Recording, AHailOfHitsStaysNearTheLoudnessOfOne) {
    constexpr float kOne = 0.06f;
    WriteClip(folder / "sounds/hit.wav", {{Samples(kRate / 4, kOne)}});
    SoundPlayer& sound = game->GetSound();
    int loudest = 0;
    for (int moment = 0; moment < 30; ++moment) {
        for (int i = 0; i < 3; ++i) sound.PlayEffect("hit");
        game->Step(0.025);
        for (int peak : ListenToPeaks(0.025)) loudest = std::max(loudest, peak);
    }
    EXPECT_GT(loudest, 32768 * kOne * 0.98);
    EXPECT_LT(loudest, 32768 * kOne * 3.5);  // although ten hits sound at once
}

// A sound is softer if others have just begun, so that six skills at once are not too loud.
TEST_F(Recording, SixSkillsAtOnceAreHardlyLouderThanTwo) {
    SoundPlayer& sound = game->GetSound();
    for (const char* name : {"a", "b", "c", "d", "e", "f"}) {
        WriteTone(name, 1);
        sound.PlayEffect(name);
    }
    ListenToPeaks(0.1);
    for (int peak : ListenToPeaks(0.5)) EXPECT_LT(peak, 8192 * 2.9);
    EXPECT_EQ(sound.CountTooLoudSpans(), 0);
}

TEST_F(Recording, TheStageIsSofterInAnotherRoomAndItsClockGoesRound) {
    SoundPlayer& sound = game->GetSound();
    WriteTone("blow", 1);
    sound.PlayEffect("blow");
    sound.SetFightVolume(0.3f);
    ListenToPeaks(0.1);
    for (int peak : ListenToPeaks(0.3)) EXPECT_NEAR(peak, 8192 * 0.3, 300);
    sound.SetFightVolume(0);
    ListenToPeaks(0.1);
    for (int peak : ListenToPeaks(0.3)) EXPECT_EQ(peak, 0);
    const int clock = sound.PlayInterfaceSound("hit", {.loops = true});
    game->Step(5);
    ListenToPeaks(0.1);
    for (int peak : ListenToPeaks(1)) EXPECT_GT(peak, 7000);
    EXPECT_TRUE(sound.IsPlaying(clock));
    sound.Stop(clock);
    SDL_Delay(50);  // the fade takes real time, and the recorder reads faster than that
    ListenToPeaks(0.2);
    for (int peak : ListenToPeaks(0.3)) EXPECT_EQ(peak, 0);
}

TEST_F(Recording, TakesOfASoundTakeTurns) {
    WriteTone("hit.2", 0.25, 0.5f);
    SoundPlayer& sound = game->GetSound();
    std::vector<int> loudest;
    for (int blow = 0; blow < 4; ++blow) {
        EXPECT_NE(sound.PlayEffect("hit"), 0);
        EXPECT_TRUE(sound.IsPlaying("hit"));
        game->Step(1);
        loudest.push_back(std::ranges::max(ListenToPeaks(1)));
    }
    for (int blow = 0; blow < 3; ++blow) EXPECT_GT(std::abs(loudest[blow] - loudest[blow + 1]), 3000) << blow;
}

TEST_F(Recording, EverythingAtOnceIsNotCutOff) {
    SoundPlayer& sound = game->GetSound();
    for (const char* name : {"a", "b", "c", "d", "e", "f"}) {
        WriteTone(name, 1);
        sound.PlayInterfaceSound(name);
    }
    ListenToPeaks(0.1);
    for (int peak : ListenToPeaks(0.5)) {
        EXPECT_GT(peak, 8192 * 3);
        EXPECT_LT(peak, 32700);
    }
}

TEST_F(Recording, MusicComesBackWithItsNextSectionAndStepsBackForAFanfare) {
    Samples song = Tone(4, 440);  // a quiet part, a loud one, a quiet one
    for (size_t i = 0; i < song.size(); ++i)
        if (i < kRate || i >= 2 * kRate) song[i] /= 8;
    WriteClip(folder / "sounds/song.ogg", {{song, song}, {0, kRate, 2 * kRate}});
    WriteSong("other", 550);
    WriteTone("fanfare", 0.5, 0.01f);
    SoundPlayer& sound = game->GetSound();
    sound.PlayMusic("song");
    for (int peak : ListenToPeaks(0.5)) EXPECT_LT(peak, 2000);
    sound.PlayMusic("other");
    ListenToPeaks(1.5);
    sound.SetEffectsVolume(0);  // fanfares can't be heard, so the music doesn't get softer for them
    sound.PlayInterfaceSound("fanfare", {.fanfare = true});
    ListenToPeaks(0.25);
    for (int peak : ListenToPeaks(0.05)) EXPECT_NEAR(peak, 8192, 300);
    sound.SetEffectsVolume(1);
    sound.StopMusic();
    ListenToPeaks(1.5);
    sound.PlayMusic("song");
    ListenToPeaks(0.1);
    for (int peak : ListenToPeaks(0.5)) EXPECT_NEAR(peak, 8192, 300);
    sound.PlayInterfaceSound("fanfare", {.fanfare = true});
    ListenToPeaks(0.25);
    for (int peak : ListenToPeaks(0.05)) EXPECT_LT(peak, 4000);
}

TEST_F(Recording, MusicGoesRoundWithoutAGapAndFadesIntoTheNext) {
    SoundPlayer& sound = game->GetSound();
    WriteSong("other", 550);
    sound.PlayMusic("song");
    ListenToPeaks(0.5);  // waits until the music has faded in
    for (int peak : ListenToPeaks(0.5)) EXPECT_NEAR(peak, 8192, 300);
    sound.PlayMusic("other");
    for (int peak : ListenToPeaks(1)) EXPECT_GT(peak, 4000);
    game->Pause(true);  // in the background nothing is heard
    EXPECT_TRUE(DoesLoudspeakerClose()) << "nor does anything wake for it";
    game->Pause(false);
    ListenToPeaks(0.1);
    for (int peak : ListenToPeaks(0.1)) EXPECT_GT(peak, 4000);
    sound.SetMusicVolume(0);
    ListenToPeaks(0.4);
    for (int peak : ListenToPeaks(0.1)) EXPECT_EQ(peak, 0);
    sound.SetMusicVolume(1);
    ListenToPeaks(0.4);
    for (int peak : ListenToPeaks(0.1)) EXPECT_GT(peak, 4000);
    sound.StopMusic();
    ListenToPeaks(1.5);
    for (int peak : ListenToPeaks(0.1)) EXPECT_EQ(peak, 0);
}

// A sound that was playing when the game went into the background for minutes must not go on afterwards: its samples may have been freed.
TEST_F(Recording, ABlowBrokenOffByALongAbsenceIsOver) {
    WriteTone("steps", 1);
    SoundPlayer& sound = game->GetSound();
    std::vector<int> blows;  // the ids of the sound's variants
    for (int i = 0; i < 3; ++i) {
        blows.push_back(sound.PlayEffect("hit"));
        game->Step(0.02);
        ASSERT_TRUE(sound.IsPlaying(blows.back()));
    }
    sound.SetPaused(true);
    EXPECT_TRUE(DoesLoudspeakerClose());
    game->Step(600);
    sound.SetPaused(false);
    sound.PlayEffect("steps");
    for (const int blow : blows) EXPECT_FALSE(sound.IsPlaying(blow));
}

// The loudspeaker disappears and comes back, as when a sound server restarts or headphones are pulled out.
TEST_F(Recording, ALoudspeakerThatComesBackIsHeardAgain) {
    SoundPlayer& sound = game->GetSound();
    sound.PlayMusic("song");
    ListenToPeaks(0.5);
    recorder.SetPluggedIn(false);
    game->Step(20);
    EXPECT_NE(sound.PlayEffect("hit"), 0) << "there is no other yet";
    sound.StopMusic();
    sound.PlayMusic("song");
    recorder.SetPluggedIn(true);
    game->Step(20);
    EXPECT_NE(sound.PlayEffect("hit"), 0);
    EXPECT_GT(std::ranges::max(ListenToPeaks(0.8)), 12000) << "both at once";
    EXPECT_GT(std::ranges::max(ListenToPeaks(1)), 4000) << "the music stays";
}

// While nobody can hear anything no loudspeaker is open: its thread would wake 43 times a second.
TEST_F(Recording, WhoSwitchesAllSoundOffLetsTheLoudspeakerRest) {
    SoundPlayer& sound = game->GetSound();
    sound.PlayMusic("song");
    ListenToPeaks(0.5);
    sound.SetMusicVolume(0);
    sound.SetEffectsVolume(0);
    EXPECT_EQ(ListenToPeaks(1).back(), 0);
    game->Step(20);
    sound.PlayEffect("hit");
    EXPECT_TRUE(DoesLoudspeakerClose());
    game->Step(1);
    sound.SetEffectsVolume(1);
    sound.PlayEffect("hit");
    EXPECT_GT(std::ranges::max(ListenToPeaks(0.3)), 7000);
    sound.SetMusicVolume(1);
    ListenToPeaks(0.5);
    for (int peak : ListenToPeaks(0.3)) EXPECT_GT(peak, 4000);
}

// At first the sound server hangs, so that whoever needs it waits for ever. Later there is no server any more when the game comes back.
TEST_F(Recording, AGameInTheBackgroundWaitsForNoLoudspeaker) {
    SoundPlayer& sound = game->GetSound();
    sound.PlayMusic("song");
    const int clock = sound.PlayInterfaceSound("hit", {.loops = true});
    ListenToPeaks(0.5);
    std::unique_lock hanging(recorder.Server());
    const auto start = std::chrono::steady_clock::now();
    for (const bool isAway : {true, false, true, false}) {
        game->Pause(isAway);
        game->Step(20);
        EXPECT_NE(sound.PlayEffect("hit"), 0);
    }
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(5));
    hanging.unlock();
    game->Pause(true);
    EXPECT_TRUE(DoesLoudspeakerClose());
    recorder.SetPluggedIn(false);
    game->Pause(false);
    game->Step(20);
    EXPECT_NE(sound.PlayEffect("hit"), 0);
    EXPECT_TRUE(sound.IsPlaying(clock));
    recorder.SetPluggedIn(true);
    game->Step(20);
    EXPECT_NE(sound.PlayEffect("hit"), 0);
    ListenToPeaks(0.5);
    for (int peak : ListenToPeaks(0.3)) EXPECT_GT(peak, 9000) << "clock and music";
}
