#include "engine/draw/pages.h"
#include "paint_fixture.h"

namespace engine {

TEST(Geometry, ColoursAreReadFromText) {
    struct Case { const char* text; const char* back; };
    for (const Case& c : {Case{"#fF8000", "#FF8000"}, Case{"#FF800080", "#FF800080"}, Case{"#FF8000FF", "#FF8000"}, Case{"FF8000", ""}, Case{"#FF80", ""}, Case{"#GG8000", ""}, Case{"", ""}}) {
        const auto color = Color::Parse(c.text);
        EXPECT_EQ(color ? color->ToText() : "", c.back) << c.text;
    }
}

TEST(Geometry, PlacementsNestAndLeadBack) {
    const Matrix parent = Matrix::Place({100, 50}, 90, {2, 1}), child = Matrix::Place({10, 0}, 0, {1, 3});
    const Vec2 point = parent * child * Vec2{1, 1};
    EXPECT_NEAR(point.x, 97, 1e-3);
    EXPECT_NEAR(point.y, 72, 1e-3);
    const Vec2 back = (parent * child).Inverse() * point;
    EXPECT_NEAR(back.x, 1, 1e-3);
    EXPECT_NEAR(back.y, 1, 1e-3);
    const Rect bounds = parent.Bounds({0, 0, 10, 20});
    EXPECT_NEAR(bounds.x, 80, 1e-3);
    EXPECT_NEAR(bounds.y, 50, 1e-3);
    EXPECT_NEAR(bounds.w, 20, 1e-3);
    EXPECT_NEAR(bounds.h, 20, 1e-3);
}

TEST(Fit, TheDesignSpaceFollowsTheWindowBetweenItsLimits) {
    struct Case { int width, height; float designHeight, scale, left, top; };
    for (const Case& c : {Case{1080, 1920, 1920, 1, 0, 0}, Case{540, 960, 1920, .5f, 0, 0}, Case{750, 1000, 1440, .6944f, 0, 0},
                          Case{1920, 1080, 1440, .75f, 555, 0}, Case{540, 1260, 2520, .5f, 0, 0}, Case{540, 2000, 2520, .5f, 0, 370}}) {
        SCOPED_TRACE(fmt::format("{} x {}", c.width, c.height));
        const Fit fit = Fit::For(c.width, c.height);
        EXPECT_NEAR(fit.designHeight, c.designHeight, .01f);
        EXPECT_NEAR(fit.scale, c.scale, .001f);
        EXPECT_NEAR(fit.left, c.left, 1);
        EXPECT_NEAR(fit.top, c.top, 1);
        const Vec2 corner = fit.ToDesign(fit.left, fit.top);
        EXPECT_NEAR(corner.x, 0, .01f);
        EXPECT_NEAR(corner.y, fit.designHeight, .01f);
        EXPECT_TRUE(fit.Everything().Grown(.1f).Contains({0, 0}));
    }
}

TEST(Atlases, FindsSpritesAndRemembersWhatIsMissing) {
    const TestAtlas files;
    Atlases atlases(files.folder.path);
    const Sprite* const disc = atlases.Find("spriteatlas-test", "disc");
    ASSERT_TRUE(disc);
    EXPECT_EQ(disc, atlases.Find("test/disc"));
    EXPECT_EQ(disc->trimmed, (Rect{5, 5, 10, 10}));
    EXPECT_EQ(disc->pivot, (Vec2{10, 10}));
    EXPECT_EQ(atlases.All("test").size(), 5u);
    EXPECT_TRUE(atlases.Missing().empty());
    EXPECT_FALSE(atlases.Find("test", "moon"));
    EXPECT_FALSE(atlases.Find("no_such", "moon"));
    EXPECT_FALSE(atlases.Find("../test", "disc"));
    EXPECT_EQ(atlases.Missing(), (std::set<std::string>{"../test/disc", "no_such/moon", "test/moon"}));
}

TEST(Pages, LeaveMemoryWhenNobodySeesThemAndComeBack) {
    const TestAtlas files;
    Atlases atlases(files.folder.path);
    Window window({.offscreen = true});
    PageTextures pages(window.Renderer(), false, true);
    const AtlasPage& page = *atlases.Find("test/disc")->page;
    for (const double start : {1000.0, 2000.0}) {
        pages.LetGo(start);
        ASSERT_TRUE(pages.Get(page));
        pages.LetGo(start + 100);
        pages.Get(page);  // somebody looks
        pages.LetGo(start + 100 + PageTextures::kKept - 1);
        EXPECT_EQ(pages.Count(), 1);
        pages.LetGo(start + 100 + PageTextures::kKept);
        EXPECT_EQ(pages.Count(), 0);
    }
}

TEST(Atlases, WrongFilesAreNamedWithTheirLine) {
    const FreshFolder folder;
    Atlases atlases(folder.path);
    struct Case { const char* name; const char* text; const char* place; };
    for (const Case& c : {Case{"a", "page a.png 64 64 1\nsprite x 1 2 oops", "a.atlas:2"}, Case{"b", "sprite x 1 1 1 1 1 1 1 1 1 1 0 0 0 0", "b.atlas:1"},
                          Case{"c", "\nnonsense", "c.atlas:2"}, Case{"d", "page d.png 0 64 1", "d.atlas:1"}}) {
        folder.Write(std::string(c.name) + ".atlas", c.text);
        try {
            atlases.Find(c.name, "x");
            ADD_FAILURE() << c.name;
        } catch (const std::runtime_error& error) {
            EXPECT_NE(std::string_view(error.what()).find(c.place), std::string::npos) << error.what();
        }
    }
}

}  // namespace engine
