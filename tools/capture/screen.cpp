#include "capture/screen.h"

#include <SDL.h>
#include <png.h>

#include <algorithm>
#include <stdexcept>

#include "engine/painter.h"

using namespace engine;

std::vector<uint8_t> Picture::ToPng() const {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<png_uint_32>(width);
    image.height = static_cast<png_uint_32>(height);
    image.format = PNG_FORMAT_RGBA;
    image.flags = PNG_IMAGE_FLAG_FAST;
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::vector<uint8_t> file(size);
    if (!png_image_write_to_memory(&image, file.data(), &size, 0, pixels.data(), 0, nullptr)) throw std::runtime_error(image.message);
    file.resize(size);
    return file;
}

Picture ToTransparent(const Picture& screen) {
    Picture picture(screen.width / 2, screen.height);
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x) {
            const uint8_t* const onBlack = screen.At(x, y);
            const uint8_t* const onWhite = screen.At(picture.width + x, y);
            // Where an object covers the background, red, green and blue give the same alpha. Where an effect adds light they differ: the
            // highest one counts, because green light would vanish with the lowest.
            int alpha = 0;
            for (int c = 0; c < 3; ++c) alpha = std::max(alpha, onBlack[c] - onWhite[c] + 255);
            alpha = std::min(alpha, 255);
            if (alpha == 0) continue;
            uint8_t* const pixel = picture.At(x, y);
            for (int c = 0; c < 3; ++c) pixel[c] = static_cast<uint8_t>(std::min(255, (onBlack[c] * 255 + alpha / 2) / alpha));
            pixel[3] = static_cast<uint8_t>(alpha);
        }
    return picture;
}

DoublePainter::DoublePainter(Game& game, int width, int height)
    : _game(game),
      _width(width),
      _height(height),
      _window({.offscreen = true, .width = width, .height = height}),
      _canvas(_window, game.GetFonts()) {}

Picture DoublePainter::Read() {
    const float pixel = 1 / _window.GetFit().scale;
    const int half = _width / 2;
    const Rect side{0, 0, static_cast<float>(half), static_cast<float>(_height)};
    _canvas.Begin({0, 0, 0, 1});
    for (const bool isWhite : {false, true}) {
        _canvas.Save();
        _canvas.Transform(Matrix::Place(_canvas.WholeWindow().Low() + Vec2{isWhite ? side.w * pixel : 0, 0}, 0, {pixel, pixel}));
        _canvas.Clip(side);
        if (isWhite) _canvas.FillRect(side, {1, 1, 1, 1});
        Painter(_canvas).Paint(_game);
        _canvas.Restore();
    }
    _canvas.PixelAt({0, 0});  // makes the canvas paint all that it has only noted so far
    Picture picture(_width, _height);
    if (SDL_RenderReadPixels(_window.Renderer(), nullptr, SDL_PIXELFORMAT_RGBA32, picture.pixels.data(), _width * 4) != 0)
        throw std::runtime_error(std::string("the picture cannot be read back: ") + SDL_GetError());
    _canvas.End();
    return picture;
}

Aim::Aim(Camera& camera, Vec2 world, Vec2 picture) : _camera(&camera), _anchor(camera.anchor), _shift(camera.shift), _zoom(camera.zoom) {
    camera.anchor = {};
    camera.zoom = 1;
    camera.shift = picture + (camera.Owner().WorldPosition() - world) * Object::kUnit;
}

Aim::~Aim() {
    if (!_camera) return;
    _camera->anchor = _anchor;
    _camera->shift = _shift;
    _camera->zoom = _zoom;
}
