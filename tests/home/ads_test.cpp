// What ads pay in the running game, and what changes for a player who has removed them.
#include "campaign/campaign_service.h"
#include "campaign/idle/idle_reward_service.h"
#include "foundation/localize_service.h"
#include "foundation/ui/ui_service.h"
#include "support/game_test.h"
#include "uikit/ads_service.h"

extern const ModalType modal_stat_detail, modal_idle_rewards;

namespace {

constexpr const char* kButton = "activity_hub_main_menu/x2SpeedAdsBtn";

void Open(GameTest& game) {
    game.Start();
    PlayerService::Of<CampaignService>().CheatState(10501);
    game.Play(1);
}

TEST(Ads, ASketchPaysOnceItsCountdownIsOverHoweverItIsClosed) {
    GameTest game;
    Open(game);
    int paid = 0;
    const auto ask = [&] {
        PlayerService::Of<AdsService>().ShowAd([&](bool isWatched) { paid += isWatched; }, AdPlacementType::booster, "");
        game.Play(1);
    };
    UIService::OpenModal(modal_stat_detail);
    game.Play(1);
    ask();
    const double now = game.Game().ScaledNow();
    game.Back();
    game.Play(1);
    EXPECT_FALSE(game.IsShown("local_ad"));
    EXPECT_EQ(paid, 0) << "too early";
    EXPECT_TRUE(game.IsShown("modal_stat_detail")) << "the page beneath hears nothing of it";
    EXPECT_LT(game.Game().ScaledNow() - now, 1.1) << "the fight stood still";
    ask();
    game.Play(6);
    game.Back();
    game.Play(1);
    ask();
    game.Play(6);
    game.Tap("local_ad/_close");
    game.Play(1);
    ask();
    game.Play(6);
    game.Tap("local_ad/_take");
    game.Play(1);
    ask();
    game.Play(6);
    game.Close();
    EXPECT_EQ(paid, 4);
}

TEST(Ads, TheButtonCoversNoSketchsTextInALowWindow) {
    GameTest game({.screen = {engine::DesignWidth, engine::LowestDesignHeight}});
    Open(game);
    for (const char* sketch : {"ad_sketch_1", "ad_sketch_2", "ad_sketch_3"}) {
        PlayerService::Of<AdsService>().ShowAd([](bool) {}, AdPlacementType::booster, "");
        game.Play(8);
        EXPECT_EQ(game.TextOf("local_ad/speech"), Localized(sketch));
        EXPECT_FALSE(game.Find("local_ad/speech")->WorldRect().Overlaps(game.Find("local_ad/_take")->WorldRect())) << sketch;
        game.Tap("local_ad/_take");
        game.Play(1);
    }
}

TEST(Ads, DoubleSpeedIsAGiftOnceAndGoesOnAfterARestart) {
    const FreshFolder folder;
    const GameTest::Options options{.saves = folder / "saves", .cloud = folder / "cloud"};
    float left = 0;
    {
        GameTest game(options);
        Open(game);
        game.Tap(kButton);
        EXPECT_EQ(game.Game().Speed(), 2);
        game.Play(20);
        EXPECT_EQ(game.TextOf("activity_hub_main_menu/countTimeX2Txt").substr(0, 3), "29:");
        left = PlayerService::Of<AdsService>().GetX2SpeedTimeRemain();
        game.Kill();
    }
    GameTest game(options);
    game.Device().clock = game.Device().clock + Duration::FromDays(1);
    Open(game);
    EXPECT_EQ(game.Game().Speed(), 2);
    EXPECT_NEAR(PlayerService::Of<AdsService>().GetX2SpeedTimeRemain(), left, 20) << "a day without the game costs nothing";
    EXPECT_TRUE(game.PlayUntil([&game] { return game.Game().Speed() == 1; }, 1800));
    game.Play(0.5);
    EXPECT_NE(game.TextOf("activity_toast_notification"), "") << "or he would only wonder why all is so slow";
    EXPECT_TRUE(game.IsShown("activity_hub_main_menu/adIcon")) << "the second is not a gift";
}

TEST(Ads, WhoIsRidOfThemIsAskedForNoneAtOnce) {
    for (const int days : {30, -1}) {  // -1: for ever
        GameTest game;
        Open(game);
        EXPECT_TRUE(game.IsShown(kButton));
        PlayerService::Of<AdsService>().OnAddNewRemoveAd(days);
        game.Play(0.1);
        EXPECT_FALSE(game.IsShown(kButton)) << days;
        EXPECT_TRUE(game.IsShown("activity_hub_main_menu/x2SpeedRemoveAdBtn")) << days;
    }
}

TEST(Ads, TheChestPaysForAnAdAlsoWhenItsPageHasGone) {
    GameTest game;
    Open(game);
    game.Device().clock = game.Device().clock + Duration::FromHours(5);
    UIService::OpenModal(modal_idle_rewards);
    game.Play(1);
    game.Tap("modal_idle_rewards/showExtraRewardBtn");
    game.Play(1);
    game.Tap("modal_idle_rewards_extra/watchAdBtn");
    game.Play(7);
    UIService::CloseAllModals();
    game.Play(1);
    game.Tap("local_ad/_take");
    game.Play(1);
    EXPECT_NE(PlayerService::Of<IdleRewardService>().OnWatchAdSuccessClaimExtraReward().LogicCode, 0) << "it was taken";
    EXPECT_TRUE(game.IsShown("modal_show_rewards") || game.IsShown("activity_toast_short_reward"));
}

}  // namespace
