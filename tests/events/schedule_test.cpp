#include "events/event_helpers.h"

#include "campaign/campaign_service.h"
#include "playerdata/player_collections.h"
#include "support/expect_error.h"
#include "support/features.h"

extern const ModalType modal_events;

struct EventHub : testing::Test, EventHelpers {
    GameTest game;
};

TEST_F(EventHub, SaysWhyNobodyCanEnter) {
    const DateTime midnight = TimeService::TodayMidnight();
    Schedule(event_summon, 7);
    EventTime& row = Singleton::Of<ServerAdminLoadService>().EventTimes()[event_summon];
    const struct {
        double day;  // when the player tries, in days since the event began
        bool active, network;
        int code;
        bool open;
    } cases[] = {{-0.01, true, true, 102, false}, {0, true, true, 0, true}, {6.9, true, true, 0, true}, {7, true, true, 0, false},
        {7.01, true, true, 101, false}, {3, false, true, 101, false}, {3, true, false, 2, true}};
    for (const auto& c : cases) {
        game.Device().clock = midnight + Duration::FromSeconds(c.day * DAY);
        row.IsActive = c.active;
        game.Device().network = c.network;
        EXPECT_EQ(EventService::Find(event_summon)->service().OnEnterEventCalculate().LogicCode, c.code) << "day " << c.day;
        EXPECT_EQ(EventService::IsEventOpen(event_summon), c.open) << "day " << c.day;
    }
    game.Device().network = true;
    EXPECT_EQ(EventService::Find(event_letter)->service().OnEnterEventCalculate(), LogicCode::EVENT_TIMES_NOT_HAVE_DATA);
}

TEST_F(EventHub, TheCalendarThatComesWithTheGame) {
    auto load = EventService::GetActiveEventTimes();
    ASSERT_TRUE(game.PlayUntil([&] { return load.IsDone(); }, 5));
    const std::map<std::string, std::set<EventType>> days = {
        {"2025-11-04", {event_login}},
        {"2025-12-01", {event_login}},
        {"2025-12-02", {event_summon}},
        {"2025-12-15", {event_summon}},
        {"2025-12-16", {event_letter}},
        {"2025-12-30", {event_new_year}},
        {"2026-01-04", {event_login, event_new_year}},
        {"2026-01-05", {event_login, event_new_year}},
        {"2026-01-12", {event_login}},
        {"2026-01-21", {event_login, event_lunar_new_year}},
        {"2026-02-20", {event_letter, event_lunar_new_year}},
        {"2026-02-21", {event_letter}},
        {"2026-10-06", {event_halloween_login, event_summon}},
        {"2026-12-25", {event_letter}},
        {"2026-12-26", {event_letter, event_new_year}},
    };
    for (auto [day, expected] : days) {
        if (day >= "2026-01-05") expected.insert(event_angry_giant);  // all year, without a gap
        engine::LoadValue(game.Device().clock, engine::Value(day + " 00:00"), engine::Store::Cloud);
        std::set<EventType> open;
        for (const auto& type : engine::EnumMembers<EventType>())
            if (EventService::IsEventOpen(static_cast<EventType>(type.value))) open.insert(static_cast<EventType>(type.value));
        EXPECT_EQ(open, expected) << day;
    }
}

TEST_F(EventHub, AskingADotChangesNothing) {
    for (const EventService::Event& event : EventService::Events()) Schedule(event.type, 7, 0, 7);
    IgnoreMissingFeaturePages();
    for (const EventType type : {event_login, event_halloween_login}) LoginEventService::Of(type).OnEnterEventCalculate();
    ReportSummons(20);
    const auto records = [] {
        std::string all;
        for (const EventCollection& event : kEventCollections) all += PlayerSaveLoadService::Slot(event.name).Dump() + "\n";
        return all;
    };
    const std::string before = records();
    game.Device().clock = game.Device().clock + Duration::FromDays(8);
    for (const EventService::Event& event : EventService::Events()) event.service().GetNotificationType();
    EXPECT_EQ(records(), before);
}

