#include "foundation/begun_days.h"

#include <algorithm>
#include <sstream>

#include "foundation/preferences.h"
#include "foundation/singleton.h"
#include "foundation/time_service.h"
#include "foundation/time_sync_service.h"

// The keys under which the device's preferences keep _days and _dayForFutureStamps.
static constexpr const char *kPlayedDaysKey = "days_begun", *kDayForFutureStampsKey = "days_paid_on";
// Played days that are remembered; also the most days for which daily things stay closed after a clock was put right.
static constexpr size_t kMaxRememberedDays = 60;

static int64_t DayOf(DateTime time) { return time.Midnight().UnixSeconds() / TimeConstant::SECONDS_OF_ONE_DAY; }

BegunDays::BegunDays() : _dayForFutureStamps(DevicePreferences().GetInt(kDayForFutureStampsKey)) {
    std::istringstream in(DevicePreferences().GetText(kPlayedDaysKey));
    for (int64_t day; in >> day;) _days.push_back(day);
    std::ranges::sort(_days);
}

void BegunDays::NoteToday() {
    const int64_t today = DayOf(TimeService::TodayMidnight());
    if ((!_days.empty() && _days.back() == today) || !Singleton::Of<TimeSyncService>().IsClockReliable()) return;
    const auto ahead = std::ranges::upper_bound(_days, today);
    if (const int64_t begunAhead = _days.end() - ahead; begunAhead > 0) {
        // Daily things that were taken on future dates open again after as many days as were played ahead, counted from the last day played
        // with the right clock.
        _dayForFutureStamps = std::max(_dayForFutureStamps, ahead == _days.begin() ? today - 1 : ahead[-1]) + begunAhead;
        DevicePreferences().Set(kDayForFutureStampsKey, _dayForFutureStamps);
    }
    _days.erase(ahead, _days.end());
    if (_days.empty() || _days.back() != today) _days.push_back(today);
    if (_days.size() > kMaxRememberedDays) _days.erase(_days.begin());
    std::string text;
    for (const int64_t day : _days) text += std::to_string(day) + ' ';
    DevicePreferences().Set(kPlayedDaysKey, text);
}

DateTime BegunDays::GetDayThatTimestampCountsAs(DateTime stamp) {
    NoteToday();
    if (stamp.Midnight() <= TimeService::TodayMidnight()) return stamp.Midnight();
    return DateTime::FromUnixSeconds(_dayForFutureStamps * TimeConstant::SECONDS_OF_ONE_DAY);
}
