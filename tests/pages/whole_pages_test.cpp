// In a real window no frame waits for pictures that are still being read. Even so, a page has to appear as a whole, when it is opened for the first
// time and when it was closed for a while.
#include <SDL.h>

#include <cstdlib>

#include "app/session.h"
#include "battle/gameplay_mode_controller.h"
#include "dungeons/dungeon_service.h"
#include "engine/draw/pictures.h"
#include "support/display_server.h"
#include "support/every_page.h"
#include "uikit/turns.h"

namespace {

class PagesInAWindow : public testing::Test {
protected:
    GameTest game{GameTest::Options{.pace = {30}, .window = true}};
    int missing = 0;  // frames in which many pictures were missing

    void SetUp() override {
        game.Start();
        for (const auto& play : SampleProgress::All()) play();
        Turns::HoldWhile([] { return true; });
        game.Play(3);
        game.Game().SetSpeed(0);  // no new foe may appear, since its pictures would still be missing
        game.Play(1);
        game.afterStep = [this, before = engine::Pictures::BlankPlaceCount()]() mutable {
            constexpr int kBesideThePage = 15;  // pictures that may be missing: buttons beside the page appear a frame later
            const int now = engine::Pictures::BlankPlaceCount();
            if (now - std::exchange(before, now) > kBesideThePage && !IsCurtainClosed()) ++missing;
        };
    }
    static bool IsCurtainClosed() {
        const StageCurtain& curtain = *StageCurtain::Find();
        return curtain.Owner().alpha > 0 && curtain._left->Position().x == 0;
    }
    void Open(const std::vector<std::string>& pages) {
        OpenEveryPage(
            game, [this](std::string_view page) { EXPECT_EQ(std::exchange(missing, 0), 0) << page; }, true, pages);
    }
};

TEST_F(PagesInAWindow, ComeWhole) {
    for (int time = 0; time < 2; ++time) {
        Open({"sheet_hero", "sheet_mastery", "sheet_skill", "sheet_dungeon", "sheet_expedition"});
        Pub(nullptr, MessageId::close_all_main_menu_sheet);
        game.Play(12);
        missing = 0;
    }
}

TEST_F(PagesInAWindow, TheCurtainOpensOnAFinishedStage) {
    game.Game().SetSpeed(1);
    for (const GameplayMode door : {GameplayMode::gold_dungeon, GameplayMode::relic_dungeon}) {
        missing = 0;
        ASSERT_TRUE(PlayerService::Of<DungeonService>().EnterDungeon(door).IsSuccess());
        ASSERT_TRUE(game.PlayUntil([] { return IsCurtainClosed(); }, 1));
        ASSERT_TRUE(game.PlayUntil([] { return StageCurtain::Find()->Owner().alpha == 0; }, 2));
        EXPECT_EQ(missing, 0) << EnumName(door);
        Singleton::Of<GameplayModeController>().OpenGameplayMode(GameplayMode::campaign);
        game.Play(3);
    }
}

// For tests that take minutes: only ./test -L slow runs suites whose name begins with Slow.
using SlowPagesInAWindow = PagesInAWindow;
TEST_F(SlowPagesInAWindow, AllComeWhole) { Open({}); }

// In a window on a real display server, too, a page can be seen soon after it was opened.
TEST(RealWindow, ShowsThePageThatOpens) {
    if (!DisplayServer::IsInstalled()) GTEST_SKIP() << "there is no Xvfb";
    const FreshFolder folder;
    AppOptions options{.assets = SOURCE_DIR "/assets", .art = BINARY_DIR "/art", .saves = folder / "saves", .cloud = folder / "cloud"};
    options.width = 540, options.height = 960;
    options.mute = true;
    options.withoutLessonsBecause = "it is about the window";
    const DisplayServer display;
    setenv("DISPLAY", display.Name().c_str(), 1);
    SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "x11", SDL_HINT_OVERRIDE);
    // The colour of one pixel of the window: on the home screen, and after the page has opened.
    struct SeenColors {
        uint32_t home = 0, page = 0;
        int frames = 0;
    } seen;
    {
        Session session(options);
        const auto openPage = [](engine::Game& game, const DisplayServer& display, SeenColors& seen) -> engine::Task<> {
            engine::Life& life = game.Forever();
            while (!UIService::IsInMainMenu()) co_await engine::NextFrame(life);
            Turns::HoldWhile([] { return true; });
            co_await engine::Delay(engine::Unscaled{2}, life);
            seen.home = display.PixelAt(270, 700);
            Pub(nullptr, MessageId::go_to_main_menu_sheet, GotoMainMenuSheet{SheetType::sheet_hero});
            for (const double end = game.UnscaledNow() + 10; game.UnscaledNow() < end && seen.page == seen.home; ++seen.frames) {
                co_await engine::NextFrame(life);
                seen.page = display.PixelAt(270, 700);
            }
            game.Quit();
        };
        openPage(session.Game(), display, seen).Forget();
        EXPECT_EQ(session.Run(), 0);
    }
    EXPECT_NE(seen.home, 0u) << "black";
    EXPECT_NE(seen.page, seen.home) << "after " << seen.frames << " frames";
}

}  // namespace
