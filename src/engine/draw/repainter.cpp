#include "engine/draw/repainter.h"

#include "engine/draw/brush.h"

#include <algorithm>

namespace engine {

using namespace paint;

void Repainter::BeginFrame(bool isKeptPictureLost) {
    if (isKeptPictureLost) _keptId = 0, _keptSums.clear();
    _isKeptPictureShown = _isBegun = false;
    _restingScenery.clear();
    _waitableBatches = 0;
}

void Repainter::Flush() {
    Surface& frame = _surfaces.frame;
    if (_isBegun && frame.batches.Count() == 0) return;
    _restingScenery.clear();
    _changes.assign(1, _surfaces.grid.WholeWindow());
    _surfaces.UpdateAllSourceChecksums(_surfaces.frameLayers);
    _surfaces.PaintSurfacesShownBy(frame, _changes);
    _surfaces.SetTarget(frame.texture);
    if (!std::exchange(_isBegun, true)) _surfaces.Clear(_surfaces.background);
    frame.Forget();  // a frame that is painted in several goes cannot be compared with the next one
    for (const Batch& batch : frame.batches.All()) _surfaces.Draw(batch, _changes.front());
    frame.batches.Clear();
}

void Repainter::End() {
    EndKeptPicture();
    if (_isBegun || _options.paintsAll || !_surfaces.KeepsFrame()) Flush();
    else PaintChanges();
    _surfaces.Show(_changes);
    _lastFrameCost = _surfaces.cost.paintedScreens;
}

// Paints only the tiles that differ from the last frame.
void Repainter::PaintChanges() {
    Surface& frame = _surfaces.frame;
    _surfaces.UpdateAllSourceChecksums(_surfaces.frameLayers);
    UpdateFrameChecksums();
    FindWaitingTiles();
    const auto hasChanged = [&](size_t tile) { return frame.painted.empty() || frame.painted[tile] != frame.wanted[tile]; };
    _surfaces.grid.FindChanges(_changes, [&](size_t tile) {
        if (_isTileWaiting[tile]) return Tile::Closed;
        return hasChanged(tile) && (_restingScenery.empty() || !_tileScenery[tile].IsStill()) ? Tile::Changed : Tile::Same;
    });
    size_t first = _changes.size();  // where the changes above resting scenery begin
    for (size_t rest = 1; rest <= _restingScenery.size(); ++rest) {
        _surfaces.grid.FindChanges(_sceneryChanges, [&](size_t tile) {
            if (_isTileWaiting[tile] || _tileScenery[tile].rest != rest || !_tileScenery[tile].IsStill()) return Tile::Closed;
            return hasChanged(tile) ? Tile::Changed : Tile::Same;
        });
        _changes.insert(_changes.end(), _sceneryChanges.begin(), _sceneryChanges.end());
        _restingScenery[rest - 1].changes = _sceneryChanges.size();
    }
    _surfaces.PaintSurfacesShownBy(frame, _changes);
    _surfaces.SetTarget(frame.texture);
    _surfaces.Paint(frame, frame.batches.Count(), std::span(_changes).first(first));
    for (const RestingScenery& rest : _restingScenery) {
        PaintAbove(rest, std::span(_changes).subspan(first, rest.changes));
        first += rest.changes;
    }
    for (size_t tile = 0; _hasWaitingTiles && tile < _isTileWaiting.size(); ++tile)
        if (_isTileWaiting[tile]) frame.wanted[tile] = frame.painted[tile];
    frame.painted.swap(frame.wanted);
    _isBegun = true;
    frame.batches.Clear();
    if (!_hasWaitingTiles) _fullFrameCost = std::max(_surfaces.cost.paintedScreens, _fullFrameCost * 0.9);
}

void Repainter::UpdateFrameChecksums() {
    const uint64_t nothing = _surfaces.EmptyTileChecksum();
    const std::vector<uint64_t>& tiles = _surfaces.frame.wanted;
    _tileSceneryNow.assign(_restingScenery.empty() ? 0 : _surfaces.grid.Count(), {});
    size_t rest = 0;
    const auto noteScenery = [&](size_t batch) {
        for (; rest < _restingScenery.size() && _restingScenery[rest].batches == batch; ++rest)
            _surfaces.grid.Each(_restingScenery[rest].area, [&](size_t tile) {
                if (tiles[tile] != nothing) _tileSceneryNow[tile] = {tiles[tile], uint16_t(rest + 1)};
            });
    };
    _surfaces.UpdateChecksums(
        _surfaces.frame, std::ref(noteScenery), &_sumsAboveWaitable, _waitableBatches > 0 ? _waitableBatches : SIZE_MAX);
    if (_restingScenery.empty()) _keptSums.clear();  // when scenery comes back, its textures may hold other pictures
    else UpdateTileScenery();
}

void Repainter::UpdateTileScenery() {
    if (_surfaces.frame.painted.empty() || _tileScenery.size() != _tileSceneryNow.size() || _keptSums.size() != _tileSceneryNow.size())
        _tileScenery.assign(_tileSceneryNow.size(), {}), _keptSums.assign(_tileSceneryNow.size(), 0);
    for (size_t tile = 0; tile < _tileSceneryNow.size(); ++tile) {
        const TileScenery& before = _tileScenery[tile];
        TileScenery& now = _tileSceneryNow[tile];
        const bool isSame = now.rest > 0 && now.sum == before.sum;
        now.frames = isSame ? uint8_t(std::min(before.frames + 1, 100)) : uint8_t(0);
        now.before = isSame ? before.before : before.frames;
        // Kept scenery is not used again once the tile has shown something else: its textures may hold other pictures by then.
        if (_keptSums[tile] != now.sum) _keptSums[tile] = 0;
    }
    _tileScenery.swap(_tileSceneryNow);
}

void Repainter::FindWaitingTiles() {
    const Surface& frame = _surfaces.frame;
    const size_t count = frame.wanted.size(), columns = _surfaces.grid.Columns();
    const bool isFirst = _lastWantedSums.size() != count;
    if (isFirst) _motionFrameCountByTile.assign(count, 0);
    // Without a change the count sinks by 2, not to 0: things that move with the game's ticks look the same in some frames.
    for (size_t tile = 0; tile < count && !isFirst; ++tile)
        _motionFrameCountByTile[tile] =
            uint8_t(std::clamp(_motionFrameCountByTile[tile] + (frame.wanted[tile] != _lastWantedSums[tile] ? 1 : -2), 0, 2 * kLongMotion));
    _lastWantedSums = frame.wanted;
    _isTileWaiting.assign(count, false);
    const bool isTime = _waitableBatches > 0 && !_options.hasGraphicsCard && !_options.ignoresDelay && !_hasWaitingTiles &&
                        _fullFrameCost > kSlowFrameCost && _lastSumsAboveWaitable.size() == count;
    _lastSumsAboveWaitable.swap(_sumsAboveWaitable);
    _hasWaitingTiles = false;
    if (!isTime || frame.painted.empty()) return;
    enum : uint8_t { No, Yes, Unknown };  // values of _isTileWaiting. Unknown: the tile has changed, and its group is still to be found
    for (size_t tile = 0; tile < count; ++tile)
        if (frame.painted[tile] != frame.wanted[tile]) _isTileWaiting[tile] = Unknown;
    const auto see = [this](size_t tile) {
        if (_isTileWaiting[tile] == Unknown) _isTileWaiting[tile] = No, _connectedTiles.push_back(uint32_t(tile));
    };
    for (size_t start = 0; start < count; ++start) {
        _connectedTiles.clear();
        see(start);
        size_t lively = 0, held = 0;
        for (size_t i = 0; i < _connectedTiles.size(); ++i) {
            const size_t tile = _connectedTiles[i], x = tile % columns;
            lively += _motionFrameCountByTile[tile] >= kLongMotion;
            held += _sumsAboveWaitable[tile] != _lastSumsAboveWaitable[tile];
            if (x > 0) see(tile - 1);
            if (x + 1 < columns) see(tile + 1);
            if (tile >= columns) see(tile - columns);
            if (tile + columns < count) see(tile + columns);
        }
        if (lively * 2 <= _connectedTiles.size() || held * 4 > _connectedTiles.size()) continue;
        _hasWaitingTiles = true;
        for (const uint32_t tile : _connectedTiles) _isTileWaiting[tile] = Yes;
    }
}

void Repainter::PaintAbove(const RestingScenery& rest, std::span<const Box> parts) {
    if (parts.empty()) return;
    const Surface& frame = _surfaces.frame;
    const TileGrid& grid = _surfaces.grid;
    _keptId = 0;
    _surfaces.kept.Forget();
    _sceneryTileStates.assign(_tileScenery.size(), Tile::Closed);
    for (const Box& part : parts)
        grid.Each(
            part, [&](size_t tile) { _sceneryTileStates[tile] = _keptSums[tile] == _tileScenery[tile].sum ? Tile::Same : Tile::Changed; });
    _surfaces.grid.FindChanges(_sceneryChanges, _sceneryTileStates);
    if (!_sceneryChanges.empty()) {
        _surfaces.SetTarget(_surfaces.kept.texture);
        _surfaces.Paint(frame, rest.batches, _sceneryChanges);
        _surfaces.SetTarget(frame.texture);
        for (const Box& part : _sceneryChanges) grid.Each(part, [&](size_t tile) { _keptSums[tile] = _tileScenery[tile].sum; });
    }
    for (const Box& part : parts) {
        _surfaces.CopyKeptSurface(part);
        for (const Batch& batch : frame.batches.All().subspan(rest.batches)) _surfaces.Draw(batch, part);
    }
}

// ---------------------------------------------------------------- what the painter tells in advance

void Repainter::BeginKeptPicture(int64_t what) {
    if (!_surfaces.kept.texture || _surfaces.isPaintingKept) return;  // nothing can be kept: the frame is painted as usual
    _surfaces.ClearBatches(_surfaces.frame, _surfaces.frameLayers);   // the kept picture will cover what was painted so far
    _restingScenery.clear();
    _keptSums.clear();
    _waitableBatches = 0;
    _surfaces.ClearBatches(_surfaces.kept, _surfaces.keptLayers);
    _surfaces.isPaintingKept = true;
    _surfaces.current = &_surfaces.kept;
    _keptId = what;
}

void Repainter::EndKeptPicture() {
    if (!_surfaces.isPaintingKept) return;
    _surfaces.UpdateAllSourceChecksums(_surfaces.keptLayers);
    _surfaces.UpdateSourceChecksums(_surfaces.kept);
    _surfaces.isPaintingKept = false;
    _surfaces.current = &_surfaces.frame;
    PaintKeptPicture(_keptId);
}

bool Repainter::PaintKeptPicture(int64_t what) {
    if (_surfaces.isPaintingKept || _keptId != what || _surfaces.IsKeptSurfaceOld()) return false;
    _restingScenery.clear();
    _isKeptPictureShown = true;
    _brush.FillSurfaceWith(_surfaces.kept.texture);
    return true;
}

void Repainter::MarkPaintedAsStatic() {
    Batches& batches = _surfaces.frame.batches;
    if (_surfaces.current != &_surfaces.frame || _isKeptPictureShown || _isBegun || _options.paintsAll || !_surfaces.KeepsFrame() ||
        batches.Count() == 0)
        return;
    _restingScenery.push_back({batches.Count(), _brush.state.clip, 0});
    batches.Close();
}

void Repainter::AllowRepaintDelay() {
    if (_surfaces.current != &_surfaces.frame) return;
    _waitableBatches = _surfaces.frame.batches.Count();
    _surfaces.frame.batches.Close();
}

}  // namespace engine
