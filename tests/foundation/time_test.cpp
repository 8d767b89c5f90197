#include <gtest/gtest.h>

#include <cmath>
#include <fstream>

#include "engine/http.h"
#include "foundation/begun_days.h"
#include "foundation/hash_service.h"
#include "foundation/messages.h"
#include "foundation/singleton.h"
#include "foundation/time_service.h"
#include "foundation/time_sync_service.h"
#include "foundation/time_update_service.h"
#include "growth/boosters/booster_service.h"
#include "outside/outside.h"
#include "playerdata/player_auth_service.h"
#include "shop/packs/shop_service.h"
#include "support/expect_error.h"
#include "support/game_test.h"
#include "uikit/ads_service.h"

TEST(Clock, FollowsTheTimeServerInWholeSeconds) {
    GameTest game;
    std::filesystem::create_directories(game.Game().GetOptions().cloud);
    std::ofstream(game.Game().GetOptions().cloud / "time_server.txt") << "ahead = 125.4\n";
    TimeService::LoadSyncTimeServer().Forget();
    game.Play(0.1);
    EXPECT_NEAR((TimeService::CurrentTime() - game.Device().clock).TotalSeconds(), 125, 1e-6);
}

TEST(Clock, WhoeverTurnsTheDevicesClockTurnsNothingElse) {
    GameTest game;
    int days = 0;
    Sub(&game, MessageId::new_day, [&](const Message&) { ++days; });
    SingleBehaviour::Of<TimeUpdateService>();
    const engine::DateTime began = game.Device().clock;
    outside::Outside::Get().http->SetServer("time.lampfolk.local", [&](const engine::HttpRequest&) {
        const engine::DateTime now = began + Duration::FromSeconds(game.Game().UnscaledNow());
        return engine::HttpReply{200, R"({"code":1,"7":)" + std::to_string(now.UnixMilliseconds()) + "}", {}};
    });
    game.Play(2);
    for (const int hours : {-30, 60, -30}) {
        game.Device().clock = game.Device().clock + Duration::FromSeconds(hours * 3600);
        game.Play(3);
        EXPECT_NEAR((TimeService::CurrentTime() - began).TotalSeconds(), game.Game().UnscaledNow(), 2) << hours;
    }
    EXPECT_EQ(days, 0);
}

TEST(Clock, MidnightComesAlsoWithoutTheTimeServer) {
    const ExpectError expected("the time server");
    GameTest game;
    int days = 0, asked = 0;
    Sub(&game, MessageId::new_day, [&](const Message&) { ++days; });
    SingleBehaviour::Of<TimeUpdateService>();
    outside::Outside::Get().http->SetServer("time.lampfolk.local", [&](const engine::HttpRequest&) {
        return ++asked, engine::HttpReply{503, "", {}};
    });
    game.Play(2);
    game.Device().clock = game.Device().clock + Duration::FromDays(1);
    game.Play(3);
    EXPECT_EQ(days, 1);
    game.Play(60);
    EXPECT_LE(asked, 5) << "one that is down is not asked every second";
}

TEST(Clock, AnAnswerWithoutATimeChangesNothing) {
    const ExpectError expected("the time server");
    GameTest game;
    std::string reply;
    engine::HttpRequest seen;
    outside::Outside::Get().http->SetServer("time.lampfolk.local", [&](const engine::HttpRequest& request) {
        return seen = request, engine::HttpReply{200, reply, {}};
    });
    for (const char* text : {R"({"code":1})", R"({"7":9223372036854775807})", R"({"code":5,"7":1767225600000})", "torn", ""}) {
        reply = text;
        TimeService::LoadSyncTimeServer().Forget();
        game.Play(0.1);
        EXPECT_EQ(Singleton::Of<TimeSyncService>().LastTimeUpdateTime, DateTime()) << text;
        EXPECT_TRUE(Singleton::Of<TimeSyncService>().CanUpdateTime);
    }
    EXPECT_EQ(seen.url, "http://time.lampfolk.local:80/location/get");
    EXPECT_EQ(seen.headers[2].second, HashService().Hash(std::to_string(std::stoll(seen.headers[1].second) + 1)));
}

// How many daily gifts a player gets who turns his clock by each of these numbers of days in turn, and opens the game after each turn.
static int CountGiftsForClockMovesInDays(const std::vector<int>& moves) {
    GameTest game;
    DateTime taken = TimeService::TodayMidnight() - Duration::FromDays(1);
    int gifts = 0;
    for (const int days : moves) {
        game.Device().clock = game.Device().clock + Duration::FromDays(days);
        if (!TimeService::IsOnNewDay(taken)) continue;
        taken = TimeService::TodayMidnight();
        ++gifts;
    }
    return gifts;
}

