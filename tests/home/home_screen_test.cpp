// The home screen of a started game, under a finger.
#include "battle/gameplay_mode_controller.h"
#include "campaign/campaign_service.h"
#include "economy/money_service.h"
#include "foundation/ui/ui_service.h"
#include "playerdata/player_auth_service.h"
#include "support/game_test.h"
#include "uikit/tutorial_hand.h"

namespace {

struct HomeScreen : testing::Test {
    GameTest game;
    HomeScreen() { game.Start(); }
    BigNumber Gold() { return PlayerService::Of<MoneyService>().GetMoney(MoneyType::gold); }
};

TEST_F(HomeScreen, BackClosesWhatIsOpenAndThenAsksWhetherToLeave) {
    game.Tap("screen_main_menu/menu_hero");
    game.Play(0.5);
    EXPECT_FALSE(UIService::IsInMainMenu());
    game.Back();
    game.Play(0.3);
    EXPECT_TRUE(UIService::IsInMainMenu());
    game.Tap("activity_hub_main_menu/expandBtn");
    game.Play(0.5);
    EXPECT_TRUE(game.IsShown("activity_expand_setting/panel"));
    game.Back();
    EXPECT_FALSE(game.IsShown("activity_expand_setting/panel"));
    game.Back();
    game.Play(1);
    EXPECT_TRUE(game.IsShown("modal_pop_up_warning"));
}

TEST_F(HomeScreen, TheQuestsBannerLeadsFromAPageToTheLineItMeans) {
    game.Tap("screen_main_menu/menu_hero");
    game.Play(0.5);
    game.Tap("activity_hub_main_menu/mainQuestUI/_claimBtn");  // raise attack
    game.Play(0.5);
    EXPECT_TRUE(UIService::IsInMainMenu());
    ASSERT_NE(TutorialHand::Shown(), nullptr);
    const engine::Touchable* below = game.Game().GetInput().At(TutorialHand::Shown()->WorldRect().Center());
    EXPECT_TRUE(below && below->Owner().Name() == "upgradeBtn");
}

TEST_F(HomeScreen, BackNeitherLeavesADungeonNorTheGameFromThere) {
    auto& modes = Singleton::Of<GameplayModeController>();
    const auto enter = [&](GameplayMode mode) { modes.currentModeActive->gameplayMode = mode; };
    enter(GameplayMode::gold_dungeon);
    game.Back();
    game.Play(1);
    EXPECT_FALSE(game.IsShown("modal_pop_up_warning"));
    EXPECT_EQ(modes.currentModeActive->gameplayMode, GameplayMode::gold_dungeon);
    enter(GameplayMode::world_land);
    game.Back();
    game.Play(1);
    EXPECT_EQ(modes.currentModeActive->gameplayMode, GameplayMode::campaign);
    EXPECT_FALSE(game.IsShown("modal_pop_up_warning"));
}

// His card has gone, and he has yet to come.
TEST_F(HomeScreen, ThePlayerMayLeaveJustBeforeABossComes) {
    ASSERT_TRUE(game.PlayUntil([&] { return game.IsShown("activity_boss_fight"); }, 120));
    ASSERT_TRUE(game.PlayUntil([&] { return !game.Find("activity_boss_fight"); }, 5));
    Singleton::Of<GameplayModeController>().OpenGameplayMode(GameplayMode::mine);
    game.Play(1);
}

TEST_F(HomeScreen, ThePortraitShowsThePlayersCard) {
    game.Tap("screen_main_menu/hero/btn");
    game.Play(1);
    EXPECT_EQ(game.TextOf("modal_my_info/playerName"), PlayerService::Of<PlayerAuthService>().GetPlayerName());
}

TEST_F(HomeScreen, TheChestShowsWhenItIsFullEnoughAndPaysOnce) {
    PlayerService::Of<CampaignService>().CheatState(10201);
    EXPECT_FALSE(game.IsShown("screen_main_menu/idleRewardBtn"));
    game.Device().clock = game.Device().clock + engine::Duration::FromSeconds(3 * 3600);
    game.Play(11);
    ASSERT_TRUE(game.IsShown("screen_main_menu/idleRewardBtn"));
    game.Game().SetSpeed(0);  // no gold from the fight meanwhile
    const BigNumber before = Gold();
    game.Tap("screen_main_menu/idleRewardBtn");
    game.Play(1);
    EXPECT_TRUE(game.IsShown("modal_idle_rewards"));
    EXPECT_FALSE(game.IsShown("screen_main_menu/idleRewardBtn"));
    const BigNumber after = Gold();
    EXPECT_GT(after, before);
    game.Tap("modal_idle_rewards/okBtn");
    game.Play(1);
    EXPECT_FALSE(game.IsShown("modal_idle_rewards"));
    game.Game().SetSpeed(1);
    UIService::OpenModal(ModalType::modal_idle_rewards);  // nothing left: it goes by itself
    game.Game().SetSpeed(0);
    game.Play(1);
    EXPECT_FALSE(game.IsShown("modal_idle_rewards"));
    EXPECT_EQ(Gold(), after);
}

}  // namespace
