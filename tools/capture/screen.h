// Paints the game's world into pictures with a transparent background, and points the camera for them.
#pragma once
#include <cstdint>
#include <vector>

#include "engine/camera.h"
#include "engine/draw/canvas.h"
#include "engine/draw/window.h"
#include "engine/game.h"

struct Picture {
    int width = 0, height = 0;
    std::vector<uint8_t> pixels;  // red, green, blue, alpha; from the upper left
    Picture(int w, int h) : width(w), height(h), pixels(static_cast<size_t>(w) * static_cast<size_t>(h) * 4) {}
    uint8_t* At(int x, int y) { return &pixels[(static_cast<size_t>(y) * static_cast<size_t>(width) + static_cast<size_t>(x)) * 4]; }
    const uint8_t* At(int x, int y) const { return const_cast<Picture*>(this)->At(x, y); }
    std::vector<uint8_t> ToPng() const;
};

// Makes a picture with transparency, half as wide, from one with the same scene over black at the left and over white at the right.
Picture ToTransparent(const Picture& screen);

// Paints the game's world twice side by side: over black at the left and over white at the right. ToTransparent() needs both.
class DoublePainter {
public:
    DoublePainter(engine::Game& game, int width, int height);
    Picture Read();

private:
    engine::Game& _game;
    const int _width, _height;
    engine::Window _window;
    engine::Canvas _canvas;
};

// How many pictures a running capture takes for each second of game time. How long they take to paint doesn't matter.
struct CaptureClock {
    static constexpr int kDefaultRate = 60;
    int frameRate = kDefaultRate;
};

// Moves the camera for as long as this object lives, so that the point `world` of the game's world lies at the point `picture` of the picture.
// `picture` is counted from the lower left.
class Aim {
public:
    Aim(engine::Camera& camera, engine::Vec2 world, engine::Vec2 picture);
    Aim(const Aim&) = delete;
    ~Aim();

private:
    engine::Ref<engine::Camera> _camera;
    // The camera's values from before, which the destructor restores.
    engine::Vec2 _anchor, _shift;
    float _zoom;
};
