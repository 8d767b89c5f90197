#include "app/options.h"

#include <gtest/gtest.h>

// It is answered before the game is built, so it is read from the source.
TEST(Options, AreExplainedByRunAsByTheGameItself) {
    FILE* out = popen(SOURCE_DIR "/run --help", "r");
    ASSERT_TRUE(out);
    std::string said;
    for (int c; (c = fgetc(out)) != EOF;) said += static_cast<char>(c);
    EXPECT_EQ(pclose(out), 0);
    EXPECT_EQ(said, HelpText());
}
