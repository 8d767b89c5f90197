// What the home screen shows of the fight, driven by the fight's own messages.
#include "campaign/campaign_service.h"
#include "campaign/hud/campaign_level_progress_ui.h"
#include "campaign/hud/gold_drop.h"
#include "economy/money_service.h"
#include "economy/player_stats_service.h"
#include "engine/templates.h"
#include "foundation/localize_service.h"
#include "foundation/singleton.h"
#include "support/game_test.h"

namespace {

struct FightDisplays : testing::Test {
    GameTest game;
    int bossTimeouts = 0, challenges = 0;  // challenges: how often the boss was called by a tap on his button

    FightDisplays() {
        LocalizeService::Initialize().Forget();
        ScreenNavigatorLauncher::Launch();
        Sub(this, MessageId::campaign_boss_fight_run_out_of_time, [this](const Message&) { ++bossTimeouts; });
        Sub(this, MessageId::campaign_click_fight_boss, [this](const Message&) { ++challenges; });
    }
    CampaignLevelProgressUi& Progress() {
        return *game.Game().GetTemplates().Make("campaign_level_progress", &game.Game().Interface())->Get<CampaignLevelProgressUi>();
    }
    std::string Gold() { return PlayerService::Of<MoneyService>().GetMoney(MoneyType::gold).GetValueTextInNormal(false); }
};

TEST_F(FightDisplays, TheBossHasHisTimeAndHisHealth) {
    auto& ui = Progress();
    ui.Initialize();
    Pub(nullptr, MessageId::campaign_wave_change, 4);
    EXPECT_FLOAT_EQ(ui.stageProgressFill->amount, 0.75f);
    Pub(nullptr, MessageId::campaign_wave_change, CampaignConstant::WAVE_BOSS);
    EXPECT_FALSE(ui.stageProgressObj->IsActive());
    Pub(nullptr, MessageId::boss_instance_id, BossInstanceIdMessage{GameplayMode::gold_dungeon, 5});
    EXPECT_FALSE(ui.bossHealthUI->IsActive());  // this boss belongs to a dungeon, not to the campaign
    Pub(nullptr, MessageId::boss_instance_id, BossInstanceIdMessage{GameplayMode::campaign, 7});
    Pub(nullptr, MessageId::character_health_change, HealthBarChangeMessage{5, 0.1f});
    EXPECT_FLOAT_EQ(ui.bossHealthUI->healthFill->amount, 1);
    Pub(nullptr, MessageId::character_health_change, HealthBarChangeMessage{7, 0.4f});
    EXPECT_FLOAT_EQ(ui.bossHealthUI->healthFill->amount, 0.4f);
    EXPECT_FLOAT_EQ(ui.bossHealthUI->healthFakeFill->amount, 1);  // the second bar, behind the health, follows later
    game.Play(0.6);
    EXPECT_NEAR(ui.bossHealthUI->healthFakeFill->amount, 0.4f, 0.01f);
    game.Play(28);
    EXPECT_EQ(bossTimeouts, 0);
    game.Play(10);
    EXPECT_EQ(bossTimeouts, 1);
}

TEST_F(FightDisplays, ABossHasHalfAMinuteOnEveryMachine) {
    auto& ui = Progress();
    ui.Initialize();
    for (const double pace : {10, 30, 144}) {
        Pub(nullptr, MessageId::campaign_wave_change, CampaignConstant::WAVE_BOSS);
        const double start = game.Game().ScaledNow();
        for (const int before = bossTimeouts; bossTimeouts == before && game.Game().ScaledNow() < start + 60;) game.Step(1 / pace);
        EXPECT_NEAR(game.Game().ScaledNow() - start, 30, 0.5) << pace << " frames a second";
    }
}

TEST_F(FightDisplays, AFallenHeroStopsTheClockAndTheLoopOffersTheChallenge) {
    auto& ui = Progress();
    ui.Initialize();
    Pub(nullptr, MessageId::campaign_wave_change, CampaignConstant::WAVE_BOSS);
    Pub(nullptr, MessageId::hero_die);
    game.Play(40);
    EXPECT_EQ(bossTimeouts, 0);
    Pub(nullptr, MessageId::campaign_wave_change, CampaignConstant::WAVE_LOOP);
    EXPECT_FALSE(ui.bossFightInGameTime->IsActive());
    game.Tap("bossChallengeBtn");
    EXPECT_EQ(challenges, 1);
}

// After a lost boss fight the game points at the boss again when the hero is strong enough, and after some minutes in any case.
TEST_F(FightDisplays, WhoHasLostToTheBossMayTryAgainStrongerOrLater) {
    auto& ui = Progress();
    const auto grow = [](double times) { PlayerService::Of<PlayerStatsService>().Power = BigNumber(UnitType::normal, 10'000 * times); };
    for (const bool isLater : {false, true}) {
        grow(1);
        Pub(nullptr, MessageId::campaign_wave_change, CampaignConstant::WAVE_BOSS);
        Pub(nullptr, MessageId::campaign_wave_change, CampaignConstant::WAVE_LOOP);
        grow(1.1);
        game.Play(60);
        EXPECT_FALSE(ui.PointAtBossButton(1.15));
        isLater ? game.Play(150) : grow(1.2);
        EXPECT_TRUE(ui.PointAtBossButton(1.15)) << isLater;
    }
}

TEST_F(FightDisplays, GoldIsThePlayersWhenItsCoinsLand) {
    UIService::OpenActivityAsync(ActivityType::activity_gold_drop, false, UiConstant::ActivitiesHub).Forget();
    Pub(nullptr, MessageId::campaign_gold_drop, GoldDropMessage{BigNumber(UnitType::normal, 60), {1, 1}});
    game.Play(0.5);
    EXPECT_EQ(Gold(), "0");
    game.Play(1.5);
    EXPECT_EQ(Gold(), "60");
}

TEST_F(FightDisplays, ManySmallCoinsPayTheWholePrice) {
    UIService::OpenActivityAsync(ActivityType::activity_gold_drop, false, UiConstant::ActivitiesHub).Forget();
    for (const auto& [gold, price] : {std::pair{10, 1000}, {1234, 123'400}}) {
        for (int i = 0; i < 100; ++i)
            Pub(nullptr, MessageId::campaign_gold_drop, GoldDropMessage{BigNumber(UnitType::normal, gold), {1, 1}});
        game.Play(2);
        auto& purse = PlayerService::Of<MoneyService>();
        EXPECT_TRUE(purse.IsHaveEnoughMoney(MoneyType::gold, price)) << gold;
        purse.SubMoney(MoneyType::gold, BigNumber(UnitType::normal, price), SpendSource::none);
        EXPECT_FALSE(purse.GetMoney(MoneyType::gold).IsGreaterThanZero()) << gold;
    }
}

TEST_F(FightDisplays, CoinsInTheAirAreNotLostWhenTheGameIsPausedOrClosed) {
    UIService::OpenActivityAsync(ActivityType::activity_gold_drop, false, UiConstant::ActivitiesHub).Forget();
    const GoldDropMessage drop{BigNumber(UnitType::normal, 60), {1, 1}};
    Pub(nullptr, MessageId::campaign_gold_drop, drop);
    game.Game().Pause(true);
    EXPECT_EQ(Gold(), "60");
    game.Game().Pause(false);
    game.Play(2);
    EXPECT_EQ(Gold(), "60");  // the gold is credited only once
    Pub(nullptr, MessageId::campaign_gold_drop, drop);
    game.Close();
    EXPECT_EQ(Gold(), "120");
}

}  // namespace
