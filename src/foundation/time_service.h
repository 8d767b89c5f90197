#pragma once
// The game's clock: the device's time put right by the time server. Every rule that depends on time asks it; the game day begins
// at 00:00 UTC.
#include <string>

#include "engine/task.h"
#include "engine/time.h"

using engine::DateTime;
using engine::Duration;

struct TimeConstant {
    static constexpr DateTime TimeBase{DateTime::kUnixEpoch};
    static constexpr float TIME_STEP_REAL_TIME = 1.0f;  // seconds between two calls of UpdateRealTime
    static constexpr float TIME_STEP_IN_GAME = 0.25f;   // seconds of game time between two calls of UpdateInGameTime
    static constexpr double TIME_TO_SYNC = 3600.0;      // seconds after which the time server is asked again
    static constexpr int SECONDS_OF_ONE_DAY = 86400;
};

struct ServerTimeOutBound {  // the time server's answer
    bool succeed = false;
    DateTime serverTime;
};

struct TimeService {
    static DateTime CurrentTime();
    static DateTime TodayMidnight();  // the midnight at which today began
    static DateTime NextDayMidNight();
    static Duration GetTimeRemainEndOfDay();
    static DateTime GetMidNightOfTime(DateTime time);  // the midnight with which the day of `time` began
    static DateTime GetNextDayMidNightOfTime(DateTime time);
    static DateTime GetNextWeekMidNightOfTime(DateTime time);  // midnight seven days after the day of `time`
    static bool IsOnNewDay(DateTime lastTimeSave);
    static bool IsOnNewWeek(DateTime lastTimeSave);
    static double& CheatTime();  // seconds that a developer has added to the clock; ignored if negative

    static engine::Task<> LoadSyncTimeServer();
    static void CheckUpdateSyncTimeServer();  // asks the time server again if the last answer is old or the device's clock has jumped
    static engine::Task<ServerTimeOutBound> GetServerTime();
};

// Turns times into numbers and texts.
struct TimeExtension {
    static int64_t TimeInSeconds(DateTime time, int64_t delta = 0);       // the Unix time, plus `delta`
    static int64_t TimeInMilliseconds(DateTime time, int64_t delta = 0);  // the Unix time in milliseconds, plus `delta`
    // The text of a countdown: "59:05", "01:02:03", "25:00:00" or "1d 01:00:00".
    static std::string ToStringForDisplay(Duration time, bool showDays = false);
};
