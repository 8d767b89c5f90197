#pragma once
#include "economy/gacha_type.h"
#include "economy/money_service.h"
#include "events/calendar/event_login_service.h"
#include "events/fruit/event_summon_service.h"
#include "events/letters/event_letter_service.h"
#include "playerdata/schedule/server_admin_load_service.h"
#include "support/close_all_views.h"

using enum EventType;

// Lets tests schedule timed events, skip days, report summons and count what the events pay.
struct EventHelpers {
    static constexpr int64_t DAY = TimeConstant::SECONDS_OF_ONE_DAY;
    // Puts an event into the calendar: it begins at the midnight `since` days ago (below 0: in the future), lasts for `days`, and comes again every
    // `interval` days (0: once).
    static void Schedule(EventType type, int days = 14, int since = 0, int interval = 0) {
        EventTime time;
        time.EventType = type;
        time.FirstSeason = TimeService::TodayMidnight() - Duration::FromDays(since);
        time.SeasonDuration = days * DAY;
        time.Interval = interval * DAY;
        time.IsLoopNew = interval > 0;
        Singleton::Of<ServerAdminLoadService>().EventTimes()[type] = time;
    }
    static void SkipDays(GameTest& game, double days) {
        game.Device().clock = game.Device().clock + Duration::FromSeconds(days * DAY);
        Pub(nullptr, MessageId::new_day);
    }
    static void ReportSummons(int pulls) { Pub(nullptr, MessageId::on_gacha_success, GachaMessage{GachaType::skill, pulls}); }
    // The sum of all kinds of money that the events give.
    static double CountMoney() {
        double all = 0;
        for (const MoneyType type : {MoneyType::gem, MoneyType::exp_shard, MoneyType::elder_stone, MoneyType::ore})
            all += PlayerService::Of<MoneyService>().GetMoney(type).GetValueInDouble();
        return all;
    }
};
