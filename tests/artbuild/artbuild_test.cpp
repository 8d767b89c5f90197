// Runs artbuild on small drawings, and checks the atlases that it writes for the game and the errors that it reports.
#include <cstdlib>
#include <sstream>

#include <gtest/gtest.h>

#include "support/fresh_folder.h"

namespace fs = std::filesystem;

namespace {

class ArtBuild : public testing::Test {
protected:
    void Write(const std::string& file, const std::string& root, const std::string& content) {
        _folder.Write("art/" + file, "<svg xmlns=\"http://www.w3.org/2000/svg\" " + root + ">\n" + content + "</svg>");
    }
    // Runs artbuild on the test's folder and returns all that it printed. `built` is false if it failed.
    std::string Run() {
        const std::string command = std::string(BINARY_DIR "/bin/artbuild --assets ") + _folder.path.string() + " --out " +
                                    (_folder / "out").string() + " >" + (_folder / "said").string() + " 2>&1";
        built = std::system(command.c_str()) == 0;
        return Read("said");
    }
    std::string Read(const std::string& file) {
        std::ifstream stream(_folder / file);
        return {std::istreambuf_iterator<char>(stream), {}};
    }
    // Offset, size, pivot and slices of a sprite: what does not depend on where it was packed.
    std::string SpriteLayout(const std::string& atlas, const std::string& name) {
        std::istringstream lines(Read("out/" + atlas + ".atlas"));
        for (std::string line; std::getline(lines, line);) {
            std::istringstream words(line);
            std::string kind, found, x, y, rest;
            words >> kind >> found >> x >> y;
            if (kind == "sprite" && found == name) return std::getline(words >> std::ws, rest), rest;
        }
        return "none";
    }

    bool built = false;  // whether the last Run() succeeded
    const FreshFolder _folder;
};

TEST_F(ArtBuild, KeepsSizesPivotsAndSlices) {
    Write("a/plain.svg", "viewBox='0 0 100 80'", "<rect x='10' y='20' width='30' height='40'/>");
    Write("a/half.svg", "viewBox='0 0 100 80' data-scale='0.5'", "<rect x='10' y='20' width='30' height='40'/>");
    Write("a/box.svg", "viewBox='0 0 64 64' data-slice='20 21 22 23'",
        "<variant name='red' fill='#f00'/><variant name='blue' fill='#00f'/><rect x='8' y='8' width='48' height='48' fill='{{fill}}'/>");
    Write("a/parts.svg", "viewBox='0 0 200 100' data-sheet='1'",
        "<rect width='200' height='100'/><g transform='translate(50 0)'><g data-sprite='arm' data-pivot='60 30'><rect x='10' y='20' "
        "width='30' height='40'/></g></g>"
        "<g data-sprite='over_the_edge'><rect x='-30' y='20' width='60' height='40'/></g>");
    Write("a/grid.svg", "viewBox='0 0 200 100' data-sheet='1' data-cell='100 100'",
        "<g data-sprite='icon'><rect x='110' y='20' width='30' height='40'/></g>"
        "<g data-sprite='small_icon' data-scale='0.5'><rect x='10' y='20' width='30' height='40'/></g>");
    Run();
    ASSERT_TRUE(built);
    EXPECT_EQ(SpriteLayout("a", "plain"), "30 40 10 20 100 80 50 40 0 0 0 0");
    EXPECT_EQ(SpriteLayout("a", "half"), "15 20 10 20 100 80 50 40 0 0 0 0");
    EXPECT_EQ(SpriteLayout("a", "red"), "64 64 0 0 64 64 32 32 20 21 22 23");
    EXPECT_EQ(SpriteLayout("a", "blue"), SpriteLayout("a", "red"));
    EXPECT_EQ(SpriteLayout("a", "arm"), "30 40 0 0 30 40 0 10 0 0 0 0");
    EXPECT_EQ(SpriteLayout("a", "over_the_edge"), "60 40 0 0 60 40 30 20 0 0 0 0");
    EXPECT_EQ(SpriteLayout("a", "icon"), "30 40 10 20 100 100 50 50 0 0 0 0");
    EXPECT_EQ(SpriteLayout("a", "small_icon"), "15 20 10 20 100 100 50 50 0 0 0 0");
}

TEST_F(ArtBuild, NamesFileAndLineOfWhatIsWrongAndStillBuildsTheRest) {
    const std::string size = "viewBox='0 0 50 50'", good = "<rect width='30' height='40'/>\n";
    Write("good/good.svg", size, good);
    Write("bad/unknown.svg", size, good + "<rect width='9' height='9' fill='url(#gold)'/>");
    Write("bad/empty.svg", size, "<rect width='0' height='40'/>");
    Write("bad/broken.svg", size, good + "<rect>");
    Write("bad/shadow.svg", size, good + "<filter id='s'><feDropShadow/></filter>");
    Write("bad/variant.svg", size, "<variant name='a'/>\n<rect width='30' height='40' fill='{{fill}}'/>");
    Write("twice/a.svg", size, good);
    Write("twice/b.svg", size + " data-sheet='1'", "<g data-sprite='a'>" + good + "</g>");
    Write(
        "cut/cell.svg", "viewBox='0 0 50 50' data-sheet='1' data-cell='50 50'", "<g data-sprite='wide'><rect width='70' height='10'/></g>");
    const std::string said = Run();
    EXPECT_FALSE(built);
    for (const char* place : {"unknown.svg:3:", "empty.svg:1:", "broken.svg:3:", "shadow.svg:3:", "variant.svg:3:",
             "sprite \"a\" is also in", "stands out of its cell on the right"})
        EXPECT_NE(said.find(place), std::string::npos) << place << " is not in:\n" << said;
    EXPECT_NE(SpriteLayout("good", "good"), "none");
    EXPECT_EQ(SpriteLayout("bad", "unknown"), "none");
}

TEST_F(ArtBuild, DrawsOnlyWhatChanged) {
    Write("a/one.svg", "viewBox='0 0 50 50'", "<rect width='30' height='40'/>");
    Write("b/two.svg", "viewBox='0 0 50 50'", "<rect width='30' height='40'/>");
    Run();
    EXPECT_EQ(Run(), "");
    Write("b/two.svg", "viewBox='0 0 50 50'", "<rect width='31' height='40'/>");
    EXPECT_TRUE(Run().starts_with("b: 1 sprites"));
    EXPECT_TRUE(SpriteLayout("b", "two").starts_with("31 40"));
    fs::remove_all(_folder / "art/a");
    Run();
    EXPECT_EQ(SpriteLayout("a", "one"), "none");
}

}  // namespace
