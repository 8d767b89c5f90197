// A game in a window, with what the display server would send.
#include "app/session.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include <csignal>

#include "app/hand.h"
#include "engine/widgets.h"
#include "foundation/ui/ui_service.h"
#include "support/fresh_folder.h"

TEST(GameInAWindow, LettersGoToTheFieldThatWasTapped) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    const FreshFolder folder;
    AppOptions options;
    options.assets = SOURCE_DIR "/assets";
    options.art = BINARY_DIR "/art";
    options.saves = folder / "saves";
    options.cloud = folder / "cloud";
    options.mute = true;
    options.width = 540, options.height = 960;
    options.withoutLessons = true;
    Session session(options);
    Hand hand(session.Game(), [&](double seconds) {
        session.TakeInput();
        session.Step(seconds);
    });
    ASSERT_TRUE(hand.PlayUntil([&] { return hand.IsShown("screen_main_menu"); }, 60));
    hand.Play(2);
    UIService::OpenModal(ModalType::modal_rename);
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
    EXPECT_FALSE(SDL_IsTextInputActive());  // a phone's keyboard goes with the field
    EXPECT_EQ(hand.Tap("modal_rename/field"), "");  // the window may be closed in the middle of a word
    EXPECT_EQ(type("Bea"), "AdaBea");
}

// Who reads the log, or a server, may hang up at any time.
TEST(GameInAWindow, SurvivesABrokenPipe) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    const FreshFolder folder;
    AppOptions options;
    options.assets = SOURCE_DIR "/assets";
    options.art = BINARY_DIR "/art";
    options.saves = folder / "saves";
    options.cloud = folder / "cloud";
    options.mute = true;
    options.seconds = 1;
    Session session(options);
    [](engine::Life& life) -> engine::Task<> {
        co_await engine::Delay(engine::Unscaled{0.1}, life);
        raise(SIGPIPE);
    }(session.Game().Forever()).Forget();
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
    setenv("DISPLAY", ":4711", 1);
    EXPECT_THROW(engine::Window({}), std::runtime_error);
    for (int i = 0; i < 3; ++i) before[i].empty() ? unsetenv(names[i]) : setenv(names[i], before[i].c_str(), 1);
}
