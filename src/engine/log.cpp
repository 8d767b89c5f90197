#include "engine/log.h"

#include <atomic>
#include <cstdio>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

namespace engine {

static const std::thread::id s_mainThread = std::this_thread::get_id();

static LogSink& Sink() {
    static LogSink sink;
    return sink;
}

LogSink SetLogSink(LogSink sink) {
    FlushLog();
    return std::exchange(Sink(), std::move(sink));
}

namespace {
// Lines that other threads have logged, until the game's thread hands them to the sink.
struct WaitingLines {
    std::mutex mutex;
    std::vector<std::pair<LogLevel, std::string>> lines;
    std::atomic<bool> any = false;  // whether a line waits
};
}  // namespace
static WaitingLines s_waitingLines;

void FlushLog() {
    if (!s_waitingLines.any) return;
    std::unique_lock lock(s_waitingLines.mutex);
    s_waitingLines.any = false;
    const auto lines = std::exchange(s_waitingLines.lines, {});
    lock.unlock();
    for (const auto& [level, text] : lines)
        if (Sink()) Sink()(level, text);
}

void WriteLog(LogLevel level, std::string_view text) {
    if (std::this_thread::get_id() == s_mainThread) {
        FlushLog();
        if (Sink()) Sink()(level, text);
    } else {
        const std::lock_guard lock(s_waitingLines.mutex);
        s_waitingLines.lines.emplace_back(level, text);
        s_waitingLines.any = true;
    }
    std::FILE* out = level == LogLevel::Error ? stderr : stdout;
    const char* mark = level == LogLevel::Error ? "error: " : level == LogLevel::Warning ? "warning: " : "";
    std::fprintf(out, "%s%.*s\n", mark, static_cast<int>(text.size()), text.data());
}

}  // namespace engine
