// Hidden things are not painted, and what a page dims is painted only now and then. The pictures must be the same as if all were painted.
// PICTURES=FOLDER keeps those that differ, and SIZE=683x384 tests another window.
#include <SDL.h>
#include <png.h>

#include "engine/draw/canvas.h"
#include "engine/painter.h"
#include "support/every_page.h"
#include "uikit/turns.h"

static std::vector<uint8_t> SaveAndReadPixels(engine::Canvas& canvas, const std::filesystem::path& file) {
    EXPECT_TRUE(canvas.SavePicture(file));
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    EXPECT_TRUE(png_image_begin_read_from_file(&image, file.c_str()));
    image.format = PNG_FORMAT_RGB;
    std::vector<uint8_t> pixels(PNG_IMAGE_SIZE(image));
    png_image_finish_read(&image, nullptr, pixels.data(), 0, nullptr);
    return pixels;
}

TEST(SlowPictures, AreTheSameWhenAllOfThemIsPainted) {
    int width = 540, height = 960;
    if (const char* const size = std::getenv("SIZE")) std::sscanf(size, "%dx%d", &width, &height);
    GameTest::Options options;
    options.screen.y = engine::Fit::For(width, height).designHeight;
    GameTest test(options);
    const FreshFolder folder;
    test.Start();
    for (const auto& play : SampleProgress::All()) play();
    Turns::Clear();
    engine::Window window({.offscreen = true, .width = width, .height = height});
    engine::Canvas canvas(window, test.Game().GetFonts());
    SDL_SetHint("LAMPFOLK_PAINTS_ALL", "1");
    engine::Canvas whole(window, test.Game().GetFonts());
    SDL_SetHint("LAMPFOLK_PAINTS_ALL", "0");
    const auto paint = [&](engine::Canvas& on) {
        on.Begin();
        engine::Painter(on).Paint(test.Game());
        on.End();
    };
    OpenEveryPage(test, [&](std::string_view page) {
        test.Step(0.05);
        for (engine::Canvas* const on : {&whole, &canvas, &canvas}) paint(*on);
        test.Step(0);
        paint(canvas);  // reuses what the last frame has kept
        const std::vector<uint8_t> is = SaveAndReadPixels(canvas, folder / "is.png");
        paint(whole);
        const std::vector<uint8_t> all = SaveAndReadPixels(whole, folder / "all.png");
        ASSERT_EQ(is.size(), all.size());
        int different = 0;
        // Colours may differ by up to 8: where only a part of a picture is painted anew, its pixels are sampled at slightly different points.
        for (size_t i = 0; i < is.size(); ++i) different += std::abs(is[i] - all[i]) > 8;
        EXPECT_EQ(different, 0) << page;
        if (different == 0 || !std::getenv("PICTURES")) return;
        std::filesystem::copy_file(folder / "is.png", std::filesystem::path(std::getenv("PICTURES")) / (std::string(page) + "_is.png"),
            std::filesystem::copy_options::overwrite_existing);
        std::filesystem::copy_file(folder / "all.png", std::filesystem::path(std::getenv("PICTURES")) / (std::string(page) + "_all.png"),
            std::filesystem::copy_options::overwrite_existing);
    });
}