TEST(Clock, TurningItWinsNothing) {
    const struct {
        const char* who;         // what the player does with his clock, in words
        std::vector<int> moves;  // by how many days the clock is turned before each visit
        int gifts;               // how many daily gifts the player gets
    } cases[] = {
        {"comes each day", {0, 1, 1, 1}, 4},
        {"turns it back", {0, -1, -1, -5, 7}, 1},
        {"to and fro", {0, -1, 1, -1, 1, -1, 1}, 1},
        {"takes tomorrow today, and comes tomorrow", {0, 1, -1, 1, -1, 1, 1}, 3},
        {"takes three days at once, and comes for five", {0, 1, 1, 1, -3, 1, 1, 1, 1, 1}, 6},
        {"was once a year ahead", {0, 365, -365, 1, 1, 1}, 4},
        {"was a year ahead until the next morning", {0, 365, -364, 1, 1}, 4},
        {"was forty days ahead for a week", {0, 41, 1, 1, 1, 1, 1, 1, -39, 1}, 10},
    };
    for (const auto& c : cases) EXPECT_EQ(CountGiftsForClockMovesInDays(c.moves), c.gifts) << c.who;
}

TEST(Clock, OneThatWasAYearAheadHoldsUpNoWeekAndIsRememberedOverARestart) {
    GameTest game;
    const auto Move = [&](int days) { game.Device().clock = game.Device().clock + Duration::FromDays(days); };
    TimeService::IsOnNewDay(TimeService::CurrentTime());
    Move(365);
    const DateTime ahead = TimeService::CurrentTime();
    EXPECT_FALSE(TimeService::IsOnNewDay(ahead));
    Move(-365);
    Singleton::Of<BegunDays>() = BegunDays();
    EXPECT_FALSE(TimeService::IsOnNewDay(ahead));
    EXPECT_LE(TimeService::GetNextDayMidNightOfTime(ahead) - TimeService::CurrentTime(), Duration::FromDays(2))
        << "and so long it counts down";
    EXPECT_LE(TimeService::GetNextWeekMidNightOfTime(ahead) - TimeService::CurrentTime(), Duration::FromDays(8));
    Move(2);
    Singleton::Of<BegunDays>() = BegunDays();
    EXPECT_TRUE(TimeService::IsOnNewDay(ahead));
    EXPECT_FALSE(TimeService::IsOnNewWeek(ahead));
    Move(6);
    EXPECT_TRUE(TimeService::IsOnNewWeek(ahead));
}

