#include "economy/player_stats_service.h"
#include "economy/resource_service.h"
#include "growth/boosters/booster_service.h"
#include "support/game_test.h"
#include "uikit/ads_service.h"

namespace {

// Tests of the boosters, which players know as bouquets.
struct Flowers : testing::Test {
    FreshFolder folder;
    GameTest::Options saved{.saves = folder / "saves", .cloud = folder / "cloud"};
    std::unique_ptr<GameTest> game = std::make_unique<GameTest>(saved);

    static constexpr int kAttack = static_cast<int>(BoosterType::attack);
    static BoosterService& Boosters() { return PlayerService::Of<BoosterService>(); }
    static BoosterVipService& Vip() { return PlayerService::Of<BoosterVipService>(); }
    static AdsService& VideoAds() { return PlayerService::Of<AdsService>(); }
    // Seconds of play until the attack booster ends.
    static float SecondsLeft() { return Boosters().GetPlayerBooster(kAttack).RemainTimeUse; }
    static double Attack() { return PlayerService::Of<PlayerStatsService>().GetPlayerStat(StatType::attack).GetValueInDouble(); }
    void Restart(Duration away = {}, bool isKilled = false) {
        const engine::DateTime now = game->Device().clock;
        isKilled ? game->Kill() : game->Close();
        game = std::make_unique<GameTest>(saved);
        game->Device().clock = now + away;
        game->Start();
    }
};

}  // namespace

TEST_F(Flowers, WiltWithPlayingTimeOnly) {
    game->Start();
    const double bare = Attack();
    EXPECT_TRUE(Boosters().GetBoosterFree(kAttack).IsSuccess());
    EXPECT_GT(Attack(), bare);
    EXPECT_EQ(Boosters().OnReceiveBooster(kAttack).LogicCode, static_cast<int>(LogicCode::BOOSTER_IS_IN_USE_TIME));
    Boosters().ShortenRunningBoosters(SecondsLeft() - 100);
    game->Play(5);
    const float left = SecondsLeft();
    EXPECT_NEAR(left, 95, 2);
    Restart(Duration::FromDays(1));
    EXPECT_NEAR(SecondsLeft(), left, 2);
    EXPECT_GT(Attack(), bare);
    // When the game goes to the background, boosters are saved at once: the system may end it there.
    game->Play(30);
    game->Game().Pause(true);
    Restart(Duration::FromDays(1), true);
    EXPECT_NEAR(SecondsLeft(), left - 30, 3);
    // After a crash a booster has at most a minute more left than before.
    game->Play(30);
    Restart({}, true);
    EXPECT_LT(SecondsLeft(), left - 25);
    EXPECT_TRUE(game->PlayUntil(MessageId::booster_trigger_change, 120));
    EXPECT_EQ(SecondsLeft(), 0);
    EXPECT_EQ(Attack(), bare);
    EXPECT_FALSE(Boosters().CanGetFree(kAttack));
    EXPECT_FALSE(Boosters().GetBoosterFree(kAttack).IsSuccess()) << "the first of a kind only";
}

TEST_F(Flowers, EverySecondBouquetMakesItsKindStronger) {
    for (int take = 1; take <= 64; ++take) {
        Boosters().OnReceiveBooster(kAttack);
        EXPECT_EQ(Boosters().GetPlayerBooster(kAttack).Level, std::min(1 + take / 2, BoosterConstant::MAX_LEVEL)) << take;
        Boosters().ShortenRunningBoosters(1e6f);
    }
    EXPECT_TRUE(Boosters().IsBoosterInMaxLevel(kAttack));
    EXPECT_FALSE(Boosters().IsBoosterInMaxLevel(static_cast<int>(BoosterType::gold)));
}

TEST_F(Flowers, TheAutomaticOnesAreFreshAgainInTheSameSecondAndCountAsAds) {
    ResourceService::Add({ResourceType::auto_booster, 0, -1}, EarnSource::shop, "", ResourceFromType::iap);
    int gaps = 0, told = 0;
    Sub(&gaps, MessageId::booster_trigger_change, [&](const Message&) { gaps += Boosters().GetBoosterEffectSummary().size() != 3; });
    Sub(&told, MessageId::watch_ads_succeed, [&](const Message& m) { told += m.As<std::string>() == "booster"; });
    Boosters().ShortenRunningBoosters(1);
    EXPECT_EQ(VideoAds().NumberWatchAds(), 3);
    Boosters().ShortenRunningBoosters(SecondsLeft());
    EXPECT_GT(SecondsLeft(), 0);
    EXPECT_EQ(VideoAds().NumberWatchAds(), 6);
    EXPECT_EQ(told, 6);
    EXPECT_EQ(gaps, 0);
    EXPECT_EQ(Vip().Level(), 2);
}

TEST_F(Flowers, TheVipLevelIsWhatTheAdsAddUpTo) {
    const auto watch = [](int ads) {
        for (int i = 0; i < ads; ++i) VideoAds().IncreaseNumberWatchAds();
    };
    const int second = Vip().GetNumberAdsRequired(2);
    EXPECT_EQ(Vip().Level(), 0);
    for (const EffectData& effect : Vip().GetEffects()) EXPECT_EQ(effect.effectValue, 0);
    watch(second);
    Pub(this, MessageId::watch_ads_succeed, std::string("roulette"));
    EXPECT_EQ(Vip().Level(), 1) << "one level an ad";
    Vip().UpdatePlayerCollection();
    EXPECT_EQ(Vip().Level(), 2) << "as after a restart";
    watch(1'000'000);
    Vip().UpdatePlayerCollection();
    EXPECT_GT(Vip().Level(), 1000);
    EXPECT_GT(Vip().GetNumberAdsRequired(Vip().Level() + 1), VideoAds().NumberWatchAds());
}
