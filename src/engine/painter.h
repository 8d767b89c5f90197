#pragma once
// Paints a running game: the world as its camera sees it, then the interface above it, each from back to front. Changes nothing.
#include <vector>

#include "engine/object.h"

namespace engine {

class Painter {
public:
    explicit Painter(Canvas& canvas) : _canvas(canvas) {}
    // Between Canvas::Begin and End.
    void Paint(Game& game);

private:
    void Paint(Object& object, bool inPanel);
    void PaintChildren(Object& object, bool inPanel);

    Canvas& _canvas;
    std::vector<Object*> _sorted;  // children that lie in another order than they stand in the tree
    float _blend = 1;
};

}  // namespace engine
