#pragma once
// The operators' schedules, from the cloud's collection "server_admin". Each is read until it was found once, and then stays as it
// is until the next start. Without them no event is open.
#include "engine/task.h"
#include "playerdata/schedule/event_time.h"

// Loads and keeps the times at which events run and packs are sold.
class ServerAdminLoadService {
public:
    engine::Task<> OnOnlineLoadData(bool loadShopBundle);    // loads the schedule of the events and, if asked to, that of the packs
    bool HasTriedToLoad() const { return _hasTriedToLoad; }  // whether the schedules have been asked for, with or without success

    // The schedules of events and packs. Of several rows for the same event or pack, the first is used.
    engine::Dictionary<EventType, EventTime>& EventTimes() { return _eventTimes; }
    const engine::Dictionary<PackType, BundleTime>& BundleTimes() const { return _bundleTimes; }

private:
    engine::Task<> LoadDataServerAdmin();        // loads the schedule of the events
    engine::Task<> LoadBundleTimeServerAdmin();  // loads the schedule of the packs
    engine::Dictionary<EventType, EventTime> _eventTimes;
    engine::Dictionary<PackType, BundleTime> _bundleTimes;
    // _hasEvents, _hasBundles: whether the schedule of the events, and that of the packs, has been loaded.
    bool _hasTriedToLoad = false, _hasEvents = false, _hasBundles = false;
};
