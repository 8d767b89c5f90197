#include "foundation/log_helper.h"

#include "engine/log.h"
#include "engine/templates.h"
#include "foundation/singleton.h"

namespace {
// Whether infos and warnings are logged (errors always are), and the window that shows the log in the game.
struct LogState {
    bool isEnableLog = false;
    engine::Ref<engine::Object> logViewer;
};
}  // namespace

using engine::LogLevel;

static LogState& State() { return Singleton::Of<LogState>(); }

bool LogHelper::IsEnableLog() { return State().isEnableLog; }

std::string LogHelper::FormatMessage(std::string_view color, std::string_view message) {
    return fmt::format("<color={0}>{1}</color>", color, message);
}

std::string LogHelper::FormatMessageWithCategory(std::string_view color, std::string_view category, std::string_view message) {
    return fmt::format("<color={0}><b>[{1}]</b> {2}</color>", color, category, message);
}

void LogHelper::Log(std::string_view message) {
    if (IsEnableLog()) engine::WriteLog(LogLevel::Info, FormatMessage(INFO_COLOR, message));
}
void LogHelper::Log(std::string_view category, std::string_view message) {
    if (IsEnableLog()) engine::WriteLog(LogLevel::Info, FormatMessageWithCategory(INFO_COLOR, category, message));
}
void LogHelper::LogFormat(std::string_view format, std::initializer_list<engine::FormatArg> args) {
    if (IsEnableLog()) Log(engine::Format(format, args));
}
void LogHelper::LogWarning(std::string_view message) {
    if (IsEnableLog()) engine::WriteLog(LogLevel::Warning, FormatMessage(WARNING_COLOR, message));
}
void LogHelper::LogWarning(std::string_view category, std::string_view message) {
    if (IsEnableLog()) engine::WriteLog(LogLevel::Warning, FormatMessageWithCategory(WARNING_COLOR, category, message));
}
void LogHelper::LogWarningFormat(std::string_view format, std::initializer_list<engine::FormatArg> args) {
    if (IsEnableLog()) LogWarning(engine::Format(format, args));
}
void LogHelper::LogError(std::string_view message) { engine::WriteLog(LogLevel::Error, FormatMessage(ERROR_COLOR, message)); }
void LogHelper::LogError(std::string_view category, std::string_view message) {
    engine::WriteLog(LogLevel::Error, FormatMessageWithCategory(ERROR_COLOR, category, message));
}
void LogHelper::LogErrorFormat(std::string_view format, std::initializer_list<engine::FormatArg> args) {
    LogError(engine::Format(format, args));
}
void LogHelper::LogException(const std::exception& exception) { LogError(exception.what()); }

engine::Task<> LogHelper::LoadReporter() {
    LogState& state = State();
    state.isEnableLog = true;
    if (state.logViewer) co_return;
    engine::Game& game = engine::Game::Current();
    state.logViewer = game.GetTemplates().Make("log_viewer", &game.Interface());
}
