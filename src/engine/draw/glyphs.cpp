#include "engine/draw/glyphs.h"

#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

namespace engine {
namespace {

constexpr size_t MaxLetters = 8000;  // when the cache has more, it drops all that have no picture in a texture at present

// How much of each pixel a shape covers; x and y count from the pen, y up.
struct Coverage {
    int left = 0, top = 0, width = 0, height = 0;
    std::vector<uint8_t> values;

    uint8_t At(int x, int y) const {
        const int column = x - left, row = top - y;
        return column < 0 || row < 0 || column >= width || row >= height ? 0 : values[size_t(row * width + column)];
    }
};

Coverage Draw(FT_Library library, FT_Glyph source) {
    Coverage result;
    FT_Glyph glyph = nullptr;
    if (FT_Glyph_Copy(source, &glyph) != 0) return result;
    if (FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, 1) == 0) {
        const auto* const image = reinterpret_cast<FT_BitmapGlyph>(glyph);
        result.left = image->left;
        result.top = image->top;
        result.width = int(image->bitmap.width);
        result.height = int(image->bitmap.rows);
        result.values.resize(size_t(result.width * result.height));
        for (int y = 0; y < result.height; ++y)
            std::copy_n(image->bitmap.buffer + y * image->bitmap.pitch, result.width, result.values.data() + y * result.width);
    }
    FT_Done_Glyph(glyph);
    return result;
}

Coverage DrawStroke(FT_Library library, FT_Glyph source, float width) {
    FT_Stroker stroker = nullptr;
    Coverage result;
    if (FT_Stroker_New(library, &stroker) != 0) return result;
    FT_Stroker_Set(stroker, FT_Fixed(width * 64), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    FT_Glyph stroke = source;
    if (FT_Glyph_Stroke(&stroke, stroker, 0) == 0) {
        result = Draw(library, stroke);
        FT_Done_Glyph(stroke);
    }
    FT_Stroker_Done(stroker);
    return result;
}

}  // namespace

const TextureSheets::Picture* GlyphCache::WhitePicture() {
    if (!_whiteSpot.picture) Place(_whiteSpot, 4, 4, std::vector<uint8_t>(16, 255));
    else _sheets.MarkSeen(*_whiteSpot.picture);
    return _whiteSpot.picture;
}

void GlyphCache::Tidy() {
    _newLetterCount = 0;
    if (_images.size() > MaxLetters) std::erase_if(_images, [](const auto& image) { return !image.second.picture; });
}

const GlyphImage& GlyphCache::Get(uint8_t face, uint32_t glyph, bool bold, float size, float outline) {
    const uint64_t sizeStep = uint64_t(std::lround(size * 8)) & 0xFFFF, outlineStep = uint64_t(std::lround(outline * 8)) & 0x3FF;
    const uint64_t key = glyph | uint64_t(face) << 24 | uint64_t(bold) << 32 | sizeStep << 33 | outlineStep << 49;
    const auto [place, isNew] = _images.try_emplace(key);
    GlyphImage& image = place->second;
    if (image.picture) {
        _sheets.MarkSeen(*image.picture);
    } else if (isNew || image.width > 0) {  // a letter without a width shows nothing, and needs no picture
        ++_newLetterCount;
        Make(image, face, glyph, bold, float(sizeStep) / 8, float(outlineStep) / 8);
    }
    return image;
}

void GlyphCache::Place(GlyphImage& image, int width, int height, const std::vector<uint8_t>& coverage) {
    if (width <= 0 || height <= 0) return;
    image.width = float(width);
    image.height = float(height);
    _pixels.resize(size_t(width * height) * 4);
    for (size_t i = 0; i < size_t(width * height); ++i) std::fill_n(_pixels.begin() + std::ptrdiff_t(i * 4), 4, coverage[i]);
    _sheets.Add(_sheets.AddBorder(width, height, _pixels.data()), &image.picture);
}

void GlyphCache::Make(GlyphImage& image, uint8_t faceNumber, uint32_t index, bool bold, float size, float outline) {
    const FT_Face face = _fonts.faces[faceNumber].ftFace;
    FT_Set_Char_Size(face, 0, FT_F26Dot6(size * 64), 72, 72);
    if (FT_Load_Glyph(face, index, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0) return;
    if (bold && face->glyph->format == FT_GLYPH_FORMAT_OUTLINE) FT_Outline_Embolden(&face->glyph->outline, FT_Pos(size * 64 / 28));
    FT_Glyph shape = nullptr;
    if (FT_Get_Glyph(face->glyph, &shape) != 0) return;

    Coverage letter = Draw(_fonts.library, shape);
    if (outline > 0 && letter.width > 0) {
        // The ink reaches only a little under the letter, so that it does not shine through a letter that fades.
        const Coverage ink = DrawStroke(_fonts.library, shape, outline);
        const Coverage edge = DrawStroke(_fonts.library, shape, std::min(1.f, outline));
        Coverage ring = ink;
        for (int row = 0; row < ring.height; ++row) {
            for (int column = 0; column < ring.width; ++column) {
                const int x = ring.left + column, y = ring.top - row;
                const int inside = letter.At(x, y) * (255 - edge.At(x, y)) / 255;
                uint8_t& value = ring.values[size_t(row * ring.width + column)];
                value = uint8_t(std::max<int>(value, letter.At(x, y)) * (255 - inside) / 255);
            }
        }
        letter = std::move(ring);
    }
    FT_Done_Glyph(shape);
    Place(image, letter.width, letter.height, letter.values);
    image.left = float(letter.left);
    image.top = float(letter.top);
}

}  // namespace engine
