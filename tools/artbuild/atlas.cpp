#include "art.h"

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <sstream>

#include <fmt/format.h>
#include <png.h>
#include <zlib.h>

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
    png_set_IHDR(png, info, png_uint_32(width), png_uint_32(height), 8, PNG_COLOR_TYPE_RGBA, PNG_INTERLACE_NONE,
        PNG_COMPRESSION_TYPE_DEFAULT, PNG_FILTER_TYPE_DEFAULT);
    png_set_compression_level(png, 6);
    png_set_filter(png, 0, PNG_FILTER_NONE);  // flat colours pack well as they are, and load fastest
    png_write_info(png, info);
    png_set_bgr(png);
    for (int y = 0; y < height; ++y) png_write_row(png, reinterpret_cast<png_const_bytep>(pixels + size_t(y) * size_t(width)));
    png_write_end(png, nullptr);
    png_destroy_write_struct(&png, &info);
    if (std::fclose(stream) != 0) throw ArtError(file.string() + ": cannot be written");
}

// The game reads red first, cairo blue.
static void SwapRedAndBlue(std::vector<uint32_t>& pixels) {
    for (uint32_t& p : pixels) p = (p & 0xff00ff00) | (p & 0xff) << 16 | (p >> 16 & 0xff);
}

void WriteAtlas(const fs::path& out, const std::string& atlas, std::vector<Sprite> sprites) {
    std::stable_sort(sprites.begin(), sprites.end(),
        [](const Sprite& a, const Sprite& b) { return a.scale != b.scale ? a.scale < b.scale : a.name < b.name; });
    std::string text, pixels;
    double scale = 0;
    for (Sprite& sprite : sprites) {
        if (sprite.width > kLargestSide || sprite.height > kLargestSide)
            throw ArtError(fmt::format("{}: sprite \"{}\" is too large to be shown", sprite.origin, sprite.name));
        if (sprite.scale != scale) text += fmt::format("scale {}\n", scale = sprite.scale);
        SwapRedAndBlue(sprite.pixels);
        const size_t begin = pixels.size();
        uLongf size = compressBound(sprite.pixels.size() * 4);
        pixels.resize(begin + size);
        compress2(reinterpret_cast<Bytef*>(pixels.data() + begin), &size, reinterpret_cast<const Bytef*>(sprite.pixels.data()),
            sprite.pixels.size() * 4, 6);
        pixels.resize(begin + size);
        text += fmt::format("sprite {} {} {} {} {} {:g} {:g} {:g} {:g} {:g} {:g} {:g} {:g} {:g} {:g}\n", sprite.name, begin, size,
            sprite.width, sprite.height, sprite.full.x, sprite.full.y, sprite.full.width, sprite.full.height, sprite.pivotX, sprite.pivotY,
            sprite.slice[0], sprite.slice[1], sprite.slice[2], sprite.slice[3]);
    }
    for (const auto& [ending, content] : {std::pair(".pixels", &pixels), std::pair(".atlas", &text)}) {
        std::ofstream stream(out / (atlas + ending), std::ios::binary);
        stream << *content;
        if (!stream.flush()) throw ArtError((out / (atlas + ending)).string() + ": cannot be written");
    }
}

std::vector<Sprite> ReadAtlas(const fs::path& out, const std::string& atlas) {
    const fs::path file = out / (atlas + ".atlas");
    std::ifstream stream(file), pixels(out / (atlas + ".pixels"), std::ios::binary);
    if (!stream || !pixels) throw ArtError(file.string() + ": is not there; build it first");
    std::vector<Sprite> sprites;
    double scale = 1;
    for (std::string line, kind; std::getline(stream, line);) {
        std::istringstream words(line);
        words >> kind;
        if (kind == "scale") {
            words >> scale;
        } else if (kind == "sprite") {
            Sprite& sprite = sprites.emplace_back();
            std::streamoff begin = 0;
            size_t bytes = 0;
            words >> sprite.name >> begin >> bytes >> sprite.width >> sprite.height >> sprite.full.x >> sprite.full.y >>
                sprite.full.width >> sprite.full.height >> sprite.pivotX >> sprite.pivotY;
            for (double& side : sprite.slice) words >> side;
            sprite.scale = scale;
            std::string packed(bytes, 0);
            pixels.seekg(begin).read(packed.data(), std::streamsize(bytes));
            sprite.pixels.resize(size_t(sprite.width) * size_t(sprite.height));
            uLongf size = sprite.pixels.size() * 4;
            if (!pixels || uncompress(reinterpret_cast<Bytef*>(sprite.pixels.data()), &size, reinterpret_cast<const Bytef*>(packed.data()),
                               bytes) != Z_OK)
                throw ArtError(fmt::format("{}: the pixels of \"{}\" cannot be read", file.string(), sprite.name));
            SwapRedAndBlue(sprite.pixels);
        }
        if (!words) throw ArtError(file.string() + ": cannot be understood: " + line);
    }
    return sprites;
}
