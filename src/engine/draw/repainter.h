// Paints only what differs from the last frame (partial redraw, or damage tracking). Still scenery below moving things is copied from a kept
// picture, and movement that is not in the player's focus may be painted a frame later: see MarkPaintedAsStatic and AllowRepaintDelay in repaint.h.
#pragma once
#include "engine/draw/repaint.h"
#include "engine/draw/surfaces.h"

#include <vector>

namespace engine {

struct Brush;

// Paints the parts of the window that differ from the last frame, and leaves the rest as it is.
class Repainter final : public Repaint {
public:
    struct Options {
        bool paintsAll = false;     // also what has not changed since the last frame
        bool ignoresDelay = false;  // AllowRepaintDelay() has no effect: nothing is left for the next frame
        bool hasGraphicsCard = true;
    };
    Repainter(paint::Surfaces& surfaces, const Brush& brush, const Options& kind) : _surfaces(surfaces), _brush(brush), _options(kind) {}

    void BeginFrame(bool isKeptPictureLost);  // isKeptPictureLost: whether the picture kept by BeginKeptPicture is gone
    void Flush();                             // paints what has come so far, before all of the frame is known
    void End();

    void BeginKeptPicture(int64_t what) override;  // keeps all that is painted until EndKeptPicture, for later frames; `what`: its id
    void EndKeptPicture() override;                // paints the kept picture into the frame; what follows is painted over it
    bool PaintKeptPicture(int64_t what) override;  // paints the kept picture again; false: it is gone, and the caller has to paint it anew
    void MarkPaintedAsStatic() override;           // what has been painted so far is not painted again while only things above it move
    void AllowRepaintDelay() override;             // what has been painted so far may be repainted in every other frame only
    bool HasGraphicsCard() const override { return _options.hasGraphicsCard; }
    double Screens() const override { return _lastFrameCost; }  // what the last frame cost; 1: the whole window painted once

private:
    // Scenery that stands still below moving things is painted once into Surfaces::kept, and copied from there while only those things
    // move. While a page uses Surfaces::kept for what lies under the page, scenery is painted like everything else.
    struct RestingScenery {
        size_t batches = 0;  // how many of the frame's batches belong to this scenery or lie below it
        paint::Box area;
        size_t changes = 0;  // how many parts of the window are painted because something above the scenery has moved
    };
    // The checksum of the scenery in one tile of the window, and for how long it has stood still.
    struct TileScenery {
        uint64_t sum = 0;    // checksum of all scenery in the tile
        uint16_t rest = 0;   // which of `_restingScenery` is the last in the tile, counted from 1; 0: none
        uint8_t frames = 0;  // for how many frames the checksum has been the same
        uint8_t before = 0;  // for how many frames the checksum before this one had been the same

        // Whether the scenery is worth keeping. Scenery that changes in every frame is not: it is painted together with what lies above it.
        bool IsStill() const { return rest > 0 && (frames > 0 || before > 0); }
    };

    void PaintChanges();
    void UpdateFrameChecksums();  // computes each tile's checksum, which shows whether the tile has changed
    void UpdateTileScenery();     // counts for how many frames the scenery in each tile has stayed the same
    void FindWaitingTiles();      // finds the changed tiles that may be painted a frame later: see AllowRepaintDelay()
    // Paints the parts in which only things above resting scenery have moved: first the scenery, copied from its picture, then those things.
    void PaintAbove(const RestingScenery& rest, std::span<const paint::Box> parts);

    paint::Surfaces& _surfaces;
    const Brush& _brush;
    Options _options;
    bool _isBegun = false;             // some of the frame has been painted before all of it was known
    double _lastFrameCost = 0;         // 1: as much as the whole window painted once
    int64_t _keptId = 0;               // the number by which the kept picture is found; 0: there is none, or it holds scenery
    bool _isKeptPictureShown = false;  // whether this frame shows the kept picture
    std::vector<paint::Box> _changes;

    std::vector<RestingScenery> _restingScenery;  // what stands still in the present frame, from the back to the front
    // One for each tile. Each frame fills _tileSceneryNow, compares it with the frame before in _tileScenery, and swaps the two.
    std::vector<TileScenery> _tileScenery, _tileSceneryNow;
    std::vector<uint64_t> _keptSums;              // for each tile the checksum of the scenery that Surfaces::kept holds there
    std::vector<paint::Tile> _sceneryTileStates;  // for each tile: whether the kept scenery has to be painted again there
    std::vector<paint::Box> _sceneryChanges;      // the parts of the window to paint again for one entry of _restingScenery

    // For AllowRepaintDelay(). Neighbouring tiles that have changed are painted together or wait together, so that nothing tears.
    // Only frames that cost more than this leave changed tiles for the next one. 1: the whole window painted once.
    static constexpr double kSlowFrameCost = 0.5;
    static constexpr uint8_t kLongMotion = 30;  // frames after which a moving tile counts as moving all the time
    size_t _waitableBatches = 0;                // how many batches, from the first on, may be painted a frame later
    bool _hasWaitingTiles = false;
    double _fullFrameCost = 0;  // about what a frame costs when no tile is left for the next one; 1: the whole window painted once
    std::vector<uint64_t> _lastWantedSums;  // each tile's checksum in the last frame
    // Each tile's checksum of the batches above those that may wait, in this frame and in the one before.
    std::vector<uint64_t> _sumsAboveWaitable, _lastSumsAboveWaitable;
    // For about how many frames each tile has moved, and whether it waits for the next frame.
    std::vector<uint8_t> _motionFrameCountByTile, _isTileWaiting;
    std::vector<uint32_t> _connectedTiles;  // the group of neighbouring changed tiles that is looked at: all of it waits, or none
};

}  // namespace engine
