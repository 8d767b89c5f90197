#pragma once
// Asks the time server for the time and keeps how far the device's clock is off.
#include <optional>

#include "foundation/time_service.h"

class TimeSyncService {
public:
    int64_t ServerTimeDeltaInSeconds = 0;  // the server's time less the device's
    DateTime LastTimeUpdateTime;
    bool CanUpdateTime = true;  // false while a request is on its way
    bool IsAnswered = true;     // the last request was

    // While the server is being asked it may be the clock that is wrong. One that never answers holds up nothing.
    bool IsSure() const { return CanUpdateTime || !IsAnswered; }
    // One that has just failed to answer is left alone for a while.
    bool IsWorthAsking() const;
    // The device's clock has not gone as long as the game since the last call: somebody has moved it, or the device slept.
    bool HasClockMoved();
    engine::Task<bool> UpdateDeltaTimeFromServer();
    void UpdateDeltaTimeFromServer(int64_t serverTimeInMilliseconds);
    engine::Task<ServerTimeOutBound> GetCurrentServerTime();

private:
    DateTime _lastDeviceTime;
    double _lastRunning = 0, _lastFailed = 0;
    engine::Task<std::optional<int64_t>> Request();  // the server's time in Unix milliseconds
};
