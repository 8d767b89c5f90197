#include "engine/draw/shape.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace engine {
namespace {

struct Area {
    int left = 0, top = 0, right = 0, bottom = 0;
};

constexpr int kSmoothingReach = 2;  // pixels: smoothing may spread a colour so far beyond its edge

// Finds out which parts of a picture are opaque, empty or evenly coloured.
class PictureScan {
public:
    PictureScan(const std::vector<uint8_t>& rgba, int width, int height) : _rgba(rgba), _width(width), _height(height) {}

    // The largest rectangle through which nothing shines: found in coarse steps, then grown to its edges.
    Area FindSolidArea() const {
        const int step = std::max(1, std::max(_width, _height) / 64), columns = _width / step, rows = _height / step;
        Area area;
        int most = 0;
        std::vector<int> high(size_t(columns) + 1);  // how many solid cells lie above each other, down to this row
        std::vector<std::pair<int, int>> open;       // where a rectangle began, and how high it is
        for (int row = 0; row < rows; ++row) {
            for (int x = 0; x < columns; ++x)
                high[size_t(x)] = IsOpaque({x * step, row * step, (x + 1) * step, (row + 1) * step}) ? high[size_t(x)] + 1 : 0;
            open.clear();
            for (int x = 0; x <= columns; ++x) {
                int begin = x;
                while (!open.empty() && open.back().second >= high[size_t(x)]) {
                    begin = open.back().first;
                    const int tall = open.back().second;
                    open.pop_back();
                    if (tall * (x - begin) <= most) continue;
                    most = tall * (x - begin);
                    area = {begin * step, (row + 1 - tall) * step, x * step, (row + 1) * step};
                }
                open.emplace_back(begin, high[size_t(x)]);
            }
        }
        if (most == 0) return {};
        while (IsOpaque({area.left - 1, area.top, area.left, area.bottom})) --area.left;
        while (IsOpaque({area.right, area.top, area.right + 1, area.bottom})) ++area.right;
        while (IsOpaque({area.left, area.top - 1, area.right, area.top})) --area.top;
        while (IsOpaque({area.left, area.bottom, area.right, area.bottom + 1})) ++area.bottom;
        return area;
    }

    // Finds the rows between which each colour value (0 to 255) changes evenly, give or take 1. Finds none if a row has several colours, or if
    // too many rows would be needed.
    void FindRows(const Area& area, Shape& shape) const {
        shape.rowCount = 0;
        if (area.right <= area.left || area.bottom <= area.top) return;
        for (int y = area.top; y < area.bottom; ++y) {
            const uint8_t* const first = At(area.left, y);
            for (int x = 0; x < (area.right - area.left) * 4; ++x)
                if (std::abs(first[x] - first[x % 4]) > 1) return;
        }
        size_t count = 0;
        const auto add = [&](int y) {
            Shape::Row& row = shape.rows[count++];
            row.v = float(y) + 0.5f;
            for (size_t c = 0; c < 4; ++c) row.color[c] = float(At(area.left, y)[c]) / 255;
        };
        for (int start = area.top; start < area.bottom - 1 || count < 2;) {
            if (count + 2 > Shape::kMaxRows) return;
            if (count == 0) add(start);
            int end = start;
            std::array<float, 4> low, high;  // the least and the most that each colour may change from row to row to fit all rows so far
            low.fill(-1000), high.fill(1000);
            for (int y = start + 1; y < area.bottom; ++y) {
                bool canEnd = true, canGoOn = true;
                for (size_t c = 0; c < 4; ++c) {
                    const float way = float(y - start), change = float(At(area.left, y)[c] - At(area.left, start)[c]);
                    canEnd = canEnd && change / way >= low[c] && change / way <= high[c];
                    low[c] = std::max(low[c], (change - 1) / way);
                    high[c] = std::min(high[c], (change + 1) / way);
                    canGoOn = canGoOn && low[c] <= high[c];
                }
                if (canEnd) end = y;
                if (!canGoOn) break;
            }
            add(end);
            start = std::max(end, start + 1);
        }
        shape.rowCount = count;
    }

