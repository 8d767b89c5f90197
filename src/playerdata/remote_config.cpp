#include "playerdata/remote_config.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <optional>

#include "foundation/application.h"
#include "foundation/log_helper.h"
#include "foundation/ui/ui_service.h"
#include "outside/local_settings.h"
#include "outside/outside.h"

using outside::Outside;

static constexpr std::pair<std::string_view, std::string_view> kDefaults[] = {
    {"game_version", "1.1.01"}, {"version_disable_coupon", "0.0.00"}, {"enable_remove_ad", "true"}};

static bool IsYes(std::string_view value) { return outside::IsOneOf(value, {"true", "1", "yes", "on"}); }

std::string FirebaseRemoteConfig::GetStringValue(std::string_view parameter) {
    std::string_view otherwise;
    for (const auto& [key, value] : kDefaults)
        if (key == parameter) otherwise = value;
    return Outside::Get().config->Get(parameter, otherwise);
}

bool FirebaseRemoteConfig::GetBoolValue(std::string_view parameter) { return IsYes(GetStringValue(parameter)); }

int64_t FirebaseRemoteConfig::GetLongValue(std::string_view parameter) {
    return std::strtoll(GetStringValue(parameter).c_str(), nullptr, 10);
}

// Three numbers with points between them; what follows does not count.
static std::optional<std::array<int, 3>> ReadVersion(std::string_view text) {
    std::array<int, 3> parts{};
    for (int& part : parts) {
        const size_t point = std::min(text.find('.'), text.size());
        const auto [end, error] = std::from_chars(text.data(), text.data() + point, part);
        if (error != std::errc() || end != text.data() + point || part < 0) return std::nullopt;
        text.remove_prefix(std::min(point + 1, text.size()));
    }
    return parts;
}

bool FirebaseRemoteConfig::IsOlder(std::string_view version, std::string_view than) {
    const auto a = ReadVersion(version), b = ReadVersion(than);
    return a && b && *a < *b;
}

engine::Task<> FirebaseRemoteConfig::Initialize() {
    outside::SetLineCheck("remote_config.txt", [](const std::string& key, const std::string& value) {
        if (std::ranges::find(kDefaults, key, [](const auto& one) { return one.first; }) == std::end(kDefaults)) return key;
        const bool isKnown = key == "enable_remove_ad" ? IsYes(value) || outside::IsOneOf(value, {"false", "0", "no", "off"})
                                                       : ReadVersion(value).has_value();
        return isKnown ? std::string() : value;
    });
    LogHelper::Log("[Remote config] Fetching data...");
    FetchCompleted = co_await Outside::Get().config->Fetch(engine::Game::Current().Forever());
    if (!FetchCompleted) co_return LogHelper::LogWarning("The remote configuration could not be fetched");
    CheckForceUpdate();
}

void FirebaseRemoteConfig::CheckForceUpdate() {
    if (!FetchCompleted) return;
    const std::string remote = GetStringValue("game_version");
    LogHelper::LogFormat("Remote Version: {0}, In-App Version: {1}", {remote, Application::Version});
    if (!IsOlder(Application::Version, remote)) return LogHelper::Log("Not Force update");
    LogHelper::Log("Force update");
    UIService::OpenActivityAsync(
        ActivityType::activity_force_update, true, UiConstant::ActivityTutorial, {ForceUpdateData{Application::Version, remote}})
        .Forget();
}
