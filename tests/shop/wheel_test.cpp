#include "campaign/campaign_service.h"
#include "economy/money_service.h"
#include "shop/summon/gacha_service.h"
#include "shop/wheel/modal_roulette_ui.h"
#include "support/game_test.h"
#include "uikit/rewards.h"

extern const ModalType modal_roulette;

namespace {

class Wheel : public testing::Test {
protected:
    GameTest game;
    void Open() {
        game.Start();
        PlayerService::Of<CampaignService>().CheatState(10501);
        OpenWheel();
    }
    // Opens the wheel's page in a game that runs already.
    void OpenWheel() {
        UIService::OpenModal(modal_roulette);
        game.Play(1);
    }
    void NextDay() {
        game.Device().clock = game.Device().clock + Duration::FromDays(1);
        PlayerService::Of<RouletteService>().CheckNewDay();
    }
    double WheelAngle() { return std::fmod(game.Find("modal_roulette/_wheel")->Rotation() + 360, 360); }
};

TEST_F(Wheel, RestsOnWhatItPaysTenTimesRunning) {
    Open();
    auto& money = PlayerService::Of<MoneyService>();
    bool isChestOpen = false;  // whether the contents of a won chest are shown: one thing flies up, several are shown on a page
    game.afterStep = [&] { isChestOpen |= game.IsShown("modal_show_rewards") || game.Game().Interface().GetBelow<ShortItemReward>(false); };
    for (int i = 0; i < 10; ++i) {
        isChestOpen = false;
        std::map<int, double> before;
        for (const auto& type : engine::EnumMembers<MoneyType>())
            if (type.value >= 0) before[type.value] = money.GetMoney(static_cast<MoneyType>(type.value)).GetValueInDouble();
        game.Tap("modal_roulette/_spinFreeBtn");
        game.Play(6);
        const int field = static_cast<int>(std::lround(WheelAngle() / 45)) % 8;
        EXPECT_NEAR(std::remainder(WheelAngle() - field * 45, 360), 0, 0.5) << "between two fields";
        const ResourceItem reward = PlayerService::Of<RouletteService>().Config().spins[static_cast<size_t>(field)].GetReward();
        if (reward.ResourceType == ResourceType::money)
            EXPECT_EQ(money.GetMoney(static_cast<MoneyType>(reward.ResourceId)).GetValueInDouble() - before[reward.ResourceId],
                reward.ResourceBigNumber.GetValueInDouble())
                << field;
        else EXPECT_TRUE(game.PlayUntil([&] { return isChestOpen; }, 5));
        UIService::CloseAllModals();
        game.Play(1);
        NextDay();
        OpenWheel();
    }
}

TEST_F(Wheel, PaysAtOnceAndTellsWhenItRests) {
    Open();
    auto& money = PlayerService::Of<MoneyService>();
    for (int i = 0; i < 20; ++i) {
        const int before = money.GetMoney(MoneyType::gem).GetValueInInteger();
        game.Tap("modal_roulette/_spinFreeBtn");
        game.Play(1);
        const int now = money.GetMoney(MoneyType::gem).GetValueInInteger();
        if (now > before) {
            EXPECT_EQ(game.TextOf("activity_hub_main_menu/_gemNumberTxt"), std::to_string(before)) << "the wheel still turns";
            game.Back();
            game.Play(2);
            EXPECT_EQ(game.TextOf("activity_hub_main_menu/_gemNumberTxt"), std::to_string(now)) << "whoever goes has the prize";
            return;
        }
        UIService::CloseAllModals();
        game.Play(1);
        NextDay();
        OpenWheel();
    }
    FAIL() << "twenty turns without gems";
}

// The red dots appear in the morning, although the free turns of a new day are only given when their page is opened, or at midnight.
TEST(WheelAndSummons, ShineFromTheMorningOn) {
    const FreshFolder folder;
    const GameTest::Options player{.saves = folder / "saves", .cloud = folder / "cloud"};
    std::optional<GameTest> game(player);
    const auto dot = [](NotificationType place) { return Singleton::Of<NotificationService>().CheckCanShowNotification(place); };
    game->Start();
    PlayerService::Of<CampaignService>().CheatState(10501);
    PlayerService::Of<MoneyService>().SetMoney(MoneyType::gem, {});
    ASSERT_TRUE(PlayerService::Of<RouletteService>().SpinFree());
    PlayerService::Of<MoneyService>().SetMoney(MoneyType::gem, {});
    std::vector<GachaResourceData> finds;
    for (const GachaType pool : {GachaType::gear, GachaType::skill, GachaType::pet})
        for (int i = 0; i < 2; ++i) PlayerService::Of<GachaService>().GachaByAds(pool, finds);
    EXPECT_NE(dot(NotificationType::roulette), ShowNotificationType::dot);
    EXPECT_EQ(dot(NotificationType::shop_summon), ShowNotificationType::none);
    const DateTime morning = TimeService::NextDayMidNight() + Duration::FromHours(8);
    game.reset();
    game.emplace(player);
    game->Device().clock = morning;
    game->Start();
    EXPECT_FALSE(PlayerService::Of<RouletteService>().CanSpinFree());
    EXPECT_EQ(dot(NotificationType::roulette), ShowNotificationType::dot);
    EXPECT_EQ(dot(NotificationType::shop_summon), ShowNotificationType::ad);
}

TEST_F(Wheel, IsFreeOnceADayThenForAds) {
    Open();
    auto& wheel = PlayerService::Of<RouletteService>();
    int turns = 0;
    const auto byAd = [&] {
        wheel.SpinByAd([&](const RouletteSpin&) { ++turns; });
        game.Play(7);
        if (game.IsShown("local_ad")) game.Tap("local_ad/_take");
        game.Play(1);
    };
    byAd();
    EXPECT_EQ(turns, 0) << "the free one first";
    EXPECT_TRUE(wheel.SpinFree());
    EXPECT_FALSE(wheel.SpinFree());
    byAd();
    byAd();
    EXPECT_EQ(turns, 1) << "five minutes between two";
    for (int i = 0; i < 5; ++i) {
        game.Device().clock = game.Device().clock + Duration::FromSeconds(301);
        byAd();
    }
    EXPECT_EQ(turns, 4);
    EXPECT_EQ(wheel.SpinLeft(), 0);
    NextDay();
    EXPECT_EQ(wheel.SpinLeft(), 5);
    EXPECT_TRUE(wheel.CanSpinFree());
}

}  // namespace
