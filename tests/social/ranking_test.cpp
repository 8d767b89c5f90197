#include "analytics/tracking_service.h"
#include "campaign/campaign_service.h"
#include "economy/money_service.h"
#include "foundation/ui/ui_service.h"
#include "outside/outside.h"
#include "playerdata/player_auth_service.h"
#include "social/leaderboard/leaderboard_service.h"
#include "support/expect_error.h"
#include "support/game_test.h"

extern const ModalType modal_leaderboard;

using engine::Value;

namespace {

LeaderboardPlayerData Somebody(const std::string& id, int stage, int power = 1) {
    LeaderboardPlayerData player;
    player.PlayerId = player.PlayerName = id;
    player.CurrentStage = stage;
    player.Power = BigNumber(UnitType::normal, power);
    player.LastTimeOnline = TimeService::CurrentTime();
    return player;
}

LeaderboardCollection FullLeaderboard() {
    LeaderboardCollection list;
    for (size_t i = 0; i < LeaderboardConstant::MAX_TOP_PLAYER; ++i)
        list.CheckAddPlayerToLeaderboard(Somebody("p" + std::to_string(i), i == 1 ? 10105 : 20101));
    return list;
}

// Binds this game's guest to an account and lets him have bought something.
void AllowPlayerOnRanking() {
    outside::Outside::Get()
        .signIn
        ->Bind({outside::Provider::google, "google:marlo@example.org", "marlo@example.org", "marlo"}, engine::Game::Current().Forever())
        .Forget();
    PlayerService::Of<TrackingService>().IncreaseIAP();
}

}  // namespace

TEST(Ranking, OnlyWhoBeatsSomebodyEntersAFullList) {
    GameTest game;
    LeaderboardCollection list = FullLeaderboard();
    EXPECT_FALSE(list.CheckAddPlayerToLeaderboard(Somebody("new", 10104)));
    EXPECT_FALSE(list.CheckAddPlayerToLeaderboard(Somebody("new", 10105, 1))) << "the same is not better";
    EXPECT_TRUE(list.CheckAddPlayerToLeaderboard(Somebody("new", 10105, 2)));
    EXPECT_FALSE(list.GetPlayer("p1"));
    EXPECT_EQ(list.GetTopPlayers().size(), LeaderboardConstant::MAX_TOP_PLAYER);
    EXPECT_EQ(list.GetTopPlayers().back().PlayerId, "new");
    EXPECT_EQ(list.MinStage(), 10105);
}

TEST(Ranking, WhoStaysAwayIsForgotten) {
    GameTest game;
    LeaderboardCollection list;
    list.CheckAddPlayerToLeaderboard(Somebody("a", 10101));
    const DateTime now = TimeService::CurrentTime();
    EXPECT_FALSE(list.RemoveOfflinePlayer(now + Duration::FromSeconds(59), 60));
    EXPECT_TRUE(list.RemoveOfflinePlayer(now + Duration::FromSeconds(60), 60));
}

TEST(Ranking, ARowThatCannotBeReadIsPassedOver) {
    GameTest game;
    LeaderboardCollection list;
    list.CheckAddPlayerToLeaderboard(Somebody("a", 10203, 7));
    Value document = list.Write();
    Value players = document["top_players"];
    players.Set("broken", 12)
        .Set("nameless", Value::Map{{"current_stage", 5}})
        .Set("odd", Value::Map{{"player_id", "odd"}, {"current_stage", "far"}});
    document.Set("top_players", players);
    const auto read = LeaderboardCollection::Read(document).GetTopPlayers();
    ASSERT_EQ(read.size(), 1u);
    EXPECT_EQ(read[0].CurrentStage, 10203);
    EXPECT_EQ(read[0].Power, BigNumber(UnitType::normal, 7));
}

TEST(Ranking, TheHeroesStandOnItFirstAndAnotherProfileSeesWhoCame) {
    FreshFolder folder;
    std::string first;
    {
        GameTest game({.saves = folder / "one", .cloud = folder / "cloud"});
        game.Start();
        size_t seen = 0;
        const auto look = [&] {
            PlayerService::Of<LeaderboardService>()
                .LoadLeaderboardData(false,
                    [&](bool success, const LeaderboardCollection* list) {
                        ASSERT_TRUE(success && list);
                        seen = list->GetTopPlayers().size();
                    })
                .Forget();
            game.Play(1);
        };
        look();
        EXPECT_EQ(seen, 12u) << "a guest only looks";
        AllowPlayerOnRanking();
        game.Play(1);
        look();
        EXPECT_EQ(seen, 13u);
        first = PlayerService::Of<PlayerAuthService>().GetPlayerId();
        game.Play(1);
    }
    GameTest other({.saves = folder / "two", .cloud = folder / "cloud"});
    other.Start();
    UIService::OpenModal(modal_leaderboard);
    bool isThere = false;
    PlayerService::Of<LeaderboardService>()
        .LoadLeaderboardData(false, [&](bool, const LeaderboardCollection* list) { isThere = list && list->GetPlayer(first); })
        .Forget();
    other.Play(2);
    EXPECT_TRUE(isThere);
    EXPECT_TRUE(other.IsShown("modal_leaderboard/podium"));
    EXPECT_FALSE(other.IsShown("modal_leaderboard/loadingObj"));
}

TEST(Ranking, WhoCheatsLeavesItAndStaysAway) {
    FreshFolder folder;
    {
        GameTest game({.saves = folder / "saves", .cloud = folder / "cloud"});
        game.Start();
        PlayerService::Of<MoneyService>().AddMoney(MoneyType::gem, BigNumber(UnitType::C, 1));
        LeaderboardService::Enter();
        game.Play(1);
        EXPECT_FALSE(game.IsShown("modal_leaderboard"));
        game.Close();
    }
    GameTest game({.saves = folder / "saves", .cloud = folder / "cloud"});
    game.Start();
    game.Play(1);
    EXPECT_TRUE(BanService::IsBan());
}
