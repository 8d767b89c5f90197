#include "battle/gameplay_mode_controller.h"
#include "campaign/campaign_service.h"
#include "dungeons/dungeon_service.h"
#include "economy/money_service.h"
#include "foundation/localize_service.h"
#include "foundation/singleton.h"
#include "foundation/ui/ui_service.h"
#include "home/sleep/sleep_mode_manager.h"
#include "playerdata/setting_service.h"
#include "support/game_test.h"

extern const ModalType modal_land_detail;

TEST(SleepMode, ComesAfterFiveQuietMinutesAndGoesWithTheSlider) {
    GameTest game;
    game.Start();
    game.Play(200);
    while (UIService::GetModalCountActive(UiConstant::Modals) > 0) {  // what has opened is announced, one after the other
        UIService::CloseAllModals();
        game.Play(1);
    }
    game.Tap("menu_hero");
    game.Play(200);
    EXPECT_FALSE(game.IsShown("activity_sleep_mode")) << "a touch begins the count anew";
    game.Play(120);
    ASSERT_TRUE(game.IsShown("activity_sleep_mode"));
    const int modals = UIService::GetModalCountActive(UiConstant::Modals);  // what has opened meanwhile may be announced
    game.Back();
    game.Play(1);
    EXPECT_FALSE(UIService::IsInMainMenu()) << "back closes nothing in the dark";
    EXPECT_EQ(UIService::GetModalCountActive(UiConstant::Modals), modals);
    game.Drag("activity_sleep_mode/_sliderUnlock", {300, 0});
    game.Play(1);
    EXPECT_TRUE(game.IsShown("activity_sleep_mode")) << "halfway it slips back";
    game.Drag("activity_sleep_mode/_sliderUnlock", {900, 0});
    game.Play(1);
    EXPECT_FALSE(game.IsShown("activity_sleep_mode"));
    EXPECT_FALSE(SingleBehaviour::Of<SleepModeManager>().IsSleeping());
}

TEST(SleepMode, LeadsBackFromThePaintedMapToTheFight) {
    GameTest game;
    game.Start();
    Singleton::Of<GameplayModeController>().OpenGameplayMode(GameplayMode::world_land);
    game.Play(1);
    UIService::OpenModal(modal_land_detail, {1});
    ASSERT_TRUE(game.PlayUntil([&] { return game.IsShown("activity_sleep_mode"); }, 320));
    game.Play(2);
    EXPECT_FALSE(game.IsShown("modal_land_detail"));
    EXPECT_EQ(Singleton::Of<GameplayModeController>().currentModeActive->gameplayMode, GameplayMode::campaign);
}

// At the doors of the Ring Maker's Tower, or when the climb is over, nobody does.
TEST(SleepMode, SaysThatTheHeroFightsOnlyWhereHeDoes) {
    GameTest game;
    game.Start();
    game.Play(2);
    auto& sleep = SingleBehaviour::Of<SleepModeManager>();
    sleep.EnterSleepMode();
    game.Play(2);
    const std::string words = LocalizeService::GetLocalizedString("sleep_fights_on");
    EXPECT_NE(game.TextOf("activity_sleep_mode").find(words), std::string::npos);
    UIService::CloseSleepMode();
    game.Play(1);
    ASSERT_TRUE(PlayerService::Of<DungeonService>().OnEnterRingDungeon(0, false).IsSuccess());
    Singleton::Of<GameplayModeController>().OpenGameplayMode(GameplayMode::ring_dungeon);
    game.Play(2);
    sleep.EnterSleepMode();
    game.Play(2);
    EXPECT_EQ(game.TextOf("activity_sleep_mode").find(words), std::string::npos);
}

// Asleep the game shows five pictures a second instead of sixty, and the fight must not notice.
TEST(SleepMode, BringsAsMuchInAnHourAsWatching) {
    struct Hour {
        int stage;
        double gold;
    };
    const auto play = [](bool isAsleep) {
        GameTest game;
        game.Start();
        PlayerService::Of<SettingService>().ChangeAutoSleep(false);
        game.Play(1);
        if (isAsleep) SingleBehaviour::Of<SleepModeManager>().EnterSleepMode();
        const double frame = isAsleep ? 0.2 : 1.0 / 60;
        for (double passed = 0; passed < 3600; passed += frame) game.Step(frame);
        return Hour{PlayerService::Of<CampaignService>().GetCurrentStage(),
            PlayerService::Of<MoneyService>().GetMoney(MoneyType::gold).GetValueInDouble()};
    };
    const Hour awake = play(false), asleep = play(true);
    EXPECT_EQ(awake.stage, asleep.stage);
    EXPECT_EQ(awake.gold, asleep.gold);
}
