// Texts become quads: each letter one, and two or three more for ink and shadow around it.
#pragma once
#include "engine/draw/canvas_images.h"
#include "engine/draw/glyphs.h"

namespace engine {

class CanvasTexts {
public:
    // Either all letters of a text are drawn at once, or the text may wait some frames for them when there are many.
    CanvasTexts(const Brush& brush, CanvasImages& images, GlyphCache& glyphs, const Fonts& fonts, bool drawsAllLettersAtOnce)
        : _brush(brush), _images(images), _glyphs(glyphs), _fonts(fonts), _drawsAllLettersAtOnce(drawsAllLettersAtOnce) {}

    void Add(const TextLayout::Data& text, Vec2 position);

private:
    // The scale for which the letters are drawn: `wanted` or one near it, so that they are not drawn anew at each change. 0: not drawn yet.
    float LetterScale(const TextLayout::Data& text, float wanted) const;
    void AddLetters(const TextLayout::Data& text, const Matrix& m, Vec2 snap, float scale, float outline, const SDL_Color* color);
    // Draws a sprite that stands between the letters. `size`: of the font; `factor`: below 1 when the text is shrunk to fit into its box.
    void AddPicture(const Sprite& sprite, const Matrix& m, const TextLayout::Data::Glyph& glyph, float size, float factor, float alpha);

    const Brush& _brush;
    CanvasImages& _images;
    GlyphCache& _glyphs;
    const Fonts& _fonts;
    bool _drawsAllLettersAtOnce;  // false: a frame draws only some new letters, and the texts that need more of them wait for a later one
};

}  // namespace engine
