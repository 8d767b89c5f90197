#include "playerdata/schedule/event_time.h"

#include <cmath>

static constexpr double kDay = TimeConstant::SECONDS_OF_ONE_DAY;

static int64_t Now() { return TimeExtension::TimeInSeconds(TimeService::CurrentTime()); }

// When the latest season or sale began, in Unix seconds. One is counted for every `divisor` seconds since `first`, and each begins `interval`
// seconds after the one before. Before `first` the result lies in the future, so that nothing is open yet.
static int64_t LatestStart(int64_t first, int64_t interval, int64_t divisor, int64_t now) {
    return divisor ? first + std::abs(now - first) / std::abs(divisor) * interval : first;
}

DateTime SeasonHelper::GetStartTime(bool isLoop, DateTime firstSeason, int64_t interval, int64_t duration) {
    const int64_t first = firstSeason.UnixSeconds();
    return DateTime::FromUnixSeconds(isLoop ? LatestStart(first, interval, interval ? interval : duration, Now()) : first);
}

bool SeasonHelper::IsOpen(const EventTime& e) {
    if (!e.IsActive) return false;
    const int64_t start = GetStartTime(e.IsLoopNew, e.FirstSeason, e.Interval, e.SeasonDuration).UnixSeconds(), now = Now();
    return start <= now && now < start + e.SeasonDuration;
}

float SeasonHelper::GetCurrentSeason(DateTime firstSeason, int64_t seasonDuration) {
    const double passed = (TimeService::CurrentTime() - firstSeason).TotalSeconds();
    return passed < 0 || seasonDuration <= 0 ? 0 : static_cast<float>(passed / static_cast<double>(seasonDuration));
}

int64_t SeasonHelper::GetSeasonNumber(DateTime firstSeason, int64_t seasonDuration, DateTime at) {
    return at < firstSeason || seasonDuration <= 0 ? 0 : (at.UnixSeconds() - firstSeason.UnixSeconds()) / seasonDuration;
}

// Counts in whole seconds, so that at its beginning a season has its full length left.
Duration SeasonHelper::GetRemainTimeInCurrentSeason(DateTime firstSeason, int64_t seasonDuration) {
    const int64_t passed = Now() - firstSeason.UnixSeconds();
    return passed < 0 || seasonDuration <= 0 ? Duration()
                                             : Duration::FromSeconds(static_cast<double>(seasonDuration - passed % seasonDuration));
}

int SeasonHelper::GetSeasonDurationByDays(int64_t seasonDuration) {
    return static_cast<int>(seasonDuration / TimeConstant::SECONDS_OF_ONE_DAY);
}

float SeasonHelper::GetCurrentDayInCurrentSeason(DateTime firstSeason, int64_t seasonDuration) {
    if (seasonDuration <= 0) return 0;
    return static_cast<float>(
        std::fmod((TimeService::CurrentTime() - firstSeason).TotalSeconds(), static_cast<double>(seasonDuration)) / kDay);
}

void EventTime::CalculateEventTime() {
    StartTime = SeasonHelper::GetStartTime(IsLoopNew, FirstSeason, Interval, SeasonDuration);
    EndTime = StartTime + Duration::FromSeconds(static_cast<double>(SeasonDuration));
}

float EventTime::GetCurrentSeason() const { return SeasonHelper::GetCurrentSeason(FirstSeason, SeasonDuration); }
Duration EventTime::GetRemainTimeInCurrentSeasonAngryGiant() const {
    return SeasonHelper::GetRemainTimeInCurrentSeason(FirstSeason, SeasonDuration);
}
int EventTime::GetSeasonDurationByDays() const { return SeasonHelper::GetSeasonDurationByDays(SeasonDuration); }
float EventTime::GetCurrentDayInCurrentSeason() const { return SeasonHelper::GetCurrentDayInCurrentSeason(FirstSeason, SeasonDuration); }

bool BundleTime::GetStartTime(int64_t currentTime, int64_t& startTime) const {
    const int64_t first = StartTime.UnixSeconds();
    startTime = IsLoop ? LatestStart(first, Interval, Interval, currentTime) : first;
    return startTime <= currentTime && currentTime < startTime + Duration;
}
