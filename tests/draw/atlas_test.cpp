#include "engine/draw/pictures.h"
#include "paint_fixture.h"

#include <map>
#include <random>

namespace engine {

TEST(Geometry, ColoursAreReadFromText) {
    struct Case {
        const char* text;
        const char* back;  // what the colour is written as; empty if the text is no colour
    };
    for (const Case& c : {Case{"#fF8000", "#FF8000"}, Case{"#FF800080", "#FF800080"}, Case{"#FF8000FF", "#FF8000"}, Case{"FF8000", ""},
             Case{"#FF80", ""}, Case{"#GG8000", ""}, Case{"", ""}}) {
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
    struct Case {
        int width, height;
        float designHeight, scale, left, top;
    };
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
        EXPECT_TRUE(fit.WholeWindow().Grown(.1f).Contains({0, 0}));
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
    EXPECT_EQ(atlases.All("test").size(), 7u);
    EXPECT_TRUE(atlases.MissingSprites().empty());
    EXPECT_FALSE(atlases.Find("test", "moon"));
    EXPECT_FALSE(atlases.Find("no_such", "moon"));
    EXPECT_FALSE(atlases.Find("../test", "disc"));
    EXPECT_EQ(atlases.MissingSprites(), (std::set<std::string>{"../test/disc", "no_such/moon", "test/moon"}));
}

TEST(Pictures, LeaveMemoryWhenNobodySeesThemAndComeBack) {
    const TestAtlas files;
    Atlases atlases(files.folder.path);
    Window window({.offscreen = true});
    TextureSheets sheets(window.Renderer());
    Pictures pictures(sheets, true);
    const Sprite& disc = *atlases.Find("test/disc");
    double now = 1000;
    const auto paintFor = [&](double seconds) {
        for (double left = seconds; left > 0; left -= 0.25) sheets.Tidy(now += 0.25);
    };
    for (int round = 0; round < 2; ++round) {
        paintFor(0.25);
        ASSERT_TRUE(pictures.Get(disc, 0, false));
        paintFor(100);
        pictures.Get(disc, 0, false);  // a picture that is asked for is kept as long as one that has just been seen
        paintFor(TextureSheets::kKeepSeconds - 1);
        EXPECT_EQ(sheets.Count(), 1);
        paintFor(2);
        EXPECT_EQ(sheets.Count(), 0);
    }
}

// The pictures that were seen last stay loaded while the window is hidden, while the device sleeps and during a long frame.
TEST(TextureSheets, OnlyPaintedTimeMakesPicturesLeave) {
    Window window({.offscreen = true});
    TextureSheets sheets(window.Renderer());
    const std::vector<uint8_t> pixels(size_t(1000) * 1000 * 4);
    TextureSheets::Picture* seen = nullptr;
    sheets.Tidy(100);
    ASSERT_TRUE(sheets.Add(sheets.AddBorder(1000, 1000, pixels.data()), &seen));
    double now = 100;
    std::deque<TextureSheets::Picture*> others;
    for (const double away : {1.5, 20.0, 10000.0}) {
        sheets.Tidy(now += away);
        // Adds many large pictures, as when a page opens. They must not displace the one that was seen last.
        for (int i = 0; i < 12; ++i) sheets.Add(sheets.AddBorder(1000, 1000, pixels.data()), &others.emplace_back());
        ASSERT_TRUE(seen) << away;
        sheets.MarkSeen(*seen);
        for (int i = 0; i < 10; ++i) sheets.Tidy(now += 0.2), sheets.MarkSeen(*seen);
    }
}

// Adds thousands of pictures of all sizes, while old ones are dropped. None may overlap another, and those seen last must stay.
TEST(TextureSheets, PicturesNeverLieOnEachOther) {
    Window window({.offscreen = true});
    TextureSheets sheets(window.Renderer());
    std::mt19937 chance(7);
    std::deque<TextureSheets::Picture*> owners;
    const std::vector<uint8_t> pixels(size_t(5000) * 500 * 4);
    double now = 100;
    for (int frame = 0; frame < 300; ++frame) {
        sheets.Tidy(now += 0.2);
        for (size_t i = owners.size() > 60 ? owners.size() - 60 : 0; i < owners.size(); ++i)
            if (owners[i]) sheets.MarkSeen(*owners[i]);
        for (int i = 0; i < 20; ++i) {
            TextureSheets::Picture*& owner = owners.emplace_back();
            const int kind = int(chance() % 20), most = kind == 0 ? 500 : kind < 5 ? 200 : 60;
            const int width = 1 + int(chance() % unsigned(most)), height = 1 + int(chance() % unsigned(most));
            ASSERT_TRUE(sheets.Add(sheets.AddBorder(width, height, pixels.data()), &owner));
        }
        sheets.Upload();
        std::map<SDL_Texture*, std::vector<const TextureSheets::Picture*>> byTexture;
        for (const TextureSheets::Picture* const p : owners)
            if (p) byTexture[p->texture].push_back(p);
        if (frame % 30) continue;
        for (const auto& [texture, list] : byTexture)
            for (size_t a = 0; a < list.size(); ++a)
                for (size_t b = 0; b < a; ++b)
                    ASSERT_FALSE(
                        list[a]->u0 < list[b]->u1 && list[b]->u0 < list[a]->u1 && list[a]->v0 < list[b]->v1 && list[b]->v0 < list[a]->v1)
                        << frame;
        for (size_t i = owners.size() - 60; i < owners.size(); ++i) ASSERT_TRUE(owners[i]);
    }
    std::map<SDL_Texture*, int> pictures;
    for (const TextureSheets::Picture* const p : owners)
        if (p) ++pictures[p->texture];
    EXPECT_EQ(std::ranges::count_if(pictures, [](const auto& on) { return on.second > 1; }), 1) << "Only large ones lie alone";
    TextureSheets::Picture* large = nullptr;
    ASSERT_TRUE(sheets.Add(sheets.AddBorder(5000, 50, pixels.data()), &large));
    EXPECT_EQ(large->u0, 2.f / 5004);
}

TEST(Atlases, WrongFilesAreNamedWithTheirLine) {
    const FreshFolder folder;
    Atlases atlases(folder.path);
    struct Case {
        const char* name;
        const char* text;
        const char* place;  // the file and line that the error has to name
    };
    for (const Case& c :
        {Case{"a", "scale 1\nsprite x 1 2 oops", "a.atlas:2"}, Case{"b", "sprite x 1 1 0 1 1 1 1 1 1 1 0 0 0 0", "b.atlas:1"},
            Case{"c", "\nnonsense", "c.atlas:2"}, Case{"d", "scale 0", "d.atlas:1"}}) {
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
