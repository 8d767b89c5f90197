#include "analytics/analytics.h"

#include <map>

#include "foundation/log_helper.h"
#include "playerdata/player_service.h"

namespace {

// A fact about the player that is reported to analytics, such as "max_stage".
struct Property {
    const char* name;
    const char* fallback;  // the value as long as no subsystem gives one
    std::function<std::string()> value{};
    std::optional<std::string> lastSent{};
};

// The player's properties, in the order in which they are reported.
struct UserProperties {
    std::vector<Property> properties{{"player_id", ""}, {"server_id", ""}, {"appsflyer_id", ""}, {"created_timestamp", ""},
        {"online_time", "0"}, {"max_stage", "0"}, {"max_quest", "0"}, {"iap_count", "0"}, {"iaa_count", "0"}, {"remaining_coin", "0.00"},
        {"remaining_gem", "0.00"}};
};

void SendChangedProperties(outside::EventLog& events) {
    for (Property& property : Singleton::Of<UserProperties>().properties) {
        const std::string value = property.value ? property.value() : property.fallback;
        if (property.lastSent == value) continue;
        events.SetUserProperty(property.name, value.empty() ? engine::Value() : engine::Value(value));
        property.lastSent = value;
    }
}

}  // namespace

void Analytics::SetUserProperty(std::string_view name, std::function<std::string()> value) {
    for (Property& property : Singleton::Of<UserProperties>().properties)
        if (property.name == name) property.value = std::move(value);
}

void Analytics::Log(std::string_view event, const Parameters& parameters) {
    if (PlayerService::IsCheating()) return;
    try {
        outside::EventLog& events = *outside::Outside::Get().events;
        SendChangedProperties(events);
        events.Log(event, parameters);
    } catch (const std::exception& error) { LogHelper::LogException(error); }
}
