#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/scenery/background.h"

using engine::BackgroundData;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// The area of a sprite, relative to its pivot: a square of 100 units for every name but "nowhere", which stands for a sprite that doesn't exist.
std::optional<BackgroundData::Box> FindSquareBox(std::string_view name) {
    if (name == "nowhere") return {};
    return BackgroundData::Box{-50, 0, 50, 100};
}

BackgroundData Parse(const std::string& layers) {
    return BackgroundData::Parse("<background width=\"400\">\n" + layers + "\n</background>", "wood.xml", FindSquareBox);
}

std::vector<BackgroundData::PlacedSprite> VisibleSprites(
    const BackgroundData& data, double scroll, double time = 0, BackgroundData::Part part = BackgroundData::Part::behindFighters) {
    std::vector<BackgroundData::PlacedSprite> picture;
    data.VisitSprites(part, scroll, 1000, time, [&](const BackgroundData::PlacedSprite& placed) { picture.push_back(placed); });
    return picture;
}

std::vector<int> SpritePositions(const BackgroundData& data, double scroll, double time = 0) {
    std::vector<int> places;
    for (const auto& placed : VisibleSprites(data, scroll, time)) places.push_back(int(std::lround(placed.x)));
    return places;
}

}  // namespace

TEST(Background, ShowsEachSpriteAsLongAsAnyOfItIsInView) {
    const auto data = Parse(R"(<layer speed="0.5"><sprite name="tree" x="100"/></layer>)");
    EXPECT_THAT(SpritePositions(data, 0), ElementsAre(100, 500, 900));
    EXPECT_THAT(SpritePositions(data, 200), ElementsAre(0, 400, 800));
    EXPECT_THAT(SpritePositions(data, 298), ElementsAre(-49, 351, 751));
    EXPECT_THAT(SpritePositions(data, 302), ElementsAre(349, 749));
    EXPECT_THAT(SpritePositions(data, 398), ElementsAre(301, 701));
    EXPECT_THAT(SpritePositions(data, -100), ElementsAre(150, 550, 950));  // negative: the hero has walked back beyond the start
    EXPECT_THAT(SpritePositions(data, 800.0 * 1000000 + 200), ElementsAre(0, 400, 800));
}

TEST(Background, WhatTurnsOrDriftsDoesNotVanishAtTheRim) {
    const auto data = Parse(R"(<layer speed="1"><sprite name="tree" x="0" sway="90 4"/><sprite name="cloud" x="0" drift="60 4"/></layer>)");
    // At 105 units from the rim the turned tree still reaches into view with its top, the drifted cloud with its side.
    EXPECT_THAT(SpritePositions(data, 105, 0), ElementsAre(-105, 295, 695, 1095, -105, 295, 695, 1095));
}

TEST(Background, AllLayersMeetAgainAfterTheFullRepeat) {
    const auto data = Parse(R"(
        <layer speed="0"><sprite name="sky" span="1"/></layer>
        <layer speed="0.15" width="900"><sprite name="hill" x="40"/><sprite name="hill" x="500" scale="2"/></layer>
        <layer speed="0.7"><sprite name="tree" x="33.5"/></layer>
        <layer speed="1"><sprite name="grass" x="380"/></layer>)");
    EXPECT_EQ(data.RepeatDistance(), 12000);
    const auto first = VisibleSprites(data, 77), again = VisibleSprites(data, 77 + data.RepeatDistance());
    ASSERT_EQ(first.size(), again.size());
    for (size_t i = 0; i < first.size(); ++i) EXPECT_NEAR(first[i].x, again[i].x, 0.001);
}

TEST(Background, AFallingFlakeComesBackAtTheTop) {
    const auto data = Parse(R"(<layer speed="0" height="1400" wind="0 -100"><sprite name="flake" x="100" y="0"/></layer>)");
    EXPECT_FLOAT_EQ(VisibleSprites(data, 0, 3)[0].y, -300);
    EXPECT_FLOAT_EQ(VisibleSprites(data, 0, 4)[0].y, 1000);
}

