#pragma once
// The engine's log: lines on the console and in the log file. The game's own messages pass through LogHelper.
#include <functional>
#include <string>
#include <string_view>

#include <fmt/format.h>

namespace engine {

enum class LogLevel { Info, Warning, Error };

void WriteLog(LogLevel level, std::string_view text);
// Sees every line, also those that are not shown (tests, the log viewer). Returns the previous one.
// It is only called on the main thread: what others write waits for the next line or step of that one.
using LogSink = std::function<void(LogLevel, std::string_view)>;
LogSink SetLogSink(LogSink sink);
void PassOnLog();  // what still waits

template <class... A>
void LogInfo(fmt::format_string<A...> text, A&&... args) {
    WriteLog(LogLevel::Info, fmt::format(text, std::forward<A>(args)...));
}
template <class... A>
void LogWarning(fmt::format_string<A...> text, A&&... args) {
    WriteLog(LogLevel::Warning, fmt::format(text, std::forward<A>(args)...));
}
template <class... A>
void LogError(fmt::format_string<A...> text, A&&... args) {
    WriteLog(LogLevel::Error, fmt::format(text, std::forward<A>(args)...));
}

}  // namespace engine
