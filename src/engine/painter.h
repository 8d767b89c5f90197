#pragma once
// Paints a running game: the world as its camera sees it, then the interface above it, each from back to front. Changes nothing.
// What lies under a plain, opaque Shade that fills the window isn't painted. What one dims is painted every second or third frame.
#include <vector>

#include "engine/object.h"
#include "engine/task.h"

namespace engine {

// Ends when the pictures and letters of a view that nobody sees yet are there: at once when nobody paints, after half a second at the latest.
Task<> Arrive(Object& view, Life& life);
// The same for all that is there to be seen.
Task<> ArriveAll(Life& life);
// From now on its pictures are always there, however seldom it is seen. It has to be switched on, if need be with an alpha of 0.
void KeepAtHand(Object& view);

// Whether something else than a game's world has the player's eye: see Repaint::MayWait.
struct Sideshow {
    bool isOn = false;
};

class Painter {
public:
    explicit Painter(Canvas& canvas) : _canvas(canvas) {}
    // Between Canvas::Begin and End.
    void Paint(Game& game);

private:
    Object* FindCover(Object& object, float least) const;
    void PaintBelow(Game& game, Object& dim);
    void Prepare(Game& game);
    void Paint(Object& object, bool inPanel);
    void PaintChildren(Object& object, bool inPanel);

    Canvas& _canvas;
    std::vector<Object*> _sorted;  // children that lie in another order than they stand in the tree
    Object* _cover = nullptr;      // hides all that would be painted before it; null once it has been reached
    Object* _dim = nullptr;        // behind its shade ends what is kept
    bool _isKept = false;          // that has been painted already, with the shade
    bool _isAgain = false;         // the same moment as before: somebody wants a whole picture
    float _blend = 1;
};

}  // namespace engine