    // The first column in which anything shows in these rows, and the one after the last.
    std::pair<int, int> VisibleColumns(int from, int to) const {
        std::pair shown{_width, 0};
        for (int y = from; y < to; ++y) {
            const auto isEmpty = [&](int x) {
                uint32_t pixel = 0;
                std::memcpy(&pixel, At(x, y), 4);
                return pixel == 0;
            };
            int first = 0, last = _width;
            while (first < shown.first && isEmpty(first)) ++first;
            while (last > std::max(first, shown.second) && isEmpty(last - 1)) --last;
            if (last > first) shown = {first, std::max(shown.second, last)};
        }
        return shown;
    }

private:
    const uint8_t* At(int x, int y) const { return _rgba.data() + (size_t(y) * size_t(_width) + size_t(x)) * 4; }
    bool IsOpaque(const Area& a) const {
        if (a.left < 0 || a.top < 0 || a.right > _width || a.bottom > _height) return false;
        for (int y = a.top; y < a.bottom; ++y) {
            uint8_t all = 255;
            for (size_t x = size_t(a.left), row = size_t(y) * size_t(_width); x < size_t(a.right); ++x) all &= _rgba[(row + x) * 4 + 3];
            if (all < 255) return false;
        }
        return true;
    }

    const std::vector<uint8_t>& _rgba;
    int _width, _height;
};

}  // namespace

Shape Shape::InTexture(const Place& place) const {
    const auto u = [&](float x) { return place.u + x * place.perPixelU; };
    const auto v = [&](float y) { return place.v + y * place.perPixelV; };
    Shape shape = *this;
    constexpr float half = 0.5f;  // half a pixel inside the edges, as smoothing mixes in the pixels beside them
    shape.u0 = u(u0 + half), shape.u1 = u(u1 - half), shape.v0 = v(v0 + half), shape.v1 = v(v1 - half);
    for (Row& row : shape.rows) row.v = v(row.v);
    if (u1 <= u0 + 1 || v1 <= v0 + 1) shape.isSolid = false, shape.rowCount = 0;
    shape.left = u(left), shape.right = u(right), shape.top = v(top), shape.bottom = v(bottom);
    for (size_t i = 0; i < kBands; ++i) shape.from[i] = u(from[i]), shape.to[i] = u(to[i]);
    return shape;
}

Shape FindShape(const std::vector<uint8_t>& rgba, int width, int height) {
    const PictureScan scan(rgba, width, height);
    Shape shape;
    Area area{0, 0, width, height};
    scan.FindRows(area, shape);
    if (shape.IsEven()) {
        shape.isSolid = std::all_of(shape.rows.begin(), shape.rows.begin() + std::ptrdiff_t(shape.rowCount),
            [](const Shape::Row& row) { return row.color[3] == 1; });
    } else {
        area = scan.FindSolidArea();
        shape.isSolid = area.right > area.left;
        scan.FindRows(area, shape);
    }
    shape.u0 = float(area.left), shape.v0 = float(area.top), shape.u1 = float(area.right), shape.v1 = float(area.bottom);

    shape.right = float(width), shape.bottom = float(height);
    constexpr int bands = int(Shape::kBands);
    if (width < 4 * bands || height < 4 * bands) return shape;
    float shown = 0;
    for (int i = 0; i < bands; ++i) {
        const auto [first, last] = scan.VisibleColumns(
            std::max(0, height * i / bands - kSmoothingReach), std::min(height, height * (i + 1) / bands + kSmoothingReach + 1));
        if (first >= last) continue;
        float &from = shape.from[size_t(i)], &to = shape.to[size_t(i)];
        from = float(std::max(0, first - kSmoothingReach)), to = float(std::min(width, last + kSmoothingReach));
        shown += (to - from) / float(width * bands);
    }
    shape.hasGaps = shown < 0.9f;
    return shape;
}

}  // namespace engine
