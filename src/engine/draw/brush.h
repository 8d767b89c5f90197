// Turns colours and places into quads on the present surface, as the present state says: where, in which tint, within which clip.
#pragma once
#include "engine/draw/surfaces.h"

namespace engine {

struct Uv {
    float u0 = 0, v0 = 0, u1 = 0, v1 = 0;
};

struct Brush {
    explicit Brush(paint::Surfaces& surfaces);

    paint::State state;
    float unit = 1;          // pixels for one unit of the design space
    bool paintsAll = false;  // paints hidden things, too, to check that the picture is the same
    bool hasGraphicsCard = true;
    // For premultiplied colours. `cover` paints over what is there. The other two only erase: of the surface there stays what lies inside
    // the painted picture, or outside of it.
    SDL_BlendMode cover = SDL_BLENDMODE_BLEND, keepInside = SDL_BLENDMODE_BLEND, keepOutside = SDL_BLENDMODE_BLEND;
    SDL_BlendMode blend = SDL_BLENDMODE_BLEND;  // the blend mode for the next quads

    SDL_Color Mix(const Color& color) const;  // the colour with the tint, grey and glow of `state` applied
    // The corners of a picture that fills `area`, on the surface. `uv` is the part of the texture with the picture.
    static paint::Corners Place(const Matrix& toPixels, const Rect& area, const Uv& uv, SDL_Color color);
    // `shape` is that of the picture in the texture, if it is known.
    void Add(SDL_Texture* texture, const paint::Corners& quad, const Shape* shape = nullptr) const;
    void FillSurfaceWith(SDL_Texture* texture) const;  // fills the surface with a texture of the window's size

private:
    paint::Batches::Options BatchOptions() const;
    paint::Surfaces& _surfaces;
};

// The largest scale of a transform in any direction. Pictures and letters are made in this size: a page that unfolds is squeezed in one
// direction at first, and needs them in their final size.
inline float LargestScale(const Matrix& m) { return std::sqrt(std::max(m.a * m.a + m.b * m.b, m.c * m.c + m.d * m.d)); }

}  // namespace engine
