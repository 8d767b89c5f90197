#include "support/game_test.h"
#include "uikit/tutorial_service.h"

namespace {
GameTest::Options NewPlayer(const FreshFolder& folder) { return {.saves = folder / "saves", .cloud = folder / "cloud", .lessons = true}; }
constexpr const char* kStory = "activity_story";
}  // namespace

TEST(Story, IsToldOnceAndLeadsIntoTheFirstFight) {
    FreshFolder folder;
    {
        GameTest game(NewPlayer(folder));
        game.Start();
        game.Play(5);
        EXPECT_TRUE(game.IsShown(kStory));
        game.Kill();
    }
    {
        GameTest game(NewPlayer(folder));
        game.Start();
        ASSERT_TRUE(game.IsShown(kStory)) << "closed midway, it begins anew";
        EXPECT_TRUE(game.PlayUntil(MessageId::enemy_campaign_die, 70)) << "it goes on by itself";
        EXPECT_FALSE(game.IsShown(kStory));
        game.Close();
    }
    GameTest game(NewPlayer(folder));
    game.Start();
    game.Play(1);
    EXPECT_FALSE(game.IsShown(kStory));
}

TEST(Story, TakesTwelveTapsAndIsOverThen) {
    FreshFolder folder;
    std::optional<GameTest> first(NewPlayer(folder));
    GameTest& game = *first;
    game.Start();
    game.Play(0.5);
    int taps = 0;
    while (game.IsShown("activity_story/button") && taps < 20) {
        game.Tap("activity_story/button");
        game.Play(0.1);
        ++taps;
    }
    EXPECT_EQ(taps, 12);
    game.Play(1);
    EXPECT_FALSE(game.IsShown(kStory));
    game.Kill();
    first.reset();
    first.emplace(NewPlayer(folder));
    first->Start();
    EXPECT_FALSE(first->IsShown(kStory)) << "killed a second after it";
}
