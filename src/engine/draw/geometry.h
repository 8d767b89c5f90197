// Points, rectangles, colours and placements. Y points up everywhere in the game; only the canvas turns it over, once.
#pragma once
#include <algorithm>
#include <cmath>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

struct Vec2 {
    float x = 0, y = 0;

    constexpr Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
    constexpr Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
    constexpr Vec2 operator*(Vec2 o) const { return {x * o.x, y * o.y}; }
    constexpr Vec2 operator*(float f) const { return {x * f, y * f}; }
    constexpr Vec2 operator/(float f) const { return {x / f, y / f}; }
    constexpr Vec2 operator-() const { return {-x, -y}; }
    constexpr Vec2& operator+=(Vec2 o) { return *this = *this + o; }
    constexpr Vec2& operator-=(Vec2 o) { return *this = *this - o; }
    constexpr Vec2& operator*=(float f) { return *this = *this * f; }
    constexpr bool operator==(const Vec2&) const = default;

    constexpr float Dot(Vec2 o) const { return x * o.x + y * o.y; }
    float Length() const { return std::sqrt(x * x + y * y); }
    Vec2 Normalized() const {
        const float l = Length();
        return l > 0 ? *this / l : Vec2{};
    }
};
constexpr Vec2 operator*(float f, Vec2 v) { return v * f; }

// X and y are the lower left corner.
struct Rect {
    float x = 0, y = 0, w = 0, h = 0;

    static constexpr Rect FromCorners(Vec2 low, Vec2 high) { return {low.x, low.y, high.x - low.x, high.y - low.y}; }
    constexpr bool operator==(const Rect&) const = default;
    constexpr float Right() const { return x + w; }
    constexpr float Top() const { return y + h; }
    constexpr Vec2 Low() const { return {x, y}; }           // the lower left corner
    constexpr Vec2 High() const { return {x + w, y + h}; }  // the upper right corner
    constexpr Vec2 Size() const { return {w, h}; }
    constexpr Vec2 Center() const { return {x + w / 2, y + h / 2}; }
    constexpr bool IsEmpty() const { return w <= 0 || h <= 0; }
    // The rectangle's left and lower edges belong to it, the right and upper ones do not.
    constexpr bool Contains(Vec2 p) const { return p.x >= x && p.y >= y && p.x < x + w && p.y < y + h; }
    constexpr bool Overlaps(const Rect& o) const { return x < o.x + o.w && o.x < x + w && y < o.y + o.h && o.y < y + h; }
    constexpr Rect Grown(float by) const { return {x - by, y - by, w + 2 * by, h + 2 * by}; }
    constexpr Rect Moved(Vec2 by) const { return {x + by.x, y + by.y, w, h}; }
    // Empty where the two do not meet.
    constexpr Rect Intersected(const Rect& o) const {
        const float l = std::max(x, o.x), b = std::max(y, o.y);
        return {l, b, std::max(0.f, std::min(Right(), o.Right()) - l), std::max(0.f, std::min(Top(), o.Top()) - b)};
    }
    constexpr Rect United(const Rect& o) const {
        return FromCorners({std::min(x, o.x), std::min(y, o.y)}, {std::max(Right(), o.Right()), std::max(Top(), o.Top())});
    }
};

// Not premultiplied; 1 is full.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    constexpr bool operator==(const Color&) const = default;
    constexpr Color operator*(const Color& o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    // "#RRGGBB" or "#RRGGBBAA"; nothing for any other text.
    static std::optional<Color> Parse(std::string_view text);
    static constexpr Color FromHex(uint32_t rrggbb) {
        return {float(rrggbb >> 16 & 255) / 255, float(rrggbb >> 8 & 255) / 255, float(rrggbb & 255) / 255, 1};
    }
    // "#RRGGBB", or "#RRGGBBAA" when the colour is translucent.
    std::string ToText() const;
};

constexpr float Lerp(float a, float b, float t) { return a + (b - a) * t; }
constexpr Vec2 Lerp(Vec2 a, Vec2 b, float t) { return a + (b - a) * t; }
constexpr Color Lerp(const Color& a, const Color& b, float t) {
    return {Lerp(a.r, b.r, t), Lerp(a.g, b.g, t), Lerp(a.b, b.b, t), Lerp(a.a, b.a, t)};
}

// A placement: turn, stretch and move. A point p lands on (a p.x + c p.y + x, b p.x + d p.y + y).
struct Matrix {
    float a = 1, b = 0, c = 0, d = 1, x = 0, y = 0;

    constexpr bool operator==(const Matrix&) const = default;
    static constexpr Matrix Move(Vec2 by) { return {1, 0, 0, 1, by.x, by.y}; }
    static constexpr Matrix Scale(Vec2 by) { return {by.x, 0, 0, by.y, 0, 0}; }
    // Degrees, counterclockwise.
    static Matrix Place(Vec2 position, float degrees, Vec2 scale) {
        float s = 0, c = 1;
        if (degrees != 0) {
            s = std::sin(degrees * 0.017453292519943295f);
            c = std::cos(degrees * 0.017453292519943295f);
        }
        return {c * scale.x, s * scale.x, -s * scale.y, c * scale.y, position.x, position.y};
    }

    // (outer * inner) first does what inner says: parent * child.
    constexpr Matrix operator*(const Matrix& i) const {
        return {a * i.a + c * i.b, b * i.a + d * i.b, a * i.c + c * i.d, b * i.c + d * i.d, a * i.x + c * i.y + x, b * i.x + d * i.y + y};
    }
    constexpr Vec2 operator*(Vec2 p) const { return {a * p.x + c * p.y + x, b * p.x + d * p.y + y}; }
    constexpr Vec2 Origin() const { return {x, y}; }
    constexpr float Determinant() const { return a * d - b * c; }
    // Neither turned nor slanted, so rectangles stay rectangles.
    constexpr bool IsUpright() const { return b == 0 && c == 0; }
    // The transform that undoes this one. Where none can (a scale of 0), one that moves all points to the origin.
    constexpr Matrix Inverse() const {
        const float det = Determinant();
        if (det == 0) return {0, 0, 0, 0, 0, 0};
        return {d / det, -b / det, -c / det, a / det, (c * y - d * x) / det, (b * x - a * y) / det};
    }
    // How much longer a line gets, on average.
    float MeanScale() const { return std::sqrt(std::abs(Determinant())); }
    // The smallest upright rectangle around the placed one.
    constexpr Rect Bounds(const Rect& r) const {
        const Vec2 p = *this * r.Low();
        const float wx = a * r.w, wy = b * r.w, hx = c * r.h, hy = d * r.h;
        return Rect::FromCorners({p.x + std::min(0.f, wx) + std::min(0.f, hx), p.y + std::min(0.f, wy) + std::min(0.f, hy)},
            {p.x + std::max(0.f, wx) + std::max(0.f, hx), p.y + std::max(0.f, wy) + std::max(0.f, hy)});
    }
};

}  // namespace engine
