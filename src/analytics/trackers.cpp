#include "analytics/trackers.h"

#include "analytics/analytics.h"
#include "playerdata/player_service.h"

void FirebaseTracker::LogLoadingScreen(std::string_view eventName) { Analytics::Log(eventName); }

void FirebaseUpgradePowerTracker::LogUpgradeHero(int heroId, int newLevel) {
    Analytics::Log("upgrade_power", {{"power_type", "HERO"}, {"power_id", std::to_string(heroId)}, {"level", newLevel}});
}

void FirebaseButtonClickTracker::LogButtonClick(std::string_view category, std::string_view name) {
    Analytics::Log("button_click", {{"category", category}, {"name", name}});
}

void FirebaseButtonClickTracker::LogBattle(int campaignStageId) { LogButtonClick("battle", std::to_string(campaignStageId)); }

void AppsFlyerService::LogEventCompleteCampaign(int number) { Analytics::Log("af_complete_stage_" + std::to_string(number)); }

static void Record(std::string_view event, const Analytics::Parameters& parameters) {
    if (PlayerService::IsCheating()) outside::Outside::Get().events->Log(event, parameters);
}

void ToolTrackingService::TrackingFeatureUnlock(std::string_view feature) { Record("feature_unlock", {{"param_1", feature}}); }

void ToolTrackingService::TrackingItemUnlock(std::string_view itemType, int itemId) {
    Record("item_unlock", {{"param_1", itemType}, {"param_2", itemId}});
}

void ToolTrackingService::TrackingHeroUpdate(int heroId, int level) {
    if (level % 20 == 0) Record("hero_upgrade", {{"param_1", heroId}, {"param_2", level}});
}

void ToolTrackingService::TrackBattleWin(std::string_view mode, int campaignId) {
    Record("battle_win", {{"param_1", mode}, {"param_2", campaignId}});
}

void ToolTrackingService::TrackBattleLoss(std::string_view mode, int campaignId, int loseType) {
    Record("battle_lose", {{"param_1", mode}, {"param_2", campaignId}, {"param_3", loseType}});
}
