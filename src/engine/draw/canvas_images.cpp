#include "engine/draw/canvas_images.h"

#include <algorithm>
#include <cmath>

namespace engine {

using paint::Vertex;

CanvasImages::NineSliceLines CanvasImages::CutAxis(
    float full, float low, float high, float trimmedLow, float trimmedHigh, float target, float borderScale, bool sliced) {
    NineSliceLines cuts;
    if (!sliced || low + high <= 0) {
        const float stretch = full > 0 ? target / full : 0;
        cuts.source = {trimmedLow, trimmedLow, trimmedHigh, trimmedHigh};
        for (int i = 0; i < 4; ++i) cuts.target[size_t(i)] = cuts.source[size_t(i)] * stretch;
        return cuts;
    }
    const float borders = (low + high) * borderScale;
    const float scale = borders > target ? borderScale * target / borders : borderScale;  // borders that are too large for the area shrink
    const float middle = full - low - high, room = target - (low + high) * scale;
    const auto map = [&](float s) {
        if (s <= low) return s * scale;
        if (s >= full - high) return target - (full - s) * scale;
        return low * scale + (middle > 0 ? (s - low) / middle * room : 0);
    };
    cuts.source = {trimmedLow, std::clamp(low, trimmedLow, trimmedHigh), std::clamp(full - high, trimmedLow, trimmedHigh), trimmedHigh};
    for (int i = 0; i < 4; ++i) cuts.target[size_t(i)] = map(cuts.source[size_t(i)]);
    return cuts;
}

// The area that a unit square takes on the screen. One that is squeezed in one direction counts as a full square: a page that
// unfolds needs its pictures in their final size.
static float ScreenAreaOfUnit(const Matrix& m) { return m.Determinant() == 0 ? 0 : LargestScale(m) * LargestScale(m); }

CanvasImages::Source CanvasImages::Find(const Sprite& sprite, bool grey, float shrink) {
    const float scale = std::abs(shrink) / (sprite.pixelsPerUnit * sprite.pixelsPerUnit);
    const int halvings = scale > 0.2f || scale <= 0 ? 0 : scale > 0.05f ? 1 : 2;
    const TextureSheets::Picture* const picture = _pictures.Get(sprite, halvings, grey || _brush.state.grey);
    if (!picture) return {};
    return {picture->texture, picture->u0, picture->v0, (picture->u1 - picture->u0) / sprite.trimmed.w,
        (picture->v1 - picture->v0) / sprite.trimmed.h, 1 / sprite.pixelsPerUnit, picture->shape.get()};
}

// Adds the sprite in its own size, with one pixel more on each side: that transparent border keeps turned edges smooth.
void CanvasImages::AddWholeSprite(const Sprite& sprite, const Matrix& toPixels, SDL_Color color) {
    const Source s = Find(sprite, false, ScreenAreaOfUnit(toPixels));
    const Rect& t = sprite.trimmed;
    _brush.Add(s.texture,
        _brush.Place(toPixels, t.Grown(s.unit),
            {s.u - s.unit * s.uPerUnit, s.v - s.unit * s.vPerUnit, s.u + (t.w + s.unit) * s.uPerUnit, s.v + (t.h + s.unit) * s.vPerUnit},
            color),
        s.shape);
}

void CanvasImages::AddImage(const Sprite& sprite, const Rect& area, const ImageStyle& style) {
    if (area.IsEmpty() || sprite.size.x <= 0 || sprite.size.y <= 0) return;
    const bool isStretched = !style.sliced || !sprite.IsSliced();
    const float shrink = ScreenAreaOfUnit(_brush.state.matrix) *
                         (isStretched ? area.w * area.h / (sprite.size.x * sprite.size.y) : style.borderScale * style.borderScale);
    const Source s = Find(sprite, style.grey, shrink);
    if (!s.texture) return;
    const SDL_Color color = _brush.Mix(style.color);
    Matrix m = _brush.state.matrix * Matrix::Move(area.Low());
    if (style.flip == Flip::Horizontal || style.flip == Flip::Both) m = m * Matrix{-1, 0, 0, 1, area.w, 0};
    if (style.flip == Flip::Vertical || style.flip == Flip::Both) m = m * Matrix{1, 0, 0, -1, 0, area.h};
    const Rect& t = sprite.trimmed;
    const bool sliced = style.sliced && sprite.IsSliced() && style.fill != FillMethod::Radial;

    if (style.fill == FillMethod::None && !sliced) {
        const Vec2 stretch = {area.w / sprite.size.x, area.h / sprite.size.y};
        const Vec2 border = stretch * s.unit;
        const Rect place = {
            t.x * stretch.x - border.x, t.y * stretch.y - border.y, t.w * stretch.x + 2 * border.x, t.h * stretch.y + 2 * border.y};
        const float u = s.unit * s.uPerUnit, v = s.unit * s.vPerUnit;
        return _brush.Add(
            s.texture, _brush.Place(m, place, {s.u - u, s.v - v, s.u + t.w * s.uPerUnit + u, s.v + t.h * s.vPerUnit + v}, color), s.shape);
    }

    const NineSliceLines x = CutAxis(sprite.size.x, sprite.left, sprite.right, t.x, t.Right(), area.w, style.borderScale, sliced);
    const NineSliceLines y = CutAxis(sprite.size.y, sprite.bottom, sprite.top, t.y, t.Top(), area.h, style.borderScale, sliced);
    if (style.fill == FillMethod::Radial) return AddRadial(s, t, m, area.Size(), x, y, color, style);

    Rect shown = {0, 0, area.w, area.h};
    const float amount = std::clamp(style.amount, 0.f, 1.f);
    if (style.fill == FillMethod::Horizontal) shown = {style.fromEnd ? area.w * (1 - amount) : 0, 0, area.w * amount, area.h};
    if (style.fill == FillMethod::Vertical) shown = {0, style.fromEnd ? area.h * (1 - amount) : 0, area.w, area.h * amount};
    for (size_t row = 0; row < 3; ++row) {
        for (size_t column = 0; column < 3; ++column) {
            const Rect cell = Rect::FromCorners({x.target[column], y.target[row]}, {x.target[column + 1], y.target[row + 1]});
            const Rect part = cell.Intersected(shown);
            if (part.IsEmpty()) continue;
            // A stretched middle keeps half a pixel away from the borders, or they would smear into it.
            const float awayX = sliced && column == 1 && cell.w > 1.5f * (x.source[2] - x.source[1]) ? s.unit / 2 : 0;
            const float awayY = sliced && row == 1 && cell.h > 1.5f * (y.source[2] - y.source[1]) ? s.unit / 2 : 0;
            const auto sourceX = [&](float at) {
                return Lerp(x.source[column] + awayX, x.source[column + 1] - awayX, (at - cell.x) / cell.w) - t.x;
            };
            const auto sourceY = [&](float at) {
                return t.Top() - Lerp(y.source[row] + awayY, y.source[row + 1] - awayY, (at - cell.y) / cell.h);
            };
            _brush.Add(s.texture,
                _brush.Place(m, part,
                    {s.u + sourceX(part.x) * s.uPerUnit, s.v + sourceY(part.Top()) * s.vPerUnit, s.u + sourceX(part.Right()) * s.uPerUnit,
                        s.v + sourceY(part.y) * s.vPerUnit},
                    color),
                s.shape);
        }
    }
}

// Adds the part of a picture that a clock's hand has passed: triangles around the middle, from style.startAngle on.
void CanvasImages::AddRadial(const Source& s, const Rect& trimmed, const Matrix& m, Vec2 size, const NineSliceLines& x,
    const NineSliceLines& y, SDL_Color color, const ImageStyle& style) {
    const float amount = std::clamp(style.amount, 0.f, 1.f);
    if (amount <= 0) return;
    const Rect r = Rect::FromCorners({x.target[0], y.target[0]}, {x.target[3], y.target[3]});
    const Vec2 middle = {std::clamp(size.x / 2, r.x, r.Right()), std::clamp(size.y / 2, r.y, r.Top())};
    const auto vertex = [&](Vec2 p) {
        const Vec2 at = m * p;
        return Vertex{
            at.x, at.y, color, s.u + (p.x - r.x) / r.w * trimmed.w * s.uPerUnit, s.v + (r.Top() - p.y) / r.h * trimmed.h * s.vPerUnit};
    };
    const auto rim = [&](float degrees) {
        const float a = degrees * 0.017453292519943295f;
        const Vec2 d = {std::cos(a), std::sin(a)};
        const float toX = d.x > 1e-6f ? (r.Right() - middle.x) / d.x : d.x < -1e-6f ? (r.x - middle.x) / d.x : 1e9f;
        const float toY = d.y > 1e-6f ? (r.Top() - middle.y) / d.y : d.y < -1e-6f ? (r.y - middle.y) / d.y : 1e9f;
        return middle + d * std::min(toX, toY);
    };
    // Degrees from style.startAngle to where the outline of the filled part turns: at both ends and at the picture's corners between them.
    std::array<float, 6> angles{};
    int count = 0;
    const float sweep = 360 * amount, sign = style.fromEnd ? 1.f : -1.f;
    angles[size_t(count++)] = 0;
    std::array<float, 4> corners{};
    const std::array<Vec2, 4> points = {r.Low(), Vec2{r.Right(), r.y}, r.High(), Vec2{r.x, r.Top()}};
    for (size_t i = 0; i < 4; ++i) {
        const Vec2 d = points[i] - middle;
        float turn = (std::atan2(d.y, d.x) * 57.29577951308232f - style.startAngle) * sign;
        turn -= 360 * std::floor(turn / 360);
        corners[i] = turn;
    }
    std::sort(corners.begin(), corners.end());
    for (const float turn : corners)
        if (turn > 0 && turn < sweep) angles[size_t(count++)] = turn;
    angles[size_t(count++)] = sweep;
    const Vertex center = vertex(middle);
    for (int i = 0; i + 1 < count; ++i) {
        const Vertex a = vertex(rim(style.startAngle + sign * angles[size_t(i)])),
                     b = vertex(rim(style.startAngle + sign * angles[size_t(i) + 1]));
        _brush.Add(s.texture, {center, a, b, b});
    }
}

void CanvasImages::AddStrip(const Sprite& sprite, const Rect& area, float shift, const Color& color) {
    const Source s = Find(sprite, false, ScreenAreaOfUnit(_brush.state.matrix));
    const Rect& t = sprite.trimmed;
    const SDL_Color paint = _brush.Mix(color);
    const float width = sprite.size.x;
    // Each tile leaves out half a pixel at the sprite's left and right edge, so that no gap shows between two tiles.
    const float half = s.unit / 2;
    const Uv uv{s.u + half * s.uPerUnit, s.v, s.u + (t.w - half) * s.uPerUnit, s.v + t.h * s.vPerUnit};
    for (float x = area.x - (shift - std::floor(shift / width) * width); x < area.Right(); x += width)
        _brush.Add(s.texture, _brush.Place(_brush.state.matrix, t.Moved({x, area.y}), uv, paint), s.shape);
}

Rect CanvasImages::CoveredArea(const Sprite& s, const Rect& area) {
    const NineSliceLines x = CutAxis(s.size.x, s.left, s.right, s.trimmed.x, s.trimmed.Right(), area.w, 1, s.IsSliced());
    const NineSliceLines y = CutAxis(s.size.y, s.bottom, s.top, s.trimmed.y, s.trimmed.Top(), area.h, 1, s.IsSliced());
    return Rect::FromCorners({x.target[0], y.target[0]}, {x.target[3], y.target[3]}).Moved(area.Low());
}

}  // namespace engine
