#pragma once
// Times and lengths of time. The trusted clock, the game's own time and real time are different types: none turns into
// another by accident. Sums that would overflow end at the largest or smallest value there is.
#include <algorithm>
#include <compare>
#include <cstdint>

namespace engine {

constexpr int64_t AddSaturating(int64_t a, int64_t b) {
    int64_t sum = 0;
    return __builtin_add_overflow(a, b, &sum) ? (b < 0 ? INT64_MIN : INT64_MAX) : sum;
}
constexpr int64_t MultiplySaturating(int64_t a, int64_t b) {
    int64_t product = 0;
    return __builtin_mul_overflow(a, b, &product) ? ((a < 0) != (b < 0) ? INT64_MIN : INT64_MAX) : product;
}

// A signed length of time in steps of 100 ns.
struct Duration {
    int64_t ticks = 0;  // 100 ns each

    static constexpr int64_t kTicksPerMillisecond = 10'000;
    static constexpr int64_t kTicksPerSecond = 10'000'000;
    static constexpr Duration FromSeconds(double seconds) {
        const double ticks = seconds * kTicksPerSecond + (seconds < 0 ? -0.5 : 0.5);
        if (!(ticks > -9.2e18)) return {ticks < 0 ? INT64_MIN : 0};  // NaN becomes 0
        return {ticks < 9.2e18 ? static_cast<int64_t>(ticks) : INT64_MAX};
    }
    static constexpr Duration FromMilliseconds(int64_t ms) { return {MultiplySaturating(ms, kTicksPerMillisecond)}; }
    static constexpr Duration FromDays(int64_t days) { return {MultiplySaturating(days, 86'400 * kTicksPerSecond)}; }
    static constexpr Duration FromHours(int64_t hours) { return {MultiplySaturating(hours, 3'600 * kTicksPerSecond)}; }

    constexpr double TotalSeconds() const { return static_cast<double>(ticks) / kTicksPerSecond; }
    // The parts of the written form: 1 day 02:03:04.
    constexpr int64_t Days() const { return ticks / (86'400 * kTicksPerSecond); }
    constexpr int Hours() const { return static_cast<int>(ticks / (3'600 * kTicksPerSecond) % 24); }  // 0 to 23
    constexpr int Minutes() const { return static_cast<int>(ticks / (60 * kTicksPerSecond) % 60); }
    constexpr int Seconds() const { return static_cast<int>(ticks / kTicksPerSecond % 60); }

    constexpr auto operator<=>(const Duration&) const = default;
    constexpr Duration operator-() const { return {ticks == INT64_MIN ? INT64_MAX : -ticks}; }
    constexpr Duration operator+(Duration other) const { return {AddSaturating(ticks, other.ticks)}; }
    constexpr Duration operator-(Duration other) const { return *this + -other; }
};

// A moment in UTC, counted from 0001-01-01. The zero value marks a time that was never set.
struct DateTime {
    int64_t ticks = 0;  // 100 ns each

    static constexpr int64_t kUnixEpoch = 621'355'968'000'000'000;
    static constexpr int64_t kLast = 3'155'378'975'999'999'999;  // the end of the year 9999
    static constexpr DateTime FromUnixMilliseconds(int64_t ms) { return DateTime{kUnixEpoch} + Duration::FromMilliseconds(ms); }
    static constexpr DateTime FromUnixSeconds(int64_t seconds) {
        return DateTime{kUnixEpoch} + Duration{MultiplySaturating(seconds, Duration::kTicksPerSecond)};
    }

    constexpr bool IsSet() const { return ticks != 0; }
    constexpr int64_t UnixMilliseconds() const { return FloorDivide(ticks - kUnixEpoch, Duration::kTicksPerMillisecond); }
    constexpr int64_t UnixSeconds() const { return FloorDivide(ticks - kUnixEpoch, Duration::kTicksPerSecond); }
    constexpr DateTime Midnight() const { return {ticks - ticks % (86'400 * Duration::kTicksPerSecond)}; }
    constexpr int DayOfWeek() const { return static_cast<int>((ticks / (86'400 * Duration::kTicksPerSecond) + 1) % 7); }  // 0 is Sunday

    constexpr auto operator<=>(const DateTime&) const = default;
    constexpr DateTime operator+(Duration d) const { return {std::clamp<int64_t>(AddSaturating(ticks, d.ticks), 0, kLast)}; }
    constexpr DateTime operator-(Duration d) const { return *this + -d; }
    constexpr Duration operator-(DateTime other) const { return Duration{ticks} - Duration{other.ticks}; }

private:
    static constexpr int64_t FloorDivide(int64_t a, int64_t b) { return a / b - (a % b < 0 ? 1 : 0); }
};

// Seconds of game time: they stop at game speed 0 and double at speed 2.
struct Scaled {
    double seconds;
};

// Seconds of real time, whatever the game speed.
struct Unscaled {
    double seconds;
};

// Seconds of real time in which the game runs: they stand still while it is minimised or the machine sleeps. For time-outs of what is
// loaded or asked for.
struct UnscaledSecondsWhileRunning {
    double seconds;
};

}  // namespace engine
