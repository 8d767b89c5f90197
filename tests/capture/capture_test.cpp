#include "capture/capture.h"

#include <gtest/gtest.h>
#include <png.h>

#include <algorithm>
#include <cmath>
#include <fstream>

#include "capture/particle_capture.h"
#include "capture/screen_shot_movie.h"
#include "support/expect_error.h"
#include "support/game_test.h"

using namespace engine;
namespace fs = std::filesystem;

namespace {

std::vector<fs::path> PicturesIn(const fs::path& folder) {
    std::vector<fs::path> files(fs::directory_iterator(folder), {});
    std::ranges::sort(files);
    return files;
}

Picture Open(const fs::path& file) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    EXPECT_TRUE(png_image_begin_read_from_file(&image, file.c_str())) << file;
    image.format = PNG_FORMAT_RGBA;
    Picture picture(static_cast<int>(image.width), static_cast<int>(image.height));
    png_image_finish_read(&image, nullptr, picture.pixels.data(), 0, nullptr);
    return picture;
}

// The picture's visible area in pixels. A half transparent pixel counts as half a pixel.
double VisiblePixels(const Picture& picture) {
    double covered = 0;
    for (size_t i = 3; i < picture.pixels.size(); i += 4) covered += picture.pixels[i] / 255.0;
    return covered;
}

bool IsCutOff(const Picture& picture) {
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; x += y % (picture.height - 1) ? picture.width - 1 : 1)
            if (picture.At(x, y)[3]) return true;
    return false;
}

// Lays the picture on black or white and compares it with what the screen showed there: the largest difference of a colour.
int LargestDifference(bool isWhite, const Picture& screen, const Picture& picture) {
    int farthest = 0;
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x)
            for (int c = 0; c < 3; ++c) {
                const uint8_t* const p = picture.At(x, y);
                const double laid = p[c] * p[3] / 255.0 + (isWhite ? 255 - p[3] : 0);
                farthest = std::max(farthest, static_cast<int>(std::abs(laid - screen.At(x + (isWhite ? picture.width : 0), y)[c])));
            }
    return farthest;
}

}  // namespace

