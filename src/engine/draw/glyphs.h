// Letters in the sizes they are shown in. They lie on the same textures as all other pictures.
#pragma once
#include "engine/draw/sheets.h"
#include "engine/draw/text_data.h"

#include <cstdint>
#include <unordered_map>
#include <vector>

namespace engine {

// A letter as it lies in a texture. Lengths are pixels, counted from the pen; `top` counts up from the baseline.
struct GlyphImage {
    TextureSheets::Picture* picture = nullptr;
    float left = 0, top = 0, width = 0, height = 0;
};

class GlyphCache {
public:
    GlyphCache(TextureSheets& sheets, const Fonts& fonts) : _fonts(fonts.Get()), _sheets(sheets) {}

    // `outline` is the width of the ink around the letter; 0 gives the letter itself. Both in pixels.
    const GlyphImage& Get(uint8_t face, uint32_t glyph, bool bold, float size, float outline);
    // A white spot, so that rectangles and texts share a texture. Null when there is no room for it.
    const TextureSheets::Picture* WhitePicture();
    // So many new letters were drawn for this frame that another text had better wait for the next one.
    bool IsBudgetSpent() const { return _newLetterCount >= 50; }
    void Tidy();  // once between frames: resets IsBudgetSpent(), and forgets letters that have left the textures when there are too many

private:
    void Make(GlyphImage& image, uint8_t face, uint32_t glyph, bool bold, float size, float outline);
    void Place(GlyphImage& image, int width, int height, const std::vector<uint8_t>& coverage);

    const Fonts::Data& _fonts;
    TextureSheets& _sheets;
    int _newLetterCount = 0;  // letters drawn for the first time in this frame
    std::unordered_map<uint64_t, GlyphImage> _images;
    GlyphImage _whiteSpot;         // a plain white square, for areas of one colour
    std::vector<uint8_t> _pixels;  // of the letter that is being added to the sheets, four bytes for each pixel
};

}  // namespace engine
