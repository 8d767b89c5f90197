#include <algorithm>

#include "foundation/log_helper.h"
#include "support/game_test.h"

TEST(Log, OpensOneViewerThatShowsTheNewestLines) {
    GameTest game;
    LogHelper::Log("before");
    LogHelper::LoadReporter().Forget();
    LogHelper::LoadReporter().Forget();
    LogHelper::Log("AREA", "done");
    EXPECT_EQ(game.TextOf("log_viewer"), "[AREA] done\n");
    EXPECT_EQ(std::ranges::count(game.Game().Interface().Children(), "log_viewer", &engine::Object::Name), 1);
}
