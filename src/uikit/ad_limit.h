#pragma once
// Limits how many ads a feature offers a day and, if wanted, how soon one may follow another. The feature's record keeps the counts:
//
//   AdLimit TorchAds() { return {_data->maxNumberWatchAdsTorch, GetRecord().NumberOfWatchAd}; }
//   AdLimit WheelAds() { return {config.maxNumberOfWatchAds, GetRecord().NumberWatchAd, config.Interval(), GetRecord().NextTimeWatch}; }
//   if (const ResultCode code = WheelAds().Check(); !code.IsSuccess()) …
//
// An ad is counted when it ends, on the day on which it does.
#include <algorithm>

#include "foundation/logic_code.h"
#include "foundation/result_code.h"
#include "foundation/time_service.h"

class AdLimit {
public:
    // Whether the next ad is ready at the exact moment at which the pause after an ad ends, or only after it.
    enum class ReadyMoment { AtPauseEnd, AfterPauseEnd };
    explicit AdLimit(int most) : _maxPerDay(most) {}  // for a feature without a record yet: no ad was watched
    AdLimit(int most, int32_t& watched) : _maxPerDay(most), _watchedToday(&watched) {}
    AdLimit(int most, int32_t& watched, Duration between, DateTime& next, ReadyMoment ready = ReadyMoment::AtPauseEnd)
        : _maxPerDay(most), _watchedToday(&watched), _timeBetweenAds(between), _nextAdTime(&next), _readyMoment(ready) {}

    int MaxPerDay() const { return _maxPerDay; }
    int WatchedToday() const { return _watchedToday ? std::max(0, *_watchedToday) : 0; }  // ads watched today
    int Left() const { return std::max(0, _maxPerDay - WatchedToday()); }
    bool IsUsedUp() const { return Left() == 0; }
    // Time until the next ad; never more than the pause between two ads, even if the clock was ahead when the last one was watched.
    Duration TimeLeft() const {
        if (!_nextAdTime) return {};
        const DateTime now = TimeService::CurrentTime();
        *_nextAdTime = std::min(*_nextAdTime, now + _timeBetweenAds);
        return std::max(Duration(), *_nextAdTime - now + Duration{_readyMoment == ReadyMoment::AfterPauseEnd ? 1 : 0});
    }
    // Whether the player can watch another ad today, but has to wait for it.
    bool IsCoolingDown() const { return !IsUsedUp() && TimeLeft() > Duration(); }
    // Success if an ad can be watched now; otherwise the reason why not.
    ResultCode Check() const {
        if (IsUsedUp()) return LogicCode::REACH_MAX_NUMBER_WATCH_AD;
        return IsCoolingDown() ? LogicCode::AD_IN_COUNT_DOWN : LogicCode::SUCCESS;
    }

    void CountAd() {
        if (_watchedToday) *_watchedToday = WatchedToday() + 1;
        if (_nextAdTime) *_nextAdTime = TimeService::CurrentTime() + _timeBetweenAds;
    }
    void BeginDay() {
        if (_watchedToday) *_watchedToday = 0;
        if (_nextAdTime) *_nextAdTime = {};
    }

private:
    int _maxPerDay;
    int32_t* _watchedToday = nullptr;
    Duration _timeBetweenAds;
    DateTime* _nextAdTime = nullptr;  // in the feature's record; null: no pause between ads
    ReadyMoment _readyMoment = ReadyMoment::AtPauseEnd;
};
