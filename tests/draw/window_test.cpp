#include "engine/draw/window.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/draw/canvas.h"
#include "support/display_server.h"

namespace engine {

TEST(Window, TurnsTouchesAndKeysIntoRecords) {
    Window window({.offscreen = true, .width = 540, .height = 960});
    window.Poll();
    const auto push = [](SDL_Event event) { SDL_PushEvent(&event); };
    const auto finger = [&](uint32_t type, SDL_FingerID id, float x, float y) {
        SDL_Event event{};
        event.type = type;
        event.tfinger.fingerId = id;
        event.tfinger.x = x;
        event.tfinger.y = y;
        push(event);
    };
    const auto key = [&](SDL_Keycode code, uint32_t type = SDL_KEYDOWN) {
        SDL_Event event{};
        event.type = type;
        event.key.keysym.sym = code;
        push(event);
    };
    finger(SDL_FINGERDOWN, 77, .5f, .25f);
    finger(SDL_FINGERDOWN, 78, 0, 1);
    finger(SDL_FINGERUP, 77, .5f, .5f);
    finger(SDL_FINGERMOTION, 77, .5f, .5f);  // ignored: this finger was lifted already
    key(SDLK_BACKSPACE);                     // no text field has the focus, but the key shows that a player is there
    for (const uint32_t type : {SDL_KEYDOWN, SDL_KEYDOWN, SDL_KEYUP})
        key(SDLK_ESCAPE, type);  // Escape is held: it counts once, when it is let go
    SDL_Event hidden{};
    hidden.type = SDL_WINDOWEVENT;
    hidden.window.event = SDL_WINDOWEVENT_MINIMIZED;
    push(hidden);

    using enum InputEvent::Kind;
    struct Expected {
        InputEvent::Kind kind;
        int pointerId;
        Vec2 position;
    };
    const Expected expected[] = {
        {Down, 0, {540, 1440}}, {Down, 1, {0, 0}}, {Up, 0, {540, 960}}, {Text, 0, {}}, {Back, 0, {}}, {Cancel, 1, {0, 0}}, {Pause, 0, {}}};
    const auto events = window.Poll();
    ASSERT_EQ(events.size(), std::size(expected));
    for (size_t i = 0; i < events.size(); ++i) {
        SCOPED_TRACE(i);
        EXPECT_EQ(events[i].kind, expected[i].kind);
        EXPECT_EQ(events[i].pointerId, expected[i].pointerId);
        EXPECT_NEAR(events[i].position.x, expected[i].position.x, .1f);
        EXPECT_NEAR(events[i].position.y, expected[i].position.y, .1f);
    }
    EXPECT_TRUE(window.Poll().empty());
}

TEST(Window, CommandsWorkOnKeyboardsWithoutLatinLetters) {
    Window window({.offscreen = true});
    window.StartTyping({});
    SDL_Event key{};
    key.type = SDL_KEYDOWN;
    key.key.keysym = {SDL_SCANCODE_V, 0x43C, KMOD_LCTRL, 0};  // Ctrl and the Russian letter in the place of V
    SDL_PushEvent(&key);
    const auto events = window.Poll();
    ASSERT_EQ(events.size(), 1u);
    EXPECT_EQ(events[0].kind, InputEvent::Kind::Paste);
}

TEST(Window, TheMouseMovesNoFinger) {
    Window window({.offscreen = true});
    window.Poll();
    SDL_Event finger{}, mouse{};
    finger.type = SDL_FINGERDOWN;  // the first finger of many screens has the number 0
    SDL_PushEvent(&finger);
    mouse.type = SDL_MOUSEMOTION;
    SDL_PushEvent(&mouse);
    mouse.type = SDL_MOUSEBUTTONDOWN;
    mouse.button.button = SDL_BUTTON_LEFT;
    SDL_PushEvent(&mouse);
    const auto events = window.Poll();
    ASSERT_EQ(events.size(), 2u);
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(events[i].kind, InputEvent::Kind::Down);
        EXPECT_EQ(events[i].pointerId, i);
    }
}

