#include "engine/draw/batches.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace engine::paint {

constexpr size_t kSearchedBatches = 24;  // batches: how far back a quad looks for one that it may join

bool Batch::Overlaps(const Box& box) const {
    return bounds.Overlaps(box) && std::any_of(boxes.begin(), boxes.end(), [&](const Box& one) { return one.Overlaps(box); });
}

float Batch::FilledShare(size_t quad) const {
    const Vertex* const q = &vertices[quad * 4];
    const float twice = (q[2].x - q[0].x) * (q[3].y - q[1].y) - (q[3].x - q[1].x) * (q[2].y - q[0].y);
    return std::min(1.f, std::abs(twice) / 2 / std::max(1.f, boxes[quad].Area()));
}

// The colour that a vertex gets between two rows of a picture.
static SDL_Color ColorBetweenRows(const Vertex& vertex, const Shape::Row& from, const Shape::Row& to) {
    const float share = to.v > from.v ? (vertex.v - from.v) / (to.v - from.v) : 0;
    const auto tint = [&](uint8_t value, size_t c) { return ColorByte(float(value) / 255 * Lerp(from.color[c], to.color[c], share)); };
    return {tint(vertex.color.r, 0), tint(vertex.color.g, 1), tint(vertex.color.b, 2), tint(vertex.color.a, 3)};
}

// The parts of an upright quad in which anything of its picture shows, as far as they lie in a box. They meet on whole pixels.
template <class See>
static void EachVisiblePart(const Corners& q, const Shape& shape, const Box& box, const Batches::Options& how, See&& see) {
    if (!shape.hasGaps || q[0].u == q[1].u || q[0].v == q[3].v || !how.IsLarge(box)) return see(box);
    const auto x = [&](float u) { return q[0].x + (u - q[0].u) / (q[1].u - q[0].u) * (q[1].x - q[0].x); };
    const auto y = [&](size_t band) {
        const float v = Lerp(shape.top, shape.bottom, float(band) / float(Shape::kBands));
        return std::round(q[0].y + (v - q[0].v) / (q[3].v - q[0].v) * (q[3].y - q[0].y));
    };
    const float slack = how.windowArea / 2000;  // pixels: painting so many costs as much as another quad
    const bool isFlipped = (q[0].x > q[1].x) != (q[0].u > q[1].u);
    Box last;
    for (size_t i = 0; i < Shape::kBands; ++i) {
        if (shape.from[i] >= shape.to[i]) continue;
        Box band = box;
        const float first = shape.from[i] <= shape.left ? isFlipped ? box.right : box.left : x(shape.from[i]),
                    end = shape.to[i] >= shape.right ? isFlipped ? box.left : box.right : x(shape.to[i]);
        band.left = std::max(box.left, std::floor(std::min(first, end)));
        band.right = std::min(box.right, std::ceil(std::max(first, end)));
        const float from = y(i), to = y(i + 1);
        const bool isUpward = from > to;
        if (i > 0) (isUpward ? band.bottom : band.top) = std::clamp(from, box.top, box.bottom);
        if (i + 1 < Shape::kBands) (isUpward ? band.top : band.bottom) = std::clamp(to, box.top, box.bottom);
        if (band.Area() <= 0) continue;
        const Box both = last.United(band);
        const bool isNext = last.Area() > 0 && (last.bottom == band.top || last.top == band.bottom);
        if (isNext && both.Area() - last.Area() - band.Area() < slack) {
            last = both;
            continue;
        }
        if (last.Area() > 0) see(last);
        last = band;
    }
    if (last.Area() > 0) see(last);
}

void Batches::Add(SDL_Texture* texture, const Corners& q, const Shape* shape, const Options& how) {
    if (!texture) return;
    const Box bounds = Bounds(q);
    if (!how.clip.Overlaps(bounds)) return;
    if (!how.IsLarge(bounds)) shape = nullptr;
    if (!IsUpright(q)) return AddTurnedQuad(texture, q, shape, how);
    if (how.clip.Holds(bounds)) return AddUprightQuad(texture, q, bounds, shape, how);
    const Box cut = bounds.Intersected(how.clip);  // cut here, as quads with different clip rectangles could not share a batch
    AddUprightQuad(texture, Part(q, cut), cut, shape, how);
}

