// Small pictures made while the game runs, packed into shared textures: letters in the sizes they are shown in, and grey twins
// of sprites.
#pragma once
#include "engine/draw/text_data.h"

#include <cstdint>
#include <unordered_map>
#include <vector>

struct SDL_Renderer;
struct SDL_Texture;

namespace engine {

// For a renderer that cannot blend premultiplied colours.
void MakeStraight(uint8_t* rgba, size_t pixels);

// Textures filled shelf by shelf. A new page is added when the last one is full. What a frame adds goes to the graphics card together,
// with Upload: one by one it would cost up to 50 ms each where there is none.
class PackedPages {
public:
    struct Spot { SDL_Texture* texture = nullptr; int x = 0, y = 0, page = 0; };

    PackedPages(SDL_Renderer* renderer, int pageSize, bool straight) : _renderer(renderer), _pageSize(pageSize), _straight(straight) {}
    ~PackedPages() { Clear(); }
    PackedPages(const PackedPages&) = delete;

    // Premultiplied, four bytes a pixel. A transparent border stays around each picture: one pixel is drawn with it, and smoothing looks at one more.
    Spot Add(int width, int height, const uint8_t* rgba);
    void Upload();  // before anything is drawn with them
    int PageSize(int page) const { return _pages[size_t(page)].size; }
    int Count() const { return int(_pages.size()); }
    void Clear();
    // The graphics card has forgotten the textures already.
    void Forget() {
        _pages.clear();
        _right = 0;
    }

private:
    static constexpr int Border = 2;
    struct Page { SDL_Texture* texture = nullptr; int size = 0, x = 0, y = 0, shelf = 0; };
    SDL_Renderer* _renderer;
    int _pageSize;
    bool _straight;
    std::vector<uint8_t> _straightened;
    std::vector<uint8_t> _pixels;                         // of the last page: the others are full
    int _left = 0, _top = 0, _right = 0, _bottom = 0;     // what of it has changed; nothing while _right is 0
    std::vector<Page> _pages;
};

// A letter as it lies in a texture. Lengths are pixels, counted from the pen; `top` counts up from the baseline.
struct GlyphImage {
    SDL_Texture* texture = nullptr;
    float u0 = 0, v0 = 0, u1 = 0, v1 = 0;
    float left = 0, top = 0, width = 0, height = 0;
};

class GlyphCache {
public:
    GlyphCache(SDL_Renderer* renderer, const Fonts& fonts, bool straight);

    // `outline` is the width of the ink around the letter; 0 gives the letter itself. Both in pixels.
    const GlyphImage& Get(uint8_t face, uint32_t glyph, bool bold, float size, float outline);
    // A white spot, so that rectangles and texts share a texture.
    const GlyphImage& White() const { return _white; }
    int PageCount() const { return _pages.Count(); }
    void Upload() { _pages.Upload(); }
    // So many letters were drawn since the last frame that another text had better wait for the next one.
    bool IsTired() const { return _made >= 50; }
    // Call it between frames. Starts anew when sizes that nobody shows any more have filled too many pages.
    void Tidy();
    void Reset();

private:
    GlyphImage Make(uint8_t face, uint32_t glyph, bool bold, float size, float outline);
    GlyphImage Place(int width, int height, const std::vector<uint8_t>& coverage);
    void MakeWhite();

    const Fonts::Data& _fonts;
    PackedPages _pages;
    int _made = 0;
    std::unordered_map<uint64_t, GlyphImage> _images;
    GlyphImage _white;
    std::vector<uint8_t> _pixels;
};

}  // namespace engine