// `display` is a simulated display's refresh rate: it shows a finished picture at its next refresh. With 0 it shows pictures at any time.
TEST(Window, FramesAreEquallyLongOnEveryDisplay) {
    struct Case {
        int display;  // refreshes a second
        double framesPerSecond;
    };
    for (const auto& [display, framesPerSecond] :
        {Case{60, 60}, {75, 75}, {90, 90}, {120, 60}, {144, 72}, {165, 82.5}, {240, 60}, {30, 30}, {0, 62.5}}) {
        SCOPED_TRACE(display);
        const FramePace pace = FramePace::For(display);
        double began = 0, last = 0;
        for (int i = 0; i < 100; ++i) {
            const double painted = began + 0.003;
            const double shown = display ? std::ceil(painted * display) / display : painted;
            if (i > 2) EXPECT_NEAR(shown - last, 1 / framesPerSecond, 1e-6) << i;
            last = shown;
            began = std::max(shown, pace.Next(began, shown));
        }
    }
}

// A frame may copy only its changed parts to the window. The window must show the whole frame all the same, also after a change of its size.
// Displays that are reached over a network often have no GLX.
static void ExpectTheWindowShowsWhatWasPainted(const DisplayServer& display) {
    setenv("DISPLAY", display.Name().c_str(), 1);
    SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "x11", SDL_HINT_OVERRIDE);
    Window window({.width = 360, .height = 640});
    EXPECT_TRUE(window.Describe().starts_with("opengl")) << window.Describe();
    const std::filesystem::path letters[] = {SOURCE_DIR "/assets/fonts/Dosis-ExtraBold.otf"};
    Fonts fonts(letters);
    Canvas canvas(window, fonts);
    SDL_Window* const frame = SDL_RenderGetWindow(window.Renderer());
    SDL_SetWindowPosition(frame, 0, 0);
    const auto paint = [&](Vec2 coin) {
        window.Poll();
        canvas.Begin();
        canvas.FillRect({0, 0, 1080, 2520}, {0, 1, 0, 1});
        canvas.FillRect({coin.x - 50, coin.y - 50, 100, 100}, {1, 0, 0, 1});
        canvas.End();
    };
    const auto shows = [&](Vec2 point, uint32_t color) {  // waits for the display server, which may be late
        const Fit& fit = window.GetFit();
        int left = 0, top = 0;
        SDL_GetWindowPosition(frame, &left, &top);
        const int x = left + int(fit.left + point.x * fit.scale), y = top + int(fit.top + (fit.designHeight - point.y) * fit.scale);
        for (int wait = 0; wait < 200 && display.PixelAt(x, y) != color; ++wait) usleep(10'000);
        return display.PixelAt(x, y) == color;
    };
    constexpr Vec2 kPlaces[] = {{100, 100}, {900, 1300}, {500, 700}};
    for (const auto& [width, height] : {std::pair(360, 640), {540, 900}, {300, 533}, {420, 860}}) {
        SCOPED_TRACE(width);
        SDL_SetWindowSize(frame, width, height);
        for (int i = 0; i < 100 && window.GetFit().width != width; ++i, usleep(10'000)) window.Poll();
        for (int i = 0; i < 12; ++i) {
            paint(kPlaces[i % 3]);
            usleep(5'000);
        }
        EXPECT_TRUE(shows(kPlaces[2], 0xFF0000));
        for (const Vec2 empty : {kPlaces[0], kPlaces[1], Vec2{40, 1400}, Vec2{1040, 20}, Vec2{40, 20}})
            EXPECT_TRUE(shows(empty, 0x00FF00)) << empty.x;
    }
}

TEST(Window, ShowsWhatWasPainted) {
    if (!DisplayServer::IsInstalled()) GTEST_SKIP() << "there is no Xvfb";
    ExpectTheWindowShowsWhatWasPainted(DisplayServer());
    ExpectTheWindowShowsWhatWasPainted(DisplayServer("GLX"));
}

}  // namespace engine