TEST(Clock, WhatIsTooLongStaysAtTheEnd) {
    constexpr DateTime now = DateTime::FromUnixSeconds(1'767'225'600), last{DateTime::kLast};
    for (const Duration longest : {Duration::FromDays(INT64_MAX), Duration::FromSeconds(1e300), Duration::FromMilliseconds(INT64_MAX)}) {
        EXPECT_EQ(longest + longest, Duration{INT64_MAX});
        EXPECT_EQ(now + longest, last);
        EXPECT_EQ(now - longest, DateTime());
    }
    EXPECT_EQ(DateTime::FromUnixSeconds(INT64_MAX), last);
    EXPECT_EQ(Duration::FromSeconds(std::nan("")), Duration());
}

TEST(Clock, CountdownTexts) {
    GameTest game;
    const struct {
        double seconds;
        const char* text;
    } cases[] = {{0, "00:00"}, {3545, "59:05"}, {3723, "01:02:03"}, {90000, "25:00:00"}, {-330, "05:30"}};
    for (const auto& c : cases) EXPECT_EQ(TimeExtension::ToStringForDisplay(Duration::FromSeconds(c.seconds)), c.text);
}

namespace {
struct Ticker : IUpdateRealTime, IUpdateInGameTime {
    int seconds = 0;
    float game = 0;  // seconds of game time
    void UpdateRealTime(float) override { ++seconds; }
    void UpdateInGameTime(float dt) override { game += dt; }
};
}  // namespace

TEST(Ticks, GameTimeStopsAtSpeedZeroAndSecondsGoOn) {
    GameTest game;
    Ticker ticker;
    auto& service = SingleBehaviour::Of<TimeUpdateService>();
    service.RegisterUpdateRealTime(&ticker);
    service.RegisterUpdateRealTime(&ticker);
    service.RegisterUpdateInGameTime(&ticker);
    game.Play(10.5);
    EXPECT_EQ(ticker.seconds, 10);
    EXPECT_NEAR(ticker.game, 10, 0.9);
    game.Game().SetSpeed(0);
    const float before = ticker.game;
    game.Play(3);
    EXPECT_LE(ticker.game - before, 0.3f);
    EXPECT_EQ(ticker.seconds, 13);
    service.RemoveUpdateRealTime(&ticker);
    service.RemoveUpdateInGameTime(&ticker);
    game.Play(2);
    EXPECT_EQ(ticker.seconds, 13);
}

TEST(Ticks, LieASecondApartAtLeastAndNeverCatchUp) {
    GameTest game;
    struct Listener : IUpdateRealTime {
        std::vector<double> at;  // when each tick came, in seconds
        void UpdateRealTime(float) override { at.push_back(engine::Game::Current().UnscaledNow()); }
    } listener;
    auto& service = SingleBehaviour::Of<TimeUpdateService>();
    service.RegisterUpdateRealTime(&listener);
    for (const double frame : {0.13, 0.07, 0.24, 0.9, 0.6, 0.3, 3600., 0.2})
        for (int i = 0; i < 10; ++i) game.Step(i == 0 ? frame : 0.15);
    ASSERT_GT(listener.at.size(), 10u);
    for (size_t i = 1; i < listener.at.size(); ++i) EXPECT_GE(listener.at[i] - listener.at[i - 1], 1 - 1e-6) << i;
    service.RemoveUpdateRealTime(&listener);
    game.Step(2);
}

// On a slow machine ticks come late. Boosters, offers and double speed last as many seconds of play as on any other.
TEST(Ticks, WhatLastsForAWhileOfPlayDoesSoOnEveryMachine) {
    GameTest game({.pace = {6.5}});
    PlayerSaveLoadService::AuthCollection().SaveData(PlayerAuthHelper::CreateNewPlayerAuth());
    game.Play(1);
    auto& player = PlayerService::Of<PlayerAuthService>();
    auto& ads = PlayerService::Of<AdsService>();
    auto& flowers = PlayerService::Of<BoosterService>();
    auto& shop = PlayerService::Of<ShopService>();
    constexpr int kFlower = static_cast<int>(BoosterType::attack);
    ads.OnWatchAdsX2SpeedSuccess();
    flowers.OnReceiveBooster(kFlower);
    shop.OnActiveSurprisePack(PackType::surprise_gift_1);
    const auto left = [&] {
        return std::array{-player.GetPlayerOnlineTime(), ads.GetX2SpeedTimeRemain(), flowers.GetPlayerBooster(kFlower).RemainTimeUse,
            shop.GetSurprisePackRemainTime(PackType::surprise_gift_1)};
    };
    const auto before = left();
    game.Play(120);
    for (size_t i = 0; i < before.size(); ++i) EXPECT_NEAR(before[i] - left()[i], 120, 2) << i;
    game.Step(3600);  // one frame of an hour, as when the game was in the background
    game.Play(3);
    for (size_t i = 0; i < before.size(); ++i) EXPECT_NEAR(before[i] - left()[i], 123, 3) << i;
}

namespace {
struct TickingLamp : engine::Component, IUpdateRealTime {
    int* seconds = nullptr;
    void UpdateRealTime(float) override { ++*seconds; }
};
}  // namespace

TEST(Ticks, AListenerWhoseObjectIsGoneIsDropped) {
    GameTest game;
    int seconds = 0;
    auto* lamp = engine::Object::Make("lamp", &game.Game().Interface())->Add<TickingLamp>();
    lamp->seconds = &seconds;
    SingleBehaviour::Of<TimeUpdateService>().RegisterUpdateRealTime(lamp);
    game.Play(2.5);
    EXPECT_EQ(seconds, 2);
    lamp->Owner().Destroy();
    game.Play(2);
    EXPECT_EQ(seconds, 2);
}

TEST(Ticks, CallInTheOrderOfComingAndANewOneTakesTheNewestFreePlace) {
    GameTest game;
    struct NamedListener : IUpdateRealTime {
        std::string& heard;  // gets the name of each listener that is called
        char name;
        NamedListener(std::string& h, char n) : heard(h), name(n) {}
        void UpdateRealTime(float) override { heard += name; }
    };
    std::string heard;
    NamedListener a(heard, 'a'), b(heard, 'b'), c(heard, 'c'), d(heard, 'd'), e(heard, 'e');
    auto& service = SingleBehaviour::Of<TimeUpdateService>();
    for (NamedListener* n : {&a, &b, &c}) service.RegisterUpdateRealTime(n);
    service.RemoveUpdateRealTime(&a);
    game.Play(1.1);
    for (NamedListener* n : {&d, &e}) service.RegisterUpdateRealTime(n);
    game.Play(1);
    EXPECT_EQ(heard,
        "bc"
        "dbce");
    for (NamedListener* n : {&b, &c, &d, &e}) service.RemoveUpdateRealTime(n);
    game.Play(1);
}

TEST(Ticks, ThreeMidnightsGiveOneNewDay) {
    GameTest game;
    SingleBehaviour::Of<TimeUpdateService>();
    int days = 0;
    Sub(&game, MessageId::new_day, [&](const Message&) { ++days; });
    game.Play(1.5);
    EXPECT_EQ(days, 0);
    game.Device().clock = game.Device().clock + Duration::FromDays(3);
    game.Play(5);
    EXPECT_EQ(days, 1);
    game.Device().clock = game.Device().clock - Duration::FromDays(3);  // the clock was wrong, and is put right
    game.Play(2);
    game.Device().clock = game.Device().clock + Duration::FromDays(1);
    game.Play(2);
    EXPECT_EQ(days, 2);
}
