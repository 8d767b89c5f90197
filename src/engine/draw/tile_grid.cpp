#include "engine/draw/tile_grid.h"

#include <algorithm>
#include <cstring>

namespace engine::paint {

uint64_t Mix(uint64_t sum, const void* data, size_t bytes) {
    for (size_t at = 0; at < bytes; at += 4) {
        uint32_t part = 0;
        std::memcpy(&part, static_cast<const char*>(data) + at, 4);
        sum = Mix(sum, part);
    }
    return sum;
}

void TileGrid::Fit(int width, int height) {
    _columns = (width + kTile - 1) / kTile;
    _rows = (height + kTile - 1) / kTile;
    _wholeWindow = {0, 0, float(width), float(height)};
}

void TileGrid::FindChanges(std::vector<Box>& parts, const std::vector<Tile>& tiles) {
    const auto at = [&](int x, int y) { return tiles[size_t(y) * size_t(_columns) + size_t(x)]; };
    const bool isAllOpen = std::ranges::find(tiles, Tile::Closed) == tiles.end();
    parts.clear();
    _changedPixels.clear();
    for (int y = 0; y < _rows; ++y) {
        const auto above = std::ptrdiff_t(parts.size());
        for (int x = 0; x < _columns; ++x) {
            if (at(x, y) != Tile::Changed) continue;
            constexpr int bridged = 2;  // up to so many unchanged tiles between two changed ones are painted with them
            const int left = x;
            int right = x + 1;
            for (; x + 1 < _columns && x < right + bridged && at(x + 1, y) != Tile::Closed; ++x)
                if (at(x + 1, y) == Tile::Changed) right = x + 2;
            const Box run =
                Box{float(left * kTile), float(y * kTile), float(right * kTile), float((y + 1) * kTile)}.Intersected(_wholeWindow);
            const auto end = parts.begin() + above, same = std::find_if(parts.begin(), end, [&](const Box& part) {
                return part.left == run.left && part.right == run.right && part.bottom == run.top;
            });
            if (same == end) {
                parts.push_back(run);
                _changedPixels.push_back(run.Area());
            } else {
                *same = same->United(run);
                _changedPixels[size_t(same - parts.begin())] += run.Area();
            }
        }
    }
    // Two parts are joined if the part around both has at most so many more pixels: painting those costs less than a part of its own.
    const float slack = _wholeWindow.Area() / 150;
    while (parts.size() > 1) {
        size_t one = 0, other = 0;
        float least = slack;
        for (size_t i = 0; i < parts.size(); ++i)
            for (size_t k = i + 1; k < parts.size(); ++k) {
                const Box around = parts[i].United(parts[k]);
                const float both = around.Area(), more = both - parts[i].Area() - parts[k].Area();
                if (more >= least || (more > 0 && both - _changedPixels[i] - _changedPixels[k] >= slack)) continue;
                bool isOpen = true;
                if (!isAllOpen) Each(around, [&](size_t tile) { isOpen = isOpen && tiles[tile] != Tile::Closed; });
                if (isOpen) least = more, one = i, other = k;
            }
        if (one == other) break;
        parts[one] = parts[one].United(parts[other]);
        _changedPixels[one] += _changedPixels[other];
        parts.erase(parts.begin() + std::ptrdiff_t(other));
        _changedPixels.erase(_changedPixels.begin() + std::ptrdiff_t(other));
    }
}

}  // namespace engine::paint
