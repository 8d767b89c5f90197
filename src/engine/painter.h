#pragma once
// Paints a running game: the world as its camera sees it, then the interface above it, each from back to front. Changes nothing in it.
// What lies under a plain, opaque Shade that fills the window is not painted. Under one that only dims, the
// picture is renewed in every second or third frame.
#include <vector>

#include "engine/object.h"
#include "engine/task.h"

namespace engine {

// Waits until the pictures and letters of a still invisible view are loaded: half a second at most, and not when nothing is painted.
Task<> WaitForPictures(Object& view, Life& life);
// Waits until all visible pictures and letters are loaded: half a second at most, and not when nothing is painted.
Task<> WaitForAllPictures(Life& life);
// Keeps the pictures of a view loaded, however seldom it is seen. The view has to stay switched on, if need be with an alpha of 0.
void KeepPicturesLoaded(Object& view);

// Set while the player looks at something else than the world, which may then be painted less often: see Repaint::AllowRepaintDelay.
struct WorldInBackground {
    bool isOn = false;  // whether a page is open in front of the world
};

// Draws the game's visible objects, world and interface, on a canvas.
class Painter {
public:
    explicit Painter(Canvas& canvas) : _canvas(canvas) {}
    // Paints the present frame. Called between Canvas::Begin and End.
    void Paint(Game& game);

private:
    // The frontmost Shade at or below `object` that fills the window and has at least this opacity (0 to 1); null if there is none.
    Object* FindShadeCoveringWindow(Object& object, float least) const;
    void PaintBelow(Game& game, Object& dim);  // paints all that the half-transparent `dim` covers, or shows the last picture of it again
    void PreloadViews(Game& game);             // begins to load the pictures of views that are still invisible
    // inPanel: an object above is a panel (IsPanel()), so that places are given in design units instead of the world's.
    void Paint(Object& object, bool inPanel);
    void PaintChildren(Object& object, bool inPanel);

    Canvas& _canvas;
    std::vector<Object*> _sorted;  // children in painting order, where that differs from their order in the tree
    Object* _cover = nullptr;      // an opaque Shade over the whole window: all before it is skipped. Null once it has been reached
    Object* _dimmingShade =
        nullptr;                     // a Shade that only dims: it and what lies behind are kept as a picture, see Repaint::BeginKeptPicture
    bool _showsKeptPicture = false;  // in this frame the kept picture is shown, and nothing behind `_dimmingShade` is painted
    bool _isRepeated = false;        // this frame is painted a second time, for a screenshot: then nothing comes from a kept picture
    float _tickFraction = 1;         // how far the frame lies between the last two ticks, 0 to 1: moving things are drawn there
};

}  // namespace engine
