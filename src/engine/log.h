#pragma once
// The engine's log: lines in the terminal. The game's own messages pass through LogHelper.
#include <functional>
#include <string>
#include <string_view>

#include <fmt/format.h>

namespace engine {

enum class LogLevel { Info, Warning, Error };

void WriteLog(LogLevel level, std::string_view text);
// A function that is given every line of the log, for tests and the log viewer. It is only called on the main thread: lines of other threads
// wait until the main thread writes a line or steps the game.
using LogSink = std::function<void(LogLevel, std::string_view)>;
LogSink SetLogSink(LogSink sink);  // returns the sink that was set before
void FlushLog();                   // gives the sink the lines of other threads that still wait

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
