#include "economy/money_service.h"
#include "foundation/ui/ui_service.h"
#include "playerdata/player_save_load_service.h"
#include "support/game_test.h"

TEST(Start, LeadsToTheMainMenu) {
    GameTest game;
    game.Start();
    EXPECT_TRUE(game.IsShown("screen_main_menu"));
    EXPECT_FALSE(game.IsShown("activity_start_game"));
    EXPECT_FALSE(PlayerSaveLoadService::CurrentPlayerId().empty());
}

// The first start has no network: the player is nobody yet. Later he gets his name and keeps what he won.
TEST(Start, WorksWithoutANetwork) {
    GameTest folders;
    const GameTest::Options options{.saves = folders.Folder() / "a", .cloud = folders.Folder() / "cloud"};
    for (const bool network : {false, true}) {
        GameTest game(options);
        game.Device().network = network;
        game.Start();
        EXPECT_EQ(PlayerSaveLoadService::CurrentPlayerId().empty(), !network);
        auto& money = PlayerService::Of<MoneyService>();
        EXPECT_EQ(money.GetMoney(MoneyType::gem).GetValueInInteger(), network ? 5 : 0);
        money.SetMoney(MoneyType::gem, BigNumber(UnitType::normal, 5));
    }
}
