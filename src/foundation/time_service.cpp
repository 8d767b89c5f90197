#include "foundation/time_service.h"

#include <cmath>
#include <fstream>

#include "engine/http.h"
#include "foundation/api_utils_config.h"
#include "foundation/begun_days.h"
#include "foundation/hash_service.h"
#include "foundation/load_resource_service.h"
#include "foundation/localize_service.h"
#include "foundation/log_helper.h"
#include "foundation/network.h"
#include "foundation/singleton.h"
#include "foundation/time_sync_service.h"
#include "foundation/utility_game.h"
#include "outside/outside.h"

using engine::Game;
using engine::Task;

// ---------------------------------------------------------------- the clock

static TimeSyncService& TimeSync() { return Singleton::Of<TimeSyncService>(); }

double& TimeService::CheatTime() {
    struct Cheat {  // by how many seconds a developer has put the clock forward
        double seconds = 0;
    };
    return Singleton::Of<Cheat>().seconds;
}

DateTime TimeService::CurrentTime() {
    const double cheat = CheatTime();
    double seconds = static_cast<double>(TimeSync().ServerTimeDeltaInSeconds);
    if (cheat > 0) seconds += cheat;
    return Game::Current().GetDevice().UtcNow() + Duration::FromMilliseconds(std::llround(seconds * 1000));
}

DateTime TimeService::TodayMidnight() { return CurrentTime().Midnight(); }
DateTime TimeService::NextDayMidNight() { return TodayMidnight() + Duration::FromDays(1); }
Duration TimeService::GetTimeRemainEndOfDay() { return NextDayMidNight() - CurrentTime(); }
DateTime TimeService::GetMidNightOfTime(DateTime time) { return time.Midnight(); }
static DateTime GetDayThatTimestampCountsAs(DateTime stamp) { return Singleton::Of<BegunDays>().GetDayThatTimestampCountsAs(stamp); }
DateTime TimeService::GetNextDayMidNightOfTime(DateTime time) { return GetDayThatTimestampCountsAs(time) + Duration::FromDays(1); }
DateTime TimeService::GetNextWeekMidNightOfTime(DateTime time) { return GetDayThatTimestampCountsAs(time) + Duration::FromDays(7); }
bool TimeService::IsOnNewDay(DateTime lastTimeSave) { return TodayMidnight() >= GetNextDayMidNightOfTime(lastTimeSave); }
bool TimeService::IsOnNewWeek(DateTime lastTimeSave) { return TodayMidnight() >= GetNextWeekMidNightOfTime(lastTimeSave); }

int64_t TimeExtension::TimeInSeconds(DateTime time, int64_t delta) { return time.UnixSeconds() + delta; }
int64_t TimeExtension::TimeInMilliseconds(DateTime time, int64_t delta) { return time.UnixMilliseconds() + delta; }

std::string TimeExtension::ToStringForDisplay(Duration time, bool showDays) {
    if (time.Days() > 0 && showDays)
        return engine::Format(R"({0} {1:hh\:mm\:ss})", {LocalizeService::GetLocalizedString("x_d", {time.Days()}), time});
    if (time.Days() > 0) return engine::Format(R"({0}:{1:mm\:ss})", {time.Days() * 24 + time.Hours(), time});
    return engine::Format(time.Hours() > 0 ? R"({0:hh\:mm\:ss})" : R"({0:mm\:ss})", {time});
}

// ---------------------------------------------------------------- the time server

Task<> TimeService::LoadSyncTimeServer() {
    if (UtilityGame::CheckInternetConnection() && TimeSync().CanUpdateTime) co_await TimeSync().UpdateDeltaTimeFromServer();
}

void TimeService::CheckUpdateSyncTimeServer() {
    // The difference counts in either direction: after the device's clock was put back, the last update lies in the future.
    const bool isLongAgo = std::abs((CurrentTime() - TimeSync().LastTimeUpdateTime).TotalSeconds()) >= TimeConstant::TIME_TO_SYNC;
    if (TimeSync().HasClockJumped() || (isLongAgo && TimeSync().ShouldAskServer())) LoadSyncTimeServer().Forget();
}

Task<ServerTimeOutBound> TimeService::GetServerTime() { return TimeSync().GetCurrentServerTime(); }

// Reads the secret that signs requests to the time server. It lies in the folder `cloud` of the game's options, not among the assets, which
// everybody can read.
static std::string ReadSecret() {
    std::ifstream in(Game::Current().GetOptions().cloud / "time_server_secret");
    std::string secret;
    std::getline(in, secret);
    return secret;
}

