#pragma once
// So many ads a day, with so much time between two. The counts stand in the record of whoever offers them:
//
//   AdLimit WheelAds() { return {config.maxNumberOfWatchAds, config.Interval(), GetRecord().NumberWatchAd, GetRecord().NextTimeWatch}; }
//   if (const ResultCode code = WheelAds().Check(); !code.IsSuccess()) …
#include "foundation/logic_code.h"
#include "foundation/result_code.h"
#include "foundation/time_service.h"

class AdLimit {
public:
    AdLimit(int most, Duration between, int32_t& watched, DateTime& next)
        : _most(most), _between(between), _watched(watched), _next(next) {}

    int Left() const { return std::max(0, _most - _watched); }  // today
    bool IsUsedUp() const { return _watched >= _most; }
    // Until the next one, wherever the clock stood when the last was watched.
    Duration TimeLeft() const {
        const DateTime now = TimeService::CurrentTime();
        _next = std::min(_next, now + _between);
        return std::max(Duration(), _next - now);
    }
    bool IsCoolingDown() const { return !IsUsedUp() && TimeLeft() > Duration(); }
    ResultCode Check() const {
        if (IsUsedUp()) return LogicCode::REACH_MAX_NUMBER_WATCH_AD;
        return IsCoolingDown() ? LogicCode::AD_IN_COUNT_DOWN : LogicCode::SUCCESS;
    }

    void Count() {
        ++_watched;
        _next = TimeService::CurrentTime() + _between;
    }
    void BeginDay() {
        _watched = 0;
        _next = {};
    }

private:
    int _most;
    Duration _between;
    int32_t& _watched;
    DateTime& _next;
};
