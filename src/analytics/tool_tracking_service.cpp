#include "analytics/tool_tracking_service.h"

#include <filesystem>
#include <fstream>

#include "engine/format.h"
#include "foundation/preferences.h"
#include "foundation/singleton.h"
#include "playerdata/player_service.h"

namespace {

constexpr const char* SESSION_ID = "session_id";

struct Session {
    int id = 0;
    double startTime = 0;
    std::vector<TrackingEvent> events;
    std::set<int> completedQuestIds;  // quests that have been reported as completed
};

Session& CurrentSession() { return Singleton::Of<Session>(); }

}  // namespace

const std::vector<TrackingEvent>& ToolTrackingService::Events() { return CurrentSession().events; }

void ToolTrackingService::StartSession() {
    if (!PlayerService::IsCheating()) return;
    CurrentSession() = {static_cast<int>(DevicePreferences().GetInt(SESSION_ID)) + 1, engine::Game::Current().ScaledNow(), {}, {}};
    TrackEvent("session_start");
    CurrentSession().events.back().Params.Set("timestamp", 0);
}

void ToolTrackingService::EndSession() {
    if (!PlayerService::IsCheating()) return;
    TrackEvent("session_end");
    DevicePreferences().Set(SESSION_ID, CurrentSession().id);

    engine::Value all(engine::Value::List{});
    for (const TrackingEvent& event : CurrentSession().events) {
        engine::Value line;
        line.Set("EventName", event.EventName);
        line.Set("Params", event.Params);
        all.Add(std::move(line));
    }
    const std::filesystem::path folder = engine::Game::Current().GetOptions().saves;
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    std::ofstream file(
        folder / engine::Format("{0}_{1:yyyyMMdd_HHmmss}.json", {CurrentSession().id, engine::Game::Current().GetDevice().LocalNow()}));
    file << engine::WriteJson(all);
    if (!file.flush()) throw std::runtime_error("the play test cannot be written to " + folder.string());
}

void ToolTrackingService::TrackEvent(std::string_view eventName, const std::vector<engine::Value>& parameters) {
    if (!PlayerService::IsCheating()) return;
    engine::Value params;
    params.Set("session_count", CurrentSession().id);
    params.Set("timestamp", engine::Game::Current().ScaledNow() - CurrentSession().startTime);
    int number = 0;
    for (const engine::Value& parameter : parameters) params.Set("param_" + std::to_string(++number), parameter);
    CurrentSession().events.push_back({std::string(eventName), std::move(params)});
}

void ToolTrackingService::TrackingFeatureUnlock(std::string_view feature) { TrackEvent("feature_unlock", {feature}); }
void ToolTrackingService::TrackingItemUnlock(std::string_view itemType, int itemId) { TrackEvent("item_unlock", {itemType, itemId}); }

void ToolTrackingService::TrackingItemEquip(std::string_view itemType, int itemId, int itemLevel, int slotId) {
    TrackEvent("item_equip", {itemType, itemId, itemLevel, slotId});
}

void ToolTrackingService::TrackingHeroUpdate(int heroId, int level) {
    if (level % 20 == 0) TrackEvent("hero_upgrade", {heroId, level});
}

void ToolTrackingService::TrackQuestComplete(int questId, const std::string& questData) {
    if (PlayerService::IsCheating() && CurrentSession().completedQuestIds.insert(questId).second)
        TrackEvent("quest_complete", {questId, questData});
}

void ToolTrackingService::TrackBattleWin(std::string_view mode, int campaignId) { TrackEvent("battle_win", {mode, campaignId}); }

void ToolTrackingService::TrackBattleLoss(std::string_view mode, int campaignId, int loseType) {
    TrackEvent("battle_lose", {mode, campaignId, loseType});
}
