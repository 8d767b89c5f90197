// A canvas that nobody sees, and an atlas of plain colours to paint on it with.
#pragma once
#include "engine/draw/canvas.h"

#include <fmt/format.h>
#include <gtest/gtest.h>
#include <png.h>
#include <zlib.h>

#include "support/fresh_folder.h"

namespace engine {

inline std::vector<std::filesystem::path> TestFonts() {
    return {SOURCE_DIR "/assets/fonts/Dosis-ExtraBold.otf", "/usr/share/fonts/truetype/dejavu/DejaVuSans-Bold.ttf"};
}

// Sprites of the atlas "test": white 20 x 20; half: left half red, right half blue, 20 x 20; frame: a red border of 5 around green,
// nine-slice, 20 x 20; disc: opaque in the middle 10 x 10 of 20 x 20, with its empty border cut away; strip: 20 x 20, yellow to both edges;
// hill: a green triangle, 64 x 64; dusk: white above, it fades downwards, slowly and then fast, 64 x 64.
struct TestAtlas {
    TestAtlas() {
        Add("white", 20, "0 0 20 20 10 10 0 0 0 0", [](int, int) { return 0xFFFFFFFF; });
        Add("half", 20, "0 0 20 20 0 20 0 0 0 0", [](int x, int) { return x < 10 ? 0xFF0000FF : 0xFFFF0000; });
        Add("frame", 20, "0 0 20 20 10 10 5 5 5 5",
            [](int x, int y) { return std::min(x, y) >= 5 && std::max(x, y) < 15 ? 0xFF00FF00 : 0xFF0000FF; });
        Add("disc", 10, "5 5 20 20 10 10 0 0 0 0", [](int, int) { return 0xFFFFFFFF; });
        Add("strip", 20, "0 0 20 20 0 20 0 0 0 0", [](int, int) { return 0xFF00FFFF; });
        Add("hill", 64, "0 0 64 64 32 64 0 0 0 0", [](int x, int y) { return std::abs(2 * x - 63) <= y ? 0xFF00FF00 : 0; });
        Add("dusk", 64, "0 0 64 64 32 32 0 0 0 0",
            [](int, int y) { return 0x01010101u * uint32_t(y < 24 ? 255 - 2 * y : 207 - 5 * (y - 24)); });
        folder.Write("test.atlas", _text);
        folder.Write("test.pixels", _pixels);
    }
    FreshFolder folder;

private:
    template <class Pixel>
    void Add(const char* name, int size, const char* shape, Pixel&& pixel) {
        std::vector<uint32_t> pixels;
        for (int y = 0; y < size; ++y)
            for (int x = 0; x < size; ++x) pixels.push_back(pixel(x, y));
        std::vector<uint8_t> packed(compressBound(pixels.size() * 4));
        uLongf bytes = packed.size();
        compress(packed.data(), &bytes, reinterpret_cast<const uint8_t*>(pixels.data()), pixels.size() * 4);
        _text += fmt::format("sprite {} {} {} {} {} {}\n", name, _pixels.size(), bytes, size, size, shape);
        _pixels.append(packed.begin(), packed.begin() + std::ptrdiff_t(bytes));
    }
    std::string _text, _pixels;
};

class Painting : public testing::Test {
protected:
    static constexpr Color Black = {0, 0, 0, 1}, Red = {1, 0, 0, 1}, Green = {0, 1, 0, 1}, Blue = {0, 0, 1, 1}, White = {1, 1, 1, 1},
                           Yellow = {1, 1, 0, 1};

    TestAtlas files;
    Atlases atlases{files.folder.path};
    Fonts fonts{TestFonts(), &atlases};
    Window window{{.offscreen = true, .width = 1080, .height = 1920}};
    Canvas canvas{window, fonts};

    const Sprite* Get(std::string_view name) { return atlases.Find("test", name); }
    template <class Paint>
    void PaintFrame(Paint&& paint) {
        canvas.Begin(Black);
        paint();
        canvas.End();
    }
    // Checks the colour of one point. A failure names the point.
    void ExpectPixel(float x, float y, const Color& color, float tolerance = 0.02f) {
        const Color is = canvas.PixelAt({x, y});
        const float off = std::max({std::abs(is.r - color.r), std::abs(is.g - color.g), std::abs(is.b - color.b)});
        EXPECT_LE(off, tolerance) << "at " << x << "," << y << " is " << is.WithAlpha(1).ToText() << " instead of "
                                  << color.WithAlpha(1).ToText();
    }
};

}  // namespace engine
