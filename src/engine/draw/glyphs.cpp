#include "engine/draw/glyphs.h"

#include <SDL.h>
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

namespace engine {
namespace {

constexpr int GlyphPageSize = 1024;
constexpr int MostGlyphPages = 12;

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

void MakeStraight(uint8_t* rgba, size_t pixels) {
    for (size_t i = 0; i < pixels; ++i, rgba += 4)
        for (int c = 0; c < 3 && rgba[3] > 0; ++c) rgba[c] = uint8_t(std::min(255, rgba[c] * 255 / rgba[3]));
}

PackedPages::Spot PackedPages::Add(int width, int height, const uint8_t* rgba) {
    const auto fits = [&](Page& page) {
        if (page.x + width + Border > page.size) {
            page.x = Border;
            page.y += page.shelf + Border;
            page.shelf = 0;
        }
        return page.x + width + Border <= page.size && page.y + height + Border <= page.size;
    };
    if (_pages.empty() || !fits(_pages.back())) {
        Page page;
        page.size = _pageSize;
        while (page.size < std::max(width, height) + 2 * Border) page.size *= 2;
        page.x = page.y = Border;
        page.texture = SDL_CreateTexture(_renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, page.size, page.size);
        if (!page.texture) return {};
        SDL_SetTextureScaleMode(page.texture, SDL_ScaleModeLinear);
        Upload();
        _pages.push_back(page);
        _pixels.assign(size_t(page.size * page.size) * 4, 0);
    }
    if (_straight) {
        _straightened.assign(rgba, rgba + size_t(width * height) * 4);
        MakeStraight(_straightened.data(), size_t(width * height));
        rgba = _straightened.data();
    }
    Page& page = _pages.back();
    for (int row = 0; row < height; ++row)
        std::copy_n(rgba + size_t(row * width) * 4, size_t(width) * 4, _pixels.data() + size_t((page.y + row) * page.size + page.x) * 4);
    // Each picture brings its border along: to empty a whole page first would cost a frame.
    const bool isFirst = _right == 0;
    _left = isFirst ? page.x - Border : std::min(_left, page.x - Border);
    _top = isFirst ? page.y - Border : std::min(_top, page.y - Border);
    _right = std::max(_right, page.x + width + Border);
    _bottom = isFirst ? page.y + height + Border : std::max(_bottom, page.y + height + Border);
    const Spot spot{page.texture, page.x, page.y, int(_pages.size()) - 1};
    page.x += width + Border;
    page.shelf = std::max(page.shelf, height);
    return spot;
}

void PackedPages::Upload() {
    if (_right == 0) return;
    const Page& page = _pages.back();
    const SDL_Rect area{_left, _top, _right - _left, _bottom - _top};
    SDL_UpdateTexture(page.texture, &area, _pixels.data() + size_t(_top * page.size + _left) * 4, page.size * 4);
    _right = 0;
}

void PackedPages::Clear() {
    for (const Page& page : _pages) SDL_DestroyTexture(page.texture);
    Forget();
}

GlyphCache::GlyphCache(SDL_Renderer* renderer, const Fonts& fonts, bool straight)
    : _fonts(fonts.Get()), _pages(renderer, GlyphPageSize, straight) {
    MakeWhite();
}

void GlyphCache::MakeWhite() {
    _white = Place(4, 4, std::vector<uint8_t>(16, 255));
    _white.u0 = _white.u1 = (_white.u0 + _white.u1) / 2;
    _white.v0 = _white.v1 = (_white.v0 + _white.v1) / 2;
}

void GlyphCache::Tidy() {
    _made = 0;
    if (_pages.Count() <= MostGlyphPages) return;
    _images.clear();
    _pages.Clear();
    MakeWhite();
}

void GlyphCache::Reset() {
    _images.clear();
    _pages.Forget();
    MakeWhite();
}

const GlyphImage& GlyphCache::Get(uint8_t face, uint32_t glyph, bool bold, float size, float outline) {
    const uint64_t sizeStep = uint64_t(std::lround(size * 8)) & 0xFFFF, outlineStep = uint64_t(std::lround(outline * 8)) & 0x3FF;
    const uint64_t key = glyph | uint64_t(face) << 24 | uint64_t(bold) << 32 | sizeStep << 33 | outlineStep << 49;
    const auto [place, isNew] = _images.try_emplace(key);
    if (isNew) {
        ++_made;
        place->second = Make(face, glyph, bold, float(sizeStep) / 8, float(outlineStep) / 8);
    }
    return place->second;
}

GlyphImage GlyphCache::Place(int width, int height, const std::vector<uint8_t>& coverage) {
    GlyphImage image;
    if (width <= 0 || height <= 0) return image;
    _pixels.resize(size_t(width * height) * 4);
    for (size_t i = 0; i < size_t(width * height); ++i) std::fill_n(_pixels.begin() + std::ptrdiff_t(i * 4), 4, coverage[i]);
    const PackedPages::Spot spot = _pages.Add(width, height, _pixels.data());
    if (!spot.texture) return image;
    const float texel = 1 / float(_pages.PageSize(spot.page));
    image.texture = spot.texture;
    image.u0 = float(spot.x) * texel;
    image.v0 = float(spot.y) * texel;
    image.u1 = float(spot.x + width) * texel;
    image.v1 = float(spot.y + height) * texel;
    image.width = float(width);
    image.height = float(height);
    return image;
}

GlyphImage GlyphCache::Make(uint8_t faceNumber, uint32_t index, bool bold, float size, float outline) {
    const FT_Face face = _fonts.faces[faceNumber].drawn;
    FT_Set_Char_Size(face, 0, FT_F26Dot6(size * 64), 72, 72);
    if (FT_Load_Glyph(face, index, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0) return {};
    if (bold && face->glyph->format == FT_GLYPH_FORMAT_OUTLINE) FT_Outline_Embolden(&face->glyph->outline, FT_Pos(size * 64 / 28));
    FT_Glyph shape = nullptr;
    if (FT_Get_Glyph(face->glyph, &shape) != 0) return {};

    Coverage letter = Draw(_fonts.library, shape);
    if (outline > 0 && letter.width > 0) {
        // The ink reaches only a little under the letter: one that fades does not let it shine through.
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
    GlyphImage image = Place(letter.width, letter.height, letter.values);
    image.left = float(letter.left);
    image.top = float(letter.top);
    return image;
}

}  // namespace engine
