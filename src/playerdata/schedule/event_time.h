#pragma once
// When live events and the shop's special packs are open, computed from rows that the operators edit.
#include "engine/describe.h"
#include "foundation/time_service.h"

ENUM(EventType, none, event_angry_giant, event_halloween_login, event_thanksgiving, event_new_year, event_lunar_new_year, event_login,
    event_summon, event_letter)

ENUM(PackType, none, ad, hero, membership, auto_booster, remove_ad, honey_moon, mid_autumn, halloween, mine, black_friday, world_land,
    christmas, zodiac, valentine, surprise_gift, mini_game, event_angry_giant, trait, woman_day, segment, easter, battle_pass, may_day,
    children_day, segment_combo, segment_special, surprise_gift_1, surprise_gift_2, surprise_gift_3)

// One live event. Its first season begins at FirstSeason and lasts SeasonDuration. If Interval is not 0, a season begins every Interval.
// All lengths are in seconds.
struct EventTime {
    ::EventType EventType = ::EventType::none;
    bool IsActive = true, IsLoop = true, IsLoopNew = true;  // IsLoopNew: whether seasons repeat; IsLoop is read but has no effect
    int64_t Interval = 0, SeasonDuration = 0;           // seconds from the start of a season to the start of the next, and to its own end
    DateTime FirstSeason = TimeService::CurrentTime();  // when the first season begins
    DateTime StartTime, EndTime;                        // of the present or next season, as of the last CalculateEventTime

    void CalculateEventTime();       // brings StartTime and EndTime up to date
    float GetCurrentSeason() const;  // season lengths since FirstSeason: 2.5 is half way through the third; 0 before the first
    Duration GetRemainTimeInCurrentSeasonAngryGiant() const;
    Duration GetRemainTimeInCurrentSeason() const { return EndTime - TimeService::CurrentTime(); }
    int GetSeasonDurationByDays() const;
    float GetCurrentDayInCurrentSeason() const;  // days since the season began, with fractions: 1.5 is half way through the second
    DESCRIBE(EventTime, (EventType, Key("event_type")), (IsActive, Key("is_active")), (IsLoop, Key("is_loop")),
        (IsLoopNew, Key("is_loop_new")), (Interval, Key("interval")), (SeasonDuration, Key("season_duration")),
        (FirstSeason, Key("first_season")))
};

// When one kind of pack is on sale: for Duration seconds from StartTime on, and if IsLoop is set, again every Interval seconds.
struct BundleTime {
    ::PackType PackType = ::PackType::none;
    int64_t Duration = 0, Interval = 0;
    bool IsLoop = true;
    DateTime StartTime;
    // Whether the pack is on sale at the given Unix second. If so, `startTime` is set to the second at which the sale began.
    bool GetStartTime(int64_t currentTime, int64_t& startTime) const;
    DESCRIBE(BundleTime, (PackType, Key("pack_type")), (Duration, Key("duration")), (IsLoop, Key("is_loop")), (Interval, Key("interval")),
        (StartTime, Key("start_time")))
};

// Computes which season is running, and for how long, from the first season's beginning and the length of a season. With a length of 0 there are no
// seasons, and every result is 0.
struct SeasonHelper {
    static bool IsOpen(const EventTime& eventTime);
    static DateTime GetStartTime(bool isLoop, DateTime firstSeason, int64_t interval, int64_t duration);
    static float GetCurrentSeason(DateTime firstSeason, int64_t seasonDuration);                // 2.5 is the middle of the third
    static int64_t GetSeasonNumber(DateTime firstSeason, int64_t seasonDuration, DateTime at);  // the first is 0
    static Duration GetRemainTimeInCurrentSeason(DateTime firstSeason, int64_t seasonDuration);
    static int GetSeasonDurationByDays(int64_t seasonDuration);
    static float GetCurrentDayInCurrentSeason(DateTime firstSeason, int64_t seasonDuration);
};
