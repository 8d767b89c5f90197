// Runs the game in a window, and sends it events as a display server would.
#include "app/session.h"

#include <SDL.h>
#include <gtest/gtest.h>
#include <sys/wait.h>

#include <csignal>

#include "app/hand.h"
#include "economy/money_service.h"
#include "engine/widgets.h"
#include "foundation/game_speed.h"
#include "foundation/singleton.h"
#include "foundation/ui/ui_service.h"
#include "home/sleep/sleep_mode_manager.h"
#include "start/start_game.h"
#include "support/display_server.h"
#include "support/expect_error.h"
#include "support/fresh_folder.h"
#include "support/game_test.h"

extern const ModalType modal_rename;

static AppOptions MutedOptions(const FreshFolder& folder) {
    AppOptions options;
    options.assets = SOURCE_DIR "/assets";
    options.art = BINARY_DIR "/art";
    options.saves = folder / "saves";
    options.cloud = folder / "cloud";
    options.mute = true;
    return options;
}

TEST(GameOffscreen, EndsWithAnErrorWhereASaveCannotBeRead) {
    const FreshFolder folder;
    AppOptions options = MutedOptions(folder);
    options.offscreen = true;
    for (const char* copy : {"player_moneys.json", "player_moneys.json.bak"}) std::filesystem::create_directories(options.saves / copy);
    options.seconds = 10;
    const ExpectError expected("cannot be read");
    EXPECT_EQ(Session(options).Run(), 1) << "a card says so, but nobody has played";
}

// The simulated clock begins at the same moment for every new player. It must not go back for a player who has played only one evening.
TEST(GameOffscreen, BeginsOnTheDayAfterTheLastOne) {
    const FreshFolder folder;
    AppOptions options = MutedOptions(folder);
    options.offscreen = true;
    options.withoutLessonsBecause = "it is about the clock";
    engine::DateTime expected;
    for (int day = 0; day < 3; ++day) {
        Session session(options);
        const engine::DateTime begin = session.Game().GetDevice().UtcNow();
        if (day > 0) EXPECT_EQ(begin, expected) << "day " << day;
        expected = begin.Midnight() + engine::Duration::FromDays(1);
        while (!UIService::IsInMainMenu()) session.Step(1.0 / 60);
        for (int frame = 0; frame < 300; ++frame) session.Step(1.0 / 60);  // until the first save
    }
}

TEST(GameOffscreen, EndsWithAnErrorWhenPicturesCannotBeWritten) {
    const FreshFolder folder;
    folder.Write("file", "");
    const std::string closed = folder / "file/pictures", open = folder / "pictures";  // no folder can be made below a file
    for (const auto& [steps, code] : std::initializer_list<std::pair<std::string, int>>{{"film " + closed + " 0.1\nwait 1", 1},
             {"follow 30 " + closed, 1}, {"picture " + closed, 1}, {"film " + open + " 0.1\nwait 1", 0}}) {
        folder.Write("script.txt", steps);
        AppOptions options = MutedOptions(folder);
        options.offscreen = true;
        options.width = 270, options.height = 480;
        options.withoutLessonsBecause = "it is about pictures";
        options.script = folder / "script.txt";
        EXPECT_EQ(Session(options).Run(), code) << steps;
    }
}

TEST(GameInAWindow, LettersGoToTheFieldThatWasTapped) {
    SDL_version sdl;
    SDL_GetVersion(&sdl);
    if (sdl.patch >= 50) GTEST_SKIP() << "SDL 3 behind SDL 2's functions crashes when a program sends itself letters";
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    const FreshFolder folder;
    AppOptions options = MutedOptions(folder);
    options.width = 540, options.height = 960;
    options.withoutLessonsBecause = "it is about the window";
    Session session(options);
    SimulatedHand hand(session.Game(), [&](double seconds) {
        session.TakeInput();
        session.Step(seconds);
    });
    ASSERT_TRUE(hand.PlayUntil([&] { return hand.IsShown("screen_main_menu"); }, 60));
    hand.Play(2);
    UIService::OpenModal(modal_rename);
    hand.Play(1);
    const auto type = [&](const char* letters) {
        SDL_Event event{};
        event.type = SDL_TEXTINPUT;
        SDL_strlcpy(event.text.text, letters, sizeof event.text.text);
        SDL_PushEvent(&event);
        hand.Play(0.1);
        return hand.Find<engine::TextInput>("modal_rename/field")->Get();
    };
    EXPECT_EQ(type("Bertha"), "");
    EXPECT_EQ(hand.Tap("modal_rename/field"), "");
    EXPECT_EQ(type("Ada"), "Ada");
    EXPECT_TRUE(SDL_IsTextInputActive());
    hand.Back();
    hand.Play(1);
    EXPECT_FALSE(SDL_IsTextInputActive());          // the back key has ended the typing; the page is still open
    EXPECT_EQ(hand.Tap("modal_rename/field"), "");  // the game must also end well while the player is typing
    EXPECT_EQ(type("Bea"), "AdaBea");
}

