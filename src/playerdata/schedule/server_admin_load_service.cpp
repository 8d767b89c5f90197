#include "playerdata/schedule/server_admin_load_service.h"

#include <algorithm>

#include "foundation/log_helper.h"
#include "outside/outside.h"

using engine::Task;

template <class Document>
static Task<bool> Load(std::string name, Document& document) {
    const outside::CloudReply reply = co_await outside::Outside::Get().cloud->Read("server_admin", name, engine::Game::Current().Forever());
    if (reply.status == engine::ReadStatus::Failed) LogHelper::LogError("[LOAD FROM SERVER_ADMIN] ERROR: " + reply.error);
    if (reply.status != engine::ReadStatus::Found) co_return false;
    bool isSound = true;  // as a whole: a date that cannot be read must not become today's
    engine::LoadValue(document, reply.document, engine::Store::Cloud, [&](const std::string& what) {
        isSound = false;
        LogHelper::LogError(
            "[LOAD FROM SERVER_ADMIN] ERROR: " + name + ": " + what + " has the wrong kind of value; the document does not count");
    });
    if (!isSound) co_return false;
    LogHelper::Log("[LOAD FROM SERVER_ADMIN] ID = " + name + " FOUND");
    co_return true;
}

// Nothing lasts longer than a century, or less than no time.
static int64_t InBounds(int64_t seconds) { return std::clamp<int64_t>(seconds, 0, int64_t{100} * 366 * TimeConstant::SECONDS_OF_ONE_DAY); }

namespace {
struct EventTimeDocument {
    std::vector<EventTime> EventTimes;
    DESCRIBE(EventTimeDocument, (EventTimes, Key("events")))
};
struct BundleTimeDocument {
    engine::Dictionary<std::string, BundleTime> BundleTimes;
    DESCRIBE(BundleTimeDocument, (BundleTimes, Key("start_time_pack")))
};
}  // namespace

Task<> ServerAdminLoadService::OnOnlineLoadData(bool loadShopBundle) {
    std::vector<Task<>> both;
    both.push_back(LoadDataServerAdmin());
    if (loadShopBundle) both.push_back(LoadBundleTimeServerAdmin());
    co_await engine::All(std::move(both));
}

Task<> ServerAdminLoadService::LoadDataServerAdmin() {
    EventTimeDocument document;
    if (_hasEvents || !co_await Load("event_times_new_1", document)) co_return;
    _hasEvents = true;
    LogHelper::Log("Load event config from Firestore");
    for (EventTime& row : document.EventTimes) {
        row.Interval = InBounds(row.Interval);
        row.SeasonDuration = InBounds(row.SeasonDuration);
        row.CalculateEventTime();
        if (!_eventTimes.Contains(row.EventType)) _eventTimes[row.EventType] = row;
    }
}

Task<> ServerAdminLoadService::LoadBundleTimeServerAdmin() {
    BundleTimeDocument document;
    if (_hasBundles || !co_await Load("shop_bundle_start_time", document)) co_return;
    _hasBundles = true;
    LogHelper::Log("Load Shop bundle time config from Firestore");
    for (auto& [name, row] : document.BundleTimes) {
        row.Interval = InBounds(row.Interval);
        row.Duration = InBounds(row.Duration);
        if (!_bundleTimes.Contains(row.PackType)) _bundleTimes[row.PackType] = row;
    }
}
