#pragma once
// Measures processor time and memory.
#include <time.h>

#include <filesystem>
#include <fstream>
#include <string>
#include <string_view>
#include <vector>

// The time of a clock such as CLOCK_MONOTONIC, in milliseconds.
inline double Now(clockid_t clock) {
    timespec t;
    clock_gettime(clock, &t);
    return static_cast<double>(t.tv_sec) * 1000 + static_cast<double>(t.tv_nsec) / 1e6;
}

// What the process really holds, the renderer included.
inline double MemoryInMegabytes() {
    std::ifstream status("/proc/self/status");
    for (std::string line; std::getline(status, line);)
        if (line.starts_with("VmRSS:")) return std::stod(line.substr(6)) / 1024;
    return 0;
}

// Whether the renderer really draws. While this is false, only what a frame costs the game itself is measured.
bool& IsDrawingEnabled();

// The threads with which Mesa paints where there is no graphics card.
class PainterThreads {
public:
    PainterThreads() {
        for (const auto& thread : std::filesystem::directory_iterator("/proc/self/task")) {
            std::string name;
            std::getline(std::ifstream(thread.path() / "comm"), name);
            if (name.starts_with("llvmpipe")) _clocks.push_back(~std::stoi(thread.path().filename().string()) * 8 + 6);
        }
        _lastTimes.resize(_clocks.size());
        TakeSpentTime();
    }
    // Milliseconds of processor time that the painting threads have spent since the last measurement: all together, and the busiest thread.
    struct SpentTime {
        double all = 0, busiestThread = 0;
    };
    // Returns the time spent since the last call.
    SpentTime TakeSpentTime() {
        SpentTime spent;
        for (size_t i = 0; i < _clocks.size(); ++i) {
            const double now = Now(_clocks[i]), one = now - _lastTimes[i];
            _lastTimes[i] = now;
            spent.all += one;
            spent.busiestThread = std::max(spent.busiestThread, one);
        }
        return spent;
    }

private:
    std::vector<clockid_t> _clocks;  // the kernel's ids of the painting threads' processor clocks
    std::vector<double> _lastTimes;  // what each of _clocks showed at the last measurement, in milliseconds
};