// The light of a wide beam fades in steps that are too small to be seen. Between two steps the beam isn't painted again.
TEST(Background, SlowLightFadesInStepsThatNobodySees) {
    const auto beam = Parse("<layer speed=\"0\" width=\"1000\"><sprite name=\"beam\" x=\"500\" alpha=\"0.5\" twinkle=\"0.15 6\"/></layer>");
    int steps = 0, last = VisibleSprites(beam, 0).front().colour.a;
    for (int frame = 1; frame < 360; ++frame) {
        const int now = VisibleSprites(beam, 0, frame / 60.0).front().colour.a;
        EXPECT_LE(std::abs(now - last), 3) << frame;
        steps += std::exchange(last, now) != now;
    }
    EXPECT_GT(steps, 8);
    EXPECT_LE(steps, 30);
}

TEST(Background, ColoursOfLayerAndSpriteMultiply) {
    const auto data = Parse(R"(<layer tint="#80ff00"><sprite name="tree" tint="#ff8040" alpha="0.5" flip="x"/></layer>)");
    const auto placed = VisibleSprites(data, 0)[0];
    EXPECT_EQ(placed.colour.r, 0x80);
    EXPECT_EQ(placed.colour.g, 0x80);
    EXPECT_EQ(placed.colour.b, 0);
    EXPECT_EQ(placed.colour.a, 128);
    EXPECT_EQ(placed.scaleX, -1);
}

TEST(Background, LayersInFrontAreDrawnApart) {
    const auto data = Parse(R"(<layer><sprite name="tree"/></layer><layer front="1"><sprite name="leaf"/></layer>)");
    for (const auto& placed : VisibleSprites(data, 0)) EXPECT_EQ(data.Names()[placed.name], "tree");
    for (const auto& placed : VisibleSprites(data, 0, 0, BackgroundData::Part::inFrontOfFighters))
        EXPECT_EQ(data.Names()[placed.name], "leaf");
}

TEST(Background, ADressingHangsBetweenTheLayersAndItsFiltersFallOnThem) {
    auto data = Parse(R"(
        <layer speed="0"><sprite name="sky" span="1"/></layer>
        <layer speed="0.5"><sprite name="tree"/></layer>
        <layer speed="1"><sprite name="grass" tint="#80ffff"/></layer>)");
    data.AddDressing(BackgroundData::Parse(R"(<dressing far="#ff0000" near="#ffff00" width="400">
        <layer speed="0.5"><sprite name="flag"/></layer><layer speed="1"><sprite name="lamp"/></layer></dressing>)",
        "feast.xml", FindSquareBox));
    std::vector<std::string> seen;
    for (const auto& placed : VisibleSprites(data, 0)) {
        const auto& c = placed.colour;
        const std::string what =
            data.Names()[size_t(placed.name)] + " " + std::to_string(c.r) + " " + std::to_string(c.g) + " " + std::to_string(c.b);
        if (seen.empty() || seen.back() != what) seen.push_back(what);
    }
    EXPECT_THAT(seen, ElementsAre("sky 255 0 0", "tree 255 128 0", "flag 255 255 255", "grass 128 255 0", "lamp 255 255 255"));
}

TEST(Background, SaysWhereAFileIsWrong) {
    const std::pair<const char*, const char*> cases[] = {
        {"<layer>\n<sprite name=\"nowhere\"/></layer>", "wood.xml:3: there is no sprite \"nowhere\""},
        {"<layer width=\"410\"/>", "wood.xml:2: width must be a multiple of 20"},
        {"<layer width=\"-20\"/>", "wood.xml:2: width"},
        {"<layer speed=\"fast\"/>", "wood.xml:2: speed=\"fast\" is not a number"},
        {"<layer>\n\n<sprite name=\"tree\" X=\"3\"/></layer>", "wood.xml:4: <sprite> has no attribute \"X\""},
        {"<layer><sprite name=\"tree\" tint=\"red\"/></layer>", "is not a colour"},
        {"<layer><sprite name=\"tree\" scale=\"0\"/></layer>", "the size must be above 0"},
        {"<layer><sprite name=\"tree\" sway=\"3 0\"/></layer>", "sway needs a period"},
        {"<layer wind=\"0 -5\"/>", "needs a height"},
        {"<layer>\n<sprite name=\"tree\"></layer>", "wood.xml:3: "},
    };
    for (const auto& [layers, message] : cases) {
        try {
            Parse(layers);
            ADD_FAILURE() << "read without complaint: " << layers;
        } catch (const std::runtime_error& error) { EXPECT_THAT(error.what(), HasSubstr(message)) << layers; }
    }
}
