#pragma once
// What the game tells those who balance it, into the local event log. Nothing is told while developer mode is on, and a
// failure here never reaches the player.
#include <string_view>

#include "analytics/sources.h"

// How far new players get before they play.
struct FirebaseTracker {
    static void LogLoadingScreen(std::string_view eventName);
};

struct FirebaseUpgradePowerTracker {
    static void LogUpgradeHero(int heroId, int newLevel);
};

struct FirebaseButtonClickTracker {
    static void LogButtonClick(std::string_view category, std::string_view name);
    static void LogBattle(int campaignStageId);
};

// For those who bring new players: how far they get.
struct AppsFlyerService {
    static void LogEventCompleteCampaign(int number);  // 1 to 5, the first stages
};

// What a play test writes down; only while developer mode is on.
struct ToolTrackingService {
    static void TrackingFeatureUnlock(std::string_view feature);
    static void TrackingItemUnlock(std::string_view itemType, int itemId);
    static void TrackingHeroUpdate(int heroId, int level);  // every twentieth level
    static void TrackBattleWin(std::string_view mode, int campaignId);
    static void TrackBattleLoss(std::string_view mode, int campaignId, int loseType);  // 1: the hero died, 2: out of time, 3: left
};
