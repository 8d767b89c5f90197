// The program that makes the sounds, used as a designer uses it.
#include <gtest/gtest.h>

#include <cstdio>

#include "soundsmith/ogg.h"
#include "support/fresh_folder.h"

namespace fs = std::filesystem;

namespace {

// Runs the program soundsmith on a folder of patches.
struct Smith : testing::Test {
    const FreshFolder folder;

    void Write(const std::string& clip, const std::string& text) { folder.Write("sounds/" + clip + ".patch", text); }
    // Runs soundsmith on the test's folder and returns all that it printed. `failed` is true if it ended with an error.
    std::string Run() {
        const std::string command =
            std::string(BINARY_DIR "/bin/soundsmith --assets ") + folder.path.string() + " --out " + folder.path.string() + "/out 2>&1";
        std::FILE* pipe = popen(command.c_str(), "r");
        std::string said;
        for (int c; (c = std::fgetc(pipe)) != EOF;) said += static_cast<char>(c);
        failed = pclose(pipe) != 0;
        return said;
    }
    std::string ReadWav(const std::string& clip) {
        std::ifstream in(folder / "out/sounds" / (clip + ".wav"), std::ios::binary);
        return {std::istreambuf_iterator<char>(in), {}};
    }
    bool failed = false;
};

TEST_F(Smith, MakesOnlyWhatChangedAndForgetsWhatIsGone) {
    Write("tap", "block pitch c5\n");
    Write("ring", "bell pitch c5\n");
    EXPECT_EQ(Run(), "sounds: 2 made, 0 failed, 0 unchanged\n");
    EXPECT_EQ(Run(), "");
    const std::string tap = ReadWav("tap");
    Write("tap", "block pitch d5\n");
    EXPECT_EQ(Run(), "sounds: 1 made, 0 failed, 1 unchanged\n");
    EXPECT_NE(ReadWav("tap"), tap);
    Write("tap", "block pitch c5\n");
    Run();
    EXPECT_EQ(ReadWav("tap"), tap);
    fs::remove(folder / "sounds/ring.patch");
    Run();
    EXPECT_EQ(ReadWav("ring"), "");
}

TEST_F(Smith, NamesFileAndLineOfAMistake) {
    const std::string head = "music\ninstrument box comb\nsection a\n  chords | C | G |\n";
    const std::pair<std::string, std::string> cases[] = {
        {"# a tap\nblok pitch c5\n", ":2: \"blok\" is nothing that sounds"},
        {"block pitch c5 decay slow\n", ":1: \"slow\" is no number"},
        {"block pitch\n", ":1: \"pitch\" has no value"},
        {"", ":1: nothing sounds"},
        {head + "  box | c5:8 | c5:7 |\nplay a\n", ":5: bar 2 fills 7 of 8 steps"},
        {head + "  box | c5:8 |\nplay a\n", ":5: 1 bars where the section has 2"},
        {head + "  box | c5:8 | h5:8 |\nplay a\n", ":5: \"h5\" is no note"},
        {head + "play a b\n", ":5: there is no section \"b\""},
    };
    for (const auto& [text, fault] : cases) {
        Write("clip", text);
        const std::string said = Run();
        EXPECT_TRUE(failed);
        EXPECT_NE(said.find((folder / "sounds/clip.patch").string() + fault), std::string::npos) << said;
    }
}

TEST_F(Smith, WhatRingsAtTheEndOfAPieceRingsIntoItsStart) {
    Write("song", "music\ninstrument box comb\nsection a\n  chords | C | C |\n  box | - | -:7 c5 |\nplay a\n");
    Run();
    const Samples song = ReadOgg(folder / "out/sounds/song.ogg")[0];
    // Compressed, but exactly as long as the piece, so that it loops without a gap.
    ASSERT_EQ(song.size(), static_cast<size_t>(kRate * 4.8));
    const float loudest = *std::max_element(song.begin(), song.begin() + kRate / 20);
    EXPECT_GT(loudest, 0.03f);
}

}  // namespace