Task<std::optional<int64_t>> TimeSyncService::RequestServerTime() {
    try {
        const auto* config = Singleton::Of<LoadResourceService>().LoadCsv<TimeManager::ApiUtilsConfig>();
        if (!config) throw std::runtime_error("the address of the time server is missing");
        const int64_t createdTime = Game::Current().GetDevice().UtcNow().UnixSeconds();
        engine::HttpRequest request;
        request.url = engine::Format("http://{0}:{1}/{2}", {config->apiHost, config->apiPort, "location/get"});
        request.headers = {{"api_version", std::to_string(config->apiVersion)}, {"created_time", std::to_string(createdTime)},
            {"hash", Singleton::Of<HashService>().Hash(std::to_string(createdTime + config->apiVersion) + ReadSecret())}};
        const engine::HttpReply reply = co_await outside::Outside::Get().http->Send(std::move(request), Game::Current().Forever());
        if (!reply.IsSuccess())
            throw std::runtime_error(reply.status ? "the time server answers " + std::to_string(reply.status) : reply.error);
        engine::Value location;
        std::string error;
        if (!engine::ParseJson(reply.body, location, &error)) throw std::runtime_error("the time server's answer cannot be read: " + error);
        const engine::Value& time = location["7"];
        const int64_t code = location["code"].AsInt(1);  // 1 when the answer has no code; 0 and 1 both mean success
        constexpr int64_t kEndOfYear9999 = 253'402'300'800'000;
        if (!time.IsInt() || time.AsInt() <= 0 || time.AsInt() >= kEndOfYear9999 || (code != 0 && code != 1))
            throw std::runtime_error("the time server gives no time");
        // Only the time is logged: the answer may also say where the player is.
        LogHelper::Log("[SERVER INFO SYNC] response=" + std::to_string(time.AsInt()));
        IsAnswered = true;
        co_return time.AsInt();
    } catch (const std::exception& e) {
        LogHelper::LogException(e);
        IsAnswered = false;
        _lastFailTime = Game::Current().UnscaledNow();
        co_return std::nullopt;
    }
}

bool TimeSyncService::ShouldAskServer() const {
    constexpr double kBetweenTries = 30;
    return IsAnswered || Game::Current().UnscaledNow() - _lastFailTime >= kBetweenTries;
}

bool TimeSyncService::HasClockJumped() {
    constexpr double kSlack = 20;
    const DateTime device = Game::Current().GetDevice().UtcNow();
    const double running = Game::Current().UnscaledNow();
    const bool isFirst = _lastDeviceTime == DateTime();
    const double apart =
        (device - std::exchange(_lastDeviceTime, device)).TotalSeconds() - (running - std::exchange(_runningTimeAtLastCheck, running));
    return !isFirst && std::abs(apart) > kSlack;
}

void TimeSyncService::UpdateDeltaTimeFromServer(int64_t serverTimeInMilliseconds) {
    ServerTimeDeltaInSeconds = (serverTimeInMilliseconds - Game::Current().GetDevice().UtcNow().UnixMilliseconds()) / 1000;
    LogHelper::LogFormat("[SERVER INFO SYNC] Server Time Delta = {0}", {ServerTimeDeltaInSeconds});
}

Task<bool> TimeSyncService::UpdateDeltaTimeFromServer() {
    CanUpdateTime = false;
    const auto time = co_await RequestServerTime();
    if (time) {
        UpdateDeltaTimeFromServer(*time);
        LastTimeUpdateTime = TimeService::CurrentTime();
    }
    CanUpdateTime = true;
    co_return time.has_value();
}

Task<ServerTimeOutBound> TimeSyncService::GetCurrentServerTime() {
    ServerTimeOutBound result;
    CanUpdateTime = false;
    if (const auto time = co_await RequestServerTime()) {
        result = {true, DateTime::FromUnixMilliseconds(*time)};
        LastTimeUpdateTime = TimeService::CurrentTime();
    }
    CanUpdateTime = true;
    co_return result;
}

// ---------------------------------------------------------------- the network

Task<bool> CheckInternet::CheckHaveInternet() {
    try {
        const auto ask = [](engine::Life& life) { return outside::Outside::Get().http->Send({.url = URL}, life); };
        const engine::HttpReply reply =
            co_await AnswerWithin<engine::HttpReply>(engine::Scaled{2}, ask, {0, {}, "no answer within two seconds"});
        if (!reply.IsSuccess()) throw std::runtime_error(reply.status ? "status " + std::to_string(reply.status) : reply.error);
        co_return true;
    } catch (const std::exception& e) { engine::LogError("[Check internet error]: {}", e.what()); }
    co_return false;
}
