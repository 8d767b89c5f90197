#include "economy/resource_tracker.h"

#include "analytics/analytics.h"
#include "engine/number_marks.h"

namespace {

constexpr size_t MAX_CHARACTER = 100;  // the most that one parameter may hold

std::string ValueText(const ResourceItem& item) {
    const engine::PlainNumberScope plain;
    const bool isCompact = item.ResourceType == ResourceType::money && item.ResourceId <= static_cast<int>(MoneyType::gem);
    return isCompact ? item.ResourceBigNumber.GetValueTextInNormal() : std::to_string(item.ResourceBigNumber.GetValueInInteger());
}

// A list that is longer than one parameter goes on in the next: "item_id_1", "item_id_2" ...
template <class Text>
void AddList(Analytics::Parameters& parameters, const char* name, std::span<const ResourceItem> items, Text text) {
    std::string chunk;
    int number = 0;
    const auto close = [&] {
        if (!chunk.empty()) parameters.emplace_back(std::string(name) + "_" + std::to_string(++number), std::exchange(chunk, {}));
    };
    for (const ResourceItem& item : items) {
        const std::string next = text(item);
        if (chunk.size() + next.size() >= MAX_CHARACTER) close();
        else if (!chunk.empty()) chunk += ',';
        chunk += next;
    }
    close();
}

// Reports earned or spent resources to the analytics service.
void SendResources(std::string_view event, std::span<const ResourceItem> items, std::string_view source, std::string_view sourceId) {
    Analytics::Parameters parameters{{"source", source}, {"source_id", sourceId}};
    AddList(
        parameters, "item_category", items, [](const ResourceItem& item) { return std::to_string(static_cast<int>(item.ResourceType)); });
    AddList(parameters, "item_id", items, [](const ResourceItem& item) { return std::to_string(item.ResourceId); });
    AddList(parameters, "value", items, ValueText);
    Analytics::Log(event, parameters);
}

}  // namespace

void FirebaseResourceTracker::LogEarnResource(std::span<const ResourceItem> items, EarnSource source, std::string_view sourceId) {
    SendResources("earn_resource", items, engine::EnumName(source), sourceId);
}

void FirebaseResourceTracker::LogBuyResource(std::span<const ResourceItem> items, EarnSource source, std::string_view sourceId) {
    SendResources("buy_resource", items, engine::EnumName(source), sourceId);
}

void FirebaseResourceTracker::LogSpendResource(const ResourceItem& cost, SpendSource source, std::string_view sourceId) {
    SendResources("spend_resource", {&cost, 1}, engine::EnumName(source), sourceId);
}
