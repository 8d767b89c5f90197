#include <fstream>

#include "playerdata/remote_config.h"
#include "playerdata/schedule/server_admin_load_service.h"
#include "outside/outside.h"
#include "support/bare_assets.h"
#include "support/expect_error.h"
#include "support/game_test.h"

static constexpr int64_t kDay = 86400;

// Days are counted from the first season; `start` is where the window begins that the event is or will be in.
TEST(Schedule, WindowsOfEvents) {
    GameTest game;
    const DateTime first = DateTime::FromUnixSeconds(1'767'225'600);
    const struct {
        double now;
        int64_t interval;
        bool loops, open;
        double start;
    } cases[] = {
        {0, 0, true, true, 0},
        {6.99, 0, true, true, 0},
        {7, 0, true, false, 0},
        {8, 14 * kDay, true, false, 0},
        {15, 14 * kDay, true, true, 14},
        {7, 7 * kDay, true, true, 7},
        {-1, 14 * kDay, true, false, 0},
        {-1, kDay / 2, true, false, 1},
        {15, 14 * kDay, false, false, 0},
    };
    for (const auto& c : cases) {
        game.Device().clock = first + Duration::FromSeconds(c.now * kDay);
        EventTime event;
        event.FirstSeason = first;
        event.SeasonDuration = 7 * kDay;
        event.Interval = c.interval;
        event.IsLoopNew = c.loops;
        event.CalculateEventTime();
        EXPECT_EQ(SeasonHelper::IsOpen(event), c.open) << "day " << c.now << ", interval " << c.interval;
        EXPECT_EQ((event.StartTime - first).TotalSeconds(), c.start * kDay) << "day " << c.now << ", interval " << c.interval;
        event.IsActive = false;
        EXPECT_FALSE(SeasonHelper::IsOpen(event));
    }
    game.Device().clock = first + Duration::FromSeconds(10.5 * kDay);
    EXPECT_FLOAT_EQ(SeasonHelper::GetCurrentSeason(first, 7 * kDay), 1.5f);
    EXPECT_NEAR(SeasonHelper::GetRemainTimeInCurrentSeason(first, 7 * kDay).TotalSeconds(), 3.5 * kDay, 1);
    EXPECT_FLOAT_EQ(SeasonHelper::GetCurrentDayInCurrentSeason(first, 7 * kDay), 3.5f);
    EXPECT_EQ(SeasonHelper::GetCurrentSeason(first, 0), 0);
    game.Device().clock = first + Duration::FromDays(700);
    EXPECT_EQ(SeasonHelper::GetRemainTimeInCurrentSeason(first, 7 * kDay).TotalSeconds(), 7 * kDay)
        << "a season begins with all of its time";
    EXPECT_EQ(SeasonHelper::GetSeasonNumber(first, 7 * kDay, game.Device().clock), 100);
    game.Device().clock = game.Device().clock - Duration::FromSeconds(1);
    EXPECT_EQ(SeasonHelper::GetRemainTimeInCurrentSeason(first, 7 * kDay).TotalSeconds(), 1);
    EXPECT_EQ(SeasonHelper::GetSeasonNumber(first, 7 * kDay, game.Device().clock), 99);
}

TEST(Schedule, WindowsOfPacks) {
    GameTest game;
    constexpr int64_t kStart = 1'767'225'600;
    BundleTime pack;
    pack.StartTime = DateTime::FromUnixSeconds(kStart);
    pack.Duration = kDay;
    pack.Interval = 7 * kDay;
    int64_t start = 0;
    EXPECT_TRUE(pack.GetStartTime(kStart + 7 * kDay + 3600, start));
    EXPECT_EQ(start, kStart + 7 * kDay);
    EXPECT_FALSE(pack.GetStartTime(kStart + 2 * kDay, start));
    EXPECT_FALSE(pack.GetStartTime(kStart - 3600, start));
    EXPECT_EQ(start, kStart);
}

// A calendar that nobody has changed is the game's own, and as new as the game.
TEST(Schedule, ANewerGameBringsItsOwnCalendarButNeverAnOperators) {
    const FreshFolder folder;
    const auto start = [&](const std::string& ours, std::optional<int64_t> theirs = {}) {
        folder.Write("cloud/server_admin/calendar.json", ours);
        engine::Game game(
            {.assets = BareAssets(folder.path), .art = BINARY_DIR "/art", .saves = folder / "saves", .cloud = folder / "outside"});
        outside::CloudReply calendar;
        [](std::optional<int64_t> change, outside::CloudReply& found) -> engine::Task<> {
            auto& cloud = *outside::Outside::Get().cloud;
            found = co_await cloud.Read("server_admin", "calendar", engine::Game::Current().Forever());
            if (change) co_await cloud.Write("server_admin", "calendar", *change, engine::Game::Current().Forever());
        }(theirs, calendar)
                                                                             .Forget();
        for (int i = 0; i < 5; ++i) game.Step(0.02);
        return calendar.document.AsInt();
    };
    EXPECT_EQ(start("1"), 1);
    EXPECT_EQ(start("2"), 2);
    EXPECT_EQ(start("2", 7), 2);
    EXPECT_EQ(start("3"), 7);
    EXPECT_EQ(start("4"), 7);
}

// As an operator writes it with any tool.
TEST(Schedule, IsReadAsOperatorsWriteIt) {
    const ExpectError expected("has the wrong kind");
    GameTest game;
    engine::Value document;
    ASSERT_TRUE(engine::ParseJson(R"({"events": [
        {"event_type": "event_login", "first_season": "2025-12-29 00:00", "season_duration": 604800, "interval": "often"},
        {"event_type": 6, "is_active": false}]})",
        document));
    outside::Outside::Get().cloud->Write("server_admin", "event_times_new_1", document, game.Game().Forever()).Forget();
    ServerAdminLoadService schedule;
    auto load = schedule.OnOnlineLoadData(true);
    ASSERT_TRUE(game.PlayUntil([&] { return load.IsDone(); }, 5));
    ASSERT_EQ(schedule.EventTimes().size(), 1u) << "the first row of a kind counts";
    const EventTime& login = schedule.EventTimes()[EventType::event_login];
    EXPECT_TRUE(SeasonHelper::IsOpen(login));
    EXPECT_EQ(login.StartTime, DateTime::FromUnixSeconds(1'766'966'400));
}

TEST(RemoteConfig, ComparesVersionsPartByPart) {
    const struct {
        const char *a, *b;
        bool older;
    } cases[] = {{"1.9.9", "1.10.0", true}, {"1.10.0", "2.0.0", true}, {"1.10.0", "1.9.9", false}, {"1.1.1", "1.1.01", false},
        {"1.1.0", "1.1.01", true}, {"1.1.0", "2.0", false}, {"1.1.0", "", false}, {"1.1.0", "1.x.9", false}};
    for (const auto& c : cases) EXPECT_EQ(FirebaseRemoteConfig::IsOlder(c.a, c.b), c.older) << c.a << " and " << c.b;
}

TEST(RemoteConfig, AnOldVersionHasNoWayPastTheUpdate) {
    GameTest game;
    std::filesystem::create_directories(game.Game().GetOptions().cloud);
    std::ofstream(game.Game().GetOptions().cloud / "remote_config.txt") << "game_version = 1.2.0\n";
    game.Start();
    game.Play(1);
    EXPECT_EQ(game.TextOf("activity_force_update/_newVersion"), "1.2.0");
    game.Back();
    game.Play(1);
    EXPECT_TRUE(game.IsShown("activity_force_update"));
    game.Tap("activity_force_update/_buttonYes");
    EXPECT_TRUE(game.Device().openedLink.starts_with("https://"));
}
