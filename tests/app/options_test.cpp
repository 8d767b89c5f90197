#include "app/options.h"

#include <gtest/gtest.h>

// ./run --help answers before the game is built: it reads the options from the source, and has to say the same as the game.
TEST(Options, AreExplainedByRunAsByTheGameItself) {
    FILE* out = popen(SOURCE_DIR "/run --help", "r");
    ASSERT_TRUE(out);
    std::string said;
    for (int c; (c = fgetc(out)) != EOF;) said += static_cast<char>(c);
    EXPECT_EQ(pclose(out), 0);
    EXPECT_EQ(said, HelpText());
}

TEST(Options, AScriptPlaysWithoutAWindowAndNeverInThePlayersOwnGame) {
    std::vector<std::string> words{"--script", "evening.txt"};
    for (const char* missing : {"--offscreen", "--saves", "--cloud"}) {
        EXPECT_NE(ReadOptions(words).error.find(missing), std::string::npos) << missing;
        words.emplace_back(missing);
        if (missing != std::string("--offscreen")) words.emplace_back("folder");
    }
    EXPECT_EQ(ReadOptions(words).error, "");
}
