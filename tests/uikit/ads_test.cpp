#include "uikit/ads_service.h"

#include "economy/resource_service.h"
#include "foundation/game_speed.h"
#include "foundation/ui/ui_service.h"
#include "outside/outside.h"
#include "playerdata/player_auth_service.h"
#include "support/game_test.h"
#include "uikit/ad_limit.h"

namespace {

// Ads that do what the test says.
class FakeAds : public outside::RewardedAds {
public:
    void Start(Settings, Events e) override { events = std::move(e); }
    void Load() override { ++loads; }
    bool IsReady() override { return isReady; }
    void Show(std::string placement) override { shown.push_back(placement); }
    Events events;
    int loads = 0;
    bool isReady = true;
    std::vector<std::string> shown;
};

class AnAd : public testing::Test {
protected:
    GameTest game;
    FakeAds& network = []() -> FakeAds& {
        auto ads = std::make_unique<FakeAds>();
        FakeAds& paper = *ads;
        outside::Outside::Get().ads = std::move(ads);
        return paper;
    }();
    AdsService& ads = PlayerService::Of<AdsService>();
    std::string answers;  // what the callbacks of ShowAd were told: "yes " if the ad was watched, else "no "

    void SetUp() override {
        ScreenNavigatorLauncher::Launch();
        AdsService::InitializeMaxSdk({}, {});
        network.events.initialized();
    }
    void AskForAd(AdPlacementType placement = AdPlacementType::roulette) {
        ads.ShowAd([this](bool isWatched) { answers += isWatched ? "yes " : "no "; }, placement, "");
    }
    double Speed() { return game.Game().Speed(); }
    void PassDays(double days) { game.Device().clock = game.Device().clock + Duration::FromSeconds(days * 86'400); }
    // Moves the clock, plays for a moment and returns how many days without ads are left.
    int64_t DaysLeftAfter(double days) {
        PassDays(days);
        game.Play(2);
        return std::lround(static_cast<double>(ads.GetRemoveAdRemainTime()) / 86'400);
    }
    // Sets the latest time that the game has ever seen on the clock.
    static void SetLatestTime(DateTime latest) {
        auto player = std::make_shared<PlayerAuthCollection>();
        player->LatestTime = latest;
        PlayerSaveLoadService::AuthCollection().SaveData(player);
    }
};

TEST_F(AnAd, IsAnsweredOnceItWasSeenAndNobodyElseIsHeardMeanwhile) {
    std::string told;
    Sub(&told, MessageId::watch_ads_succeed, [&](const Message& m) { told += m.As<std::string>(); });
    AskForAd();
    AskForAd(AdPlacementType::booster);
    EXPECT_EQ(Speed(), 0);
    EXPECT_EQ(answers, "");
    network.events.rewarded();
    EXPECT_EQ(answers, "yes ");
    EXPECT_EQ(told, "roulette");
    EXPECT_EQ(Speed(), 0) << "it is still there";
    network.events.hidden();
    EXPECT_EQ(Speed(), 1);
    EXPECT_EQ(answers, "yes ");
    EXPECT_EQ(ads.GetAdCount(), 1);
    EXPECT_EQ(network.shown, std::vector<std::string>{"roulette"});
}

TEST_F(AnAd, ThatIsClosedTooEarlyIsNeverAnswered) {
    AskForAd();
    network.events.hidden();
    EXPECT_EQ(answers, "");
    AskForAd(AdPlacementType::default_);
    network.events.rewarded();
    EXPECT_EQ(answers, "yes ") << "the first one does not get the second one's reward";
    EXPECT_EQ(network.shown.back(), "default");
}

TEST_F(AnAd, ThatDoesNotComeIsAnsweredWithNo) {
    AskForAd();
    network.events.displayFailed("7");
    EXPECT_EQ(answers, "no ");
    EXPECT_EQ(Speed(), 1);
    network.isReady = false;
    AskForAd();
    EXPECT_EQ(answers, "no no ");
    EXPECT_EQ(ads.GetAdCount(), 0);
}

TEST_F(AnAd, ThatCannotBeLoadedIsAskedForEverLessOften) {
    for (const double wait : {2, 4, 8, 16, 32, 64, 64}) {
        const int before = network.loads;
        network.events.loadFailed("no fill");
        game.Play(wait - 0.5);
        EXPECT_EQ(network.loads, before) << wait;
        game.Play(1);
        EXPECT_EQ(network.loads, before + 1) << wait;
    }
    network.events.loaded();
    const int before = network.loads;
    network.events.loadFailed("no fill");
    game.Play(2.5);
    EXPECT_EQ(network.loads, before + 1);
}

TEST_F(AnAd, StopsTheGameWhateverBeginsOrEndsBeneathIt) {
    ads.OnWatchAdsX2SpeedSuccess();
    EXPECT_EQ(Speed(), 2);
    GameSpeed::Set(SpeedSource::Question, 0);
    AskForAd();
    GameSpeed::Clear(SpeedSource::Question);
    ads.OnWatchAdsX2SpeedSuccess();
    EXPECT_EQ(Speed(), 0);
    network.events.hidden();
    EXPECT_EQ(Speed(), 2);
    game.Play(ads.GetX2SpeedTimeRemain() + 2);
    EXPECT_EQ(Speed(), 1);
}

TEST_F(AnAd, IsNotNeededWhileThereAreNone) {
    const auto days = [&] { return static_cast<double>(ads.GetRemoveAdRemainTime()) / 86'400; };
    ResourceService::Add({ResourceType::remove_ads, 0, 10}, EarnSource::shop, "");
    AskForAd();
    EXPECT_EQ(answers, "yes ");
    EXPECT_TRUE(network.shown.empty());
    EXPECT_EQ(ads.GetAdCount(), 1);
    EXPECT_EQ(Speed(), 2) << "double speed comes with it";
    ads.OnAddNewRemoveAd(30);
    EXPECT_NEAR(days(), 40, 0.01);
    PassDays(41);
    game.Play(2);
    EXPECT_EQ(Speed(), 1) << "and goes with it";
    EXPECT_EQ(days(), 0);
    ads.OnAddNewRemoveAd(30);
    EXPECT_NEAR(days(), 30, 0.01);
    ResourceService::Add({ResourceType::remove_ads, 0, -1}, EarnSource::shop, "");
    ads.OnAddNewRemoveAd(30);
    EXPECT_EQ(ads.GetRemoveAdRemainTime(), -1);
    PassDays(4000);
    EXPECT_TRUE(ads.CanActiveRemoveAd());
}

TEST_F(AnAd, StaysAwayForAsLongAsWasPaidForWhateverTheClockSaysMeanwhile) {
    const auto days = [&] { return std::lround(static_cast<double>(ads.GetRemoveAdRemainTime()) / 86'400); };
    const auto pass = [&](double days) {
        PassDays(days);
        game.Play(2);
    };
    ads.OnAddNewRemoveAd(30);
    pass(365);
    EXPECT_EQ(days(), 0);
    pass(-364);
    EXPECT_EQ(days(), 29);
    pass(-364);  // the clock now shows a time before the purchase
    EXPECT_EQ(days(), 30);
    pass(364);
    EXPECT_EQ(days(), 29);

    // The player buys more days while the clock is behind the latest time that the game has seen.
    SetLatestTime(game.Device().clock);
    pass(-300);
    ads.OnAddNewRemoveAd(10);
    pass(302);
    EXPECT_EQ(days(), 37) << "what was bought before it was behind counts from then";
    pass(38);
    EXPECT_EQ(days(), 0);
    SetLatestTime(game.Device().clock);
    pass(-300);
    ads.OnAddNewRemoveAd(10);
    pass(1);
    pass(302);
    EXPECT_EQ(days(), 9);
    pass(10);
    EXPECT_EQ(days(), 0);

    // The player buys more days while the clock is behind, after it had once been a year ahead.
    SetLatestTime(game.Device().clock + Duration::FromDays(365));
    pass(-40);
    ads.OnAddNewRemoveAd(10);
    pass(40);
    EXPECT_EQ(days(), 10);
    pass(10);
    EXPECT_EQ(days(), 0);

    // The clock is behind for so long that the time without ads runs out, and the player buys more.
    SetLatestTime(game.Device().clock);
    pass(-300);
    for (int day = 0; day < 70; ++day) pass(1);
    EXPECT_EQ(days(), 0);
    ads.OnAddNewRemoveAd(10);
    pass(300);
    EXPECT_EQ(days(), 10);
    pass(10);
    EXPECT_EQ(days(), 0);

    // The player is away for more than a week before the clock is put right.
    SetLatestTime(game.Device().clock);
    pass(-300);
    ads.OnAddNewRemoveAd(10);
    pass(8);
    pass(293);
    EXPECT_EQ(days(), 10);
    pass(10);
    EXPECT_EQ(days(), 0);

    // The clock is right, and was ahead before.
    SetLatestTime(game.Device().clock + Duration::FromDays(365));
    ads.OnAddNewRemoveAd(390);
    for (int day = 0; day < 380; ++day) pass(0.5), pass(0.5);
    EXPECT_EQ(days(), 10) << "nothing was bought while it was behind";
}

// The player buys days without ads while the clock is a year ahead. When the game next looks at the clock, it is forty days behind.
TEST_F(AnAd, StaysAwayForAsLongAsWasPaidForIfTheClockIsWrongTwice) {
    SetLatestTime(game.Device().clock);
    PassDays(365);
    ads.OnAddNewRemoveAd(10);
    EXPECT_EQ(DaysLeftAfter(-365 - 40), 10);
    EXPECT_EQ(DaysLeftAfter(40), 10);
    EXPECT_EQ(DaysLeftAfter(4), 6);
    EXPECT_EQ(DaysLeftAfter(6), 0);
}

// Twenty days after the purchase the clock falls back by 25, and is put right six days later.
TEST_F(AnAd, StaysAwayForAsLongAsWasPaidForIfTheClockReachesThePurchaseAgain) {
    ads.OnAddNewRemoveAd(30);
    EXPECT_EQ(DaysLeftAfter(20), 10);
    SetLatestTime(game.Device().clock);
    DaysLeftAfter(-25);
    for (int day = 0; day < 6; ++day) DaysLeftAfter(1);
    EXPECT_GE(DaysLeftAfter(25), 4);
    EXPECT_EQ(DaysLeftAfter(30), 0);
}

// The player buys days without ads while the clock is two days behind, and puts it right more than a day later.
TEST_F(AnAd, StaysAwayForAsLongAsWasPaidForIfTheClockIsBehindForLong) {
    SetLatestTime(game.Device().clock);
    DaysLeftAfter(-2);
    ads.OnAddNewRemoveAd(10);
    for (int i = 0; i < 12; ++i) DaysLeftAfter(0.1);
    EXPECT_EQ(DaysLeftAfter(2), 9);
}

// The clock falls back by five days after the purchase. The player's other device, on which he plays next, is half an hour behind the first.
TEST_F(AnAd, StaysAwayForAsLongAsWasPaidForIfTheClocksOfTwoDevicesDiffer) {
    ads.OnAddNewRemoveAd(10);
    DaysLeftAfter(-5);
    EXPECT_EQ(DaysLeftAfter(4.98), 10);
    EXPECT_EQ(DaysLeftAfter(0.02), 10);
    EXPECT_EQ(DaysLeftAfter(10), 0);
}

// The player has bought days without ads while the clock was a year ahead. After it was put right, it falls back for a moment.
TEST_F(AnAd, StaysAwayForAsLongAsWasPaidForIfTheClockIsAheadAndLaterBehind) {
    PassDays(365);
    ads.OnAddNewRemoveAd(10);
    SetLatestTime(game.Device().clock);
    EXPECT_EQ(DaysLeftAfter(-365), 10);
    EXPECT_EQ(DaysLeftAfter(2), 8);
    DaysLeftAfter(-4000);
    EXPECT_EQ(DaysLeftAfter(4000), 8);
    EXPECT_EQ(DaysLeftAfter(4), 4);
    for (int day = 0; day < 30; ++day) DaysLeftAfter(1);
    EXPECT_FALSE(ads.CanActiveRemoveAd());

    ads.OnAddNewRemoveAd(10);
    EXPECT_GE(DaysLeftAfter(1), 9);
    DaysLeftAfter(-5);
    EXPECT_GE(DaysLeftAfter(5), 9);
    for (int day = 0; day < 30; ++day) DaysLeftAfter(1);
    EXPECT_FALSE(ads.CanActiveRemoveAd());
}

TEST_F(AnAd, ComesSoOftenADayWithSoMuchTimeBetween) {
    int32_t watched = 0;
    DateTime next;
    AdLimit limit(2, watched, Duration::FromSeconds(600), next);
    EXPECT_TRUE(limit.Check().IsSuccess());
    limit.CountAd();
    EXPECT_EQ(limit.Check().LogicCode, static_cast<int>(LogicCode::AD_IN_COUNT_DOWN));
    PassDays(-3);  // somebody puts a clock right that was wrong
    EXPECT_EQ(limit.TimeLeft().TotalSeconds(), 600);
    PassDays(600 / 86'400.0);
    EXPECT_TRUE(limit.Check().IsSuccess());
    limit.CountAd();
    PassDays(0.1);
    EXPECT_EQ(limit.Check().LogicCode, static_cast<int>(LogicCode::REACH_MAX_NUMBER_WATCH_AD));
    limit.BeginDay();
    EXPECT_EQ(limit.Left(), 2);
    EXPECT_TRUE(limit.Check().IsSuccess());
}

}  // namespace
