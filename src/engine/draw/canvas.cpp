#include "engine/draw/canvas.h"

#include "engine/draw/glyphs.h"
#include "engine/draw/part_shower.h"
#include "engine/draw/pictures.h"
#include "engine/draw/thrift.h"

#include <SDL.h>
#include <array>
#include <atomic>
#include <cstring>
#include <fmt/format.h>
#include <map>
#include <png.h>
#include <utility>

namespace engine {
namespace {

constexpr int BatchesToSearch = 24;  // how far back a quad may join an earlier batch

struct Vertex {
    float x = 0, y = 0;  // pixels, down from the top
    SDL_Color color{};
    float u = 0, v = 0;
};
// Lower left, lower right, upper right, upper left.
using Corners = std::array<Vertex, 4>;

struct Box {
    float left = 0, top = 0, right = 0, bottom = 0;  // pixels

    bool Overlaps(const Box& o) const { return left < o.right && o.left < right && top < o.bottom && o.top < bottom; }
    bool Holds(const Box& o) const { return left <= o.left && top <= o.top && right >= o.right && bottom >= o.bottom; }
    float Area() const { return std::max(0.f, right - left) * std::max(0.f, bottom - top); }
    Box Common(const Box& o) const {
        return {std::max(left, o.left), std::max(top, o.top), std::min(right, o.right), std::min(bottom, o.bottom)};
    }
    Box With(const Box& o) const {
        return {std::min(left, o.left), std::min(top, o.top), std::max(right, o.right), std::max(bottom, o.bottom)};
    }
    bool operator==(const Box&) const = default;
};

// Quads that go to the graphics card in one call.
struct Batch {
    SDL_Texture* texture = nullptr;  // none: plain colours
    SDL_BlendMode blend = SDL_BLENDMODE_NONE;
    bool isClipped = false;
    Box clip, bounds;
    std::vector<Vertex> vertices;
    std::vector<Box> boxes;  // around each of them; empty when something hides it

    // What overlaps one of them must lie above.
    bool IsUnder(const Box& box) const {
        return bounds.Overlaps(box) && std::any_of(boxes.begin(), boxes.end(), [&](const Box& one) { return one.Overlaps(box); });
    }
};

// What is painted on it stays, so that in the next frame only what has changed is painted.
struct Surface {
    SDL_Texture* texture = nullptr;
    std::vector<Batch> batches;  // what belongs on it, from back to front
    size_t used = 0;
    std::vector<uint64_t> painted, wanted;  // for each tile a sum of all that lies there, and of what should
    uint64_t summed = 0;                    // when, in milliseconds

    // Of one that is shown on others: where they need it, and what of that isn't on it yet.
    std::vector<bool> seen;  // tiles
    std::vector<Box> missing;

    // Layers that don't touch each other share one.
    bool isForLayers = false;
    std::vector<Box> places;

    void Forget() { painted.clear(); }
    void Destroy() {
        if (texture) SDL_DestroyTexture(texture);
        texture = nullptr;
        Forget();
    }
};

struct State {
    Matrix matrix;  // to pixels
    Color tint;
    Box clip;
    bool glow = false, grey = false;
};

struct Uv {
    float u0 = 0, v0 = 0, u1 = 0, v1 = 0;
};

// How much longer a line gets at most. A page that unfolds wants its pictures and letters as it will show them.
float MostScale(const Matrix& m) { return std::sqrt(std::max(m.a * m.a + m.b * m.b, m.c * m.c + m.d * m.d)); }

uint8_t Byte(float value) { return uint8_t(std::clamp(value, 0.f, 1.f) * 255 + 0.5f); }

Vertex Mix(const Vertex& a, const Vertex& b, float t) {
    const auto mix = [t](uint8_t from, uint8_t to) { return uint8_t(float(from) + (float(to) - float(from)) * t + 0.5f); };
    return {Lerp(a.x, b.x, t), Lerp(a.y, b.y, t),
        {mix(a.color.r, b.color.r), mix(a.color.g, b.color.g), mix(a.color.b, b.color.b), mix(a.color.a, b.color.a)}, Lerp(a.u, b.u, t),
        Lerp(a.v, b.v, t)};
}

bool IsUpright(const Corners& q) { return q[0].x == q[3].x && q[1].x == q[2].x && q[0].y == q[1].y && q[2].y == q[3].y; }

Box Bounds(const Corners& q) {
    Box bounds{q[0].x, q[0].y, q[0].x, q[0].y};
    for (size_t i = 1; i < 4; ++i) {
        bounds.left = std::min(bounds.left, q[i].x);
        bounds.right = std::max(bounds.right, q[i].x);
        bounds.top = std::min(bounds.top, q[i].y);
        bounds.bottom = std::max(bounds.bottom, q[i].y);
    }
    return bounds;
}

// Which share of the way between two values lies between two others.
std::pair<float, float> Share(float from, float to, float low, float high) {
    if (from == to) return {0.f, from >= low && from <= high ? 1.f : 0.f};
    const float a = (low - from) / (to - from), b = (high - from) / (to - from);
    return {std::clamp(std::min(a, b), 0.f, 1.f), std::clamp(std::max(a, b), 0.f, 1.f)};
}

// The part of a quad between two shares of its width and of its height.
Corners Part(const Corners& q, float fromX, float toX, float fromY, float toY) {
    const auto at = [&](float x, float y) { return Mix(Mix(q[0], q[1], x), Mix(q[3], q[2], x), y); };
    return {at(fromX, fromY), at(toX, fromY), at(toX, toY), at(fromX, toY)};
}

// What of an upright quad lies in a box.
Corners Part(const Corners& q, const Box& box) {
    const auto [x0, x1] = Share(q[0].x, q[1].x, box.left, box.right);
    const auto [y0, y1] = Share(q[0].y, q[3].y, box.top, box.bottom);
    return Part(q, x0, x1, y0, y1);
}

// What of a box lies around another one.
template <class See>
void Around(const Box& box, const Box& hole, See&& see) {
    const Box parts[] = {{box.left, box.top, box.right, hole.top}, {box.left, hole.bottom, box.right, box.bottom},
        {box.left, std::max(box.top, hole.top), hole.left, std::min(box.bottom, hole.bottom)},
        {hole.right, std::max(box.top, hole.top), box.right, std::min(box.bottom, hole.bottom)}};
    for (const Box& part : parts)
        if (part.right > part.left && part.bottom > part.top) see(part);
}

// Where lines across a nine-slice lie, in the sprite and in the area it fills.
struct Cuts {
    std::array<float, 4> source{}, target{};
};

Cuts CutAxis(float full, float low, float high, float trimmedLow, float trimmedHigh, float target, float borderScale, bool sliced) {
    Cuts cuts;
    if (!sliced || low + high <= 0) {
        const float stretch = full > 0 ? target / full : 0;
        cuts.source = {trimmedLow, trimmedLow, trimmedHigh, trimmedHigh};
        for (int i = 0; i < 4; ++i) cuts.target[size_t(i)] = cuts.source[size_t(i)] * stretch;
        return cuts;
    }
    const float borders = (low + high) * borderScale;
    const float scale = borders > target ? borderScale * target / borders : borderScale;  // too small for its borders: they shrink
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

}  // namespace

struct Canvas::Data final : Thrift {
    Window& window;
    const Fonts& fonts;
    SDL_Renderer* renderer;
    bool simple = false;  // the renderer knows none but the plain blend modes
    SDL_BlendMode cover = SDL_BLENDMODE_BLEND, keepInside = SDL_BLENDMODE_BLEND, keepOutside = SDL_BLENDMODE_BLEND;
    Sheets sheets;
    bool patient = false;    // offscreen a frame waits for its pictures, unless a benchmark lives it as a window does
    bool paintsAll = false;  // also what is hidden: to see whether the picture is the same
    Pictures pictures;
    GlyphCache glyphs;
    void (*finish)() = nullptr;  // waits until the graphics card has nothing left to do
    Surface frame;               // what the display shows
    bool isBegun = false;        // some of it has been painted before all of it was known
    Surface* on = &frame;        // where what comes next belongs
    SDL_Texture* target = nullptr;
    int deviceLosses = 0;

    Fit fit;
    State state;
    std::vector<State> saved;
    SDL_BlendMode blend = SDL_BLENDMODE_BLEND;

    std::vector<int> indices;

    static constexpr int kTile = 64;
    int columns = 0, rows = 0;
    std::vector<Box> changes;
    std::vector<float> changed;
    Stats stats, lastStats;
    double screens = 0, lastScreens = 0;

    struct Layer {
        Surface* before = nullptr;
        Rect area;
        Color color;
        Matrix matrix;
        const Sprite* shape = nullptr;
        bool inverted = false;
    };
    std::vector<Layer> layers;
    // One within another lies on a later surface.
    using LayerSurfaces = std::vector<std::unique_ptr<Surface>>;
    LayerSurfaces frameLayers, keptLayers;

