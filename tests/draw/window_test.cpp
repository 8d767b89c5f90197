#include "engine/draw/window.h"

#include <SDL.h>
#include <gtest/gtest.h>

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
    finger(SDL_FINGERMOTION, 77, .5f, .5f);                                                    // it is up already
    key(SDLK_BACKSPACE);                                                                       // nobody types, but somebody is there
    for (const uint32_t type : {SDL_KEYDOWN, SDL_KEYDOWN, SDL_KEYUP}) key(SDLK_ESCAPE, type);  // held: one answer, when it is let go
    SDL_Event hidden{};
    hidden.type = SDL_WINDOWEVENT;
    hidden.window.event = SDL_WINDOWEVENT_MINIMIZED;
    push(hidden);

    using enum InputEvent::Kind;
    struct Expected {
        InputEvent::Kind kind;
        int pointer;
        Vec2 position;
    };
    const Expected expected[] = {
        {Down, 0, {540, 1440}}, {Down, 1, {0, 0}}, {Up, 0, {540, 960}}, {Text, 0, {}}, {Back, 0, {}}, {Cancel, 1, {0, 0}}, {Pause, 0, {}}};
    const auto events = window.Poll();
    ASSERT_EQ(events.size(), std::size(expected));
    for (size_t i = 0; i < events.size(); ++i) {
        SCOPED_TRACE(i);
        EXPECT_EQ(events[i].kind, expected[i].kind);
        EXPECT_EQ(events[i].pointer, expected[i].pointer);
        EXPECT_NEAR(events[i].position.x, expected[i].position.x, .1f);
        EXPECT_NEAR(events[i].position.y, expected[i].position.y, .1f);
    }
    EXPECT_TRUE(window.Poll().empty());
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
        EXPECT_EQ(events[i].pointer, i);
    }
}

// A display that shows a picture when it is there in time for the next beat; 0 stands for one that takes them at any time.
TEST(Window, FramesAreEquallyLongOnEveryDisplay) {
    struct Case {
        int display;
        double frames;
    };
    for (const auto& [display, frames] :
        {Case{60, 60}, {75, 75}, {90, 90}, {120, 60}, {144, 72}, {165, 82.5}, {240, 60}, {30, 30}, {0, 62.5}}) {
        SCOPED_TRACE(display);
        const Pace pace = Pace::For(display);
        double began = 0, last = 0;
        for (int i = 0; i < 100; ++i) {
            const double painted = began + 0.003;
            const double shown = display ? std::ceil(painted * display) / display : painted;
            if (i > 2) EXPECT_NEAR(shown - last, 1 / frames, 1e-6) << i;
            last = shown;
            began = std::max(shown, pace.Next(began, shown));
        }
    }
}

}  // namespace engine
