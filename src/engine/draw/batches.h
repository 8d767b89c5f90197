// Quads come in from back to front, and few calls to the graphics card go out: a quad joins an earlier batch with the same texture when
// nothing between them overlaps it. What something opaque covers later is dropped, and what a picture leaves free is never painted: on
// machines without a graphics card each pixel takes time. Elsewhere this is called batching, and avoiding overdraw.
#pragma once
#include "engine/draw/corners.h"
#include "engine/draw/shape.h"

#include <span>
#include <vector>

namespace engine::paint {

// Quads that go to the graphics card in one call.
struct Batch {
    SDL_Texture* texture = nullptr;  // none: plain colours
    SDL_BlendMode blend = SDL_BLENDMODE_NONE;
    bool isClipped = false;
    Box clip, bounds;
    std::vector<Vertex> vertices;
    std::vector<Box> boxes;  // one around each quad; an empty box if something opaque hides the quad

    // Whether one of its quads overlaps the box: then whatever is painted there has to come later.
    bool Overlaps(const Box& box) const;
    // The share of its box that a quad fills, 0 to 1: a turned or slanting quad leaves corners free.
    float FilledShare(size_t quad) const;
};

class Batches {
public:
    struct Options {
        SDL_BlendMode blend = SDL_BLENDMODE_BLEND;
        Box clip;
        bool covers = false;   // whether opaque pixels hide what lies below them
        bool cuts = true;      // quads may be cut up where that saves pixels; a graphics card prefers fewer calls
        float windowArea = 0;  // pixels: only quads that take more than a hundredth of it are cut up or hide others
        bool IsLarge(const Box& box) const { return box.Area() > 0.01f * windowArea; }
    };
    // `shape` says which parts of the texture's picture are empty, if that is known: they are not painted.
    void Add(SDL_Texture* texture, const Corners& quad, const Shape* shape, const Options& how);
    // Leaves out what lies in this area so far, because something opaque will cover it.
    void Hide(const Box& area, const Options& how);
    // Quads that come later join none of the batches that are there now.
    void Close() { _closedCount = _usedCount; }

    std::span<const Batch> All() const { return std::span(_batches).first(_usedCount); }
    size_t Count() const { return _usedCount; }
    void Clear();
    int TakeQuadCount() { return std::exchange(_quadCount, 0); }

private:
    void AddTurnedQuad(SDL_Texture* texture, const Corners& quad, const Shape* shape, const Options& how);
    void AddUprightQuad(SDL_Texture* texture, const Corners& quad, const Box& bounds, const Shape* shape, const Options& how);
    void Append(SDL_Texture* texture, SDL_BlendMode blend, const Corners& quad, const Box& bounds, const Box* clip = nullptr);

    std::vector<Batch> _batches;
    size_t _usedCount = 0, _closedCount = 0;  // _closedCount: how many batches, from the first one on, take no more quads
    int _quadCount = 0, _clearCalls = 0;      // _clearCalls: how often Clear() has run
};

}  // namespace engine::paint
