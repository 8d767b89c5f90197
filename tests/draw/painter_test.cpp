// Tests how the Painter draws a game's objects: in which order, where and in which colours, and what it leaves out.
#include <SDL.h>

#include "engine/camera.h"
#include "engine/game.h"
#include "engine/painter.h"
#include "engine/particles.h"
#include "engine/templates.h"
#include "engine/widgets.h"
#include "paint_fixture.h"
#include "support/bare_assets.h"

namespace engine {

class Stage : public testing::Test {
protected:
    static constexpr Color Black = {0, 0, 0, 1}, Red = {1, 0, 0, 1}, Green = {0, 1, 0, 1}, Blue = {0, 0, 1, 1}, White = {1, 1, 1, 1},
                           Yellow = {1, 1, 0, 1};

    TestAtlas files;
    Game game{{.assets = MakeBareAssets(files.folder.path), .art = files.folder.path}};
    Window window{{.offscreen = true}};
    Canvas canvas{window, game.GetFonts()};
    Painter painter{canvas};

    void Paint() {
        canvas.Begin(Black);
        painter.Paint(game);
        canvas.End();
    }
    void ExpectPixel(float x, float y, const Color& color, float tolerance = 0.02f) {
        const Color is = canvas.PixelAt({x, y});
        const float off = std::max({std::abs(is.r - color.r), std::abs(is.g - color.g), std::abs(is.b - color.b)});
        EXPECT_LE(off, tolerance) << "at " << x << "," << y << " is " << is.WithAlpha(1).ToText() << " instead of "
                                  << color.WithAlpha(1).ToText();
    }
    // A plain rectangle on the interface, seen from its parent's lower left.
    Object& AddCard(const Rect& area, const Color& color, Object* parent = nullptr) {
        Object* const o = Object::Make("card", parent ? parent : &game.Interface());
        o->SetAnchors({0, 0}, {0, 0});
        o->SetPivot({0, 0});
        o->SetSizeDelta(area.Size());
        o->JumpTo(area.Low());
        o->Add<Shade>()->color = color;
        return *o;
    }
    // A sprite of 20 x 20 in the world.
    Object& AddSprite(Vec2 place, const char* sprite = "test/white") {
        Object* const o = Object::Make("thing", &game.World());
        o->JumpTo(place);
        o->Add<Image>()->SetSprite(sprite);
        return *o;
    }
    Camera& AddCamera() {
        Camera* const camera = Object::Make("camera", &game.World())->Add<Camera>();
        camera->anchor = {0.5f, 0.5f};
        return *camera;
    }
};

TEST_F(Stage, InterfaceLiesInOrderAboveTheWorld) {
    AddSprite({0, 0});
    Object& low = AddCard({500, 900, 100, 100}, Red);
    AddCard({550, 900, 100, 100}, Green);
    low.order = 1;
    AddCard({10, 10, 10, 10}, Blue, &low);
    Object& hidden = AddCard({0, 0, 1080, 1920}, White);
    hidden.SetActive(false);
    Paint();
    ExpectPixel(540, 960, Red);  // the red card lies above the world, and above its later sibling
    ExpectPixel(560, 960, Red);
    ExpectPixel(620, 960, Green);
    ExpectPixel(515, 915, Blue);
    low.SetActive(false);
    Paint();
    ExpectPixel(540, 960, White);
}

TEST_F(Stage, FadingAndGreyReachEverythingBelow) {
    Object& view = AddCard({0, 0, 1080, 1920}, Red);
    AddCard({100, 100, 100, 100}, White, &view);
    view.alpha = .5f;
    Object& badge = AddCard({500, 1000, 100, 100}, Green);
    badge.greyed = true;
    Paint();
    ExpectPixel(50, 50, {.5f, 0, 0, 1});
    ExpectPixel(150, 150, {.5f, .5f, .5f, 1});  // the red behind it does not shine through
    ExpectPixel(550, 1050, {.72f, .72f, .72f, 1});
}

TEST_F(Stage, TheCameraFollowsJumpsAndBlends) {
    Camera& camera = AddCamera();
    Object& hero = AddSprite({3, 0});
    Paint();
    ExpectPixel(840, 960, White);
    camera.Follow(hero, {1, 0});
    hero.JumpTo({7, 1});
    game.Step(0.04);
    Paint();
    ExpectPixel(540, 1060, White);
    EXPECT_NEAR(camera.ToScreen({8, 0}).x, 640, .01f);
    EXPECT_NEAR(camera.ToWorld({640, 960}).x, 8, .001f);

    // Half way between two ticks, hero and camera are painted half way between their two places.
    camera.ClearTargets();
    hero.SetPosition({8, 1});
    game.Step(0.02);
    hero.SetPosition({9, 1});
    game.Step(0.01);
    Paint();
    ExpectPixel(690, 1060, White);
    camera.JumpTo({9, 1});
    game.Step(0.02);
    Paint();
    ExpectPixel(540, 960, White);
}

TEST_F(Stage, PanelsInTheWorldCountInTheInterfacesUnits) {
    AddCamera();
    Object& fighter = AddSprite({1, 0});
    Object& bar = AddCard({0, 40, 100, 20}, Red, &fighter);
    AddCard({10, 5, 10, 10}, Green, &bar);
    Paint();
    ExpectPixel(640, 960, White);
    ExpectPixel(645, 4965, Black);
    bar.JumpTo({0, .4f});
    Paint();
    ExpectPixel(645, 1003, Red);
    ExpectPixel(735, 1015, Red);
    ExpectPixel(655, 1010, Green);
    EXPECT_NEAR(bar.Children()[0]->WorldPosition().x, 1.1f, .001f);
}

TEST_F(Stage, ScenerySurroundsTheFighters) {
    files.folder.Write("backgrounds/wood.xml", R"(<background title="Wood" light="#ffffff" hour="12" width="1000" atlases="test">
        <layer speed="1"><sprite name="white" x="100" y="10"/></layer>
        <layer speed="1" front="1"><sprite name="frame" x="300" y="10"/></layer>
    </background>)");
    Camera& camera = AddCamera();
    Object* const scene = Object::Make("scene", &game.World());
    ASSERT_TRUE(scene->Add<Backdrop>()->Show("wood"));
    EXPECT_FALSE(scene->Get<Backdrop>()->Show("nowhere"));
    AddSprite({1, .1f}, "test/strip");
    AddSprite({3, .1f}, "test/strip");
    camera.JumpTo({20, 0});
    Paint();
    ExpectPixel(640, 970, White);  // the scenery repeats after a thousand units
    ExpectPixel(840, 970, Green);
    camera.JumpTo({0, 0});
    Paint();
    ExpectPixel(645, 975, Yellow);  // a fighter in front of the far layer
    ExpectPixel(840, 970, Green);   // the near layer in front of a fighter
}

TEST_F(Stage, ParticlesFlyAndEnd) {
    AddCamera();
    Object* const o = Object::Make("sparks", &game.World());
    o->SetActive(false);
    auto* const sparks = o->Add<Particles>();
    sparks->sprite = "test/white";
    o->SetActive(true);
    EXPECT_EQ(sparks->Count(), 0);
    Object* const effect = Object::Make("effect", &game.World());
    files.folder.Write("objects/sparks.xml", R"(<object><has.Particles sprite="test/white" burst="3" rate="50" duration="0.2" life="0.4 0.4"
        speed="100 100" angle="90 90" grow="1 1" endColor="#ffffff" staysBehind="true"/></object>)");
    Object* const made = game.GetTemplates().Make("sparks", effect);
    ASSERT_TRUE(made);
    auto* const burst = made->Get<Particles>();
    EXPECT_EQ(burst->Count(), 3);
    for (int i = 0; i < 10; ++i) game.Step(0.02);
    EXPECT_NEAR(burst->Count(), 13, 1);
    Paint();
    ExpectPixel(540, 980, White);
    made->SetPosition({2, 0});
    game.Step(0.02);
    Paint();
    ExpectPixel(540, 980, White);  // particles stay where they began, though their source has moved
    ExpectPixel(740, 980, Black);
    for (int i = 0; i < 25; ++i) game.Step(0.02);
    EXPECT_FALSE(burst->IsPlaying());
}

// What lies behind something opaque costs nothing, such as the fight behind the sleep mode.
TEST_F(Stage, WhatNobodySeesIsNotPainted) {
    AddSprite({0, 0});
    AddCard({100, 100, 50, 50}, Red);
    Object& cover = AddCard({0, 0, 1080, 1920}, Blue);
    AddCard({200, 100, 50, 50}, Green, &cover);
    AddCard({300, 100, 50, 50}, Yellow);
    const auto quads = [this] {
        Paint();
        ExpectPixel(225, 125, Green);
        ExpectPixel(325, 125, Yellow);
        return canvas.GetStats().quads;
    };
    EXPECT_EQ(quads(), 3);
    cover.Get<Shade>()->color.a = 0.99f;
    EXPECT_EQ(quads(), 6);  // five objects, and the kept picture of the cover with all that lies below it
    cover.Get<Shade>()->color.a = 1;
    cover.order = -1;  // now the cover lies behind the red card
    EXPECT_EQ(quads(), 4);
    cover.JumpTo({2, 0});
    EXPECT_EQ(quads(), 5);
}

// The fight that a page dims is repainted only now and then, the page itself in every frame.
TEST_F(Stage, WhatADimDarkensIsPaintedNowAndThen) {
    Object& hero = AddCard({100, 100, 50, 50}, Red);
    Object& dim = AddCard({0, 0, 1080, 1920}, {0, 0, 0, .5f});
    Object& page = AddCard({500, 100, 50, 50}, Green, &dim);
    const Color dark{.5f, 0, 0, 1};
    const auto next = [&] {
        game.Step(1 / 60.);
        Paint();
    };
    next();
    ExpectPixel(125, 125, dark);
    hero.JumpTo({100, 300});
    page.JumpTo({500, 300});
    next();
    ExpectPixel(525, 325, Green);  // the page itself is painted in every frame
    ExpectPixel(525, 125, Black);
    ExpectPixel(125, 125, dark);
    next(), next();
    ExpectPixel(125, 125, Black);
    ExpectPixel(125, 325, dark);

    // When the dim changes its colour, the picture that was kept is wrong: all is painted at once.
    hero.JumpTo({100, 500});
    dim.Get<Shade>()->color = {0, 0, 1, .5f};
    next();
    ExpectPixel(125, 525, {.5f, 0, .5f, 1});
    hero.JumpTo({100, 700});
    Paint();  // painted again without a new frame, as for a screenshot
    ExpectPixel(125, 725, {.5f, 0, .5f, 1});
    hero.JumpTo({100, 500});
    SDL_Event lost{.type = SDL_RENDER_TARGETS_RESET};
    SDL_PushEvent(&lost);
    window.Poll();
    next();
    ExpectPixel(125, 525, {.5f, 0, .5f, 1});
    hero.JumpTo({100, 700});
    window.Resize(540, 960);
    next();
    ExpectPixel(125, 725, {.5f, 0, .5f, 1});
    hero.JumpTo({100, 500});
    dim.SetActive(false);
    next();
    ExpectPixel(125, 525, Red);
}

TEST_F(Stage, ParticlesWaitTheirTurn) {
    files.folder.Write(
        "objects/late.xml", R"(<object><has.Particles sprite="test/white" burst="3" duration="0.1" delay="0.1" life="0.1 0.1"/></object>)");
    Object* const late = game.GetTemplates().Make("late", &game.World());
    auto* const burst = late->Get<Particles>();
    const auto after = [&](int steps) {
        for (int i = 0; i < steps; ++i) game.Step(0.02);
        return burst->Count();
    };
    EXPECT_EQ(after(4), 0);
    EXPECT_EQ(after(2), 3);
    EXPECT_EQ(after(10), 0);
    EXPECT_FALSE(burst->IsPlaying());
}

TEST_F(Stage, APuppetMakesItsEntranceWheneverItAppears) {
    files.folder.Write("puppets/box.puppet",
        "sheet test\nbone lid all 0 0\ndraw lid=white\nclip open 0.2\n  0.2 lid 90\nclip idle 1 loop\n  wave lid 5\n");
    files.folder.Write("objects/box.xml", R"(<PuppetView puppet="box" first="open" clip="idle"/>)");
    Object* const box = game.GetTemplates().Make("box", &game.World());
    auto& player = box->Get<PuppetView>()->Player();
    for (int again = 0; again < 2; ++again) {
        EXPECT_TRUE(player.IsPlaying(0, "open"));
        for (int i = 0; i < 12; ++i) game.Step(0.02);
        EXPECT_TRUE(player.IsPlaying(0, "idle"));
        box->SetActive(false);
        box->SetActive(true);
    }
}

TEST_F(Stage, ParticlesAreAsBigAsTheirTemplateSays) {
    AddCamera();
    files.folder.Write("objects/dot.xml",
        R"(<object><Particles sprite="test/white" burst="1" life="9 9" speed="0 0" sizes="0.2 0.2" grow="1 1" endColor="#ffffff"/></object>)");
    ASSERT_TRUE(game.GetTemplates().Make("dot", &game.World()));
    game.Step(0.02);
    Paint();
    ExpectPixel(540, 960, White);
    ExpectPixel(540 + 6, 960, Black);  // the sprite in its own size would cover this point
}

}  // namespace engine
