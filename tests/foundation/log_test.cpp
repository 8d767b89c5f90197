#include <algorithm>
#include <filesystem>
#include <fstream>
#include <thread>

#include "engine/log.h"
#include "foundation/log_helper.h"
#include "outside/outside.h"
#include "support/game_test.h"

TEST(Log, OpensOneViewerThatShowsTheNewestLines) {
    GameTest game;
    LogHelper::Log("before");
    LogHelper::LoadReporter().Forget();
    LogHelper::LoadReporter().Forget();
    LogHelper::Log("AREA", "done");
    game.Tap("log_viewer/_corner");
    EXPECT_EQ(game.TextOf("log_viewer/_text"), "[AREA] done\n");
    EXPECT_EQ(std::ranges::count(game.Game().Interface().Children(), "log_viewer", &engine::Object::Name), 1);
}

// Other threads log, too: the one that writes the saves reports a full disk, for example.
TEST(Log, OfAnotherThreadReachesTheViewerWithTheNextFrame) {
    GameTest game;
    LogHelper::LoadReporter().Forget();
    game.Tap("log_viewer/_corner");
    std::thread([] { engine::WriteLog(engine::LogLevel::Info, "from beside"); }).join();
    EXPECT_EQ(game.TextOf("log_viewer/_text"), "");
    game.Play(0.1);
    EXPECT_EQ(game.TextOf("log_viewer/_text"), "from beside\n");
}

TEST(EventLog, DoesNotGrowWithoutEnd) {
    GameTest game;
    const auto log = game.Game().GetOptions().cloud / "events.log";
    std::filesystem::create_directories(log.parent_path());
    std::ofstream(log) << "long ago\n";
    std::filesystem::resize_file(log, 50 << 20);
    for (int i = 0; i < 1000; ++i) outside::Outside::Get().events->Log("kill", {{"number", i}});
    game.Game().Of<outside::Outside>().events.reset();
    EXPECT_LT(std::filesystem::file_size(log), 100'000);
    EXPECT_EQ(std::filesystem::file_size(log.string() + ".old"), 50 << 20);
}