TEST(Capture, AHeroShowsNoEdgeOnBlackNorOnWhite) {
    GameTest test;
    Object* const hero = Object::Make("hero", &test.Game().World());
    auto* const view = hero->Add<PuppetView>();
    Object::Make("camera", &test.Game().World())->Add<Camera>()->anchor = {0.5f, 0.2f};
    DoublePainter screen(test.Game(), 2161, 1000);  // of an odd width: the last column belongs to neither half
    for (const char* name : {"101", "104", "116"}) {
        view->SetPuppet(std::string("character_spine_") + name);
        view->Player().Play(0, "run", true);
        test.Step(0.1);
        const Picture shown = screen.Read(), picture = ToTransparent(shown);
        EXPECT_EQ(picture.width, 1080);
        EXPECT_GT(VisiblePixels(picture), 20'000) << name;
        EXPECT_LE(LargestDifference(false, shown, picture), 1) << name;
        EXPECT_LE(LargestDifference(true, shown, picture), 2) << name;
    }
}

TEST(Capture, LightKeepsItsColour) {
    Picture screen(2, 1);
    // A green light, painted over black and over white.
    std::ranges::copy(std::array<uint8_t, 8>{0, 200, 40, 255, 255, 255, 255, 255}, screen.pixels.begin());
    EXPECT_EQ(ToTransparent(screen).pixels, (std::vector<uint8_t>{0, 255, 51, 200}));
}

TEST(Capture, AClipIsAsManyPicturesAsItIsLongAndNeverOverwritesAnother) {
    GameTest test;
    const FreshFolder out;
    const auto shoot = [&] {
        return CaptureHero(test.Game(), {.name = "101", .clip = "attack", .out = (out / "blow").string(), .frames = 0, .rate = 10});
    };
    EXPECT_EQ(shoot(), out / "blow");
    EXPECT_EQ(shoot(), out / "blow (1)");
    const std::vector<fs::path> files = PicturesIn(out / "blow");
    ASSERT_EQ(files.size(), 6u);  // 0.6 seconds, at 10 pictures a second
    EXPECT_NE(Open(files[0]).pixels, Open(files[3]).pixels);
    EXPECT_EQ(test.Game().Of<CaptureClock>().frameRate, CaptureClock::kDefaultRate);
    EXPECT_TRUE(test.Game().World().Children().empty() || !test.Game().World().Find("scene")->IsActive());
}

TEST(Capture, AnEffectGoesOnEquallyFastAndTheCameraIsPutBack) {
    GameTest test;
    const FreshFolder out;
    Object::Make("other", &test.Game().World())->Add<Camera>()->zoom = 3;
    CaptureEffect(test.Game(), {.name = "fx_hit", .clip = "", .out = (out / "new/hit").string(), .frames = 45, .rate = 0});
    const std::vector<fs::path> files = PicturesIn(out / "new/hit");
    ASSERT_EQ(files.size(), 45u);
    EXPECT_EQ(files[7].filename(), "Frame0007.png");
    const Picture early = Open(files[2]), late = Open(files[20]), last = Open(files[44]);
    EXPECT_EQ(early.width, 1920);
    EXPECT_GT(VisiblePixels(early), 1000);
    EXPECT_GT(VisiblePixels(late), 10);  // a third of a second: scraps of paper still fly
    EXPECT_EQ(VisiblePixels(last), 0);
    EXPECT_EQ(Camera::Of(test.Game())->zoom, 3);
}

TEST(Capture, WhatCannotBeWrittenIsNoSuccess) {
    GameTest test;
    const FreshFolder out;
    out.Write("taken", "a file");
    const ExpectError expected("SafeWriteAllBytes failed!");
    EXPECT_THROW(CaptureEffect(test.Game(), {.name = "fx_hit", .clip = "", .out = (out / "taken").string(), .frames = 3, .rate = 0}),
        std::runtime_error);
    EXPECT_THROW(CaptureHero(test.Game(), {.name = "101", .clip = "attack", .out = (out / "taken/below").string(), .frames = 0, .rate = 0}),
        std::exception);
}

// Captures all heroes and effects, but only a few frames of each. The parts run in parallel.
class SlowCapture : public testing::TestWithParam<int> {};
constexpr int kParallelParts = 8;  // the captures are divided among so many tests, which can run at the same time
TEST_P(SlowCapture, EveryHeroFitsAndEveryEffectIsSeen) {
    GameTest test;
    const FreshFolder out;
    auto isInThisPart = [number = 0]() mutable { return number++ % kParallelParts == GetParam(); };
    for (const std::string& hero : HeroNames(test.Game()))
        for (const std::string& clip : ClipNames(test.Game(), hero)) {
            if (!isInThisPart()) continue;
            SCOPED_TRACE(hero + " " + clip);
            const fs::path folder =
                CaptureHero(test.Game(), {.name = hero, .clip = clip, .out = (out / "hero").string(), .frames = 0, .rate = 8});
            for (const fs::path& file : PicturesIn(folder)) EXPECT_FALSE(IsCutOff(Open(file))) << file.filename();
            fs::remove_all(folder);
        }
    for (const std::string& effect : EffectNames(test.Game())) {
        if (!isInThisPart()) continue;
        SCOPED_TRACE(effect);
        const fs::path folder =
            CaptureEffect(test.Game(), {.name = effect, .clip = "", .out = (out / "effect").string(), .frames = 3, .rate = 10});
        double most = 0;
        for (const fs::path& file : PicturesIn(folder)) most = std::max(most, VisiblePixels(Open(file)));
        EXPECT_GT(most, 50);
        fs::remove_all(folder);
    }
}
INSTANTIATE_TEST_SUITE_P(, SlowCapture, testing::Range(0, kParallelParts));
