// The window on the display, or none: then the same renderer draws into memory, for pictures.
#pragma once
#include "engine/draw/geometry.h"

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

struct SDL_Renderer;

namespace engine {

// The design space is always DesignWidth wide. Its height follows the window's shape, from LowestDesignHeight to HighestDesignHeight.
inline constexpr float DesignWidth = 1080;
inline constexpr float LowestDesignHeight = 1440;   // for windows of 3:4 and wider
inline constexpr float HighestDesignHeight = 2520;  // for windows of 9:21 and narrower

// Where the design space lies in a window: scale is pixels for one unit.
struct Fit {
    int width = 0, height = 0;  // the window, in pixels
    float scale = 1;
    float designHeight = 1920;
    float left = 0, top = 0;  // bars beside or above the design space, in pixels (as wide on the other side)

    static Fit For(int width, int height);
    Vec2 ToDesign(float pixelX, float pixelY) const;  // pixelY is counted from the window's upper edge
    // The whole window in design units, bars included.
    Rect WholeWindow() const;
};

// When frames begin, so that each of them stays equally long: a display that shows 75 a second gets 75, one of 144 gets 72.
struct FramePace {
    double refresh = 1.0 / 60;  // seconds between two pictures of the display
    int every = 1;              // for how many refreshes of the display a frame is shown: 1 at 60 or 75 a second, 2 at 144

    static FramePace For(int picturesInASecond);
    // Returns when the next frame may begin. The present one started at `began`, and had been presented at `shown`; all in seconds.
    // This limits the frame rate where presenting does not wait for the display.
    double Next(double began, double shown) const;
};

struct InputEvent {
    enum class Kind : uint8_t {
        Down,
        Move,
        Up,
        Cancel,        // Down, Move, Up and Cancel come from a finger or the mouse
        Wheel,         // `position` is where, `wheel` how far
        Text,          // typed letters
        Erase,         // Backspace
        EraseForward,  // Delete
        Enter,
        Left,
        Right,
        Home,  // to the start of the text
        End,   // to the end of the text
        Copy,
        Paste,
        SelectAll,  // all kinds from Erase to SelectAll are keys that are pressed while typing
        Back,       // Escape, or a phone's back key
        Pause,      // the window has been minimised, hidden or put behind another app
        Resume,     // the window can be seen again
        Quit
    };
    Kind kind{};
    int pointerId = 0;  // 0 is the mouse or the first finger
    Vec2 position;      // in design units
    Vec2 wheel;
    std::string text;
};

class Window {
public:
    struct Options {
        std::string title = "Lampfolk";
        bool offscreen = false;
        int width = 0, height = 0;  // 0: upright 9:16, as tall as the display allows; 1080 x 1920 offscreen
        bool verticalSync = true;
    };
    // Throws std::runtime_error, with a message for the player, when there is no display or no window or renderer can be made.
    explicit Window(const Options& options);
    ~Window();
    Window(const Window&) = delete;

    // What happened since the last call, in order. Valid until the next one. With a time to wait, sleeps until something
    // happens: for a hidden window.
    std::span<const InputEvent> Poll(int waitMilliseconds = 0);
    bool IsHidden() const;             // nobody would see a frame
    const Fit& GetFit() const;         // where the design space lies in the window
    const FramePace& GetPace() const;  // when frames begin on this display
    void SetVerticalSync(bool on);
    void Resize(int width, int height);
    // Opens the keyboard of a phone; `area` is kept in sight.
    void StartTyping(const Rect& area);
    void StopTyping();
    // Which renderer draws, for the log.
    std::string Describe() const;
    SDL_Renderer* Renderer() const;
    bool IsOffscreen() const;  // whether the game runs without a display, and paints only into memory
    int DeviceLosses() const;  // how often the graphics card forgot its textures

private:
    struct Data;
    std::unique_ptr<Data> _data;
};

}  // namespace engine