    // Scenery mostly rests below what moves over it: there it is painted once, and taken from here while only that moves.
    struct Rest {
        size_t batches = 0;  // all before that one
        Box area;
        size_t changes = 0;  // parts of the window in which only something above it has moved
    };
    std::vector<Rest> rests;
    Surface still;
    struct Ground {
        uint64_t sum = 0;    // of all that rests in a tile
        uint16_t rest = 0;   // up to which of `rests`, counted from 1
        uint8_t frames = 0;  // for how many it has been the same
        uint8_t before = 0;  // and how many it was before it last changed

        // What changes in every frame is painted with all that lies above it. What rests now and then is painted there at once.
        bool IsStill() const { return rest > 0 && (frames > 0 || before > 0); }
    };
    std::vector<Ground> grounds, groundsNow;  // tiles
    std::vector<uint8_t> stillTiles;
    std::vector<Box> restChanges;

    // Parts that move all the time can do so in every other frame. One that hangs together is painted as a whole or not at all, so that
    // nothing tears.
    static constexpr double kDear = 0.5;  // screens
    static constexpr uint8_t kLong = 30;  // frames
    bool hasCard = true;
    size_t mayWait = 0;  // batches
    bool hasWaited = false;
    double dear = 0;                           // what such a frame costs
    std::vector<uint64_t> wantedBefore;        // tiles
    std::vector<uint64_t> above, aboveBefore;  // what lies there over all that may wait
    std::vector<uint8_t> moving, waits;        // for about how many frames, and whether they do
    std::vector<uint32_t> together;

    // What is kept is only painted where somebody sees it, and when he does.
    Surface kept;
    int64_t keptWhat = 0;
    bool isKeeping = false;
    Color background;
    std::atomic<bool> isKeptLost = false;

    PartShower shower;
    bool isFrameInWindow = false;           // it keeps what was painted: no texture has to, from which all would be copied each time
    std::atomic<int> uncertain = kSettled;  // frames: something lay over the window, or it has another size
    static constexpr int kSettled = 3;      // as long as the driver takes to follow

    Data(Window& w, const Fonts& f, bool isSimple)
        : window(w),
          fonts(f),
          renderer(w.Renderer()),
          simple(isSimple),
          sheets(renderer, isSimple),
          patient(w.IsOffscreen() && !SDL_GetHintBoolean("LAMPFOLK_HURRIES", SDL_FALSE)),
          paintsAll(simple || SDL_GetHintBoolean("LAMPFOLK_PAINTS_ALL", SDL_FALSE)),
          pictures(sheets, patient),
          glyphs(sheets, f),
          shower(renderer),
          isFrameInWindow(shower.CanShow() && !w.IsOffscreen() && !paintsAll) {
        SDL_AddEventWatch(&HearOfLoss, this);
        if (simple) return;
        const auto compose = [](SDL_BlendFactor source, SDL_BlendFactor below) {
            return SDL_ComposeCustomBlendMode(source, below, SDL_BLENDOPERATION_ADD, source, below, SDL_BLENDOPERATION_ADD);
        };
        cover = blend = compose(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA);
        keepInside = compose(SDL_BLENDFACTOR_ZERO, SDL_BLENDFACTOR_SRC_ALPHA);
        keepOutside = compose(SDL_BLENDFACTOR_ZERO, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA);
    }
    ~Data() {
        SDL_DelEventWatch(&HearOfLoss, this);
        EachSurface([](Surface& surface) { surface.Destroy(); });
    }

    template <class See>
    void EachSurface(See&& see) {
        for (Surface* const surface : {&frame, &kept, &still}) see(*surface);
        for (LayerSurfaces* const surfaces : {&frameLayers, &keptLayers})
            for (const auto& surface : *surfaces) see(*surface);
    }

    SDL_Color Paint(const Color& color) const {
        Color c = color * state.tint;
        if (state.grey) c.r = c.g = c.b = c.r * 0.21f + c.g * 0.72f + c.b * 0.07f;
        const float a = std::clamp(c.a, 0.f, 1.f);
        const float strength = simple ? 1 : a;
        return {Byte(c.r * strength), Byte(c.g * strength), Byte(c.b * strength), state.glow && !simple ? uint8_t(0) : Byte(a)};
    }
    SDL_BlendMode CurrentBlend() const { return simple && state.glow ? SDL_BLENDMODE_ADD : blend; }

    // ---- Batches

    // `shape` is that of the picture in the texture, if it is known.
    void Add(SDL_Texture* texture, const Corners& q, const Shape* shape = nullptr) {
        if (!texture) return;
        const Box bounds = Bounds(q);
        const Box& clip = state.clip;
        if (!clip.Overlaps(bounds)) return;
        if (paintsAll || !IsLarge(bounds) || blend == keepInside) shape = nullptr;  // where nothing is, nothing may stay
        if (!IsUpright(q)) return AddTurned(texture, q, shape);
        if (clip.Holds(bounds)) return AddUpright(texture, q, bounds, shape);
        const Box cut = bounds.Common(clip);  // cutting the quad itself keeps lists in one batch
        AddUpright(texture, Part(q, cut), cut, shape);
    }

