#pragma once
// Asks the time server for the time and keeps how far the device's clock is off.
#include <optional>

#include "foundation/time_service.h"

class TimeSyncService {
public:
    int64_t ServerTimeDeltaInSeconds = 0;  // the server's time less the device's
    DateTime LastTimeUpdateTime;           // when the time server last answered
    bool CanUpdateTime = true;             // false while a request is on its way
    bool IsAnswered = true;                // whether the server has answered the last request

    // Whether the clock can be relied on: not while the server is being asked, as its answer may correct the clock. A server that did not
    // answer last time is not waited for.
    bool IsClockReliable() const { return CanUpdateTime || !IsAnswered; }
    // False for a while after the server has not answered.
    bool ShouldAskServer() const;
    // Whether the device's clock has moved on by more or less than the game since the last call: somebody has set it, or the device slept.
    bool HasClockJumped();
    engine::Task<bool> UpdateDeltaTimeFromServer();
    void UpdateDeltaTimeFromServer(int64_t serverTimeInMilliseconds);
    engine::Task<ServerTimeOutBound> GetCurrentServerTime();

private:
    DateTime _lastDeviceTime;  // the device's clock at the last call of HasClockJumped
    // Seconds since the game's start, at the last call of HasClockJumped and when the server last failed to answer.
    double _runningTimeAtLastCheck = 0, _lastFailTime = 0;
    engine::Task<std::optional<int64_t>> RequestServerTime();  // the server's time in Unix milliseconds
};