// A game that nobody watches, or that waits for a server, must not paint more frames than it needs, also while the mouse passes over its window.
TEST(GameInAWindow, RestsWhileNobodyIsThere) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    const struct {
        const char* what;
        std::function<void(Session&)> leave;
        int most;  // frames in a quarter of a second
    } cases[] = {
        {"a server does not answer while the game starts",
            [](Session& session) {
                StartGame::At(StartMoment::PlayerLoaded,
                    []() -> engine::Task<> { co_await engine::Delay(engine::Unscaled{1e6}, engine::Game::Current().Forever()); });
                for (int frame = 0; frame < 600; ++frame) session.Step(1.0 / 60);
                EXPECT_TRUE(session.Game().isHurrying);
            },
            16},
        {"asleep",
            [](Session& session) {
                while (!UIService::IsInMainMenu()) session.Step(1.0 / 60);
                SingleBehaviour::Of<SleepModeManager>().EnterSleepMode();
                for (int frame = 0; frame < 300; ++frame) session.Step(1.0 / 60);
            },
            2},
        {"an ad is over, and nobody closes it",
            [](Session& session) {
                while (!UIService::IsInMainMenu()) session.Step(1.0 / 60);
                GameSpeed::Set(SpeedSource::Ad, 0);
                for (int frame = 0; frame < 70; ++frame) session.Step(1);
            },
            2},
    };
    for (const auto& [what, leave, most] : cases) {
        const FreshFolder folder;
        AppOptions options = MutedOptions(folder);
        options.withoutLessonsBecause = "it is about the window";
        options.width = 270, options.height = 480;
        Session session(options);
        leave(session);
        int64_t least = 1000;
        const auto moveMouse = [](int64_t& least, engine::Game& game) -> engine::Task<> {
            for (int quarter = 0; quarter < 6; ++quarter) {
                const int64_t before = game.FrameNumber();
                for (const double start = game.UnscaledNow(); game.UnscaledNow() < start + 0.25;) {
                    SDL_Event mouse{};
                    mouse.type = SDL_MOUSEMOTION;  // on its way to another window
                    SDL_PushEvent(&mouse);
                    co_await engine::NextFrame(game.Forever());
                }
                least = std::min(least, game.FrameNumber() - before);
            }
            game.Quit();
        };
        moveMouse(least, session.Game()).Forget();
        EXPECT_EQ(session.Run(), 0);
        EXPECT_LE(least, most) << what;
    }
}

TEST(GameInAWindow, KeepsTheDisplayOnOnlyWhereItIsSeen) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    const FreshFolder folder;
    Session session(MutedOptions(folder));
    for (const bool isAway : {false, true, false}) {
        session.Game().Pause(isAway);
        EXPECT_EQ(SDL_IsScreenSaverEnabled(), isAway ? SDL_TRUE : SDL_FALSE);
    }
}

// Whoever reads the log, or a server, may close the connection at any time. Writing to it then must not end the game.
TEST(GameInAWindow, SurvivesABrokenPipe) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    const FreshFolder folder;
    AppOptions options = MutedOptions(folder);
    options.seconds = 1;
    Session session(options);
    const auto breakPipe = [](engine::Life& life) -> engine::Task<> {
        co_await engine::Delay(engine::Unscaled{0.1}, life);
        raise(SIGPIPE);
    };
    breakPipe(session.Game().Forever()).Forget();
    EXPECT_EQ(session.Run(), 0);
    std::signal(SIGPIPE, SIG_DFL);
}

TEST(GameInAWindow, DoesNotPlayWhereNobodySees) {
    const char* const names[] = {"SDL_VIDEODRIVER", "DISPLAY", "WAYLAND_DISPLAY"};
    std::string before[3];
    for (int i = 0; i < 3; ++i) {
        if (const char* value = getenv(names[i])) before[i] = value;
        unsetenv(names[i]);
    }
    SDL_ResetHint(SDL_HINT_VIDEODRIVER);  // tests before this one may have played offscreen
    setenv("DISPLAY", ":4711", 1);
    EXPECT_THROW(engine::Window({}), std::runtime_error);
    for (int i = 0; i < 3; ++i) before[i].empty() ? unsetenv(names[i]) : setenv(names[i], before[i].c_str(), 1);
}

// The display server dies in the middle of the fight: all that the player has won until then has to be saved. GoogleTest runs suites whose names
// end in DeathTest first, while the process has no threads yet: with threads it could not be forked.
TEST(DisplayDeathTest, LosesNothing) {
    if (!DisplayServer::IsInstalled()) GTEST_SKIP() << "there is no Xvfb";
    DisplayServer display;
    int ready[2];
    ASSERT_EQ(pipe(ready), 0);
    const FreshFolder folder;
    const pid_t player = fork();
    if (player == 0) {
        setenv("SDL_VIDEODRIVER", "x11", 1);
        setenv("DISPLAY", display.Name().c_str(), 1);
        AppOptions options = MutedOptions(folder);
        options.withoutLessonsBecause = "it is about the window";
        options.width = 270, options.height = 480;
        Session session(options);
        while (!UIService::IsInMainMenu()) session.Step(1.0 / 60);
        for (int frame = 0; frame < 600; ++frame) session.Step(1.0 / 60);
        PlayerService::Of<MoneyService>().SetMoney(MoneyType::gem, BigNumber(UnitType::normal, 4711));
        if (write(ready[1], "!", 1) != 1) _exit(2);
        for (;;) {
            session.TakeInput();
            session.Paint();
        }
    }
    char sign;
    close(ready[1]);
    ASSERT_EQ(read(ready[0], &sign, 1), 1);
    display.Die();
    int end = 0;
    ASSERT_EQ(waitpid(player, &end, 0), player);
    EXPECT_EQ(WEXITSTATUS(end), 1);
    GameTest game({.saves = folder / "saves", .cloud = folder / "cloud"});
    game.Start();
    EXPECT_EQ(PlayerService::Of<MoneyService>().GetMoney(MoneyType::gem).GetValueInInteger(), 4711);
}
