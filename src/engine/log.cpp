#include "engine/log.h"

#include <cstdio>

namespace engine {

static LogSink& Sink() {
    static LogSink sink;
    return sink;
}

LogSink SetLogSink(LogSink sink) { return std::exchange(Sink(), std::move(sink)); }

void WriteLog(LogLevel level, std::string_view text) {
    if (Sink()) Sink()(level, text);
    std::FILE* out = level == LogLevel::Error ? stderr : stdout;
    const char* mark = level == LogLevel::Error ? "error: " : level == LogLevel::Warning ? "warning: " : "";
    std::fprintf(out, "%s%.*s\n", mark, static_cast<int>(text.size()), text.data());
}

}  // namespace engine
