#pragma once
// Events that several features send.
#include <string_view>

// How far new players get before they can play: through the loading screen and the intro.
struct FirebaseTracker {
    static void LogLoadingScreen(std::string_view eventName);
    static void LogIntro(int sceneIndex, int pageIndex);
};

struct FirebaseTutorialTracker {
    static void LogTutorial(
        int tutorialType, int stepId, std::string_view stepName);  // the name of a goal that was reached; empty: the step begins
};

// Reports to analytics what the player has raised to a new level.
struct FirebaseUpgradePowerTracker {
    static void LogUpgradeHero(int heroId, int newLevel);
    static void LogUpgradeBooster(int boosterId, int newLevel);
};

struct FirebaseButtonClickTracker {
    static void LogButtonClick(std::string_view category, std::string_view name);
    static void LogMainBtn(std::string_view name) { LogButtonClick("main_menu", name); }
    static void LogEventButton(std::string_view name) { LogButtonClick("events", name); }  // a tap on one of the events in their list
    static void LogBattle(int campaignStageId);                                            // the button that challenges the stage's boss
    static void LogAutoSkill(int campaignStageId);  // the button that lets skills be cast automatically, when it is switched on
};
