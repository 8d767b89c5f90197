// A canvas that nobody sees, and an atlas of plain colours to paint on it with.
#pragma once
#include "engine/draw/canvas.h"

#include <fmt/format.h>
#include <gtest/gtest.h>
#include <png.h>

#include "support/fresh_folder.h"

namespace engine {

inline std::vector<std::filesystem::path> TestFonts() {
    return {"/usr/share/fonts/opentype/dosis/Dosis-ExtraBold.otf", "/usr/share/fonts/truetype/dejavu/DejaVuSans-Bold.ttf"};
}

// Sprites of the atlas "test", each with two transparent pixels around it:
// white 20 x 20; half: left half red, right half blue, 20 x 20; frame: a red border of 5 around green, nine-slice, 20 x 20;
// disc: opaque in the middle 10 x 10 of 20 x 20, with its empty border cut away; strip: 20 x 20, yellow to both edges.
struct TestAtlas {
    TestAtlas() {
        constexpr int size = 128;
        std::vector<uint32_t> pixels(size * size);
        const auto fill = [&](int x, int y, int w, int h, uint32_t abgr) {
            for (int row = y; row < y + h; ++row) std::fill_n(pixels.begin() + row * size + x, w, abgr);
        };
        fill(2, 2, 20, 20, 0xFFFFFFFF);
        fill(24, 2, 10, 20, 0xFF0000FF);
        fill(34, 2, 10, 20, 0xFFFF0000);
        fill(46, 2, 20, 20, 0xFF0000FF);
        fill(51, 7, 10, 10, 0xFF00FF00);
        fill(68, 2, 10, 10, 0xFFFFFFFF);
        fill(90, 2, 20, 20, 0xFF00FFFF);
        png_image image{};
        image.version = PNG_IMAGE_VERSION;
        image.width = image.height = size;
        image.format = PNG_FORMAT_RGBA;
        png_image_write_to_file(&image, (folder.path / "test_0.png").c_str(), 0, pixels.data(), 0, nullptr);
        folder.Write("test.atlas", "page test_0.png 128 128 1\n"
                                   "sprite white 2 2 20 20 0 0 20 20 10 10 0 0 0 0\n"
                                   "sprite half 24 2 20 20 0 0 20 20 0 20 0 0 0 0\n"
                                   "sprite frame 46 2 20 20 0 0 20 20 10 10 5 5 5 5\n"
                                   "sprite disc 68 2 10 10 5 5 20 20 10 10 0 0 0 0\n"
                                   "sprite strip 90 2 20 20 0 0 20 20 0 20 0 0 0 0\n");
    }
    FreshFolder folder;
};

class Painting : public testing::Test {
protected:
    static constexpr Color Black = {0, 0, 0, 1}, Red = {1, 0, 0, 1}, Green = {0, 1, 0, 1}, Blue = {0, 0, 1, 1}, White = {1, 1, 1, 1}, Yellow = {1, 1, 0, 1};

    TestAtlas files;
    Atlases atlases{files.folder.path};
    Fonts fonts{TestFonts(), &atlases};
    Window window{{.offscreen = true, .width = 1080, .height = 1920}};
    Canvas canvas{window, fonts};

    const Sprite* Get(std::string_view name) { return atlases.Find("test", name); }
    template <class Paint>
    void Frame(Paint&& paint) {
        canvas.Begin(Black);
        paint();
        canvas.End();
    }
    // "10,20" and so on in a failure tells which point was wrong.
    void ExpectPixel(float x, float y, const Color& color, float tolerance = 0.02f) {
        const Color is = canvas.PixelAt({x, y});
        const float off = std::max({std::abs(is.r - color.r), std::abs(is.g - color.g), std::abs(is.b - color.b)});
        EXPECT_LE(off, tolerance) << "at " << x << "," << y << " is " << is.WithAlpha(1).ToText() << " instead of " << color.WithAlpha(1).ToText();
    }
};

}  // namespace engine
