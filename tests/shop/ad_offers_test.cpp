#include "campaign/campaign_service.h"
#include "economy/money_service.h"
#include "foundation/ui/ui_service.h"
#include "heroes/hero_service.h"
#include "support/game_test.h"
#include "uikit/ads_service.h"
#include "uikit/notification_service.h"

namespace {

class AdOffers : public testing::Test {
protected:
    GameTest game;
    int Gems() { return PlayerService::Of<MoneyService>().GetMoney(MoneyType::gem).GetValueInInteger(); }
    void WatchAd() {
        game.Play(7);
        game.Tap("local_ad/_take");
        game.Play(1);
    }
};

TEST_F(AdOffers, ABubblePaysWhatItsPagePromisedAndComesFiveTimesADay) {
    game.Start();
    PlayerService::Of<MoneyService>().SetMoney(MoneyType::gem, BigNumber(UnitType::normal, 0));
    game.Play(5);
    EXPECT_FALSE(game.IsShown("activity_movable_ads/_target")) << "not open yet";
    PlayerService::Of<CampaignService>().CheatState(10501);
    for (int i = 0; i < 5; ++i) {
        ASSERT_TRUE(game.PlayUntil([&] { return game.IsShown("activity_movable_ads/_target"); }, 400)) << i;
        game.Play(2);
        // Not with Tap: the card after a lost fight may cover the bubble.
        game.Find<engine::Button>("activity_movable_ads/_target")->Click();
        game.Play(1);
        const std::string promised = game.TextOf("modal_confim_view_movable_ads/_quantity");
        const int before = Gems();
        game.Find<engine::Button>("modal_confim_view_movable_ads/_watchAdBtn")->Click();
        WatchAd();
        if (promised == "10") EXPECT_EQ(Gems(), before + 10);
        EXPECT_EQ(PlayerService::Of<AdsService>().MovableAdCount(), i + 1);
        game.Play(1);
        EXPECT_FALSE(game.IsShown("activity_movable_ads/_target"));
    }
    game.Play(600);
    EXPECT_FALSE(game.IsShown("activity_movable_ads/_target")) << "enough for today";
}

TEST_F(AdOffers, TheHeroComesAfterTwentyAds) {
    game.Start();
    const auto dot = [] { return Singleton::Of<NotificationService>().CheckCanShowNotification(NotificationType::first_ad_bonus); };
    EXPECT_EQ(dot(), ShowNotificationType::ad) << "nothing waits for who watches none";
    PlayerService::Of<AdsService>().OnAddNewRemoveAd(1);
    game.Play(1);
    game.Tap("screen_main_menu/firstAdBtn");
    game.Play(1);
    for (int i = 0; i < 20; ++i) {
        EXPECT_FALSE(game.IsShown("activity_first_ad_bonus/claimBtn"));
        game.Tap("activity_first_ad_bonus/adsButtonUI");
        game.Play(0.3);
    }
    game.Tap("activity_first_ad_bonus/claimBtn");
    game.Play(0.5);
    EXPECT_TRUE(PlayerService::Of<HeroService>().IsHeroOwned(107));
    EXPECT_FALSE(game.Find<engine::Button>("activity_first_ad_bonus/claimBtn")->GetInteractable());
    EXPECT_FALSE(game.IsShown("screen_main_menu/firstAdBtn"));
    EXPECT_EQ(dot(), ShowNotificationType::none);
}

}  // namespace