// Of a large picture with much empty room around its shape only the shape is painted, in bands that share their corners, so that no gaps
// show between them.
void Batches::AddTurnedQuad(SDL_Texture* texture, const Corners& q, const Shape* shape, const Options& how) {
    const auto add = [&](const Corners& part) {
        const Box bounds = Bounds(part);
        if (how.clip.Overlaps(bounds)) Append(texture, how.blend, part, bounds, how.clip.Holds(bounds) ? nullptr : &how.clip);
    };
    const Vertex &low = q[0], &right = q[1], &up = q[3];
    const bool isWhole = how.cuts && shape && shape->hasGaps && std::min(low.u, right.u) < shape->left &&
                         std::max(low.u, right.u) > shape->right && std::min(low.v, up.v) < shape->top &&
                         std::max(low.v, up.v) > shape->bottom;
    if (!isWhole) return add(q);
    const auto at = [&](float u, float v) {
        const float x = (u - low.u) / (right.u - low.u), y = (v - low.v) / (up.v - low.v);
        return Vertex{
            low.x + (right.x - low.x) * x + (up.x - low.x) * y, low.y + (right.y - low.y) * x + (up.y - low.y) * y, low.color, u, v};
    };
    // Returns the two ends of the edge between the bands i - 1 and i. The edge is long enough for both bands.
    const auto line = [&](size_t i) {
        const float v = i == 0               ? std::min(low.v, up.v)
                        : i == Shape::kBands ? std::max(low.v, up.v)
                                             : Lerp(shape->top, shape->bottom, float(i) / float(Shape::kBands));
        float from = shape->right, to = shape->left;
        for (size_t band = i > 0 ? i - 1 : 0; band < std::min(i + 1, Shape::kBands); ++band)
            if (shape->from[band] < shape->to[band]) from = std::min(from, shape->from[band]), to = std::max(to, shape->to[band]);
        return std::pair{
            at(from <= shape->left ? std::min(low.u, right.u) : from, v), at(to >= shape->right ? std::max(low.u, right.u) : to, v)};
    };
    for (size_t i = 0; i < Shape::kBands; ++i) {
        if (shape->from[i] >= shape->to[i]) continue;
        const auto above = line(i), below = line(i + 1);
        add({below.first, below.second, above.second, above.first});
    }
}

// Saves work on large pictures: an opaque part hides what lies below it and is painted without blending, a part of even colours needs no
// texture, and empty parts are left out.
void Batches::AddUprightQuad(SDL_Texture* texture, const Corners& q, const Box& bounds, const Shape* shape, const Options& how) {
    if (!shape || !how.IsLarge(bounds)) return Append(texture, how.blend, q, bounds);
    const auto addRest = [&](const Box& rest) {
        if (!how.cuts) return Append(texture, how.blend, q, bounds);
        EachVisiblePart(q, *shape, rest, how, [&](const Box& part) { Append(texture, how.blend, Part(q, part), part); });
    };
    const auto [u0, u1] = ClipToSpan(q[0].u, q[1].u, shape->u0, shape->u1);
    const auto [v0, v1] = ClipToSpan(q[0].v, q[3].v, shape->v0, shape->v1);
    const bool isOpaque = shape->isSolid && std::ranges::all_of(q, [](const Vertex& v) { return v.color.a == 255; });
    const bool isEven = shape->IsEven() && (shape->IsPlain() || std::ranges::all_of(q, [&](const Vertex& v) {
        return std::memcmp(&v.color, &q[0].color, sizeof v.color) == 0;
    }));
    if (u1 <= u0 || v1 <= v0 || !how.covers || (!isOpaque && !isEven)) return addRest(bounds);
    const Box part = Bounds(Part(q, u0, u1, v0, v1));
    const Box inner{std::ceil(part.left), std::ceil(part.top), std::floor(part.right), std::floor(part.bottom)};  // whole pixels
    if (!how.IsLarge(inner)) return addRest(bounds);
    if (isOpaque) Hide(inner, how);
    // For a small part, cutting the quad up would save less than another batch costs.
    if (!how.cuts || inner.Area() < 0.02f * how.windowArea) return addRest(bounds);
    bounds.ForEachPartOutside(inner, addRest);
    const SDL_BlendMode blend = isOpaque ? SDL_BLENDMODE_NONE : how.blend;
    if (!isEven) return Append(texture, blend, Part(q, inner), inner);
    const auto y = [&](float v) { return std::round(q[0].y + (v - q[0].v) / (q[3].v - q[0].v) * (q[3].y - q[0].y)); };
    const bool isUpward = (q[3].v - q[0].v) * (q[3].y - q[0].y) < 0;
    for (size_t row = 0; row + 1 < shape->rowCount; ++row) {
        Box band = inner;
        if (row > 0) (isUpward ? band.bottom : band.top) = std::clamp(y(shape->rows[row].v), inner.top, inner.bottom);
        if (row + 2 < shape->rowCount) (isUpward ? band.top : band.bottom) = std::clamp(y(shape->rows[row + 1].v), inner.top, inner.bottom);
        if (band.Area() <= 0) continue;
        Corners corners = Part(q, band);
        for (Vertex& v : corners) v.color = ColorBetweenRows(v, shape->rows[row], shape->rows[row + 1]);
        Append(nullptr, blend, corners, band);
    }
}

