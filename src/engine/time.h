#pragma once
// Times and lengths of time. The trusted clock, the game's own time and real time are different types: none turns into
// another by accident.
#include <compare>
#include <cstdint>

namespace engine {

// A signed length of time in steps of 100 ns.
struct Duration {
    int64_t ticks = 0;

    static constexpr int64_t kPerMillisecond = 10'000;
    static constexpr int64_t kPerSecond = 10'000'000;
    static constexpr Duration FromSeconds(double seconds) {
        return {static_cast<int64_t>(seconds * kPerSecond + (seconds < 0 ? -0.5 : 0.5))};
    }
    static constexpr Duration FromMilliseconds(int64_t ms) { return {ms * kPerMillisecond}; }
    static constexpr Duration FromDays(int64_t days) { return {days * 86'400 * kPerSecond}; }
    static constexpr Duration FromHours(int64_t hours) { return {hours * 3'600 * kPerSecond}; }

    constexpr double TotalSeconds() const { return static_cast<double>(ticks) / kPerSecond; }
    // The parts of the written form: 1 day 02:03:04.
    constexpr int64_t Days() const { return ticks / (86'400 * kPerSecond); }
    constexpr int Hours() const { return static_cast<int>(ticks / (3'600 * kPerSecond) % 24); }
    constexpr int Minutes() const { return static_cast<int>(ticks / (60 * kPerSecond) % 60); }
    constexpr int Seconds() const { return static_cast<int>(ticks / kPerSecond % 60); }

    constexpr auto operator<=>(const Duration&) const = default;
    constexpr Duration operator-() const { return {-ticks}; }
    constexpr Duration operator+(Duration other) const { return {ticks + other.ticks}; }
    constexpr Duration operator-(Duration other) const { return {ticks - other.ticks}; }
};

// A moment in UTC, counted from 0001-01-01. The zero value marks a time that was never set.
struct DateTime {
    int64_t ticks = 0;

    static constexpr int64_t kUnixEpoch = 621'355'968'000'000'000;
    static constexpr DateTime FromUnixMilliseconds(int64_t ms) { return {kUnixEpoch + ms * Duration::kPerMillisecond}; }
    static constexpr DateTime FromUnixSeconds(int64_t seconds) { return {kUnixEpoch + seconds * Duration::kPerSecond}; }

    constexpr bool IsSet() const { return ticks != 0; }
    constexpr int64_t UnixMilliseconds() const { return FloorDivide(ticks - kUnixEpoch, Duration::kPerMillisecond); }
    constexpr int64_t UnixSeconds() const { return FloorDivide(ticks - kUnixEpoch, Duration::kPerSecond); }
    constexpr DateTime Midnight() const { return {ticks - ticks % (86'400 * Duration::kPerSecond)}; }
    constexpr int DayOfWeek() const { return static_cast<int>((ticks / (86'400 * Duration::kPerSecond) + 1) % 7); }  // 0 is Sunday

    constexpr auto operator<=>(const DateTime&) const = default;
    constexpr DateTime operator+(Duration d) const { return {ticks + d.ticks}; }
    constexpr DateTime operator-(Duration d) const { return {ticks - d.ticks}; }
    constexpr Duration operator-(DateTime other) const { return {ticks - other.ticks}; }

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

}  // namespace engine