    // Of a large one that leaves much of itself free only what shows: pieces that share their corners, so that they leave no gaps.
    void AddTurned(SDL_Texture* texture, const Corners& q, const Shape* shape) {
        const auto add = [&](const Corners& part) {
            const Box bounds = Bounds(part);
            if (state.clip.Overlaps(bounds)) Append(texture, CurrentBlend(), part, bounds, !state.clip.Holds(bounds));
        };
        const Vertex &low = q[0], &right = q[1], &up = q[3];
        const bool isWhole = shape && shape->hasGaps && std::min(low.u, right.u) < shape->left && std::max(low.u, right.u) > shape->right &&
                             std::min(low.v, up.v) < shape->top && std::max(low.v, up.v) > shape->bottom;
        if (!isWhole) return add(q);
        const auto at = [&](float u, float v) {
            const float x = (u - low.u) / (right.u - low.u), y = (v - low.v) / (up.v - low.v);
            return Vertex{
                low.x + (right.x - low.x) * x + (up.x - low.x) * y, low.y + (right.y - low.y) * x + (up.y - low.y) * y, low.color, u, v};
        };
        // Both ends of the line between two bands.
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

    // Of a large one the part through which nothing shines hides what lies below it and needs no mixing with it, one whose colours run evenly
    // needs no texture, and where nothing is nothing is painted.
    void AddUpright(SDL_Texture* texture, const Corners& q, const Box& bounds, const Shape* shape) {
        const SDL_BlendMode mode = CurrentBlend();
        if (!shape || !IsLarge(bounds)) return Append(texture, mode, q, bounds, false);
        const auto addRest = [&](const Box& rest) {
            EachShown(q, *shape, rest, [&](const Box& part) { Append(texture, mode, Part(q, part), part, false); });
        };
        const auto [u0, u1] = Share(q[0].u, q[1].u, shape->u0, shape->u1);
        const auto [v0, v1] = Share(q[0].v, q[3].v, shape->v0, shape->v1);
        const bool isOpaque = shape->isSolid && std::ranges::all_of(q, [](const Vertex& v) { return v.color.a == 255; });
        const bool isEven = shape->IsEven() && (shape->IsPlain() || std::ranges::all_of(q, [&](const Vertex& v) {
            return std::memcmp(&v.color, &q[0].color, sizeof v.color) == 0;
        }));
        if (u1 <= u0 || v1 <= v0 || mode != cover || state.glow || (!isOpaque && !isEven)) return addRest(bounds);
        const Box part = Bounds(Part(q, u0, u1, v0, v1));
        const Box inner{std::ceil(part.left), std::ceil(part.top), std::floor(part.right), std::floor(part.bottom)};  // whole pixels
        if (!IsLarge(inner)) return addRest(bounds);
        if (isOpaque) Hide(inner);
        if (inner.Area() < 0.02f * Everything().Area()) return addRest(bounds);  // another batch costs as much
        Around(bounds, inner, addRest);
        const SDL_BlendMode covers = isOpaque ? SDL_BLENDMODE_NONE : mode;
        if (!isEven) return Append(texture, covers, Part(q, inner), inner, false);
        const auto y = [&](float v) { return std::round(q[0].y + (v - q[0].v) / (q[3].v - q[0].v) * (q[3].y - q[0].y)); };
        const bool isUpward = (q[3].v - q[0].v) * (q[3].y - q[0].y) < 0;
        for (size_t row = 0; row + 1 < shape->rowCount; ++row) {
            Box band = inner;
            if (row > 0) (isUpward ? band.bottom : band.top) = std::clamp(y(shape->rows[row].v), inner.top, inner.bottom);
            if (row + 2 < shape->rowCount)
                (isUpward ? band.top : band.bottom) = std::clamp(y(shape->rows[row + 1].v), inner.top, inner.bottom);
            if (band.Area() <= 0) continue;
            Corners corners = Part(q, band);
            for (Vertex& v : corners) v.color = Tinted(v, shape->rows[row], shape->rows[row + 1]);
            Append(nullptr, covers, corners, band, false);
        }
    }

    // The colour that a vertex gets between two rows of a picture.
    static SDL_Color Tinted(const Vertex& vertex, const Shape::Row& from, const Shape::Row& to) {
        const float share = to.v > from.v ? (vertex.v - from.v) / (to.v - from.v) : 0;
        const auto tint = [&](uint8_t value, size_t c) { return Byte(float(value) / 255 * Lerp(from.color[c], to.color[c], share)); };
        return {tint(vertex.color.r, 0), tint(vertex.color.g, 1), tint(vertex.color.b, 2), tint(vertex.color.a, 3)};
    }

    // The parts of an upright quad in which anything of its picture shows, as far as they lie in a box. They meet on whole pixels.
    template <class See>
    void EachShown(const Corners& q, const Shape& shape, const Box& box, See&& see) const {
        if (!shape.hasGaps || q[0].u == q[1].u || q[0].v == q[3].v || !IsLarge(box)) return see(box);
        const auto x = [&](float u) { return q[0].x + (u - q[0].u) / (q[1].u - q[0].u) * (q[1].x - q[0].x); };
        const auto y = [&](size_t band) {
            const float v = Lerp(shape.top, shape.bottom, float(band) / float(Shape::kBands));
            return std::round(q[0].y + (v - q[0].v) / (q[3].v - q[0].v) * (q[3].y - q[0].y));
        };
        const float slack = Everything().Area() / 2000;  // another quad costs as much
        const bool isFlipped = q[0].x > q[1].x != q[0].u > q[1].u;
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
            const Box both = last.With(band);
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

    bool IsLarge(const Box& box) const { return box.Area() > 0.01f * float(fit.width) * float(fit.height); }

    // What lies there so far is not painted: something covers it.
    void Hide(const Box& area) {
        for (size_t i = 0; i < on->used; ++i) {
            Batch& batch = on->batches[i];
            if (!batch.bounds.Overlaps(area)) continue;
            for (size_t k = 0; k < batch.boxes.size(); ++k) {
                const Box box = batch.boxes[k];
                if (!box.Overlaps(area)) continue;
                if (area.Holds(box)) {
                    batch.boxes[k] = {};
                    continue;
                }
                if (!IsLarge(box.Common(area))) continue;
                Corners whole;
                std::copy_n(batch.vertices.begin() + std::ptrdiff_t(k * 4), 4, whole.begin());
                if (!IsUpright(whole)) continue;
                size_t parts = 0;
                Around(box, area, [&](const Box& rest) {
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

    void Append(SDL_Texture* texture, SDL_BlendMode mode, const Corners& q, const Box& bounds, bool isClipped) {
        ++stats.quads;
        std::vector<Batch>& batches = on->batches;
        size_t& used = on->used;
        const size_t rested = on != &frame ? 0 : std::max(mayWait, rests.empty() ? 0 : rests.back().batches);
        const size_t oldest = std::max(rested, used > BatchesToSearch ? used - BatchesToSearch : 0);
        for (size_t i = used; i-- > oldest;) {
            Batch& batch = batches[i];
            if (batch.texture == texture && batch.blend == mode && batch.isClipped == isClipped &&
                (!isClipped || batch.clip == state.clip)) {
                batch.vertices.insert(batch.vertices.end(), q.begin(), q.end());
                batch.boxes.push_back(bounds);
                batch.bounds = batch.bounds.With(bounds);
                return;
            }
            if (batch.IsUnder(bounds)) break;
        }
        if (used == batches.size()) batches.emplace_back();
        Batch& batch = batches[used++];
        batch.texture = texture;
        batch.blend = mode;
        batch.isClipped = isClipped;
        batch.clip = state.clip;
        batch.bounds = bounds;
        batch.vertices.assign(q.begin(), q.end());
        batch.boxes.assign(1, bounds);
    }

    // Paints what of a batch shows in a part of the target.
    void Draw(const Batch& batch, const Box& part) {
        const Box clip = batch.isClipped ? batch.clip.Common(part) : part;
        indices.clear();
        float area = 0;
        for (size_t k = 0; k < batch.boxes.size(); ++k) {
            const float seen = batch.boxes[k].Common(clip).Area();
            if (seen <= 0) continue;
            area += seen * Filled(batch, k);
            for (const int corner : {0, 1, 2, 0, 2, 3}) indices.push_back(int(k) * 4 + corner);
        }
        if (indices.empty()) return;
        ++stats.batches;
        const bool covers = batch.blend == SDL_BLENDMODE_NONE;  // as measured with Mesa's llvmpipe
        Count(area, batch.texture ? covers ? 0.45f : 1 : covers ? 0.15f : 0.4f);
        if (clip == Everything()) {
            SDL_RenderSetClipRect(renderer, nullptr);
        } else {
            const int left = int(std::floor(clip.left + 0.5f)), top = int(std::floor(clip.top + 0.5f));
            const SDL_Rect cut{left, top, int(std::floor(clip.right + 0.5f)) - left, int(std::floor(clip.bottom + 0.5f)) - top};
            SDL_RenderSetClipRect(renderer, &cut);
        }
        if (batch.texture) SDL_SetTextureBlendMode(batch.texture, batch.blend);
        else SDL_SetRenderDrawBlendMode(renderer, batch.blend);
        const Vertex* const v = batch.vertices.data();
        SDL_RenderGeometryRaw(renderer, batch.texture, &v->x, sizeof(Vertex), &v->color, sizeof(Vertex), &v->u, sizeof(Vertex),
            int(batch.vertices.size()), indices.data(), int(indices.size()), sizeof(int));
    }

    // How much of the box around it a quad takes: a turned or a slanting one leaves corners free.
    static float Filled(const Batch& batch, size_t number) {
        const Vertex* const q = &batch.vertices[number * 4];
        const float twice = (q[2].x - q[0].x) * (q[3].y - q[1].y) - (q[3].x - q[1].x) * (q[2].y - q[0].y);
        return std::min(1.f, std::abs(twice) / 2 / std::max(1.f, batch.boxes[number].Area()));
    }

    void Count(float area, float weight) { screens += double(area / Everything().Area() * weight); }

    // What has come so far is painted before all of the frame is known.
    void Flush() {
        if (isBegun && frame.used == 0) return;
        sheets.Upload();
        rests.clear();
        changes.assign(1, Everything());
        SumSources(frameLayers);
        PaintSources(frame, frame.used, changes);
        SetTarget(frame.texture);
        if (!std::exchange(isBegun, true)) Clear(background);
        frame.Forget();  // it cannot be compared
        for (size_t i = 0; i < frame.used; ++i) Draw(frame.batches[i], Everything());
        frame.used = 0;
    }

    // The end of a frame. Where it looks as in the last one, that one stays.
    void Finish() {
        if (isBegun || paintsAll) return Flush();
        sheets.Upload();
        SumSources(frameLayers);
        SumTiles(frame);
        FindWaiting();
        const auto hasChanged = [this](size_t tile) {
            return !waits[tile] && (frame.painted.empty() || frame.painted[tile] != frame.wanted[tile]);
        };
        FindChanges(
            changes, [&](size_t tile) { return hasChanged(tile) && (rests.empty() || !grounds[tile].IsStill()); },
            [this](size_t tile) { return !waits[tile]; });
        size_t first = changes.size();  // of those above something that rests
        for (size_t rest = 1; rest <= rests.size(); ++rest) {
            const auto isOnIt = [&](size_t tile) { return !waits[tile] && grounds[tile].rest == rest && grounds[tile].IsStill(); };
            FindChanges(
                restChanges, [&](size_t tile) { return isOnIt(tile) && hasChanged(tile); }, isOnIt);
            changes.insert(changes.end(), restChanges.begin(), restChanges.end());
            rests[rest - 1].changes = restChanges.size();
        }
        PaintSources(frame, frame.used, changes);
        SetTarget(frame.texture);
        Paint(frame, frame.used, std::span(changes).first(first));
        for (const Rest& rest : rests) {
            PaintAbove(rest, std::span(changes).subspan(first, rest.changes));
            first += rest.changes;
        }
        for (size_t tile = 0; hasWaited && tile < waits.size(); ++tile)
            if (waits[tile]) frame.wanted[tile] = frame.painted[tile];
        frame.painted.swap(frame.wanted);
        isBegun = true;
        frame.used = 0;
        if (!hasWaited) dear = std::max(screens, dear * 0.9);
    }

    void FindWaiting() {
        const size_t count = frame.wanted.size();
        const bool isFirst = wantedBefore.size() != count;
        if (isFirst) moving.assign(count, 0);
        for (size_t tile = 0; tile < count && !isFirst; ++tile)  // what moves with the world's ticks stands still in some frames
            moving[tile] = uint8_t(std::clamp(moving[tile] + (frame.wanted[tile] != wantedBefore[tile] ? 1 : -2), 0, 2 * kLong));
        wantedBefore = frame.wanted;
        waits.assign(count, false);
        const bool isTime = mayWait > 0 && !hasCard && !patient && !hasWaited && dear > kDear && aboveBefore.size() == count;
        aboveBefore.swap(above);
        hasWaited = false;
        if (!isTime || frame.painted.empty()) return;
        enum : uint8_t { No, Yes, Unknown };
        for (size_t tile = 0; tile < count; ++tile)
            if (frame.painted[tile] != frame.wanted[tile]) waits[tile] = Unknown;
        const auto see = [this](size_t tile) {
            if (waits[tile] == Unknown) waits[tile] = No, together.push_back(uint32_t(tile));
        };
        for (size_t start = 0; start < count; ++start) {
            together.clear();
            see(start);
            size_t lively = 0, held = 0;
            for (size_t i = 0; i < together.size(); ++i) {
                const size_t tile = together[i], x = tile % size_t(columns);
                lively += moving[tile] >= kLong;
                held += above[tile] != aboveBefore[tile];
                if (x > 0) see(tile - 1);
                if (x + 1 < size_t(columns)) see(tile + 1);
                if (tile >= size_t(columns)) see(tile - size_t(columns));
                if (tile + size_t(columns) < count) see(tile + size_t(columns));
            }
            if (lively * 2 <= together.size() || held * 4 > together.size()) continue;
            hasWaited = true;
            for (const uint32_t tile : together) waits[tile] = Yes;
        }
    }

    void PaintAbove(const Rest& rest, std::span<const Box> parts) {
        if (parts.empty()) return;
        if (!still.texture && (still.texture = MakeTarget())) SDL_SetTextureBlendMode(still.texture, SDL_BLENDMODE_NONE);
        still.summed = SDL_GetTicks64();
        enum : uint8_t { Elsewhere, Painted, Missing };
        stillTiles.assign(grounds.size(), Elsewhere);
        for (const Box& part : parts)
            EachTile(part, [this](size_t tile) { stillTiles[tile] = still.painted[tile] == grounds[tile].sum ? Painted : Missing; });
        FindChanges(
            restChanges, [this](size_t tile) { return stillTiles[tile] == Missing; },
            [this](size_t tile) { return stillTiles[tile] != Elsewhere; });
        if (!restChanges.empty()) {
            SetTarget(still.texture);
            Paint(frame, rest.batches, restChanges);
            SetTarget(frame.texture);
            for (const Box& part : restChanges) EachTile(part, [this](size_t tile) { still.painted[tile] = grounds[tile].sum; });
        }
        for (const Box& part : parts) {
            const SDL_Rect area = Pixels(part);
            SDL_RenderSetClipRect(renderer, nullptr);
            SDL_RenderCopy(renderer, still.texture, &area, &area);
            Count(part.Area(), 0.15f);
            for (size_t i = rest.batches; i < frame.used; ++i) Draw(frame.batches[i], part);
        }
    }

    bool KeepsFrame() const { return frame.texture || isFrameInWindow; }

    // Brings the finished frame to the display.
    void Show() {
        if (isFrameInWindow) {
            Box all;
            for (const Box& part : changes) all = all.Area() > 0 ? all.With(part) : part;
            if (uncertain <= 0) {
                if (all.Area() > 0) shower.Show(Pixels(all));  // in one piece: each takes an answer from the display
                return;
            }
            --uncertain;
            frame.Forget();
        }
        if (frame.texture) {
            SDL_SetTextureBlendMode(frame.texture, SDL_BLENDMODE_NONE);
            SDL_RenderCopy(renderer, frame.texture, nullptr, nullptr);
            Count(Everything().Area(), 0.3f);
        }
        SDL_RenderPresent(renderer);
    }

    static SDL_Rect Pixels(const Box& part) {
        return {int(part.left), int(part.top), int(part.right - part.left), int(part.bottom - part.top)};
    }

    // The first so many batches of a surface, on the present target.
    void Paint(const Surface& surface, size_t count, std::span<const Box> parts) {
        const Color color = surface.isForLayers ? Color{0, 0, 0, 0} : background;
        for (const Box& part : parts) {
            const SDL_Rect area = Pixels(part);
            SDL_RenderSetClipRect(renderer, nullptr);
            SDL_SetRenderDrawBlendMode(renderer, SDL_BLENDMODE_NONE);
            SDL_SetRenderDrawColor(renderer, Byte(color.r), Byte(color.g), Byte(color.b), Byte(color.a));
            SDL_RenderFillRect(renderer, &area);
            Count(part.Area(), 0.15f);
            for (size_t i = 0; i < count; ++i) Draw(surface.batches[i], part);
        }
    }

    template <class See>
    void EachTile(const Box& box, See&& see) const {
        const auto last = [](float end, int count) {
            const int pixel = int(end) - (end == float(int(end)));
            return std::min(pixel / kTile, count - 1);
        };
        const int right = last(box.right, columns), bottom = last(box.bottom, rows);
        for (int y = std::max(0, int(box.top) / kTile); y <= bottom; ++y)
            for (int x = std::max(0, int(box.left) / kTile); x <= right; ++x) see(size_t(y) * size_t(columns) + size_t(x));
    }

    // For each tile a sum of all that is painted there, in its order.
    void SumTiles(Surface& surface) {
        const auto mix = [](uint64_t sum, uint64_t more) {
            sum = (sum ^ more) * 0x9E3779B97F4A7C15u;
            return sum ^ sum >> 32;
        };
        const auto sumOf = [&](uint64_t sum, const void* data, size_t bytes) {
            for (size_t at = 0; at < bytes; at += 4) {
                uint32_t part = 0;
                std::memcpy(&part, static_cast<const char*>(data) + at, 4);
                sum = mix(sum, part);
            }
            return sum;
        };
        // Where a picture lay that nobody has seen for so long, another one may lie now.
        if (const uint64_t now = SDL_GetTicks64(); double(now - std::exchange(surface.summed, now)) >= Sheets::kKeptInNeed * 1000)
            surface.Forget();
        std::vector<uint64_t>& tiles = surface.wanted;
        tiles.assign(size_t(columns) * size_t(rows), sumOf(1, &background, sizeof background));
        const uint64_t empty = tiles.front();
        const bool hasRests = &surface == &frame && !rests.empty();
        if (hasRests) groundsNow.assign(tiles.size(), {});
        const size_t waiting = &surface == &frame && mayWait > 0 ? mayWait : SIZE_MAX;
        if (&surface == &frame) above.assign(tiles.size(), 0);
        size_t rest = 0;
        for (size_t i = 0; i <= surface.used; ++i) {
            for (; hasRests && rest < rests.size() && rests[rest].batches == i; ++rest)
                EachTile(rests[rest].area, [&](size_t tile) {
                    if (tiles[tile] != empty) groundsNow[tile] = {tiles[tile], uint16_t(rest + 1)};
                });
            if (i == surface.used) break;
            const Batch& batch = surface.batches[i];
            const Surface* const source = ShownBy(batch);
            uint64_t start = mix(uint64_t(batch.blend), uint64_t(batch.texture));
            const Box clip = batch.isClipped ? batch.clip : Everything();
            start = sumOf(start, &clip, sizeof clip);
            for (size_t k = 0; k < batch.boxes.size(); ++k) {
                const Box box = batch.boxes[k].Common(clip);
                if (box.Area() <= 0) continue;
                const uint64_t sum = sumOf(start, &batch.vertices[k * 4], 4 * sizeof(Vertex));
                EachTile(box, [&](size_t tile) {
                    const uint64_t seen = source ? mix(sum, source->wanted[tile]) : sum;
                    tiles[tile] = mix(tiles[tile], seen);
                    if (i >= waiting) above[tile] = mix(above[tile], seen);
                });
            }
        }
        if (hasRests) FollowGrounds();
    }

    void FollowGrounds() {
        if (frame.painted.empty() || grounds.size() != groundsNow.size() || still.painted.size() != groundsNow.size())
            grounds.assign(groundsNow.size(), {}), still.painted.assign(groundsNow.size(), 0);
        for (size_t tile = 0; tile < groundsNow.size(); ++tile) {
            const Ground& before = grounds[tile];
            Ground& now = groundsNow[tile];
            const bool isSame = now.rest > 0 && now.sum == before.sum;
            now.frames = isSame ? uint8_t(std::min(before.frames + 1, 100)) : uint8_t(0);
            now.before = isSame ? before.before : before.frames;
            if (still.painted[tile] != now.sum) still.painted[tile] = 0;  // where its pictures lay others may lie when it comes back
        }
        grounds.swap(groundsNow);
    }

    // A few rectangles around all tiles that are not as they were, and around none that may not be painted with them.
    template <class HasChanged>
    void FindChanges(std::vector<Box>& parts, HasChanged&& hasChanged) {
        FindChanges(parts, hasChanged, nullptr);
    }
    template <class HasChanged, class MayChange>
    void FindChanges(std::vector<Box>& parts, HasChanged&& hasChanged, MayChange&& mayChange) {
        constexpr bool mayAll = std::is_null_pointer_v<std::remove_cvref_t<MayChange>>;
        parts.clear();
        changed.clear();  // how much of each part has
        for (int y = 0; y < rows; ++y) {
            const size_t above = parts.size();
            for (int x = 0; x < columns; ++x) {
                if (!hasChanged(size_t(y) * size_t(columns) + size_t(x))) continue;
                constexpr int bridged = 2;  // tiles
                const int left = x;
                int right = x + 1;
                for (; x + 1 < columns && x < right + bridged; ++x) {
                    if constexpr (!mayAll)
                        if (!mayChange(size_t(y) * size_t(columns) + size_t(x + 1))) break;
                    if (hasChanged(size_t(y) * size_t(columns) + size_t(x + 1))) right = x + 2;
                }
                const Box run =
                    Box{float(left * kTile), float(y * kTile), float(right * kTile), float((y + 1) * kTile)}.Common(Everything());
                const auto same = std::find_if(parts.begin(), parts.begin() + std::ptrdiff_t(above),
                    [&](const Box& part) { return part.left == run.left && part.right == run.right && part.bottom == run.top; });
                if (same == parts.begin() + std::ptrdiff_t(above)) {
                    parts.push_back(run);
                    changed.push_back(run.Area());
                } else {
                    *same = same->With(run);
                    changed[size_t(same - parts.begin())] += run.Area();
                }
            }
        }
        // Painting a little too much costs less than another round.
        const float slack = Everything().Area() / 150;
        while (parts.size() > 1) {
            size_t one = 0, other = 0;
            float least = slack;
            for (size_t i = 0; i < parts.size(); ++i)
                for (size_t k = i + 1; k < parts.size(); ++k) {
                    const Box around = parts[i].With(parts[k]);
                    const float both = around.Area(), more = both - parts[i].Area() - parts[k].Area();
                    if (more >= least || (more > 0 && both - changed[i] - changed[k] >= slack)) continue;
                    if constexpr (!mayAll) {
                        bool may = true;
                        EachTile(around, [&](size_t tile) { may = may && mayChange(tile); });
                        if (!may) continue;
                    }
                    least = more, one = i, other = k;
                }
            if (one == other) break;
            parts[one] = parts[one].With(parts[other]);
            changed[one] += changed[other];
            parts.erase(parts.begin() + std::ptrdiff_t(other));
            changed.erase(changed.begin() + std::ptrdiff_t(other));
        }
    }

    // What else is painted for a batch that shows another surface: each pixel of it where it lies there.
    Surface* ShownBy(const Batch& batch) {
        if (!batch.texture) return nullptr;
        if (batch.texture == kept.texture) return &kept;
        for (const LayerSurfaces* const surfaces : {&frameLayers, &keptLayers})
            for (const auto& surface : *surfaces)
                if (batch.texture == surface->texture) return surface.get();
        return nullptr;
    }

    // Before what shows them is summed.
    void SumSources(const LayerSurfaces& surfaces) {
        for (size_t i = surfaces.size(); i-- > 0;)
            if (!surfaces[i]->places.empty()) SumSource(*surfaces[i]);
    }
    void SumSource(Surface& surface) {
        SumTiles(surface);
        surface.painted.resize(surface.wanted.size());
        for (size_t i = 0; i < surface.wanted.size(); ++i)
            if (surface.painted[i] != surface.wanted[i]) surface.painted[i] = 0;
    }

    // What other surfaces have to show in some parts of one, and isn't on them yet.
    void PaintSources(const Surface& surface, size_t count, std::span<const Box> parts) {
        const auto paint = [&](Surface& source) {
            if (!source.texture || &source == &surface) return;
            source.seen.assign(source.wanted.size(), false);
            bool isSeen = false;
            for (size_t i = 0; i < count; ++i) {
                const Batch& batch = surface.batches[i];
                for (size_t k = 0; batch.texture == source.texture && k < batch.boxes.size(); ++k)
                    for (const Box& part : parts)
                        if (const Box seen = batch.boxes[k].Common(part); seen.Area() > 0)
                            EachTile(seen, [&](size_t tile) { isSeen = source.seen[tile] = true; });
            }
            if (!isSeen) return;
            FindChanges(source.missing, [&](size_t tile) { return source.seen[tile] && source.painted[tile] != source.wanted[tile]; });
            if (source.missing.empty()) return;
            PaintSources(source, source.used, source.missing);
            SetTarget(source.texture);
            Paint(source, source.used, source.missing);
            for (const Box& part : source.missing) EachTile(part, [&](size_t tile) { source.painted[tile] = source.wanted[tile]; });
        };
        paint(kept);
        for (LayerSurfaces* const surfaces : {&frameLayers, &keptLayers})
            for (const auto& source : *surfaces) paint(*source);
    }

    void SetTarget(SDL_Texture* texture) {
        target = texture;
        SDL_SetRenderTarget(renderer, texture);
        SDL_RenderSetClipRect(renderer, nullptr);
    }

    Box Everything() const { return {0, 0, float(fit.width), float(fit.height)}; }

    void Clear(const Color& color) {
        SDL_SetRenderDrawColor(renderer, Byte(color.r), Byte(color.g), Byte(color.b), Byte(color.a));
        SDL_RenderClear(renderer);
    }

    // ---- Quads

    Corners Place(const Matrix& m, const Rect& r, const Uv& uv, SDL_Color color) const {
        const Vec2 p = m * r.Low(), right = {m.a * r.w, m.b * r.w}, up = {m.c * r.h, m.d * r.h};
        return {Vertex{p.x, p.y, color, uv.u0, uv.v1}, Vertex{p.x + right.x, p.y + right.y, color, uv.u1, uv.v1},
            Vertex{p.x + right.x + up.x, p.y + right.y + up.y, color, uv.u1, uv.v0}, Vertex{p.x + up.x, p.y + up.y, color, uv.u0, uv.v0}};
    }

    // Where a sprite's pixels lie in a texture: `u` and `v` are for one unit, counted from the trimmed part's upper left.
    struct Source {
        SDL_Texture* texture = nullptr;
        float u = 0, v = 0, perUnitU = 0, perUnitV = 0, unit = 1;  // unit: units for a pixel
        const Shape* shape = nullptr;
    };

    // The area of a unit square on the screen, before anything folds it.
    static float Shrink(const Matrix& m) { return m.Determinant() == 0 ? 0 : MostScale(m) * MostScale(m); }
    // `shrink` is the area that a unit square will take on the screen.
    Source Find(const Sprite& sprite, bool grey, float shrink) {
        const float scale = std::abs(shrink) / (sprite.pixelsPerUnit * sprite.pixelsPerUnit);
        const int halvings = scale > 0.2f || scale <= 0 ? 0 : scale > 0.05f ? 1 : 2;
        const Sheets::Picture* const picture = pictures.Get(sprite, halvings, grey || state.grey);
        if (!picture) return {};
        return {picture->texture, picture->u0, picture->v0, (picture->u1 - picture->u0) / sprite.trimmed.w,
            (picture->v1 - picture->v0) / sprite.trimmed.h, 1 / sprite.pixelsPerUnit, picture->shape.get()};
    }

    // A whole sprite in its own size with its lower left at the placement's origin. One more pixel on each side takes in the
    // transparent border, which keeps turned edges smooth.
    void AddWhole(const Sprite& sprite, const Matrix& toPixels, SDL_Color color) {
        const Source s = Find(sprite, false, Shrink(toPixels));
        const Rect& t = sprite.trimmed;
        Add(s.texture,
            Place(toPixels, t.Grown(s.unit),
                {s.u - s.unit * s.perUnitU, s.v - s.unit * s.perUnitV, s.u + (t.w + s.unit) * s.perUnitU,
                    s.v + (t.h + s.unit) * s.perUnitV},
                color),
            s.shape);
    }

    void AddImage(const Sprite& sprite, const Rect& area, const ImageStyle& style) {
        if (area.IsEmpty() || sprite.size.x <= 0 || sprite.size.y <= 0) return;
        const bool isStretched = !style.sliced || !sprite.IsSliced();
        const float shrink = Shrink(state.matrix) *
                             (isStretched ? area.w * area.h / (sprite.size.x * sprite.size.y) : style.borderScale * style.borderScale);
        const Source s = Find(sprite, style.grey, shrink);
        if (!s.texture) return;
        const SDL_Color color = Paint(style.color);
        Matrix m = state.matrix * Matrix::Move(area.Low());
        if (style.flip == Flip::Horizontal || style.flip == Flip::Both) m = m * Matrix{-1, 0, 0, 1, area.w, 0};
        if (style.flip == Flip::Vertical || style.flip == Flip::Both) m = m * Matrix{1, 0, 0, -1, 0, area.h};
        const Rect& t = sprite.trimmed;
        const bool sliced = style.sliced && sprite.IsSliced() && style.fill != FillMethod::Radial;

        if (style.fill == FillMethod::None && !sliced) {
            const Vec2 stretch = {area.w / sprite.size.x, area.h / sprite.size.y};
            const Vec2 border = stretch * s.unit;
            const Rect place = {
                t.x * stretch.x - border.x, t.y * stretch.y - border.y, t.w * stretch.x + 2 * border.x, t.h * stretch.y + 2 * border.y};
            const float u = s.unit * s.perUnitU, v = s.unit * s.perUnitV;
            return Add(
                s.texture, Place(m, place, {s.u - u, s.v - v, s.u + t.w * s.perUnitU + u, s.v + t.h * s.perUnitV + v}, color), s.shape);
        }

        const Cuts x = CutAxis(sprite.size.x, sprite.left, sprite.right, t.x, t.Right(), area.w, style.borderScale, sliced);
        const Cuts y = CutAxis(sprite.size.y, sprite.bottom, sprite.top, t.y, t.Top(), area.h, style.borderScale, sliced);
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
                Add(s.texture,
                    Place(m, part,
                        {s.u + sourceX(part.x) * s.perUnitU, s.v + sourceY(part.Top()) * s.perUnitV,
                            s.u + sourceX(part.Right()) * s.perUnitU, s.v + sourceY(part.y) * s.perUnitV},
                        color),
                    s.shape);
            }
        }
    }

    // A fan around the middle, from the start angle on.
    void AddRadial(const Source& s, const Rect& trimmed, const Matrix& m, Vec2 size, const Cuts& x, const Cuts& y, SDL_Color color,
        const ImageStyle& style) {
        const float amount = std::clamp(style.amount, 0.f, 1.f);
        if (amount <= 0) return;
        const Rect r = Rect::FromCorners({x.target[0], y.target[0]}, {x.target[3], y.target[3]});
        const Vec2 middle = {std::clamp(size.x / 2, r.x, r.Right()), std::clamp(size.y / 2, r.y, r.Top())};
        const auto vertex = [&](Vec2 p) {
            const Vec2 at = m * p;
            return Vertex{
                at.x, at.y, color, s.u + (p.x - r.x) / r.w * trimmed.w * s.perUnitU, s.v + (r.Top() - p.y) / r.h * trimmed.h * s.perUnitV};
        };
        const auto rim = [&](float degrees) {
            const float a = degrees * 0.017453292519943295f;
            const Vec2 d = {std::cos(a), std::sin(a)};
            const float toX = d.x > 1e-6f ? (r.Right() - middle.x) / d.x : d.x < -1e-6f ? (r.x - middle.x) / d.x : 1e9f;
            const float toY = d.y > 1e-6f ? (r.Top() - middle.y) / d.y : d.y < -1e-6f ? (r.y - middle.y) / d.y : 1e9f;
            return middle + d * std::min(toX, toY);
        };
        // The rim's points: both ends and the corners between them.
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
            Add(s.texture, {center, a, b, b});
        }
    }

    // ---- Texts

    // Letters keep the size they were made in while a text grows or shrinks, and become sharp when it stands. A page that opens needs
    // hundreds of them: in a window it gets them text by text over a few frames, and 0 is for a text that has to wait.
    float LetterScale(const TextLayout::Data& text, float wanted) {
        const bool stands = text.lastScale == wanted;
        text.lastScale = wanted;
        if (text.drawnScale != wanted && glyphs.IsTired() && !patient) {
            ++Pictures::Missing();
            if (text.drawnScale <= 0) ++Pictures::Holes();
            return std::max(text.drawnScale, 0.f);
        }
        if (stands || text.drawnScale <= 0) return text.drawnScale = wanted;
        const float ratio = wanted / text.drawnScale;
        if (ratio < 0.6f || ratio > 1.3f) text.drawnScale = fit.scale * std::exp2(std::round(std::log2(wanted / fit.scale)));
        return text.drawnScale;
    }

    void AddText(const TextLayout::Data& text, Vec2 position) {
        const Matrix m = state.matrix * Matrix::Move(position);
        const float wanted = MostScale(m);
        if (text.glyphs.empty() || wanted <= 0.001f) return;
        const float scale = LetterScale(text, wanted);
        if (scale <= 0) return;
        const TextStyle& style = text.style;

        // A text that stands upright and still lies on whole pixels.
        Vec2 snap;
        const bool isStill = text.lastOrigin == m.Origin();
        text.lastOrigin = m.Origin();
        if (isStill && m.IsUpright() && scale == wanted) {
            const float baseline = text.glyphs.front().baseline * m.d + m.y;
            snap.y = std::round(baseline) - baseline;
        }
        const float outline = style.outline * text.factor;
        if (style.shadowColor.a > 0) {
            const SDL_Color color = Paint(style.shadowColor);
            const Vec2 by = style.shadow * text.factor;
            if (outline > 0) AddLetters(text, m * Matrix::Move(by), snap, scale, outline, &color);
            AddLetters(text, m * Matrix::Move(by), snap, scale, 0, &color);
        }
        if (outline > 0) {
            const SDL_Color color = Paint(style.outlineColor);
            AddLetters(text, m, snap, scale, outline, &color);
        }
        AddLetters(text, m, snap, scale, 0, nullptr);
    }

    void AddLetters(const TextLayout::Data& text, const Matrix& m, Vec2 snap, float scale, float outline, const SDL_Color* color) {
        int lastLook = -1;
        SDL_Color paint{};
        const float unit = 1 / scale;
        const auto isInk = [&](size_t i, int line) {
            return i < text.glyphs.size() && !text.glyphs[i].isSpace && !text.glyphs[i].isNewLine && text.glyphs[i].line == line;
        };
        for (size_t i = 0; i < text.glyphs.size(); ++i) {
            const TextLayout::Data::Glyph& glyph = text.glyphs[i];
            if (glyph.isSpace || glyph.isNewLine || glyph.line < 0) continue;
            const TextLayout::Data::Look& look = text.looks[size_t(glyph.look)];
            if (glyph.look != lastLook) {
                lastLook = glyph.look;
                paint = color ? *color : Paint(look.color);
            }
            if (look.sprite) {
                if (!color) AddPicture(*look.sprite, m, glyph, look.size, text.factor, look.color.a);
                continue;
            }
            const GlyphImage& image = glyphs.Get(glyph.face, glyph.index, look.bold, look.size * text.factor * scale, outline * scale);
            if (!image.picture) continue;
            const float x = glyph.x + glyph.dx * text.factor, y = glyph.baseline + glyph.dy * text.factor;
            const Rect place = {x + image.left * unit, y + (image.top - image.height) * unit, image.width * unit, image.height * unit};
            const Sheets::Picture& picture = *image.picture;
            Corners corners = Place(m, place, {picture.u0, picture.v0, picture.u1, picture.v1}, paint);
            for (Vertex& corner : corners) corner.x += snap.x, corner.y += snap.y;
            if (outline > 0 && paint.a < 255) {  // the ink of two letters of a fading text must not lie doubled between them
                const float from = isInk(i - 1, glyph.line) ? glyph.x : place.x,
                            to = isInk(i + 1, glyph.line) ? glyph.x + glyph.advance * text.factor : place.Right();
                corners =
                    Part(corners, std::clamp((from - place.x) / place.w, 0.f, 1.f), std::clamp((to - place.x) / place.w, 0.f, 1.f), 0, 1);
            }
            Add(picture.texture, corners);
        }
    }

    void AddPicture(const Sprite& sprite, const Matrix& m, const TextLayout::Data::Glyph& glyph, float size, float factor, float alpha) {
        const float stretch = glyph.advance * factor / std::max(1.f, sprite.size.x);
        const float height = sprite.size.y * stretch, middle = glyph.baseline + size * factor * fonts.Get().capHeight / 2;
        AddWhole(sprite, m * Matrix{stretch, 0, 0, stretch, glyph.x, middle - height / 2}, Paint({1, 1, 1, alpha}));
    }

    // ---- Thrift

    void BeginKept(int64_t what) override {
        if (!kept.texture || isKeeping) return;  // then it is painted as everything else is
        Empty(frame, frameLayers);               // it will cover that
        rests.clear();
        mayWait = 0;
        Empty(kept, keptLayers);
        isKeeping = true;
        keptWhat = what;
        on = &kept;
    }

    void EndKept() override {
        if (!isKeeping) return;
        SumSources(keptLayers);
        SumSource(kept);
        isKeeping = false;
        on = &frame;
        ShowKept(keptWhat);
    }

    bool IsKeptOld() const { return SDL_GetTicks64() - kept.summed > 5000; }  // its pictures may have left

    bool ShowKept(int64_t what) override {
        if (isKeeping || keptWhat != what || IsKeptOld()) return false;
        const Box all = Everything();
        constexpr SDL_Color white{255, 255, 255, 255};
        Hide(all);
        Append(kept.texture, SDL_BLENDMODE_NONE,
            {Vertex{0, all.bottom, white, 0, 1}, Vertex{all.right, all.bottom, white, 1, 1}, Vertex{all.right, 0, white, 1, 0},
                Vertex{0, 0, white, 0, 0}},
            all, false);
        return true;
    }

    void Rests() override {
        if (KeepsFrame() && on == &frame && !isBegun && !paintsAll && frame.used > 0) rests.push_back({frame.used, state.clip, 0});
    }

    void MayWait() override {
        if (on == &frame) mayWait = frame.used;
    }
    bool HasCard() const override { return hasCard; }

    double Screens() const override { return lastScreens; }

    // Some graphics cards forget what was painted when the window changes, and only that.
    static int HearOfLoss(void* data, SDL_Event* event) {
        if (event->type == SDL_RENDER_TARGETS_RESET) static_cast<Data*>(data)->isKeptLost = true;
        if (event->type == SDL_WINDOWEVENT && event->window.event < SDL_WINDOWEVENT_ENTER) static_cast<Data*>(data)->uncertain = kSettled;
        return 0;
    }

    // ---- Frames

    void ForgetTextures() {
        sheets.Forget();
        EachSurface([](Surface& surface) { surface.texture = nullptr, surface.Forget(); });
    }

    SDL_Texture* MakeTarget() const {
        SDL_Texture* const texture = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_TARGET, fit.width, fit.height);
        if (texture) SDL_SetTextureScaleMode(texture, SDL_ScaleModeNearest);
        return texture;
    }

    static void Empty(Surface& surface, const LayerSurfaces& layers) {
        surface.used = 0;
        for (const auto& layer : layers) layer->used = 0, layer->places.clear();
    }

    // While one page fades over another they need more room than ever after; below a page that dims all, nothing rests by itself.
    void LetGoOfIdle() {
        constexpr uint64_t kIdle = 500, kStillIdle = 5000;  // milliseconds
        if (still.texture && SDL_GetTicks64() - still.summed > kStillIdle) still.Destroy();
        for (size_t i = 1; i < frameLayers.size(); ++i)
            if (SDL_GetTicks64() - frameLayers[i]->summed > kIdle) frameLayers[i]->Destroy();
        for (const auto& surface : keptLayers)
            if (IsKeptOld()) surface->Destroy();
    }

    // Where a layer finds room, behind the surface on which it is shown.
    Surface* FindRoom(const Box& place) {
        LayerSurfaces& surfaces = isKeeping ? keptLayers : frameLayers;
        size_t number = 0;
        for (size_t i = 0; i < surfaces.size(); ++i)
            if (surfaces[i].get() == on) number = i + 1;
        const auto isTaken = [&](const Surface& s) {
            return std::ranges::any_of(s.places, [&](const Box& o) { return o.Overlaps(place); });
        };
        while (number < surfaces.size() && isTaken(*surfaces[number])) ++number;
        if (number == surfaces.size()) surfaces.emplace_back(std::make_unique<Surface>())->isForLayers = true;
        Surface& surface = *surfaces[number];
        if (!surface.texture) surface.texture = MakeTarget();
        if (!surface.texture) return nullptr;
        surface.places.push_back(place);
        return &surface;
    }

    bool Read(const SDL_Rect& area, uint8_t* rgba) {
        SDL_Texture* const before = target;
        if (!target && frame.texture) SetTarget(frame.texture);
        const bool isRead = SDL_RenderReadPixels(renderer, &area, SDL_PIXELFORMAT_RGBA32, rgba, area.w * 4) == 0;
        if (before != target) SetTarget(before);
        return isRead;
    }
};

static std::map<const Canvas*, Thrift*> s_thrifts;
Thrift& Thrift::Of(const Canvas& canvas) { return *s_thrifts.at(&canvas); }

Canvas::Canvas(Window& window, Fonts& fonts) {
    SDL_RendererInfo info{};
    SDL_GetRendererInfo(window.Renderer(), &info);
    _data = std::make_unique<Data>(window, fonts, (info.flags & SDL_RENDERER_SOFTWARE) != 0);
    _data->fit = window.GetFit();
    s_thrifts[this] = _data.get();
    // A window waits for its picture by itself. Where nobody does, the renderer would keep the memory of dozens of frames.
    if (!std::string_view(info.name).starts_with("opengl")) return;
    if (window.IsOffscreen()) _data->finish = reinterpret_cast<void (*)()>(SDL_GL_GetProcAddress("glFinish"));
    for (const std::string_view none : {"llvmpipe", "softpipe", "SwiftShader"})
        if (GraphicsCard().find(none) != std::string_view::npos) _data->hasCard = false;
}
Canvas::~Canvas() { s_thrifts.erase(this); }

void Canvas::Begin(const Color& background) {
    Data& d = *_data;
    if (d.deviceLosses != d.window.DeviceLosses()) {
        d.deviceLosses = d.window.DeviceLosses();
        d.ForgetTextures();
    }
    const Fit fit = d.window.GetFit(), before = std::exchange(d.fit, fit);
    if (fit.width != before.width || fit.height != before.height) d.EachSurface([](Surface& surface) { surface.Destroy(); });
    d.on = &d.frame;
    d.isKeeping = false;
    if (!d.simple) d.FindRoom({});  // every page fades in: that takes its memory now, not when the first one opens
    d.LetGoOfIdle();
    d.Empty(d.frame, d.frameLayers);
    if (d.isKeptLost.exchange(false) || !d.kept.texture || !d.KeepsFrame()) {
        d.keptWhat = 0;
        d.EachSurface([](Surface& surface) { surface.Forget(); });
    }
    d.columns = (fit.width + Data::kTile - 1) / Data::kTile;
    d.rows = (fit.height + Data::kTile - 1) / Data::kTile;
    if (!d.KeepsFrame() && (d.window.IsOffscreen() || !d.paintsAll)) d.frame.texture = d.MakeTarget();
    if (!d.kept.texture && !d.paintsAll) d.kept.texture = d.MakeTarget();
    d.glyphs.Tidy();
    d.sheets.Tidy(double(SDL_GetTicks64()) / 1000);
    d.pictures.TakeRead();
    d.SetTarget(d.frame.texture);
    d.background = background.WithAlpha(1);
    d.isBegun = false;

    d.state = {};
    d.state.matrix = {fit.scale, 0, 0, -fit.scale, fit.left, fit.top + fit.designHeight * fit.scale};
    d.state.clip = {0, 0, float(fit.width), float(fit.height)};
    d.saved.clear();
    d.layers.clear();
    d.rests.clear();
    d.mayWait = 0;
    d.stats = {};
    d.screens = 0;
}

void Canvas::End() {
    Data& d = *_data;
    while (!d.layers.empty()) EndLayer();
    d.EndKept();
    if (d.KeepsFrame()) d.Finish();
    else d.Flush();
    d.SetTarget(nullptr);
    d.window.IsOffscreen() ? SDL_RenderPresent(d.renderer) : d.Show();
    if (d.finish) d.finish();
    d.stats.textures = d.sheets.Count();
    d.lastStats = d.stats;
    d.lastScreens = d.screens;
}

Vec2 Canvas::Size() const { return {DesignWidth, _data->fit.designHeight}; }
Rect Canvas::Everything() const { return _data->fit.Everything(); }
const Canvas::Stats& Canvas::GetStats() const { return _data->lastStats; }
std::vector<std::string> Canvas::TakeProblems() { return std::exchange(_data->pictures.Problems(), {}); }

void Canvas::Save() { _data->saved.push_back(_data->state); }

void Canvas::Restore() {
    if (_data->saved.empty()) return;
    _data->state = _data->saved.back();
    _data->saved.pop_back();
}

void Canvas::Transform(const Matrix& matrix) { _data->state.matrix = _data->state.matrix * matrix; }
void Canvas::Tint(const Color& color) { _data->state.tint = _data->state.tint * color; }
void Canvas::Glow(bool on) { _data->state.glow = on; }
void Canvas::Grey(bool on) { _data->state.grey = on; }

void Canvas::Clip(const Rect& area) {
    State& state = _data->state;
    const Rect pixels = state.matrix.Bounds(area);
    state.clip = {std::max(state.clip.left, pixels.x), std::max(state.clip.top, pixels.y), std::min(state.clip.right, pixels.Right()),
        std::min(state.clip.bottom, pixels.Top())};
}

Matrix Canvas::Current() const {
    const Fit& fit = _data->fit;
    return Matrix{fit.scale, 0, 0, -fit.scale, fit.left, fit.top + fit.designHeight * fit.scale}.Inverse() * _data->state.matrix;
}

bool Canvas::IsVisible(const Rect& area) const {
    const State& state = _data->state;
    const Rect r = state.matrix.Bounds(area);
    return state.tint.a > 0 && state.clip.Overlaps({r.x, r.y, r.Right(), r.Top()});
}

void Canvas::Draw(const Sprite* sprite, const Rect& area, const ImageStyle& style) {
    if (sprite && style.color.a * _data->state.tint.a > 0) _data->AddImage(*sprite, area, style);
}

void Canvas::Draw(const Sprite* sprite, Vec2 position, const Color& color) {
    if (sprite) _data->AddWhole(*sprite, _data->state.matrix * Matrix::Move(position - sprite->pivot), _data->Paint(color));
}

void Canvas::Draw(std::span<const Quad> quads) {
    Data& d = *_data;
    const bool glow = d.state.glow;
    for (const Quad& quad : quads) {
        if (!quad.sprite || quad.color.a <= 0) continue;
        d.state.glow = glow || quad.glow;
        d.AddWhole(*quad.sprite, d.state.matrix * quad.matrix * Matrix::Move(-quad.sprite->pivot), d.Paint(quad.color));
    }
    d.state.glow = glow;
}

void Canvas::Draw(const TextLayout& text, Vec2 position) {
    if (text.Get() && _data->state.tint.a > 0) _data->AddText(*text.Get(), position);
}

void Canvas::DrawStrip(const Sprite* sprite, const Rect& area, float shift, const Color& color) {
    if (!sprite || sprite->size.x <= 0 || area.IsEmpty()) return;
    Data& d = *_data;
    const State before = d.state;
    Clip(area);
    const Data::Source s = d.Find(*sprite, false, d.Shrink(d.state.matrix));
    const Rect& t = sprite->trimmed;
    const SDL_Color paint = d.Paint(color);
    const float width = sprite->size.x;
    // Half a pixel inside its edges, so that nothing of the border shows between two tiles.
    const float half = s.unit / 2;
    const Uv uv{s.u + half * s.perUnitU, s.v, s.u + (t.w - half) * s.perUnitU, s.v + t.h * s.perUnitV};
    for (float x = area.x - (shift - std::floor(shift / width) * width); x < area.Right(); x += width)
        d.Add(s.texture, d.Place(d.state.matrix, t.Moved({x, area.y}), uv, paint), s.shape);
    d.state = before;
}

void Canvas::FillRect(const Rect& area, const Color& color) { FillRect(area, color, color, color, color); }
void Canvas::FillRect(const Rect& area, const Color& lower, const Color& upper) { FillRect(area, lower, lower, upper, upper); }

void Canvas::FillRect(const Rect& area, const Color& lowerLeft, const Color& lowerRight, const Color& upperLeft, const Color& upperRight) {
    Data& d = *_data;
    const Sheets::Picture* const white = d.glyphs.White();
    if (!white) return;
    const float u = (white->u0 + white->u1) / 2, v = (white->v0 + white->v1) / 2;
    Corners corners = d.Place(d.state.matrix, area, {u, v, u, v}, d.Paint(lowerLeft));
    corners[1].color = d.Paint(lowerRight);
    corners[2].color = d.Paint(upperRight);
    corners[3].color = d.Paint(upperLeft);
    Shape shape;
    shape.u0 = shape.u1 = u, shape.v0 = shape.v1 = v;
    shape.isSolid = true, shape.rowCount = 2;
    d.Add(white->texture, corners, &shape);
}

void Canvas::BeginLayer(const Rect& area, const Color& color, const Sprite* shape, bool inverted) {
    Data& d = *_data;
    d.layers.push_back({d.on, area, d.state.tint * color, d.state.matrix, shape, inverted});
    Save();
    Clip(area);
    const Box& clip = d.state.clip;
    Surface* const surface =
        d.simple ? nullptr : d.FindRoom({std::floor(clip.left), std::floor(clip.top), std::ceil(clip.right), std::ceil(clip.bottom)});
    if (!surface) return Tint(color);  // still cut to its area, if not to its shape
    ++d.stats.layers;
    d.on = surface;
    d.state.tint = {};
    d.state.glow = false;
}

void Canvas::BeginFade(const Color& color) {
    const Matrix before = _data->state.matrix;
    const Box clip = _data->state.clip;
    _data->state.matrix = {};
    BeginLayer({clip.left, clip.top, std::max(0.f, clip.right - clip.left), std::max(0.f, clip.bottom - clip.top)}, color);
    _data->state.matrix = before;
    _data->saved.back().matrix = before;
}

void Canvas::EndLayer() {
    Data& d = *_data;
    if (d.layers.empty()) return;
    const Data::Layer layer = d.layers.back();
    d.layers.pop_back();
    SDL_Texture* const texture = d.on->texture;
    if (d.on == layer.before) return Restore();

    Rect shown = layer.area;
    if (layer.shape) {
        d.state.matrix = layer.matrix;
        d.state.tint = {};
        d.state.glow = false;
        d.blend = layer.inverted ? d.keepOutside : d.keepInside;
        d.AddImage(*layer.shape, layer.area, {});
        d.blend = d.cover;
        if (!layer.inverted) {
            const Sprite& s = *layer.shape;
            const Cuts x = CutAxis(s.size.x, s.left, s.right, s.trimmed.x, s.trimmed.Right(), layer.area.w, 1, s.IsSliced());
            const Cuts y = CutAxis(s.size.y, s.bottom, s.top, s.trimmed.y, s.trimmed.Top(), layer.area.h, 1, s.IsSliced());
            shown = Rect::FromCorners({x.target[0], y.target[0]}, {x.target[3], y.target[3]}).Moved(layer.area.Low());
        }
    }
    d.on = layer.before;
    Restore();

    const State before = d.state;
    d.state.tint = layer.color;
    Corners corners = d.Place(layer.matrix, shown, {}, d.Paint({}));
    d.state.tint = before.tint;
    for (Vertex& corner : corners) {
        corner.u = corner.x / float(d.fit.width);
        corner.v = corner.y / float(d.fit.height);
    }
    d.Add(texture, corners);
}

bool Canvas::SavePicture(const std::filesystem::path& file, std::string* error) {
    Data& d = *_data;
    d.Flush();
    std::vector<uint8_t> pixels(size_t(d.fit.width) * size_t(d.fit.height) * 4);
    if (!d.Read({0, 0, d.fit.width, d.fit.height}, pixels.data())) {
        if (error) *error = fmt::format("The picture cannot be read back: {}", SDL_GetError());
        return false;
    }
    for (size_t i = 3; i < pixels.size(); i += 4) pixels[i] = 255;
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = png_uint_32(d.fit.width);
    image.height = png_uint_32(d.fit.height);
    image.format = PNG_FORMAT_RGBA;
    if (png_image_write_to_file(&image, file.c_str(), 0, pixels.data(), 0, nullptr)) return true;
    if (error) *error = fmt::format("{}: {}", file.string(), image.message);
    return false;
}

Color Canvas::PixelAt(Vec2 point) {
    Data& d = *_data;
    d.Flush();
    const Fit& fit = d.fit;
    const int x = int(std::floor(fit.left + point.x * fit.scale)), y = int(std::floor(fit.top + (fit.designHeight - point.y) * fit.scale));
    uint8_t rgba[4] = {};
    if (x < 0 || y < 0 || x >= fit.width || y >= fit.height || !d.Read({x, y, 1, 1}, rgba)) return {0, 0, 0, 0};
    return {float(rgba[0]) / 255, float(rgba[1]) / 255, float(rgba[2]) / 255, float(rgba[3]) / 255};
}

}  // namespace engine
