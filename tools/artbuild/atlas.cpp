#include "art.h"

#include <algorithm>
#include <climits>
#include <cstdio>
#include <fstream>
#include <map>
#include <sstream>

#include <fmt/format.h>
#include <png.h>

namespace {

struct Place {
    int x, y;
};

// Lays rectangles along a rising skyline, each where its top ends lowest.
class Skyline {
public:
    explicit Skyline(int width) : _width(width), _steps{{kPadding, kPadding, width - kPadding}} {}

    bool Add(int width, int height, int maxHeight, Place& place) {
        size_t best = 0;
        int bestBottom = INT_MAX, bestY = 0;
        for (size_t i = 0; i < _steps.size(); ++i) {
            if (_steps[i].x + width + kPadding > _width) break;
            int y = 0, left = width + kPadding;
            for (size_t j = i; left > 0 && j < _steps.size(); ++j) {
                y = std::max(y, _steps[j].y);
                left -= _steps[j].width;
            }
            if (y + height + kPadding <= maxHeight && y + height < bestBottom) {
                bestBottom = y + height;
                bestY = y;
                best = i;
            }
        }
        if (bestBottom == INT_MAX) return false;
        place = {_steps[best].x, bestY};
        Step step{place.x, bestY + height + kPadding, width + kPadding};
        _bottom = std::max(_bottom, step.y);
        int covered = step.width;
        auto at = _steps.begin() + ptrdiff_t(best);
        while (at != _steps.end() && covered >= at->width) {
            covered -= at->width;
            at = _steps.erase(at);
        }
        if (at != _steps.end()) {
            at->x += covered;
            at->width -= covered;
        }
        _steps.insert(at, step);
        return true;
    }
    int Bottom() const { return _bottom; }

private:
    struct Step {
        int x, y, width;
    };
    int _width;
    int _bottom = 0;
    std::vector<Step> _steps;
};

// Tries many widths for one page and keeps the smallest. What does not fit any more stays in `sprites`.
Page PackPage(std::vector<Sprite*>& sprites) {
    int widest = 0;
    for (const Sprite* sprite : sprites) widest = std::max(widest, sprite->width);
    long bestArea = LONG_MAX;
    int bestWidth = kMaxPage;
    for (int width = (widest + 2 * kPadding + 3) / 4 * 4; width <= kMaxPage; width += width < 512 ? 4 : 16) {
        Skyline skyline(width);
        Place place;
        if (!std::all_of(sprites.begin(), sprites.end(), [&](Sprite* sprite) { return skyline.Add(sprite->width, sprite->height, kMaxPage, place); }))
            continue;
        // A long thin page is slower to use than a square one of nearly the same size.
        const long area = long(width) * skyline.Bottom() + 8L * std::abs(width - skyline.Bottom());
        if (area < bestArea) {
            bestArea = area;
            bestWidth = width;
        }
    }
    Page page;
    Skyline skyline(bestWidth);
    std::vector<Sprite*> rest;
    for (Sprite* sprite : sprites) {
        Place place;
        if (skyline.Add(sprite->width, sprite->height, kMaxPage, place)) {
            sprite->x = place.x;
            sprite->y = place.y;
            page.sprites.push_back(std::move(*sprite));
        } else {
            rest.push_back(sprite);
        }
    }
    page.width = bestWidth;
    page.height = skyline.Bottom();
    sprites = rest;
    return page;
}

}  // namespace

std::vector<Page> Pack(std::vector<Sprite> sprites) {
    std::map<double, std::vector<Sprite*>> byScale;
    for (Sprite& sprite : sprites) {
        if (sprite.width + 2 * kPadding > kMaxPage || sprite.height + 2 * kPadding > kMaxPage)
            throw ArtError(fmt::format("{}: sprite \"{}\" is larger than a page", sprite.origin, sprite.name));
        byScale[sprite.scale].push_back(&sprite);
    }
    std::vector<Page> pages;
    for (auto& [scale, list] : byScale) {
        std::stable_sort(list.begin(), list.end(), [](const Sprite* a, const Sprite* b) {
            return a->height != b->height ? a->height > b->height : a->width > b->width;
        });
        while (!list.empty()) {
            pages.push_back(PackPage(list));
            pages.back().scale = scale;
        }
    }
    return pages;
}

