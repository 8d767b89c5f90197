#include "paint_fixture.h"

#include <SDL.h>
#include <atomic>
#include <functional>
#include <new>
#include <random>

#include "engine/draw/repaint.h"

namespace {
std::atomic<long> allocations;
}
void* operator new(size_t size) {
    ++allocations;
    if (void* const memory = std::malloc(size ? size : 1)) return memory;
    throw std::bad_alloc();
}
void* operator new(size_t size, const std::nothrow_t&) noexcept {
    ++allocations;
    return std::malloc(size ? size : 1);
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace engine {

TEST_F(Painting, SpritesStandByTheirPivotWithYUp) {
    PaintFrame([&] {
        canvas.Draw(Get("half"), Vec2{100, 100});  // its pivot is the lower left
        canvas.Draw(Get("half"), Rect{200, 100, 40, 20}, {.flip = Flip::Horizontal});
        const Quad turned{Get("half"), Matrix::Place({300, 100}, 90, {2, 2})};
        canvas.Draw({&turned, 1});
    });
    ExpectPixel(105, 110, Red);
    ExpectPixel(115, 110, Blue);
    ExpectPixel(105, 95, Black);
    ExpectPixel(210, 110, Blue);
    ExpectPixel(230, 110, Red);
    ExpectPixel(280, 110, Red);
    ExpectPixel(280, 130, Blue);
    ExpectPixel(320, 110, Black);
}

TEST_F(Painting, ColoursMultiplyAndEdgesStayClean) {
    PaintFrame([&] {
        canvas.FillRect({0, 0, 500, 500}, White);
        canvas.Save();
        canvas.Tint({1, 1, 1, .5f});
        canvas.Draw(Get("white"), Rect{100, 100, 20, 20}, {.color = {1, 0, 0, .5f}});
        canvas.Restore();
        canvas.Draw(Get("white"), Rect{200.5f, 100.5f, 20, 20});  // white on white leaves no dark fringe
        canvas.Glow(true);
        canvas.FillRect({300, 600, 20, 20}, {0, .5f, 0, 1});
        canvas.FillRect({300, 600, 20, 20}, {.5f, 0, 0, .5f});
    });
    ExpectPixel(110, 110, {1, .75f, .75f, 1});
    for (const float x : {199.5f, 200.5f, 219.5f, 220.5f, 221.5f}) ExpectPixel(x, 110, White);
    ExpectPixel(310, 610, {.25f, .5f, 0, 1});
}

TEST_F(Painting, NineSliceKeepsItsBorders) {
    PaintFrame([&] {
        canvas.Draw(Get("frame"), Rect{100, 100, 200, 100});
        canvas.Draw(Get("frame"), Rect{400, 100, 200, 100}, {.sliced = false});
        canvas.Draw(Get("frame"), Rect{700, 100, 6, 100});  // narrower than its borders
    });
    for (const Vec2 border : {Vec2{103, 150}, Vec2{297, 150}, Vec2{200, 103}, Vec2{200, 197}, Vec2{430, 150}})
        ExpectPixel(border.x, border.y, Red);
    for (const Vec2 inside : {Vec2{108, 150}, Vec2{292, 108}, Vec2{200, 192}, Vec2{500, 150}}) ExpectPixel(inside.x, inside.y, Green);
    ExpectPixel(703, 150, Red, .1f);
    ExpectPixel(708, 150, Black);
}

TEST_F(Painting, ImagesFillByTheirAmount) {
    struct Case {
        ImageStyle style;
        Vec2 shown, hidden;  // a point that is painted, and one that is not
    };
    const Case cases[] = {
        {{.fill = FillMethod::Horizontal, .amount = .3f}, {25, 50}, {35, 50}},
        {{.fill = FillMethod::Horizontal, .amount = .3f, .fromEnd = true}, {75, 50}, {65, 50}},
        {{.fill = FillMethod::Vertical, .amount = .3f}, {50, 25}, {50, 35}},
        {{.fill = FillMethod::Vertical, .amount = .3f, .fromEnd = true}, {50, 75}, {50, 65}},
        {{.fill = FillMethod::Radial, .amount = .25f}, {90, 60}, {90, 40}},
        {{.fill = FillMethod::Radial, .amount = .25f, .fromEnd = true}, {10, 60}, {90, 60}},
        {{.fill = FillMethod::Radial, .amount = .9f}, {5, 50}, {40, 95}},
        {{.fill = FillMethod::Radial, .amount = .5f, .startAngle = 0}, {50, 10}, {50, 90}},
    };
    PaintFrame([&] {
        for (size_t i = 0; i < std::size(cases); ++i) canvas.Draw(Get("white"), Rect{float(i) * 120, 100, 100, 100}, cases[i].style);
        canvas.Draw(Get("white"), Rect{0, 300, 100, 100}, {.fill = FillMethod::Radial, .amount = 1});
        canvas.Draw(Get("white"), Rect{120, 300, 100, 100}, {.fill = FillMethod::Radial, .amount = 0});
        canvas.Draw(Get("half"), Rect{240, 300, 100, 100}, {.fill = FillMethod::Horizontal, .amount = .75f});
    });
    for (size_t i = 0; i < std::size(cases); ++i) {
        SCOPED_TRACE(i);
        ExpectPixel(float(i) * 120 + cases[i].shown.x, 100 + cases[i].shown.y, White);
        ExpectPixel(float(i) * 120 + cases[i].hidden.x, 100 + cases[i].hidden.y, Black);
    }
    for (const Vec2 p : {Vec2{3, 303}, Vec2{97, 303}, Vec2{97, 397}, Vec2{3, 397}, Vec2{48, 397}}) ExpectPixel(p.x, p.y, White);
    ExpectPixel(170, 350, Black);
    ExpectPixel(285, 350, Red);  // a filled image is cut off, not squeezed
    ExpectPixel(310, 350, Blue);
}

TEST_F(Painting, TheGreyTwinKeepsItsLight) {
    PaintFrame([&] {
        canvas.FillRect({0, 0, 300, 300}, Blue);
        canvas.Draw(Get("half"), Rect{100, 100, 20, 20}, {.grey = true});
        canvas.Draw(Get("half"), Rect{200, 100, 20, 20});
    });
    ExpectPixel(105, 110, {.21f, .21f, .21f, 1});
    ExpectPixel(115, 110, {.07f, .07f, .07f, 1});
    ExpectPixel(205, 110, Red);
    ExpectPixel(50, 50, Blue);
}

TEST_F(Painting, GreyTwinsTakeNothingFromEachOther) {
    PaintFrame([&] {
        canvas.Draw(Get("half"), Rect{100, 100, 200, 200}, {.grey = true});
        canvas.Draw(Get("white"), Rect{400, 100, 200, 200}, {.grey = true});  // its grey picture lies beside that of "half" in the texture
    });
    ExpectPixel(290, 200, {.07f, .07f, .07f, 1});
    ExpectPixel(308, 200, Black);
    ExpectPixel(392, 200, Black);
}

TEST_F(Painting, ClipsCutEverythingAndEndWithRestore) {
    PaintFrame([&] {
        canvas.Save();
        canvas.Transform(Matrix::Move({100, 100}));
        canvas.Clip({0, 0, 50, 50});
        canvas.Clip({25, -100, 500, 500});
        canvas.Draw(Get("half"), Rect{0, 0, 100, 100}, {.color = White});
        const Quad turned{Get("white"), Matrix::Place({50, 50}, 45, {3, 3}), Green};
        canvas.Draw({&turned, 1});
        EXPECT_FALSE(canvas.IsVisible({60, 0, 10, 10}));
        EXPECT_TRUE(canvas.IsVisible({40, 0, 10, 10}));
        canvas.Restore();
        canvas.FillRect({300, 100, 10, 10}, White);
    });
    ExpectPixel(120, 110, Black);
    ExpectPixel(130, 110, Red);
    ExpectPixel(145, 110, Red);  // the picture is cut off at the clip's edge, not squeezed into the clip
    ExpectPixel(152, 110, Black);
    ExpectPixel(145, 145, Green);
    ExpectPixel(155, 155, Black);
    ExpectPixel(305, 105, White);
}

TEST_F(Painting, LayersFadeAsOneAndShowOnlyInTheirShape) {
    PaintFrame([&] {
        canvas.BeginLayer({100, 100, 100, 100}, {1, 1, 1, .5f});
        canvas.FillRect({100, 100, 100, 100}, Red);
        canvas.FillRect({100, 100, 100, 100}, White);
        canvas.EndLayer();
        for (const bool inverted : {false, true}) {
            canvas.Save();
            canvas.Transform(Matrix::Move({inverted ? 500.f : 300.f, 100}));
            canvas.BeginLayer({0, 0, 100, 100}, {}, Get("disc"), inverted);
            canvas.FillRect({-50, -50, 500, 500}, Green);
            canvas.BeginLayer({0, 0, 100, 50});
            canvas.FillRect({0, 0, 100, 100}, Blue);
            canvas.EndLayer();
            canvas.EndLayer();
            canvas.Restore();
        }
        canvas.FillRect({700, 100, 10, 10}, White);
    });
    ExpectPixel(150, 150, {.5f, .5f, .5f, 1});
    struct Case {
        Vec2 at;
        Color shape, inverted;  // expected where the picture is cut to the shape, and where it is cut to the rest
    };
    for (const Case& c : {Case{{50, 60}, Green, Black}, Case{{50, 40}, Blue, Black}, Case{{10, 60}, Black, Green},
             Case{{10, 40}, Black, Blue}, Case{{110, 60}, Black, Black}}) {
        ExpectPixel(300 + c.at.x, 100 + c.at.y, c.shape);
        ExpectPixel(500 + c.at.x, 100 + c.at.y, c.inverted);
    }
    ExpectPixel(705, 105, White);
}

// Layers are cut to a shape. Beside each other, one within another and below other pictures, they are painted again wherever something in them has
// changed, and only there.
TEST_F(Painting, LayersMissNoChange) {
    SDL_SetHint("LAMPFOLK_PAINTS_ALL", "1");
    Canvas whole(window, fonts);
    SDL_SetHint("LAMPFOLK_PAINTS_ALL", "0");
    std::minstd_rand chance(1);
    std::array<float, 5> moved{};
    const auto disc = [&](Canvas& on, size_t number, Vec2 at, const std::function<void()>& inside) {
        on.BeginLayer({at.x, at.y, 200, 200}, {1, 1, 1, number == 1 ? .5f + moved[0] / 100 : 1}, Get("disc"), number == 2);
        on.FillRect({at.x - 20, at.y + moved[number] * 4, 300, 60}, Green);
        on.Draw(Get("half"), Rect{at.x + moved[number], at.y, 100, 100});
        inside();
        on.EndLayer();
    };
    const auto paint = [&](Canvas& on, bool isDimmed) {
        on.Begin(Black);
        if (isDimmed) on.GetRepaint().BeginKeptPicture(1 + int64_t(moved[4]));
        on.FillRect({0, 0, 1080, 300}, Red);
        disc(on, 0, {100, 200}, [] {});
        disc(on, 1, {350, 200}, [&] { disc(on, 2, {400, 250}, [] {}); });
        if (isDimmed) {
            on.FillRect({0, 0, 1080, 1920}, {0, 0, 0, .5f});
            on.GetRepaint().EndKeptPicture();
        }
        disc(on, 3, {220, 210}, [] {});  // painted over the other layers
        on.End();
        std::vector<Color> seen;
        for (float y = 180.5f; y < 470; y += 9)
            for (float x = 80.5f; x < 640; x += 9) seen.push_back(on.PixelAt({x, y}));
        return seen;
    };
    for (int round = 0; round < 60; ++round) {
        moved[chance() % moved.size()] = float(chance() % 40);
        const bool isDimmed = round / 7 % 2;
        const std::vector<Color> is = paint(canvas, isDimmed), all = paint(whole, isDimmed);
        for (size_t i = 0; i < is.size(); ++i)
            ASSERT_LT(std::abs(is[i].r - all[i].r) + std::abs(is[i].g - all[i].g) + std::abs(is[i].b - all[i].b), .02f)
                << round << ", " << i;
    }
    paint(canvas, false), paint(canvas, false);
    EXPECT_EQ(canvas.GetRepaint().Screens(), 0);
}

TEST_F(Painting, StripsRepeatWithoutSeams) {
    PaintFrame([&] { canvas.DrawStrip(Get("strip"), {100, 100, 300, 20}, 1234.3f); });
    for (float x = 100.5f; x < 400; x += 1) ExpectPixel(x, 110, Yellow);
    ExpectPixel(99, 110, Black);
    ExpectPixel(401, 110, Black);
}

TEST_F(Painting, MuchSmallerSpritesAreAveraged) {
    const Quad small{Get("half"), Matrix::Place({100, 100}, 0, {.1f, .1f})};
    PaintFrame([&] { canvas.Draw({&small, 1}); });
    const Color left = canvas.PixelAt({100.5f, 101}), right = canvas.PixelAt({101.5f, 101});
    EXPECT_GT(left.r, left.b);
    EXPECT_GT(right.b, right.r);
    ExpectPixel(110, 110, Black);
}

TEST_F(Painting, ListsTakeFewBatchesAndSteadyFramesNoMemory) {
    TextLayout texts[20];
    const TextStyle style{.size = 40, .outline = 4};
    int round = 0;
    const auto paint = [&] {
        for (int i = 0; i < 20; ++i) {
            const Rect row{0, float(i) * 90, 1080, 80};
            canvas.Draw(Get("frame"), row);
            char text[8] = {char('0' + (round + i) % 10), '.', char('0' + round % 10), 'B'};
            texts[i].Set(fonts, text, style, row.Size());
            canvas.Draw(texts[i], row.Low());
            canvas.Draw(Get("white"), Rect{row.x, row.y, 40, 40}, {.color = Red});
        }
        ++round;
    };
    for (int i = 0; i < 30; ++i) PaintFrame(paint);
    const long before = allocations;
    for (int i = 0; i < 10; ++i) PaintFrame(paint);
    EXPECT_EQ(allocations - before, 0);
    EXPECT_LE(canvas.GetStats().batches, 3);
}

// Large things that nothing shines through hide what lies below, whatever lies around and above them.
TEST_F(Painting, WhatIsHiddenIsNotPainted) {
    const auto look = [&](Canvas& on) {
        on.Begin(Black);
        on.FillRect({0, 0, 1080, 1920}, Red);
        on.Draw(Get("half"), Rect{0, 0, 1080, 960});
        const Quad turned{Get("white"), Matrix::Place({540, 960}, 30, {10, 10})};
        on.Draw({&turned, 1});
        on.Draw(Get("frame"), Rect{200.3f, 300.6f, 600, 900});
        on.Draw(Get("disc"), Rect{700, 1000, 300, 300}, {.color = {0, 0, 1, .5f}});
        on.Draw(Get("half"), Rect{0, 1500, 1080, 300}, {.flip = Flip::Both});
        on.Glow(true);
        on.FillRect({0, 1400, 1080, 400}, {0, .5f, 0, 1});
        on.End();
        std::vector<Color> seen;
        for (float y = 7.5f; y < 1920; y += 41)
            for (float x = 3.5f; x < 1080; x += 29) seen.push_back(on.PixelAt({x, y}));
        return seen;
    };
    const std::vector<Color> seen = look(canvas);
    SDL_SetHint("LAMPFOLK_PAINTS_ALL", "1");
    Canvas whole(window, fonts);
    SDL_SetHint("LAMPFOLK_PAINTS_ALL", "0");
    EXPECT_EQ(seen, look(whole));
    EXPECT_LT(canvas.GetRepaint().Screens(), whole.GetRepaint().Screens() - 0.5);

    SDL_SetHint("LAMPFOLK_HAS_CARD", "1");  // to a graphics card pixels cost less than calls, so nothing is cut into pieces
    Canvas withCard(window, fonts);
    SDL_SetHint("LAMPFOLK_HAS_CARD", nullptr);
    EXPECT_EQ(seen, look(withCard));
    EXPECT_LT(withCard.GetStats().quads, canvas.GetStats().quads);
    EXPECT_LT(withCard.GetStats().batches, canvas.GetStats().batches);
}

// Only what has changed is painted: all of it, wherever it lies.
TEST_F(Painting, NoChangeIsMissed) {
    constexpr int columns = 17, rows = 30;
    std::minstd_rand chance(1);
    for (int round = 0; round < 60; ++round) {
        const unsigned rarity = 2 + unsigned(round) % 9;
        std::vector<bool> on(columns * rows);
        for (size_t i = 0; i < on.size(); ++i) on[i] = chance() % rarity == 0;
        PaintFrame([&] {
            for (size_t i = 0; i < on.size(); ++i)
                if (on[i]) canvas.FillRect({float(i % columns) * 64 + 20, float(i / columns) * 64 + 20, 10, 10}, Red);
        });
        if (round % 6 != 5) continue;
        for (size_t i = 0; i < on.size(); ++i) ExpectPixel(float(i % columns) * 64 + 25, float(i / columns) * 64 + 25, on[i] ? Red : Black);
        if (HasFailure()) return;
    }
}

// What stands still behind something that moves is not painted again in each frame, also where two such grounds overlap. When it changes
// itself, nothing of its old picture is left.
TEST_F(Painting, WhatRestsIsPaintedOnce) {
    float ground = 0, walker = 0;
    const auto paint = [&] {
        PaintFrame([&] {
            canvas.FillRect({0, 0, 1080, 1920}, {0, 0, 0.5f + ground, 1});
            for (int i = 0; i < 20; ++i) canvas.Draw(Get("hill"), Rect{0, 900, 1080, 800});
            canvas.GetRepaint().MarkPaintedAsStatic();
            canvas.FillRect({100 + walker, 1200, 50, 50}, Red);
            canvas.Save();
            canvas.Clip({300, 1000, 333, 333});
            canvas.FillRect({300, 1000, 333, 333}, {0, ground, 0, 1});
            canvas.GetRepaint().MarkPaintedAsStatic();
            canvas.FillRect({250 + walker, 1100, 50, 50}, Green);
            canvas.Restore();
        });
        return canvas.GetRepaint().Screens();
    };
    paint();
    double moving = 0;
    for (ground = 0; ground < .3f; ground += .1f) moving = paint();
    for (int i = 0; i < 4; ++i) paint();
    for (walker = 0; walker < 400; walker += 20) {
        const double resting = paint();
        if (walker > 60 && walker <= 200) EXPECT_LT(resting, moving / 8);
        if (walker > 200) ground += .01f;  // the ground, which has rested, changes again
        const float x = 275 + walker;
        if (x > 310 && x < 610) ExpectPixel(x, 1125, Green);
        ExpectPixel(620, 1010, {0, ground, 0, 1});
        ExpectPixel(20, 20, {0, 0, .5f + ground, 1});
        ExpectPixel(125 + walker, 1225, 125 + walker < 290 || 125 + walker > 640 ? Red : Color{0, ground, 0, 1});
        if (HasFailure()) return;
    }
}

// Without a graphics card, what moves all the time may be painted in every other frame only, but always as a whole. What has just begun to
// move does not wait, nor does what is drawn after AllowRepaintDelay().
TEST_F(Painting, WhatMovesAllTheTimeMayWait) {
    SDL_SetHint("LAMPFOLK_HURRIES", "1");
    Canvas hurried(window, fonts);
    SDL_SetHint("LAMPFOLK_HURRIES", "0");
    if (hurried.GetRepaint().HasGraphicsCard()) GTEST_SKIP();
    int frame = 0;
    const auto paint = [&](bool mayWait) {
        ++frame;
        hurried.Begin(Black);
        for (int i = 0; i < 3; ++i) hurried.Draw(Get("hill"), Rect{float(frame % 7), 960, 1000, 900});
        hurried.FillRect({100, 1000 + float(frame), 900, 40}, Red);
        if (frame > 85) hurried.FillRect({500 + float(frame), 100, 50, 50}, Green);
        if (mayWait) hurried.GetRepaint().AllowRepaintDelay();
        hurried.FillRect({100, 300 + float(frame), 900, 40}, Blue);  // moves as a list does while it is scrolled
        hurried.End();
        return hurried.GetRepaint().Screens();
    };
    for (int i = 0; i < 5; ++i) paint(false);                        // until the pictures are loaded
    for (int i = 0; i < 75; ++i) EXPECT_GT(paint(i < 20), .5) << i;  // what has moved for less than 30 frames does not wait, even if it may
    for (int i = 0; i < 10; ++i) {
        const bool waits = i % 2 == 0;
        const double screens = paint(true);
        if (waits) EXPECT_LT(screens, .1) << i;
        else EXPECT_GT(screens, .5) << i;
        for (const float x : {110.f, 520.f, 990.f})  // just below the blue bar: where it was a frame ago
            EXPECT_EQ(hurried.PixelAt({x, 999.5f + float(frame)}).r > .5f, waits) << i << " at " << x;
        EXPECT_LT(hurried.PixelAt({540, 299.5f + float(frame)}).b, .5f) << i;
        if (frame > 85) EXPECT_GT(hurried.PixelAt({525 + float(frame), 125}).g, .9f) << i;
    }
}

// The transparent corners of a picture are not painted, and a picture whose colours change evenly from top to bottom is painted as a plain gradient.
// That must not be seen, even if the picture is turned or mirrored.
TEST_F(Painting, APictureIsOnlyPaintedWhereItShows) {
    const auto paint = [&](Canvas& on, const std::function<void(Canvas&)>& what) {
        on.Begin({.2f, .3f, .4f, 1});
        what(on);
        on.End();
        std::vector<Color> seen;
        for (float y = 3.5f; y < 1920; y += 13)
            for (float x = 3.5f; x < 1080; x += 13) seen.push_back(on.PixelAt({x, y}));
        return seen;
    };
    SDL_SetHint("LAMPFOLK_PAINTS_ALL", "1");
    Canvas whole(window, fonts);
    SDL_SetHint("LAMPFOLK_PAINTS_ALL", "0");
    const auto turned = [this](const char* name, float degrees, Vec2 scale) {
        return [=, this](Canvas& on) {
            const Quad quad{Get(name), Matrix::Place({540, 960}, degrees, scale), {1, .5f, .7f, .9f}};
            on.Draw({&quad, 1});
        };
    };
    const auto upright = [this](const char* name, Flip flip) {
        return [=, this](Canvas& on) { on.Draw(Get(name), Rect{100.3f, 200.6f, 900, 1500}, {.color = {.6f, 1, .7f, .8f}, .flip = flip}); };
    };
    const std::function<void(Canvas&)> looks[] = {turned("hill", 0, {9, 12}), turned("hill", 30, {9, 12}), turned("hill", 200, {-9, 7}),
        turned("dusk", 0, {9, 12}), turned("dusk", 90, {9, 12}), upright("hill", Flip::None), upright("hill", Flip::Both),
        upright("dusk", Flip::None), upright("dusk", Flip::Vertical)};
    const std::function<void(Canvas&)> nothing = [](Canvas&) {};
    paint(canvas, nothing);
    for (size_t i = 0; i < std::size(looks); ++i) {
        const std::vector<Color> is = paint(canvas, looks[i]), all = paint(whole, looks[i]);
        double screens = canvas.GetRepaint().Screens();
        paint(canvas, nothing);
        screens -= canvas.GetRepaint().Screens();  // subtracts what the background costs without the picture
        float off = 0;
        for (size_t k = 0; k < is.size(); ++k)
            off = std::max({off, std::abs(is[k].r - all[k].r), std::abs(is[k].g - all[k].g), std::abs(is[k].b - all[k].b)});
        EXPECT_LE(off, .012f) << i;
        if (i != 4) EXPECT_LT(screens, whole.GetRepaint().Screens() * .8) << i;  // a sideways gradient is painted as a picture
    }
}

TEST_F(Painting, APictureThatCannotBeReadIsToldOnce) {
    files.folder.Write("broken.atlas", "sprite thing 0 20 20 20 0 0 20 20 10 10 0 0 0 0\n");
    for (int i = 0; i < 2; ++i) PaintFrame([&] { canvas.Draw(atlases.Find("broken", "thing"), Vec2{100, 100}); });
    const std::vector<std::string> problems = canvas.TakeProblems();
    ASSERT_EQ(problems.size(), 1u);
    EXPECT_NE(problems[0].find("broken.pixels"), std::string::npos);
}

TEST_F(Painting, PicturesLookLikeTheFrame) {
    PaintFrame([&] { canvas.FillRect({0, 0, 540, 1920}, Red); });
    const auto file = files.folder.path / "picture.png";
    ASSERT_TRUE(canvas.SavePicture(file));
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    ASSERT_TRUE(png_image_begin_read_from_file(&image, file.c_str()));
    image.format = PNG_FORMAT_RGBA;
    std::vector<uint32_t> pixels(image.width * image.height);
    png_image_finish_read(&image, nullptr, pixels.data(), 0, nullptr);
    EXPECT_EQ(image.width, 1080u);
    EXPECT_EQ(image.height, 1920u);
    EXPECT_EQ(pixels[0], 0xFF0000FF);
    EXPECT_EQ(pixels[1079], 0xFF000000);
    std::string error;
    EXPECT_FALSE(canvas.SavePicture("/nowhere/at/all.png", &error));
    EXPECT_FALSE(error.empty());
}

}  // namespace engine
