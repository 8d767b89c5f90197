#include "analytics/trackers.h"

#include "analytics/analytics.h"

void FirebaseTracker::LogLoadingScreen(std::string_view eventName) { Analytics::Log(eventName); }

void FirebaseTracker::LogIntro(int sceneIndex, int pageIndex) {
    Analytics::Log("intro", {{"intro_scene", sceneIndex}, {"intro_page", pageIndex}});
}

void FirebaseTutorialTracker::LogTutorial(int tutorialType, int stepId, std::string_view stepName) {
    Analytics::Log("tutorial", {{"tutorial_type", tutorialType}, {"step_id", stepId},
                                   {"step_name", stepName.empty() ? engine::Value() : engine::Value(stepName)}});
}

static void LogUpgrade(const char* type, int id, int newLevel) {
    Analytics::Log("upgrade_power", {{"power_type", type}, {"power_id", std::to_string(id)}, {"level", newLevel}});
}

void FirebaseUpgradePowerTracker::LogUpgradeHero(int heroId, int newLevel) { LogUpgrade("HERO", heroId, newLevel); }
void FirebaseUpgradePowerTracker::LogUpgradeBooster(int boosterId, int newLevel) { LogUpgrade("BOOSTER", boosterId, newLevel); }

void FirebaseButtonClickTracker::LogButtonClick(std::string_view category, std::string_view name) {
    Analytics::Log("button_click", {{"category", category}, {"name", name}});
}

void FirebaseButtonClickTracker::LogBattle(int campaignStageId) { LogButtonClick("battle", std::to_string(campaignStageId)); }
void FirebaseButtonClickTracker::LogAutoSkill(int campaignStageId) { LogButtonClick("auto_skill", std::to_string(campaignStageId)); }
