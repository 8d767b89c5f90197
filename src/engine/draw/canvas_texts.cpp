#include "engine/draw/canvas_texts.h"

#include <algorithm>
#include <cmath>

namespace engine {

// The scale in which to make the letters of a text. It seldom changes while the text grows or shrinks, and fits exactly when that stops.
// In a window only some new letters are made in each frame. 0: the text has no letters yet, and has to wait for a later frame.
float CanvasTexts::LetterScale(const TextLayout::Data& text, float wanted) const {
    const bool stands = text.lastWantedScale == wanted;
    text.lastWantedScale = wanted;
    if (text.drawnScale != wanted && _glyphs.IsBudgetSpent() && !_drawsAllLettersAtOnce) {
        ++Pictures::MissingCount();
        if (text.drawnScale <= 0) ++Pictures::BlankPlaceCount();
        return std::max(text.drawnScale, 0.f);
    }
    if (stands || text.drawnScale <= 0) return text.drawnScale = wanted;
    const float ratio = wanted / text.drawnScale;
    if (ratio < 0.6f || ratio > 1.3f) text.drawnScale = _brush.unit * std::exp2(std::round(std::log2(wanted / _brush.unit)));
    return text.drawnScale;
}

void CanvasTexts::Add(const TextLayout::Data& text, Vec2 position) {
    const Matrix m = _brush.state.matrix * Matrix::Move(position);
    const float wanted = LargestScale(m);
    if (text.glyphs.empty() || wanted <= 0.001f) return;
    const float scale = LetterScale(text, wanted);
    if (scale <= 0) return;
    const TextStyle& style = text.style;

    // An upright text that does not move is shifted to whole pixels, so that it is sharp.
    Vec2 snap;
    const bool isStill = text.lastOrigin == m.Origin();
    text.lastOrigin = m.Origin();
    if (isStill && m.IsUpright() && scale == wanted) {
        const float baseline = text.glyphs.front().baseline * m.d + m.y;
        snap.y = std::round(baseline) - baseline;
    }
    const float outline = style.outline * text.factor;
    if (style.shadowColor.a > 0) {
        const SDL_Color color = _brush.Mix(style.shadowColor);
        const Vec2 by = style.shadow * text.factor;
        if (outline > 0) AddLetters(text, m * Matrix::Move(by), snap, scale, outline, &color);
        AddLetters(text, m * Matrix::Move(by), snap, scale, 0, &color);
    }
    if (outline > 0) {
        const SDL_Color color = _brush.Mix(style.outlineColor);
        AddLetters(text, m, snap, scale, outline, &color);
    }
    AddLetters(text, m, snap, scale, 0, nullptr);
}

void CanvasTexts::AddLetters(const TextLayout::Data& text, const Matrix& m, Vec2 snap, float scale, float outline, const SDL_Color* color) {
    int lastLook = -1;
    SDL_Color ink{};
    const float unit = 1 / scale;
    const auto isInk = [&](size_t i, int line) {
        return i < text.glyphs.size() && !text.glyphs[i].isSpace && !text.glyphs[i].isNewLine && text.glyphs[i].line == line;
    };
    for (size_t i = 0; i < text.glyphs.size(); ++i) {
        const TextLayout::Data::Glyph& glyph = text.glyphs[i];
        if (glyph.isSpace || glyph.isNewLine || glyph.line < 0) continue;
        const TextLayout::Data::Look& look = text.looks[size_t(glyph.look)];
        if (glyph.look != lastLook) {
            lastLook = glyph.look;
            ink = color ? *color : _brush.Mix(look.color);
        }
        if (look.sprite) {
            if (!color) AddPicture(*look.sprite, m, glyph, look.size, text.factor, look.color.a);
            continue;
        }
        const GlyphImage& image = _glyphs.Get(glyph.face, glyph.index, look.bold, look.size * text.factor * scale, outline * scale);
        if (!image.picture) continue;
        const float x = glyph.x + glyph.dx * text.factor, y = glyph.baseline + glyph.dy * text.factor;
        const Rect place = {x + image.left * unit, y + (image.top - image.height) * unit, image.width * unit, image.height * unit};
        const TextureSheets::Picture& picture = *image.picture;
        paint::Corners corners = _brush.Place(m, place, {picture.u0, picture.v0, picture.u1, picture.v1}, ink);
        for (paint::Vertex& corner : corners) corner.x += snap.x, corner.y += snap.y;
        if (outline > 0 && ink.a < 255) {  // in a fading text the ink of neighbouring letters must not overlap
            const float from = isInk(i - 1, glyph.line) ? glyph.x : place.x,
                        to = isInk(i + 1, glyph.line) ? glyph.x + glyph.advance * text.factor : place.Right();
            corners = Part(corners, std::clamp((from - place.x) / place.w, 0.f, 1.f), std::clamp((to - place.x) / place.w, 0.f, 1.f), 0, 1);
        }
        _brush.Add(picture.texture, corners);
    }
}

void CanvasTexts::AddPicture(
    const Sprite& sprite, const Matrix& m, const TextLayout::Data::Glyph& glyph, float size, float factor, float alpha) {
    const float stretch = glyph.advance * factor / std::max(1.f, sprite.size.x);
    const float height = sprite.size.y * stretch, middle = glyph.baseline + size * factor * _fonts.Get().capHeight / 2;
    _images.AddWholeSprite(sprite, m * Matrix{stretch, 0, 0, stretch, glyph.x, middle - height / 2}, _brush.Mix({1, 1, 1, alpha}));
}

}  // namespace engine
