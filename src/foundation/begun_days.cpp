#include "foundation/begun_days.h"

#include <algorithm>
#include <sstream>

#include "foundation/preferences.h"
#include "foundation/singleton.h"
#include "foundation/time_service.h"
#include "foundation/time_sync_service.h"

static constexpr const char *kBegun = "days_begun", *kPaidOn = "days_paid_on";
static constexpr size_t kMost = 60;  // days remembered, and the most that a corrected clock can cost at once

static int64_t DayOf(DateTime time) { return time.Midnight().UnixSeconds() / TimeConstant::SECONDS_OF_ONE_DAY; }

BegunDays::BegunDays() : _paidOn(DevicePreferences().GetInt(kPaidOn)) {
    std::istringstream in(DevicePreferences().GetText(kBegun));
    for (int64_t day; in >> day;) _days.push_back(day);
    std::ranges::sort(_days);
}

void BegunDays::Look() {
    const int64_t today = DayOf(TimeService::TodayMidnight());
    if ((!_days.empty() && _days.back() == today) || !Singleton::Of<TimeSyncService>().IsSure()) return;
    const auto ahead = std::ranges::upper_bound(_days, today);
    if (const int64_t begunAhead = _days.end() - ahead; begunAhead > 0) {
        // The days that were begun ahead count as those after the last right one.
        _paidOn = std::max(_paidOn, ahead == _days.begin() ? today - 1 : ahead[-1]) + begunAhead;
        DevicePreferences().Set(kPaidOn, _paidOn);
    }
    _days.erase(ahead, _days.end());
    if (_days.empty() || _days.back() != today) _days.push_back(today);
    if (_days.size() > kMost) _days.erase(_days.begin());
    std::string text;
    for (const int64_t day : _days) text += std::to_string(day) + ' ';
    DevicePreferences().Set(kBegun, text);
}

DateTime BegunDays::CountFrom(DateTime stamp) {
    Look();
    if (stamp.Midnight() <= TimeService::TodayMidnight()) return stamp.Midnight();
    return DateTime::FromUnixSeconds(_paidOn * TimeConstant::SECONDS_OF_ONE_DAY);
}
