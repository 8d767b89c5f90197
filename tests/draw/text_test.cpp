#include "paint_fixture.h"

namespace engine {

class Texts : public testing::Test {
protected:
    TestAtlas atlasFiles;
    Atlases atlases{atlasFiles.folder.path};
    Fonts fonts{TestFonts(), &atlases};
    TextLayout layout;

    const TextLayout& LayOut(std::string_view text, const TextStyle& style = {}, Vec2 box = {1000, 1000}) {
        layout.Set(fonts, text, style, box);
        return layout;
    }
    std::vector<std::string> LinesOf(std::string_view text) const {
        std::vector<std::string> lines;
        for (const TextLayout::Line& line : layout.Lines())
            lines.emplace_back(text.substr(size_t(line.first), size_t(line.end - line.first)));
        return lines;
    }
};

TEST_F(Texts, BreakWhereTheyMay) {
    using Lines = std::vector<std::string>;
    struct Case {
        const char* text;
        float width;
        Lines lines;
    };
    for (const Case& c : {Case{"The owl keeps the lamp", 220, {"The owl ", "keeps the ", "lamp"}},
             Case{"one\ntwo<br>three", 900, {"one\n", "two<br>", "three"}}, Case{"Lampfolkandpaper", 180, {"Lampfolka", "ndpaper"}},
             Case{"A<color=#ff0000>B C</color>D", 900, {"A<color=#ff0000>B C</color>D"}}, Case{"", 100, {}}}) {
        LayOut(c.text, {}, {c.width, 500});
        EXPECT_EQ(LinesOf(c.text), c.lines) << c.text;
        EXPECT_LE(layout.Size().x, c.width);
    }
    // Without spaces, too. Flags and U+FFFF end the program if libunibreak 1 reads them.
    for (const char* const text : {"灯の民の紙芝居", "🇩🇪🇫🇷🇮🇹", "\uFFFF灯の民の紙芝居"})
        EXPECT_GT(LayOut(text, {}, {60, 500}).Lines().size(), 1u) << text;
}

TEST_F(Texts, StandWhereTheirStyleWants) {
    LayOut("Lamp", {.align = HorizontalAlign::Left, .verticalAlign = VerticalAlign::Top}, {500, 300});
    const float width = layout.Size().x;
    EXPECT_EQ(layout.Lines()[0].x, 0);
    EXPECT_NEAR(layout.Lines()[0].top, 300, .01f);
    LayOut("Lamp", {.align = HorizontalAlign::Right, .verticalAlign = VerticalAlign::Bottom}, {500, 300});
    EXPECT_NEAR(layout.Lines()[0].x, 500 - width, .01f);
    EXPECT_NEAR(layout.Lines()[0].bottom, 0, .01f);
    // Capitals are as far from the upper edge of a button as from the lower one.
    LayOut("LAMP", {.size = 100}, {500, 300});
    const float capital = 300 - 2 * layout.Lines()[0].baseline;
    EXPECT_GT(capital, 60);
    EXPECT_LT(capital, 80);
}

TEST_F(Texts, MarkupNestsAndWrongMarkupStays) {
    const float plain = LayOut("ab").Size().x;
    for (const char* const text : {"<color=#112233>a</color>b", "<color=#112233>a<color=#44556677>b</color></color>", "<link=7>ab</link>"})
        EXPECT_EQ(LayOut(text).Size().x, plain) << text;
    EXPECT_NEAR(LayOut("<size=200%>ab</size>").Size().x, 2 * plain, .01f);
    EXPECT_NEAR(LayOut("<size=20><size=80>ab</size></size>").Size().x, 2 * plain, .01f);
    for (const char* const text : {"<color=red>ab", "</b>ab", "a<b", "<nothing>ab", "<size=-3>ab"})
        EXPECT_GT(LayOut(text).Size().x, plain * 1.3f) << text;
    EXPECT_GT(LayOut("<b>ab</b>", {.markup = false}).Size().x, plain * 2);
    const float asTyped = LayOut("<b>ab", {.markup = false}).Size().x;
    EXPECT_EQ(LayOut("<<b></b>b>ab").Size().x, asTyped);  // escaped, as a player's name is within a text with markup
    EXPECT_NEAR(LayOut("<sprite name=test/white>").Size().x, 46, .1f);
    LayOut("<sprite name=test/moon>");
    EXPECT_TRUE(atlases.MissingSprites().contains("test/moon"));
}

TEST_F(Texts, ShrinkAndEndInAnEllipsis) {
    const char* const text = "A very long name for a very small card";
    LayOut(text, {.wrap = false, .smallest = 10}, {300, 60});
    EXPECT_LE(layout.Size().x, 300.1f);
    EXPECT_GT(layout.Size().x, 290);
    EXPECT_LT(layout.UsedFontSize(), 30);
    EXPECT_FALSE(layout.IsCut());
    LayOut(text, {.smallest = 10}, {300, 100});
    EXPECT_LE(layout.Size().y, 100.1f);
    EXPECT_GT(layout.Lines().size(), 1u);
    EXPECT_EQ(LayOut("A", {.smallest = 10}, {300, 100}).UsedFontSize(), 40);
    for (const bool wrap : {true, false}) {
        LayOut(text, {.wrap = wrap, .maxLines = 1}, {300, 60});
        EXPECT_TRUE(layout.IsCut());
        EXPECT_EQ(layout.Lines().size(), 1u);
        EXPECT_LE(layout.Size().x, 300.1f);
        EXPECT_GT(layout.Size().x, 250);
        EXPECT_EQ(layout.Characters()[30].line, -1);
    }
}

TEST_F(Texts, EveryCharacterHasItsPlace) {
    const std::string_view text = "Ring é <color=#ff0000>of</color> ash";
    LayOut(text, {.align = HorizontalAlign::Left});
    const auto characters = layout.Characters();
    ASSERT_EQ(characters.size(), text.size());
    float x = 0;
    for (size_t i = 0; i < text.size(); ++i) {
        EXPECT_NEAR(characters[i].x, x, .01f) << i;
        x = characters[i].x + characters[i].advance;
    }
    EXPECT_NEAR(x, layout.Size().x, .01f);
    const size_t tag = text.find('<'), word = text.find("of");
    EXPECT_EQ(characters[tag].advance, 0);
    const auto& o = characters[word];
    EXPECT_EQ(layout.CharacterAt({o.x + o.advance / 2, o.baseline + 5}), int(word));
    EXPECT_EQ(layout.CharacterAt({-5, o.baseline}), -1);
}

TEST_F(Texts, BrokenLinksHaveAPartOnEachLine) {
    const std::string_view text = "See <link=rule>the burning rule of paper</link> and <link=x>ash</link>";
    LayOut(text, {.align = HorizontalAlign::Left}, {330, 500});
    ASSERT_EQ(layout.Links().size(), 3u);
    const auto& first = layout.Links()[0];
    const auto& second = layout.Links()[1];
    EXPECT_EQ(first.id, "rule");
    EXPECT_EQ(second.id, "rule");
    EXPECT_EQ(layout.Links()[2].id, "x");
    EXPECT_GT(first.area.x, 50);
    EXPECT_EQ(second.area.x, 0);
    EXPECT_NEAR(first.area.y, second.area.Top(), .01f);
    ASSERT_TRUE(layout.LinkAt(second.area.Center()));
    EXPECT_EQ(layout.LinkAt(second.area.Center())->link, 0);
    EXPECT_FALSE(layout.LinkAt({10, first.area.Center().y}));
}

TEST_F(Painting, LettersAreSharpAndOutlined) {
    TextLayout text;
    const TextStyle style{.size = 200, .color = White, .outlineColor = Red, .outline = 10};
    for (int i = 0; i < 3; ++i)
        PaintFrame([&] {
            text.Set(fonts, "I", style, {200, 200});
            canvas.Draw(text, {100, 100});
        });
    ExpectPixel(200, 200, White);
    float x = 200;
    while (canvas.PixelAt({x, 200}).g > .5f) x += 1;
    ExpectPixel(x + 5, 200, Red);
    ExpectPixel(x + 13, 200, Black);
    // The way from white to red takes two pixels at most.
    ExpectPixel(x - 2, 200, White);
    ExpectPixel(x + 2, 200, Red);
}

TEST_F(Painting, ColoursArePrintedInTheirInk) {
    fonts.SetColorReplacement(Red, White);
    TextLayout text;
    for (const auto& [written, color] : {std::pair{"I", Red}, {"<color=#ff0000>I</color>", Black}}) {
        for (int i = 0; i < 3; ++i)
            PaintFrame([&, written = written, color = color] {
                text.Set(fonts, written, {.size = 200, .color = color}, {200, 200});
                canvas.Draw(text, {100, 100});
            });
        ExpectPixel(200, 200, White);
    }
}

TEST_F(Painting, FadingInkIsNotDoubledBetweenLetters) {
    TextLayout text;
    text.Set(fonts, "HH", {.size = 200, .color = White, .outlineColor = Red, .outline = 20}, {400, 200});
    const auto places = text.Characters();
    const float between = 100 + places[1].x;
    PaintFrame([&] {
        canvas.Tint({1, 1, 1, .5f});
        canvas.Draw(text, {100, 100});
    });
    for (const float x : {between - 4, between + 4}) ExpectPixel(x, 100 + places[0].baseline + 20, {.5f, 0, 0, 1});
}

}  // namespace engine
