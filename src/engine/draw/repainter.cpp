#include "engine/draw/repainter.h"

#include "engine/draw/brush.h"

#include <algorithm>

namespace engine {

using namespace paint;

void Repainter::Begin(bool isKeptLost) {
    if (isKeptLost) _keptWhat = 0, _scenery.clear();
    _isKeptShown = _isBegun = false;
    _rests.clear();
    _mayWait = 0;
}

void Repainter::Flush() {
    Surface& frame = _surfaces.frame;
    if (_isBegun && frame.batches.Count() == 0) return;
    _rests.clear();
    _changes.assign(1, _surfaces.grid.Everything());
    _surfaces.SumSources(_surfaces.frameLayers);
    _surfaces.PaintSources(frame, _changes);
    _surfaces.SetTarget(frame.texture);
    if (!std::exchange(_isBegun, true)) _surfaces.Clear(_surfaces.background);
    frame.Forget();  // a frame that is painted in several goes cannot be compared with the next one
    for (const Batch& batch : frame.batches.All()) _surfaces.Draw(batch, _changes.front());
    frame.batches.Clear();
}

void Repainter::End() {
    EndKept();
    if (_isBegun || _kind.paintsAll || !_surfaces.KeepsFrame()) Flush();
    else PaintChanges();
    _surfaces.Show(_changes);
    _lastScreens = _surfaces.cost.screens;
}

// Paints only the tiles that differ from the last frame.
void Repainter::PaintChanges() {
    Surface& frame = _surfaces.frame;
    _surfaces.SumSources(_surfaces.frameLayers);
    SumFrame();
    FindWaitingTiles();
    const auto hasChanged = [&](size_t tile) { return frame.painted.empty() || frame.painted[tile] != frame.wanted[tile]; };
    _surfaces.grid.FindChanges(_changes, [&](size_t tile) {
        if (_waits[tile]) return Tile::Closed;
        return hasChanged(tile) && (_rests.empty() || !_grounds[tile].IsStill()) ? Tile::Changed : Tile::Same;
    });
    size_t first = _changes.size();  // where the changes above resting scenery begin
    for (size_t rest = 1; rest <= _rests.size(); ++rest) {
        _surfaces.grid.FindChanges(_restChanges, [&](size_t tile) {
            if (_waits[tile] || _grounds[tile].rest != rest || !_grounds[tile].IsStill()) return Tile::Closed;
            return hasChanged(tile) ? Tile::Changed : Tile::Same;
        });
        _changes.insert(_changes.end(), _restChanges.begin(), _restChanges.end());
        _rests[rest - 1].changes = _restChanges.size();
    }
    _surfaces.PaintSources(frame, _changes);
    _surfaces.SetTarget(frame.texture);
    _surfaces.Paint(frame, frame.batches.Count(), std::span(_changes).first(first));
    for (const Rest& rest : _rests) {
        PaintAbove(rest, std::span(_changes).subspan(first, rest.changes));
        first += rest.changes;
    }
    for (size_t tile = 0; _hasWaited && tile < _waits.size(); ++tile)
        if (_waits[tile]) frame.wanted[tile] = frame.painted[tile];
    frame.painted.swap(frame.wanted);
    _isBegun = true;
    frame.batches.Clear();
    if (!_hasWaited) _fullCost = std::max(_surfaces.cost.screens, _fullCost * 0.9);
}

void Repainter::SumFrame() {
    const uint64_t nothing = _surfaces.SumOfNothing();
    const std::vector<uint64_t>& tiles = _surfaces.frame.wanted;
    _groundsNow.assign(_rests.empty() ? 0 : _surfaces.grid.Count(), {});
    size_t rest = 0;
    const auto noteGround = [&](size_t batch) {
        for (; rest < _rests.size() && _rests[rest].batches == batch; ++rest)
            _surfaces.grid.Each(_rests[rest].area, [&](size_t tile) {
                if (tiles[tile] != nothing) _groundsNow[tile] = {tiles[tile], uint16_t(rest + 1)};
            });
    };
    _surfaces.Sum(_surfaces.frame, std::ref(noteGround), &_sumsOverWaiting, _mayWait > 0 ? _mayWait : SIZE_MAX);
    if (_rests.empty()) _scenery.clear();  // when scenery comes back, its textures may hold other pictures
    else UpdateGrounds();
}

void Repainter::UpdateGrounds() {
    if (_surfaces.frame.painted.empty() || _grounds.size() != _groundsNow.size() || _scenery.size() != _groundsNow.size())
        _grounds.assign(_groundsNow.size(), {}), _scenery.assign(_groundsNow.size(), 0);
    for (size_t tile = 0; tile < _groundsNow.size(); ++tile) {
        const Ground& before = _grounds[tile];
        Ground& now = _groundsNow[tile];
        const bool isSame = now.rest > 0 && now.sum == before.sum;
        now.frames = isSame ? uint8_t(std::min(before.frames + 1, 100)) : uint8_t(0);
        now.before = isSame ? before.before : before.frames;
        if (_scenery[tile] != now.sum) _scenery[tile] = 0;  // when the old scenery comes back, its textures may hold other pictures
    }
    _grounds.swap(_groundsNow);
}

void Repainter::FindWaitingTiles() {
    const Surface& frame = _surfaces.frame;
    const size_t count = frame.wanted.size(), columns = _surfaces.grid.Columns();
    const bool isFirst = _wantedBefore.size() != count;
    if (isFirst) _moving.assign(count, 0);
    // Without a change the count sinks by 2, not to 0: things that move with the game's ticks look the same in some frames.
    for (size_t tile = 0; tile < count && !isFirst; ++tile)
        _moving[tile] = uint8_t(std::clamp(_moving[tile] + (frame.wanted[tile] != _wantedBefore[tile] ? 1 : -2), 0, 2 * kLong));
    _wantedBefore = frame.wanted;
    _waits.assign(count, false);
    const bool isTime = _mayWait > 0 && !_kind.hasGraphicsCard && !_kind.isPatient && !_hasWaited && _fullCost > kSlow &&
                        _sumsOverWaitingBefore.size() == count;
    _sumsOverWaitingBefore.swap(_sumsOverWaiting);
    _hasWaited = false;
    if (!isTime || frame.painted.empty()) return;
    enum : uint8_t { No, Yes, Unknown };
    for (size_t tile = 0; tile < count; ++tile)
        if (frame.painted[tile] != frame.wanted[tile]) _waits[tile] = Unknown;
    const auto see = [this](size_t tile) {
        if (_waits[tile] == Unknown) _waits[tile] = No, _together.push_back(uint32_t(tile));
    };
    for (size_t start = 0; start < count; ++start) {
        _together.clear();
        see(start);
        size_t lively = 0, held = 0;
        for (size_t i = 0; i < _together.size(); ++i) {
            const size_t tile = _together[i], x = tile % columns;
            lively += _moving[tile] >= kLong;
            held += _sumsOverWaiting[tile] != _sumsOverWaitingBefore[tile];
            if (x > 0) see(tile - 1);
            if (x + 1 < columns) see(tile + 1);
            if (tile >= columns) see(tile - columns);
            if (tile + columns < count) see(tile + columns);
        }
        if (lively * 2 <= _together.size() || held * 4 > _together.size()) continue;
        _hasWaited = true;
        for (const uint32_t tile : _together) _waits[tile] = Yes;
    }
}

// Paints the parts in which only things above resting scenery have moved: first the scenery, copied from its picture, then those things.
void Repainter::PaintAbove(const Rest& rest, std::span<const Box> parts) {
    if (parts.empty()) return;
    const Surface& frame = _surfaces.frame;
    const TileGrid& grid = _surfaces.grid;
    _keptWhat = 0;
    _surfaces.kept.Forget();
    _sceneryTiles.assign(_grounds.size(), Tile::Closed);
    for (const Box& part : parts)
        grid.Each(part, [&](size_t tile) { _sceneryTiles[tile] = _scenery[tile] == _grounds[tile].sum ? Tile::Same : Tile::Changed; });
    _surfaces.grid.FindChanges(_restChanges, _sceneryTiles);
    if (!_restChanges.empty()) {
        _surfaces.SetTarget(_surfaces.kept.texture);
        _surfaces.Paint(frame, rest.batches, _restChanges);
        _surfaces.SetTarget(frame.texture);
        for (const Box& part : _restChanges) grid.Each(part, [&](size_t tile) { _scenery[tile] = _grounds[tile].sum; });
    }
    for (const Box& part : parts) {
        _surfaces.CopyKept(part);
        for (const Batch& batch : frame.batches.All().subspan(rest.batches)) _surfaces.Draw(batch, part);
    }
}

// ---------------------------------------------------------------- what the painter tells in advance

void Repainter::BeginKept(int64_t what) {
    if (!_surfaces.kept.texture || _surfaces.isKeeping) return;  // nothing can be kept: the frame is painted as usual
    _surfaces.Empty(_surfaces.frame, _surfaces.frameLayers);     // the kept picture will cover what was painted so far
    _rests.clear();
    _scenery.clear();
    _mayWait = 0;
    _surfaces.Empty(_surfaces.kept, _surfaces.keptLayers);
    _surfaces.isKeeping = true;
    _surfaces.current = &_surfaces.kept;
    _keptWhat = what;
}

void Repainter::EndKept() {
    if (!_surfaces.isKeeping) return;
    _surfaces.SumSources(_surfaces.keptLayers);
    _surfaces.SumSource(_surfaces.kept);
    _surfaces.isKeeping = false;
    _surfaces.current = &_surfaces.frame;
    ShowKept(_keptWhat);
}

bool Repainter::ShowKept(int64_t what) {
    if (_surfaces.isKeeping || _keptWhat != what || _surfaces.IsKeptOld()) return false;
    _rests.clear();
    _isKeptShown = true;
    _brush.Cover(_surfaces.kept.texture);
    return true;
}

void Repainter::MarkResting() {
    Batches& batches = _surfaces.frame.batches;
    if (_surfaces.current != &_surfaces.frame || _isKeptShown || _isBegun || _kind.paintsAll || !_surfaces.KeepsFrame() ||
        batches.Count() == 0)
        return;
    _rests.push_back({batches.Count(), _brush.state.clip, 0});
    batches.Close();
}

void Repainter::AllowDelay() {
    if (_surfaces.current != &_surfaces.frame) return;
    _mayWait = _surfaces.frame.batches.Count();
    _surfaces.frame.batches.Close();
}

}  // namespace engine
