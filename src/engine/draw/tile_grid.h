// The window in tiles of 64 pixels. Each has a sum of all that is painted there; where it is another than in the last frame, something has
// changed. Only a few rectangles are painted anew, which hold all such tiles and none that must stay as it is. Elsewhere
// this is called dirty tiles, or dirty rectangles.
#pragma once
#include "engine/draw/corners.h"

#include <concepts>
#include <vector>

namespace engine::paint {

enum class Tile : uint8_t { Same, Changed, Closed };  // Changed has to be painted again, Same may be, Closed must not be

// Divides the window into tiles, to find the parts that have changed since the last frame and must be painted again.
class TileGrid {
public:
    static constexpr int kTile = 64;  // pixels

    void Fit(int width, int height);
    Box WholeWindow() const { return _wholeWindow; }
    size_t Count() const { return size_t(_columns) * size_t(_rows); }
    size_t Columns() const { return size_t(_columns); }

    // Calls `see` with the number of each tile that the box overlaps.
    template <class See>
    void Each(const Box& box, See&& see) const {
        const auto last = [](float end, int count) {
            const int pixel = int(end) - (end == float(int(end)));
            return std::min(pixel / kTile, count - 1);
        };
        const int right = last(box.right, _columns), bottom = last(box.bottom, _rows);
        for (int y = std::max(0, int(box.top) / kTile); y <= bottom; ++y)
            for (int x = std::max(0, int(box.left) / kTile); x <= right; ++x) see(size_t(y) * size_t(_columns) + size_t(x));
    }

    void FindChanges(std::vector<Box>& parts, const std::vector<Tile>& tiles);
    template <std::invocable<size_t> Look>
    void FindChanges(std::vector<Box>& parts, Look&& look) {  // `look` gets the number of a tile and returns its state
        _tiles.resize(Count());
        for (size_t tile = 0; tile < _tiles.size(); ++tile) _tiles[tile] = look(tile);
        FindChanges(parts, _tiles);
    }

private:
    int _columns = 0, _rows = 0;
    Box _wholeWindow;
    std::vector<Tile> _tiles;
    std::vector<float> _changedPixels;  // for each part that FindChanges finds: how many of its pixels have to be repainted
};

// Returns the hash `sum` with one more number mixed in. The order of the numbers matters.
inline uint64_t Mix(uint64_t sum, uint64_t more) {
    sum = (sum ^ more) * 0x9E3779B97F4A7C15u;
    return sum ^ sum >> 32;
}
uint64_t Mix(uint64_t sum, const void* data, size_t bytes);  // the hash `sum` with all of `data` mixed in; `bytes`: a multiple of 4

}  // namespace engine::paint
