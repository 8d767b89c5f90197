#include "playerdata/schedule/server_admin_load_service.h"

#include <algorithm>

#include "engine/saved_tree.h"
#include "foundation/log_helper.h"
#include "outside/outside.h"

using engine::Task;

static void LogProblem(const std::string& document, const std::string& what) {
    LogHelper::LogError("[LOAD FROM SERVER_ADMIN] ERROR: " + document + ": " + what);
}

// Unknown names become "none", so that they spoil only their own row and not the whole document.
template <class Names>
static engine::Value ReplaceUnknownNames(const engine::Value& value, std::string_view field) {
    if (value.IsList()) {
        engine::Value::List list;
        for (const engine::Value& one : value.AsList()) list.push_back(ReplaceUnknownNames<Names>(one, field));
        return list;
    }
    if (!value.IsMap()) return value;
    engine::Value::Map map;
    for (const auto& [name, one] : value.AsMap()) {
        const bool isUnknown = name == field && one.IsText() && !engine::EnumValue<Names>(one.AsText());
        map.emplace_back(name, isUnknown ? engine::Value("none") : ReplaceUnknownNames<Names>(one, field));
    }
    return map;
}

// Reads a document as a whole or not at all: a date that cannot be read must not become today's. Gives the tree that was read, or nothing.
template <class Names, class Document>
static Task<engine::Value> Load(std::string name, std::string field, Document& document) {
    const outside::CloudReply reply = co_await outside::Outside::Get().cloud->Read("server_admin", name, engine::Game::Current().Forever());
    if (reply.status == engine::ReadStatus::Failed) LogHelper::LogError("[LOAD FROM SERVER_ADMIN] ERROR: " + reply.error);
    if (reply.status != engine::ReadStatus::Found) co_return engine::Value();
    bool isSound = true;
    engine::LoadValue(document, ReplaceUnknownNames<Names>(reply.document, field), engine::Store::Cloud, [&](const std::string& what) {
        isSound = false;
        LogProblem(name, what + " has the wrong kind of value; the document does not count");
    });
    if (!isSound) co_return engine::Value();
    for (const std::string& what : engine::UnknownNames(engine::TypeOf<Document>(), reply.document))
        if (what != "_id") LogProblem(name, "nobody knows what " + what + " means");
    LogHelper::Log("[LOAD FROM SERVER_ADMIN] ID = " + name + " FOUND");
    co_return reply.document;
}

// Logs values that are probably mistakes. They are used all the same.
static void LogLikelyMistakes(
    const std::string& document, const std::string& place, const engine::Value& row, const char* begins, const char* lasts) {
    const int64_t length = row[lasts].AsInt(), interval = row["interval"].AsInt();
    if (!row.Find(begins)) LogProblem(document, place + begins + " is missing");
    if (length <= 0) LogProblem(document, place + lasts + " is not above 0: it never opens");
    else if (interval < 0 || (interval > 0 && interval < length)) LogProblem(document, place + "interval is shorter than " + lasts);
}

// Limits a length of time to the range from 0 to 100 years.
static int64_t ClampScheduleSeconds(int64_t seconds) {
    return std::clamp<int64_t>(seconds, 0, int64_t{100} * 366 * TimeConstant::SECONDS_OF_ONE_DAY);
}

namespace {
struct EventTimeDocument {
    std::vector<EventTime> EventTimes;
    DESCRIBE(EventTimeDocument, (EventTimes, Key("events")))
};
// The server's document that says when the packs of the shop are on sale.
struct BundleTimeDocument {
    engine::Dictionary<std::string, BundleTime> BundleTimes;
    DESCRIBE(BundleTimeDocument, (BundleTimes, Key("start_time_pack")))
};
}  // namespace

Task<> ServerAdminLoadService::OnOnlineLoadData(bool loadShopBundle) {
    _hasTriedToLoad = true;
    std::vector<Task<>> both;
    both.push_back(LoadDataServerAdmin());
    if (loadShopBundle) both.push_back(LoadBundleTimeServerAdmin());
    co_await engine::All(std::move(both));
}

Task<> ServerAdminLoadService::LoadDataServerAdmin() {
    const std::string name = "event_times_new_1";
    EventTimeDocument document;
    if (_hasEvents) co_return;
    const engine::Value tree = co_await Load<EventType>(name, "event_type", document);
    if (tree.IsNull() || std::exchange(_hasEvents, true)) co_return;  // another call may have loaded the events meanwhile
    LogHelper::Log("Load event config from Firestore");
    for (size_t i = 0; i < document.EventTimes.size(); ++i) {
        EventTime& row = document.EventTimes[i];
        const std::string place = fmt::format("events[{}].", i);
        if (row.IsActive) LogLikelyMistakes(name, place, tree["events"].AsList()[i], "first_season", "season_duration");
        if (row.EventType == EventType::event_angry_giant && row.Interval > row.SeasonDuration)
            LogProblem(name, place + "interval is longer than season_duration: the time between two seasons costs its players a rank");
        row.Interval = ClampScheduleSeconds(row.Interval);
        row.SeasonDuration = ClampScheduleSeconds(row.SeasonDuration);
        row.CalculateEventTime();
        if (row.EventType == EventType::none || engine::EnumName(row.EventType).empty())
            LogProblem(name, place + "event_type is no event: " + engine::WriteJson(tree["events"].AsList()[i]["event_type"]));
        else if (&row != &*std::ranges::find(document.EventTimes, row.EventType, &EventTime::EventType))
            LogProblem(name, place + "event_type stands there twice: the first counts");
        else if (!_eventTimes.Contains(row.EventType)) _eventTimes[row.EventType] = row;
    }
}

Task<> ServerAdminLoadService::LoadBundleTimeServerAdmin() {
    const std::string name = "shop_bundle_start_time";
    BundleTimeDocument document;
    if (_hasBundles) co_return;
    const engine::Value tree = co_await Load<PackType>(name, "pack_type", document);
    if (tree.IsNull() || std::exchange(_hasBundles, true)) co_return;
    LogHelper::Log("Load Shop bundle time config from Firestore");
    for (auto& [key, row] : document.BundleTimes) {
        const std::string place = "start_time_pack." + key + ".";
        LogLikelyMistakes(name, place, tree["start_time_pack"][key], "start_time", "duration");
        row.Interval = ClampScheduleSeconds(row.Interval);
        row.Duration = ClampScheduleSeconds(row.Duration);
        if (row.PackType == PackType::none || engine::EnumName(row.PackType).empty())
            LogProblem(name, place + "pack_type is no pack: " + engine::WriteJson(tree["start_time_pack"][key]["pack_type"]));
        else if (_bundleTimes.Contains(row.PackType)) LogProblem(name, place + "pack_type stands there twice: the first counts");
        else _bundleTimes[row.PackType] = row;
    }
}
