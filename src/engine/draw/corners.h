// Quads of four vertices and the boxes around them, in pixels that count down from the top. Pictures, letters and plain areas are all
// turned into quads before they are painted.
#pragma once
#include "engine/draw/geometry.h"

#include <SDL.h>
#include <array>
#include <utility>

namespace engine::paint {

struct Vertex {
    float x = 0, y = 0;
    SDL_Color color{};
    float u = 0, v = 0;
};
// Lower left, lower right, upper right, upper left.
using Corners = std::array<Vertex, 4>;

// An area in pixels, with y down.
struct Box {
    float left = 0, top = 0, right = 0, bottom = 0;

    bool Overlaps(const Box& o) const { return left < o.right && o.left < right && top < o.bottom && o.top < bottom; }
    bool Holds(const Box& o) const { return left <= o.left && top <= o.top && right >= o.right && bottom >= o.bottom; }
    float Area() const { return std::max(0.f, right - left) * std::max(0.f, bottom - top); }
    Box Intersected(const Box& o) const {
        return {std::max(left, o.left), std::max(top, o.top), std::min(right, o.right), std::min(bottom, o.bottom)};
    }
    Box United(const Box& o) const {
        return {std::min(left, o.left), std::min(top, o.top), std::max(right, o.right), std::max(bottom, o.bottom)};
    }
    bool operator==(const Box&) const = default;

    // Calls `see` for the part of this box that lies outside of `hole`, in up to four boxes.
    template <class See>
    void ForEachPartOutside(const Box& hole, See&& see) const {
        const Box parts[] = {{left, top, right, hole.top}, {left, hole.bottom, right, bottom},
            {left, std::max(top, hole.top), hole.left, std::min(bottom, hole.bottom)},
            {hole.right, std::max(top, hole.top), right, std::min(bottom, hole.bottom)}};
        for (const Box& part : parts)
            if (part.right > part.left && part.bottom > part.top) see(part);
    }
};

// The settings that the canvas applies to all that it paints. Canvas::Save() stores them, Canvas::Restore() brings them back.
struct State {
    Matrix matrix;  // to pixels
    Color tint;
    Box clip;
    bool glow = false, grey = false;
};

inline uint8_t ColorByte(float value) { return uint8_t(std::clamp(value, 0.f, 1.f) * 255 + 0.5f); }

inline Vertex Mix(const Vertex& a, const Vertex& b, float t) {
    const auto mix = [t](uint8_t from, uint8_t to) { return uint8_t(float(from) + (float(to) - float(from)) * t + 0.5f); };
    return {Lerp(a.x, b.x, t), Lerp(a.y, b.y, t),
        {mix(a.color.r, b.color.r), mix(a.color.g, b.color.g), mix(a.color.b, b.color.b), mix(a.color.a, b.color.a)}, Lerp(a.u, b.u, t),
        Lerp(a.v, b.v, t)};
}

inline bool IsUpright(const Corners& q) { return q[0].x == q[3].x && q[1].x == q[2].x && q[0].y == q[1].y && q[2].y == q[3].y; }

inline Box Bounds(const Corners& q) {
    Box bounds{q[0].x, q[0].y, q[0].x, q[0].y};
    for (size_t i = 1; i < 4; ++i) {
        bounds.left = std::min(bounds.left, q[i].x);
        bounds.right = std::max(bounds.right, q[i].x);
        bounds.top = std::min(bounds.top, q[i].y);
        bounds.bottom = std::max(bounds.bottom, q[i].y);
    }
    return bounds;
}

// Where the way from `from` to `to` enters and leaves the span between `low` and `high`, as shares of that way.
inline std::pair<float, float> ClipToSpan(float from, float to, float low, float high) {
    if (from == to) return {0.f, from >= low && from <= high ? 1.f : 0.f};
    const float a = (low - from) / (to - from), b = (high - from) / (to - from);
    return {std::clamp(std::min(a, b), 0.f, 1.f), std::clamp(std::max(a, b), 0.f, 1.f)};
}

// The part of a quad between two shares of its width and of its height.
inline Corners Part(const Corners& q, float fromX, float toX, float fromY, float toY) {
    const auto at = [&](float x, float y) { return Mix(Mix(q[0], q[1], x), Mix(q[3], q[2], x), y); };
    return {at(fromX, fromY), at(toX, fromY), at(toX, toY), at(fromX, toY)};
}

// The part of an upright quad that lies in a box.
inline Corners Part(const Corners& q, const Box& box) {
    const auto [x0, x1] = ClipToSpan(q[0].x, q[1].x, box.left, box.right);
    const auto [y0, y1] = ClipToSpan(q[0].y, q[3].y, box.top, box.bottom);
    return Part(q, x0, x1, y0, y1);
}

}  // namespace engine::paint
