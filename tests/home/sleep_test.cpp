#include "battle/gameplay_mode_controller.h"
#include "campaign/campaign_service.h"
#include "dungeons/dungeon_service.h"
#include "dungeons/screen_dungeon_ring.h"
#include "economy/money_service.h"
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
    while (UIService::GetModalCountActive(UiConstant::Modals) > 0) {  // new features are announced, one after the other
        UIService::CloseAllModals();
        game.Play(1);
    }
    game.Tap("menu_hero");
    game.Play(200);
    EXPECT_FALSE(game.IsShown("activity_sleep_mode")) << "a touch begins the count anew";
    game.Play(120);
    ASSERT_TRUE(game.IsShown("activity_sleep_mode"));
    const int modals = UIService::GetModalCountActive(UiConstant::Modals);  // not always 0: the announcement of a new feature may be open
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

// In sleep mode the hero goes back to the campaign: from the painted map, the doors of the Ring Maker's Tower, and the end of a climb.
TEST(SleepMode, LeadsBackToTheFightFromWhereNobodyFights) {
    GameTest game;
    game.Start();
    auto& modes = Singleton::Of<GameplayModeController>();
    auto& dungeons = PlayerService::Of<DungeonService>();
    const auto sleepsIn = [&](GameplayMode mode) {
        SingleBehaviour::Of<SleepModeManager>().EnterSleepMode();
        game.Play(1);
        EXPECT_EQ(modes.currentModeActive->gameplayMode, mode) << "what was won is settled first";
        game.Play(4);
        EXPECT_EQ(modes.currentModeActive->gameplayMode, GameplayMode::campaign) << engine::EnumName(mode);
        EXPECT_EQ(UIService::GetModalCountActive(UiConstant::Modals), 0);
        UIService::CloseSleepMode();
        game.Play(1);
    };
    modes.OpenGameplayMode(GameplayMode::world_land);
    game.Play(1);
    UIService::OpenModal(modal_land_detail, {1});
    sleepsIn(GameplayMode::world_land);

    ASSERT_TRUE(dungeons.OnEnterRingDungeon(0, false).IsSuccess());
    modes.OpenGameplayMode(GameplayMode::ring_dungeon);
    game.Play(2);
    ASSERT_TRUE(game.IsShown("screen_dungeon_ring/quitDungeonBtn"));
    sleepsIn(GameplayMode::ring_dungeon);
    EXPECT_TRUE(dungeons.IsInRingDungeonNotFinish()) << "his climb waits for him";

    modes.OpenGameplayMode(GameplayMode::ring_dungeon);
    game.Play(2);
    game.Find<ScreenDungeonRing>("screen_dungeon_ring")->OnLoseBattle(RingBattleResult::lose);
    ASSERT_TRUE(game.IsShown("screen_dungeon_ring/claimBtn"));
    sleepsIn(GameplayMode::ring_dungeon);
}

// Asleep the game shows five pictures a second instead of sixty, and the fight must not notice.
TEST(SleepMode, BringsAsMuchInAnHourAsWatching) {
    struct HourResult {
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
        return HourResult{PlayerService::Of<CampaignService>().GetCurrentStage(),
            PlayerService::Of<MoneyService>().GetMoney(MoneyType::gold).GetValueInDouble()};
    };
    const HourResult awake = play(false), asleep = play(true);
    EXPECT_EQ(awake.stage, asleep.stage);
    EXPECT_EQ(awake.gold, asleep.gold);
}
