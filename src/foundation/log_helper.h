#pragma once
// The game's own log. Errors are always written, plain messages and warnings only after LoadReporter was called, as developer mode does.
// For messages of your own while you look for a fault take engine::LogInfo (engine/log.h), which is always written.
#include <string>
#include <string_view>

#include "engine/format.h"
#include "engine/task.h"

struct LogHelper {
    static constexpr const char* INFO_COLOR = "black";
    static constexpr const char* WARNING_COLOR = "yellow";
    static constexpr const char* ERROR_COLOR = "red";

    static bool IsEnableLog();

    static void Log(std::string_view message);
    static void Log(std::string_view category, std::string_view message);
    static void LogFormat(std::string_view format, std::initializer_list<engine::FormatArg> args);
    static void LogWarning(std::string_view message);
    static void LogWarning(std::string_view category, std::string_view message);
    static void LogWarningFormat(std::string_view format, std::initializer_list<engine::FormatArg> args);
    static void LogError(std::string_view message);
    static void LogError(std::string_view category, std::string_view message);
    static void LogErrorFormat(std::string_view format, std::initializer_list<engine::FormatArg> args);
    static void LogException(const std::exception& exception);
    // Switches logging on and opens the log viewer on the screen.
    static engine::Task<> LoadReporter();

    static std::string FormatMessage(std::string_view color, std::string_view message);
    static std::string FormatMessageWithCategory(std::string_view color, std::string_view category, std::string_view message);
};