void WritePng(const fs::path& file, int width, int height, const uint32_t* pixels) {
    FILE* stream = std::fopen(file.c_str(), "wb");
    if (!stream) throw ArtError(file.string() + ": cannot be written");
    png_structp png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
    png_infop info = png_create_info_struct(png);
    if (setjmp(png_jmpbuf(png))) {
        png_destroy_write_struct(&png, &info);
        std::fclose(stream);
        throw ArtError(file.string() + ": cannot be written");
    }
    png_init_io(png, stream);
    png_set_IHDR(png, info, png_uint_32(width), png_uint_32(height), 8, PNG_COLOR_TYPE_RGBA, PNG_INTERLACE_NONE, PNG_COMPRESSION_TYPE_DEFAULT,
        PNG_FILTER_TYPE_DEFAULT);
    png_set_compression_level(png, 6);
    png_set_filter(png, 0, PNG_FILTER_NONE);  // flat colours pack well as they are, and load fastest
    png_write_info(png, info);
    png_set_bgr(png);
    for (int y = 0; y < height; ++y) png_write_row(png, reinterpret_cast<png_const_bytep>(pixels + size_t(y) * size_t(width)));
    png_write_end(png, nullptr);
    png_destroy_write_struct(&png, &info);
    if (std::fclose(stream) != 0) throw ArtError(file.string() + ": cannot be written");
}

void WriteAtlas(const fs::path& out, const std::string& atlas, std::vector<Page>& pages) {
    std::string text;
    for (size_t i = 0; i < pages.size(); ++i) {
        Page& page = pages[i];
        page.file = fmt::format("{}_{}.png", atlas, i);
        std::vector<uint32_t> pixels(size_t(page.width) * size_t(page.height));
        text += fmt::format("page {} {} {} {}\n", page.file, page.width, page.height, page.scale);
        std::sort(page.sprites.begin(), page.sprites.end(), [](const Sprite& a, const Sprite& b) { return a.name < b.name; });
        for (const Sprite& sprite : page.sprites) {
            for (int y = 0; y < sprite.height; ++y)
                std::copy_n(&sprite.pixels[size_t(y) * size_t(sprite.width)], sprite.width, &pixels[size_t(y + sprite.y) * size_t(page.width) + size_t(sprite.x)]);
            text += fmt::format("sprite {} {} {} {} {} {:g} {:g} {:g} {:g} {:g} {:g} {:g} {:g} {:g} {:g}\n", sprite.name, sprite.x, sprite.y, sprite.width,
                sprite.height, sprite.full.x, sprite.full.y, sprite.full.width, sprite.full.height, sprite.pivotX, sprite.pivotY, sprite.slice[0],
                sprite.slice[1], sprite.slice[2], sprite.slice[3]);
        }
        WritePng(out / page.file, page.width, page.height, pixels.data());
    }
    for (size_t i = pages.size(); fs::remove(out / fmt::format("{}_{}.png", atlas, i)); ++i) {}
    std::ofstream stream(out / (atlas + ".atlas"), std::ios::binary);
    stream << text;
    if (!stream.flush()) throw ArtError((out / (atlas + ".atlas")).string() + ": cannot be written");
}

std::vector<Page> ReadAtlas(const fs::path& out, const std::string& atlas) {
    const fs::path file = out / (atlas + ".atlas");
    std::ifstream stream(file);
    if (!stream) throw ArtError(file.string() + ": is not there; build it first");
    std::vector<Page> pages;
    for (std::string line, kind; std::getline(stream, line);) {
        std::istringstream words(line);
        words >> kind;
        if (kind == "page") {
            Page& page = pages.emplace_back();
            words >> page.file >> page.width >> page.height >> page.scale;
        } else if (kind == "sprite" && !pages.empty()) {
            Sprite& sprite = pages.back().sprites.emplace_back();
            words >> sprite.name >> sprite.x >> sprite.y >> sprite.width >> sprite.height >> sprite.full.x >> sprite.full.y >> sprite.full.width >>
                sprite.full.height >> sprite.pivotX >> sprite.pivotY;
            for (double& side : sprite.slice) words >> side;
        }
        if (!words) throw ArtError(file.string() + ": cannot be understood: " + line);
    }
    return pages;
}
