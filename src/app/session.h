#pragma once
#include <chrono>
#include <filesystem>
#include <memory>

#include "app/options.h"
#include "engine/draw/canvas.h"
#include "engine/draw/window.h"
#include "engine/game.h"
#include "engine/painter.h"

// Runs one game with all its subsystems, in a window or without one. In a window a frame follows each refresh of the display; without one, game
// time passes as fast as the machine can compute it.
class Session {
public:
    static constexpr int kIdleFrameInterval = 200;   // milliseconds between two pictures in sleep mode, or when the game is left alone
    static constexpr int kHiddenWindowSleep = 1000;  // milliseconds that a hidden window sleeps, unless there is input before

    explicit Session(const AppOptions& options);  // throws, in words for the player, when the game cannot be played here
    ~Session();

    int Run();  // does what the command line asks for, and returns the program's exit code
    engine::Game& Game() { return *_game; }

    void TakeInput();           // passes on to the game what the player did in the window since the last call
    void Step(double seconds);  // plays one frame of so many seconds
    void Paint();
    bool SavePicture(const std::filesystem::path& file);
    // From now on writes a picture into the folder after so many seconds each: 001.png, 002.png ... 0 ends it.
    void Film(const std::filesystem::path& folder, double every) { _film = {folder, every, 0, 0}; }
    void Open();   // opens the window or the offscreen canvas, when it is first needed
    void Close();  // saves and leaves, as when the window is closed

private:
    using Clock = std::chrono::steady_clock;

    int WaitForInput() const;  // milliseconds for which to wait for input before the next frame
    int PlayInWindow();        // runs the game until it is closed; returns the exit code of the program
    int PlayOffscreen();       // plays the script and the seconds of the options without a window; returns the exit code of the program
    struct Lock {
        int folder = -1;  // the file descriptor of the player's folder; -1: none
        ~Lock();
    };
    Lock _lock;  // on the player's folder, until everything is written
    // The series of pictures that Film() has started.
    struct FilmState {
        std::filesystem::path folder;
        double every = 0, passed = 0;  // seconds between two pictures, and since the last one
        int pictures = 0;
    };
    FilmState _film;              // `every` is 0 while no pictures are taken
    bool _hasFilmFailed = false;  // whether a film has ended because a picture of it could not be written
    AppOptions _options;
    std::unique_ptr<engine::Game> _game;
    std::unique_ptr<engine::Window> _window;
    std::unique_ptr<engine::Canvas> _canvas;
    std::unique_ptr<engine::Painter> _painter;
    const void* _textField = nullptr;  // the text field for which the window listens to the keys
    bool _closed = false;
    Clock::time_point _frameStart;  // when the current frame began; only set by PlayInWindow
};
