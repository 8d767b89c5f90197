#include <sqlite3.h>

#include <chrono>
#include <fstream>

#include "playerdata/remote_config.h"
#include "playerdata/schedule/server_admin_load_service.h"
#include "foundation/singleton.h"
#include "outside/outside.h"
#include "outside/store.h"
#include "shop/purchases/iap_service.h"
#include "support/bare_assets.h"
#include "support/expect_error.h"
#include "support/game_test.h"
#include "uikit/tutorial_dialog.h"

static constexpr int64_t kDay = 86400;

// Writes `text`, which is JSON, to the cloud as one of the operators' documents, such as the schedule of events.
static void Store(const char* document, const std::string& text, GameTest& game) {
    engine::Value tree;
    EXPECT_TRUE(engine::ParseJson(text, tree)) << text;
    outside::Outside::Get().cloud->Write("server_admin", document, tree, game.Game().Forever()).Forget();
}

static ServerAdminLoadService LoadSchedule(GameTest& game) {
    ServerAdminLoadService schedule;
    auto load = schedule.OnOnlineLoadData(true);
    EXPECT_TRUE(game.PlayUntil([&] { return load.IsDone(); }, 5));
    return schedule;
}

// When an event with seasons of seven days is open, and when its newest season has begun.
TEST(Schedule, WindowsOfEvents) {
    GameTest game;
    const DateTime first = DateTime::FromUnixSeconds(1'767'225'600);
    const struct {
        double now;        // days since the first season began
        int64_t interval;  // seconds from the start of a season to that of the next; 0: there is only one season
        bool loops, open;
        double start;  // the event's StartTime, in days after the first season began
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

// A newer version of the game replaces the calendar that an older version has put into the cloud, but not one that an operator has changed.
TEST(Schedule, ANewerGameBringsItsOwnCalendarButNeverAnOperators) {
    const FreshFolder folder;
    const auto start = [&](const std::string& ours, std::optional<int64_t> theirs = {}) {
        folder.Write("cloud/server_admin/calendar.json", ours);
        engine::Game game(
            {.assets = MakeBareAssets(folder.path), .art = BINARY_DIR "/art", .saves = folder / "saves", .cloud = folder / "outside"});
        outside::CloudReply calendar;
        const auto readAndChange = [](std::optional<int64_t> change, outside::CloudReply& found) -> engine::Task<> {
            auto& cloud = *outside::Outside::Get().cloud;
            found = co_await cloud.Read("server_admin", "calendar", engine::Game::Current().Forever());
            if (change) co_await cloud.Write("server_admin", "calendar", *change, engine::Game::Current().Forever());
        };
        readAndChange(theirs, calendar).Forget();
        for (int i = 0; i < 5; ++i) game.Step(0.02);
        return calendar.document.AsInt();
    };
    EXPECT_EQ(start("1"), 1);
    EXPECT_EQ(start("2"), 2);
    EXPECT_EQ(start("2", 7), 2);
    EXPECT_EQ(start("3"), 7);
    EXPECT_EQ(start("4"), 7);
}

// Operators write the calendar with any tool. If one of its dates can't be read, none of it counts until that is mended: the date must not be
// taken for today.
TEST(Schedule, IsReadAsOperatorsWriteItOrNotAtAll) {
    GameTest game;
    const auto read = [&](const std::string& rows) {
        Store("event_times_new_1", R"({"events": [)" + rows + "]}", game);
        return LoadSchedule(game).EventTimes();
    };
    {
        const ExpectError expected("first_season has the wrong kind"), also("interval has the wrong kind");
        EXPECT_TRUE(read(R"({"event_type": "event_login", "first_season": "05.01.2026", "season_duration": 604800})").empty());
        EXPECT_TRUE(read(R"({"event_type": "event_login", "first_season": "2025-12-29 00:00", "interval": "often"})").empty());
    }
    auto times = read(
        R"({"event_type": "event_login", "first_season": "2025-12-29 00:00", "season_duration": 604800, "interval": 9223372036854775807},
                         {"event_type": 7, "is_active": false})");
    ASSERT_EQ(times.size(), 2u);
    const EventTime& login = times[EventType::event_login];
    EXPECT_TRUE(SeasonHelper::IsOpen(login));
    EXPECT_EQ(login.StartTime, DateTime::FromUnixSeconds(1'766'966'400));
}

// A misspelt event name makes only its own row invalid.
TEST(Schedule, AMisspeltNameLeavesAllOthersOpen) {
    GameTest game;
    const std::string when = R"(, "first_season": "2025-12-29 00:00", "season_duration": 604800})";
    const std::string sale = R"(, "start_time": "2025-12-29 00:00", "duration": 604800})";
    Store("event_times_new_1", R"({"events": [{"event_type": "event_loggin")" + when + R"(, {"event_type": "event_summon")" + when + "]}",
        game);
    Store("shop_bundle_start_time",
        R"({"start_time_pack": {"a": {"pack_type": "hallowen")" + sale + R"(, "b": {"pack_type": "easter")" + sale + "}}", game);
    const ExpectError event("event_type is no event: \"event_loggin\""), pack("pack_type is no pack: \"hallowen\"");
    ServerAdminLoadService schedule = LoadSchedule(game);
    EXPECT_TRUE(schedule.EventTimes().Contains(EventType::event_summon));
    EXPECT_EQ(schedule.EventTimes().size(), 1u);
    EXPECT_TRUE(schedule.BundleTimes().Contains(PackType::easter));
    EXPECT_EQ(schedule.BundleTimes().size(), 1u);
}

// Mistakes in the rows of the operators' schedules are named in the log. Doubtful times are used all the same.
TEST(Schedule, NamesWhatNobodyCanMean) {
    const std::string event = R"("event_type": "event_login", "first_season": "2026-01-05 00:00")", pack = R"("pack_type": "easter")";
    const struct {
        std::string rows, words;  // an operator's rows with a mistake, and the words in the log that name it
    } events[] = {{event + R"(, "season_duration": 0)", "events[0].season_duration is not above 0"},
        {event + R"(, "season_duration": -604800)", "events[0].season_duration is not above 0"},
        {event + R"(, "season_duraton": 604800)", "nobody knows what events[0].season_duraton means"},
        {event + R"(, "season_duration": 604800, "interval": 60)", "events[0].interval is shorter"},
        {event + R"(, "season_duration": 60}, {)" + event + R"(, "season_duration": 60)", "events[1].event_type stands there twice"},
        {R"("event_type": "event_login", "season_duration": 604800)", "events[0].first_season is missing"},
        {R"("event_type": 99, "first_season": "2026-01-05 00:00", "season_duration": 604800)", "events[0].event_type is no event"},
        {R"("event_type": 1, "first_season": "2026-01-05 00:00", "season_duration": 604800, "interval": 1209600)",
            "costs its players a rank"}},
      packs[] = {{pack + R"(, "start_time": "2026-03-29 00:00", "duration": 0)", "start_time_pack.spring.duration is not above 0"},
          {pack + R"(, "duration": 604800)", "start_time_pack.spring.start_time is missing"},
          {R"("start_time": "2026-03-29 00:00", "duration": 604800)", "start_time_pack.spring.pack_type is no pack"}};
    GameTest game;
    for (const auto& slip : events) {
        const ExpectError expected("event_times_new_1: "), named(slip.words);
        Store("event_times_new_1", R"({"events": [{)" + slip.rows + "}]}", game);
        LoadSchedule(game);
    }
    Store("event_times_new_1", "{}", game);
    for (const auto& slip : packs) {
        const ExpectError expected("shop_bundle_start_time: "), named(slip.words);
        Store("shop_bundle_start_time", R"({"start_time_pack": {"spring": {)" + slip.rows + "}}}", game);
        LoadSchedule(game);
    }
}

// Each mistake in an operator's file is named in the log and has no effect. gift_codes.txt has its own tests.
TEST(Operators, HearWhatNobodyUnderstands) {
    const struct {
        const char *file, *line, *word;  // an operator's file, a line with a mistake, and the word in the log that names it
    } slips[] = {{"remote_config.txt", "game_version: 9.0.0", "no = behind \"game_version\""},
        {"remote_config.txt", "gaem_version = 9.0.0", "gaem_version"}, {"remote_config.txt", "game_version = nine", "nine"},
        {"remote_config.txt", "game_version = -9.0.0", "-9.0.0"}, {"remote_config.txt", "enable_remove_ad =", "enable_remove_ad ="},
        {"store.txt", "answer = refuse", "refuse"}, {"store.txt", "after = -1", "-1"}, {"store.txt", "after = 1e99", "1e99"},
        {"prices.txt", "gem_gem_99 = € 1", "gem_gem_99"}, {"prices.txt", "gem_gem_1 =", "gem_gem_1 ="},
        {"time_server.txt", "ahead = soon", "soon"}, {"gift_server.txt", "apiPort = x", "x"}, {"gift_server.txt", "apiPort = -80", "-80"},
        {"gift_server.txt", "apiport = 80", "apiport"}};
    for (const auto& slip : slips) {
        GameTest game;
        std::filesystem::create_directories(game.Game().GetOptions().cloud);
        std::ofstream(game.Game().GetOptions().cloud / slip.file) << "\xEF\xBB\xBF# a remark\n\n" << slip.line << "\n";
        const ExpectError expected(std::string(slip.file) + ":3: "), word(slip.word);
        game.Start();
        outside::Outside::Get().store->Price("gem_gem_1");
        Singleton::Of<IAPService>().PurchasePack("gem_gem_1", "a pack").Forget();
        game.Play(1);
        game.Tap("local_card/_yes");
        game.Play(1);
        EXPECT_FALSE(game.IsShown("activity_force_update"));
    }
}

// An operator has left his tool open, with a change to the database that is not committed: the game must not wait for it.
TEST(Operators, KeepNobodyWaitingWithAToolLeftOpen) {
    const FreshFolder folder;
    const GameTest::Options options{.saves = folder / "saves", .cloud = folder / "cloud"};
    const auto touch = [](GameTest& game, bool writes) {
        auto& cloud = *outside::Outside::Get().cloud;
        const auto begin = std::chrono::steady_clock::now();
        cloud.Read("server_admin", "event_times_new_1", game.Game().Forever()).Forget();
        game.Play(0.1);
        if (writes) cloud.Write("server_admin", "note", 1, game.Game().Forever()).Forget();
        game.Play(0.1);
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
    };
    {
        GameTest game(options);
        touch(game, true);
    }
    sqlite3* tool = nullptr;
    ASSERT_EQ(sqlite3_open((options.cloud / "cloud.sqlite").c_str(), &tool), SQLITE_OK);
    ASSERT_EQ(
        sqlite3_exec(tool, "BEGIN IMMEDIATE; UPDATE documents SET body = '{}' WHERE id = 'note'", nullptr, nullptr, nullptr), SQLITE_OK);
    {
        const ExpectError expected("database is locked");
        GameTest game(options);
        EXPECT_LT(touch(game, true), 2) << "seconds";
    }
    sqlite3_close(tool);
}

TEST(RemoteConfig, ComparesVersionsPartByPart) {
    const struct {
        const char *a, *b;  // two versions of the game
        bool isFirstOlder;
    } cases[] = {{"1.9.9", "1.10.0", true}, {"1.10.0", "2.0.0", true}, {"1.10.0", "1.9.9", false}, {"1.1.1", "1.1.01", false},
        {"1.1.0", "1.1.01", true}, {"1.1.0", "2.0", false}, {"1.1.0", "", false}, {"1.1.0", "1.x.9", false}};
    for (const auto& c : cases) EXPECT_EQ(FirebaseRemoteConfig::IsOlder(c.a, c.b), c.isFirstOlder) << c.a << " and " << c.b;
}

static void OfferNewerVersion(GameTest& game) {
    std::filesystem::create_directories(game.Game().GetOptions().cloud);
    std::ofstream(game.Game().GetOptions().cloud / "remote_config.txt") << "game_version = 1.2.0\n";
}

TEST(RemoteConfig, EndsNoEveningThatBeganWithoutANetwork) {
    GameTest game;
    OfferNewerVersion(game);
    game.Device().network = false;
    game.Start();
    game.Device().network = true;
    ASSERT_TRUE(game.PlayUntil([] { return !PlayerSaveLoadService::CurrentPlayerId().empty(); }));
    game.Play(5);
    EXPECT_FALSE(game.IsShown("activity_force_update"));
}

TEST(RemoteConfig, AnOldVersionHasNoWayPastTheUpdate) {
    GameTest game;
    OfferNewerVersion(game);
    game.Start();
    game.Play(1);
    EXPECT_EQ(game.TextOf("activity_force_update/_newVersion"), "1.2.0");
    game.Back();
    game.Play(1);
    EXPECT_TRUE(game.IsShown("activity_force_update"));
    EXPECT_EQ(UIService::GetModalCountActive(UiConstant::Modals), 0) << "nothing opens below it";
    TutorialHelper::ShowTutorialDialog("Psst!", {}, 0, BoardPosition::middle);
    game.Play(1);
    EXPECT_FALSE(TutorialHelper::IsDialogShown()) << "nor above it";
    game.Tap("activity_force_update/_buttonYes");
    EXPECT_TRUE(game.Device().openedLink.starts_with("https://"));
}
