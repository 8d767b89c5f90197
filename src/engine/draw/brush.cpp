#include "engine/draw/brush.h"

namespace engine {

using namespace paint;

Brush::Brush(Surfaces& surfaces) : _surfaces(surfaces) {
    const auto compose = [](SDL_BlendFactor source, SDL_BlendFactor below) {
        return SDL_ComposeCustomBlendMode(source, below, SDL_BLENDOPERATION_ADD, source, below, SDL_BLENDOPERATION_ADD);
    };
    cover = blend = compose(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA);
    keepInside = compose(SDL_BLENDFACTOR_ZERO, SDL_BLENDFACTOR_SRC_ALPHA);
    keepOutside = compose(SDL_BLENDFACTOR_ZERO, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA);
}

SDL_Color Brush::Mix(const Color& color) const {
    Color c = color * state.tint;
    if (state.grey) c.r = c.g = c.b = c.r * 0.21f + c.g * 0.72f + c.b * 0.07f;
    const float a = std::clamp(c.a, 0.f, 1.f);
    return {ColorByte(c.r * a), ColorByte(c.g * a), ColorByte(c.b * a), state.glow ? uint8_t(0) : ColorByte(a)};
}

Corners Brush::Place(const Matrix& m, const Rect& r, const Uv& uv, SDL_Color color) {
    const Vec2 p = m * r.Low(), right = {m.a * r.w, m.b * r.w}, up = {m.c * r.h, m.d * r.h};
    return {Vertex{p.x, p.y, color, uv.u0, uv.v1}, Vertex{p.x + right.x, p.y + right.y, color, uv.u1, uv.v1},
        Vertex{p.x + right.x + up.x, p.y + right.y + up.y, color, uv.u1, uv.v0}, Vertex{p.x + up.x, p.y + up.y, color, uv.u0, uv.v0}};
}

Batches::Options Brush::BatchOptions() const {
    return {blend, state.clip, blend == cover && !state.glow, !hasGraphicsCard, _surfaces.grid.WholeWindow().Area()};
}

void Brush::Add(SDL_Texture* texture, const Corners& quad, const Shape* shape) const {
    // With its shape the transparent parts of a picture are skipped. keepInside needs them: they erase.
    _surfaces.current->batches.Add(texture, quad, paintsAll || blend == keepInside ? nullptr : shape, BatchOptions());
}

void Brush::FillSurfaceWith(SDL_Texture* texture) const {
    const Box all = _surfaces.grid.WholeWindow();
    Batches::Options how = BatchOptions();
    how.blend = SDL_BLENDMODE_NONE;
    how.clip = all;
    _surfaces.current->batches.Hide(all, how);
    constexpr SDL_Color white{255, 255, 255, 255};
    const Corners corners{Vertex{0, all.bottom, white, 0, 1}, Vertex{all.right, all.bottom, white, 1, 1}, Vertex{all.right, 0, white, 1, 0},
        Vertex{0, 0, white, 0, 0}};
    _surfaces.current->batches.Add(texture, corners, nullptr, how);
}

}  // namespace engine