TEST_F(EventHub, ADamagedCountCostsNoSeason) {
    for (const EventType type : {event_summon, event_login, event_letter}) Schedule(type);
    auto& summonEvent = FruitEventService::Of(event_summon);
    auto& loginEvent = LoginEventService::Of(event_login);
    auto& letterEvent = PlayerService::Of<EventLetterService>();
    for (const int damaged : {-5000, INT32_MAX}) {
        const std::string season = R"({"season_start_time":{"$time":)" + std::to_string(TimeService::TodayMidnight().ticks) + "},",
                          count = std::to_string(damaged);
        PlayerSaveLoadService::Slot("player_event_summon")
            .Restore(season + R"("number_summon_in_day":)" + count + R"(,"total_summon":)" + count + "}");
        PlayerSaveLoadService::Slot("player_event_login").Restore(season + R"("logged_day_number":)" + count + "}");
        PlayerSaveLoadService::Slot("player_event_letter")
            .Restore(season + R"("ticket":)" + count + R"(,"letters":{"1":{"id":1,"QUANTITY":)" + count + "}}}");
        Pub(this, MessageId::select_snapshot_finish);
        ReportSummons(35);
        EXPECT_GE(summonEvent.TotalSummon(), 35);
        EXPECT_EQ(summonEvent.CanGetFruit(), PickFruitStage::CanPick);
        EXPECT_TRUE(loginEvent.CanCheckInLogin());
        for (const LetterConfig& letter : letterEvent.GetLetterConfigs())
            letterEvent.OnGetLetter({ResourceType::event_letter_letter, letter.id, 1});
        EXPECT_TRUE(letterEvent.ExchangeTicket().IsSuccess() && letterEvent.GetItemGacha().IsSuccess());
    }
}

// An event whose tables cannot be loaded stays closed; all others open.
struct NoTable {
    std::vector<LetterConfig> rows;
    DESCRIBE(NoTable, rows)
};
TEST_F(EventHub, WhatCannotBeLoadedIsClosed) {
    struct EventWithoutTable : ScheduledEvent<PlayerEventLetterCollection, NoTable> {
        EventWithoutTable() : ScheduledEvent(event_letter, "player_event_letter") { SetUp<NoTable>(); }
        ShowNotificationType GetNotificationType() override { return ShowNotificationType::dot; }
    };
    Schedule(event_letter);
    const ExpectError expected("NoTable");
    EXPECT_FALSE(EventWithoutTable().IsOpen());
    EXPECT_FALSE(EventWithoutTable().OnEnterEventCalculate().IsSuccess());
    EXPECT_TRUE(EventService::Find(event_letter)->service().IsOpen());
}

TEST(EventBoard, HasAPosterForEachCompanyInTheSchedulesOrder) {
    GameTest game;
    game.Device().network = false;
    game.Start();
    PlayerService::Of<CampaignService>().CheatState(21005);
    game.Device().network = true;
    game.Device().clock = game.Device().clock + Duration::FromDays(4);  // now the login event and the New Year's event run
    CloseAllViews(game);
    const auto open = [&game] {
        UIService::CloseAllModals();
        UIService::OpenModal(modal_events, {}, {.playAnimation = false});
        game.Play(0.5);
    };
    open();
    EXPECT_EQ(game.TextOf("modal_events/_content[0]/eventNameTxt"), "The Brass Band");
    EXPECT_EQ(game.TextOf("modal_events/_content[1]/eventNameTxt"), "The Firework Makers");
    EXPECT_FALSE(game.IsShown("modal_events/statusTxt"));
    game.Tap("modal_events/_content[1]/enterBtn");
    game.Play(1);
    EXPECT_TRUE(game.IsShown("modal_event_new_year"));
    game.Device().clock =
        game.Device().clock + Duration::FromDays(30);  // no event runs then, but for the three that are switched off below
    for (const EventType type : {event_lunar_new_year, event_summon, event_angry_giant})
        Singleton::Of<ServerAdminLoadService>().EventTimes()[type].IsActive = false;
    open();
    EXPECT_TRUE(game.IsShown("modal_events/statusTxt"));
    EXPECT_EQ(game.TextOf("modal_events/statusTxt"), "Nobody is here. The next company is on its way.");
    EventHelpers::Schedule(event_letter, 1);
    game.Device().clock = TimeService::NextDayMidNight() - Duration::FromSeconds(5);
    open();
    EXPECT_FALSE(game.IsShown("modal_events/statusTxt"));
    game.Play(8);
    EXPECT_TRUE(game.IsShown("modal_events/statusTxt")) << "the last leaves before the player's eyes";
    game.Device().network = false;
    open();
    game.Play(1);
    EXPECT_FALSE(game.IsShown("modal_events"));
}
