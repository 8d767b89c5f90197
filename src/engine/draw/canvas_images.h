// Pictures become quads: a sprite whole and turned, stretched with its corners kept, filled to a part, or repeated.
#pragma once
#include "engine/draw/brush.h"
#include "engine/draw/canvas.h"
#include "engine/draw/pictures.h"

namespace engine {

// Paints sprites for a Canvas.
class CanvasImages {
public:
    CanvasImages(const Brush& brush, Pictures& pictures) : _brush(brush), _pictures(pictures) {}

    // Adds a sprite in its own size, with its lower left corner at the origin of `toPixels`.
    void AddWholeSprite(const Sprite& sprite, const Matrix& toPixels, SDL_Color color);
    void AddImage(const Sprite& sprite, const Rect& area, const ImageStyle& style);
    // Adds copies of a sprite side by side, as many as the area's width needs. `shift`: how far the strip has moved to the left.
    void AddStrip(const Sprite& sprite, const Rect& area, float shift, const Color& color);
    // What the sprite covers of an area that it fills, without its transparent rim.
    static Rect CoveredArea(const Sprite& sprite, const Rect& area);

private:
    // Where a sprite lies in a texture: `u` and `v` are the coordinates of its trimmed part's upper left, uPerUnit and
    // vPerUnit say how much they change for one unit.
    struct Source {
        SDL_Texture* texture = nullptr;
        float u = 0, v = 0, uPerUnit = 0, vPerUnit = 0, unit = 1;  // unit: the length of one of the sprite's pixels, in design units
        const Shape* shape = nullptr;                              // which parts of the picture are opaque, evenly coloured or empty
    };
    // Where the four lines of a nine-slice lie along one axis (both ends and both borders), in the sprite and in the area that it fills.
    struct NineSliceLines {
        std::array<float, 4> source{}, target{};
    };
    // Finds the lines of a nine-slice along one axis. `full` is the sprite's length along the axis, `low` and `high` are the widths of its
    // borders, `target` is the length to fill.
    static NineSliceLines CutAxis(
        float full, float low, float high, float trimmedLow, float trimmedHigh, float target, float borderScale, bool sliced);

    // Finds the sprite's picture, halved or quartered when it is shown small: a unit square takes `shrink` pixels on the screen.
    Source Find(const Sprite& sprite, bool grey, float shrink);
    void AddRadial(const Source& s, const Rect& trimmed, const Matrix& m, Vec2 size, const NineSliceLines& x, const NineSliceLines& y,
        SDL_Color color, const ImageStyle& style);

    const Brush& _brush;
    Pictures& _pictures;
};

}  // namespace engine
