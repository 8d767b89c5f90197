#pragma once
// The record of a play test: while developer mode is on, what matters for the balance is noted with its time, and the end of the
// session writes it to a file in the folder of the saves. A feature notes its own events with up to six parameters:
//
//   ToolTrackingService::TrackEvent("relic_upgrade", {relic, level, effect, value});
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/value.h"

struct TrackingEvent {
    std::string EventName;
    engine::Value Params;  // session_count, timestamp, param_1 ...
};

// Notes what happens in a play test, while developer mode is on.
class ToolTrackingService {
public:
    static void StartSession();  // begins a new list of events
    static void EndSession();    // writes the events of the session to a file in the folder of saved games
    // Adds an event to the session's list. Does nothing while developer mode is off.
    static void TrackEvent(std::string_view eventName, const std::vector<engine::Value>& parameters = {});
    static const std::vector<TrackingEvent>& Events();

    static void TrackingFeatureUnlock(std::string_view feature);
    static void TrackingItemUnlock(std::string_view itemType, int itemId);  // notes that the player has got an item for the first time
    static void TrackingItemEquip(std::string_view itemType, int itemId, int itemLevel, int slotId);
    static void TrackingHeroUpdate(int heroId, int level);                      // notes only every twentieth level
    static void TrackQuestComplete(int questId, const std::string& questData);  // notes each quest once in a session
    static void TrackBattleWin(std::string_view mode, int campaignId);
    static void TrackBattleLoss(std::string_view mode, int campaignId, int loseType);  // 1: the hero died, 2: out of time, 3: left
};
