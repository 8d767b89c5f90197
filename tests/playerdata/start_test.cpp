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