void Batches::Hide(const Box& area, const Options& how) {
    for (size_t i = 0; i < _usedCount; ++i) {
        Batch& batch = _batches[i];
        if (!batch.bounds.Overlaps(area)) continue;
        for (size_t k = 0; k < batch.boxes.size(); ++k) {
            const Box box = batch.boxes[k];
            if (!box.Overlaps(area)) continue;
            if (area.Holds(box)) {
                batch.boxes[k] = {};
                continue;
            }
            if (!how.cuts || !how.IsLarge(box.Intersected(area))) continue;
            Corners whole;
            std::copy_n(batch.vertices.begin() + std::ptrdiff_t(k * 4), 4, whole.begin());
            if (!IsUpright(whole)) continue;
            size_t parts = 0;
            box.ForEachPartOutside(area, [&](const Box& rest) {
                const Corners part = Part(whole, rest);
                const auto corners = batch.vertices.begin() + std::ptrdiff_t((k + parts) * 4);
                if (parts == 0) {
                    std::ranges::copy(part, corners);
                    batch.boxes[k] = rest;
                } else {
                    batch.vertices.insert(corners, part.begin(), part.end());
                    batch.boxes.insert(batch.boxes.begin() + std::ptrdiff_t(k + parts), rest);
                }
                ++parts;
            });
            k += parts - 1;
        }
    }
}

// Empties the list. The batches keep their memory for the next frames; in time each of them would have grown as large as the largest, so
// now and then all of it is given back.
void Batches::Clear() {
    constexpr int kFrames = 256;
    if (++_clearCalls % kFrames == 0) _batches.clear();
    _usedCount = _closedCount = 0;
}

void Batches::Append(SDL_Texture* texture, SDL_BlendMode blend, const Corners& q, const Box& bounds, const Box* clip) {
    ++_quadCount;
    const size_t oldest = std::max(_closedCount, _usedCount > kSearchedBatches ? _usedCount - kSearchedBatches : 0);
    for (size_t i = _usedCount; i-- > oldest;) {
        Batch& batch = _batches[i];
        if (batch.texture == texture && batch.blend == blend && batch.isClipped == (clip != nullptr) && (!clip || batch.clip == *clip)) {
            batch.vertices.insert(batch.vertices.end(), q.begin(), q.end());
            batch.boxes.push_back(bounds);
            batch.bounds = batch.bounds.United(bounds);
            return;
        }
        if (batch.Overlaps(bounds)) break;
    }
    if (_usedCount == _batches.size()) _batches.emplace_back();
    Batch& batch = _batches[_usedCount++];
    batch.texture = texture;
    batch.blend = blend;
    batch.isClipped = clip != nullptr;
    batch.clip = clip ? *clip : Box{};
    batch.bounds = bounds;
    batch.vertices.assign(q.begin(), q.end());
    batch.boxes.assign(1, bounds);
}

}  // namespace engine::paint
