#pragma once
#include <string>

#include "engine/describe.h"

namespace CampaignConstant {
inline constexpr int LEVEL_MINI_MAX = 10;    // how many stages a map has
inline constexpr int LEVEL_MEDIUM_MAX = 10;  // how many maps a difficulty has
inline constexpr int PLACE_COUNT = 11;       // backgrounds: one more than there are maps
inline constexpr int LEVEL_MIN = 1;          // number of the first map, and of the first stage of a map
inline constexpr int DIFFICULTY_MAX = 9999;  // would be reached after a hundred years of play
inline constexpr int WAVE_MIN = 1;           // number of a stage's first wave
inline constexpr int WAVE_MAX = 4;           // number of the last wave before the boss
inline constexpr int WAVE_BOSS = -1;         // stands for the wave's number during the fight with the boss
inline constexpr int WAVE_LOOP = -2;         // endless waves after a defeat by the boss, until the player challenges the boss again
inline constexpr float BOSS_FIGHT_TIME = 30.0f;
inline constexpr float IDLE_EARN_TRACKING_UPDATE = 120.0f;  // seconds between two reports of the gold from endless waves
}  // namespace CampaignConstant

// The names are also the keys of the texts that players read. No stage is "easy". The difficulties after "legendary" are called endless 1, 2, 3 ...
ENUM(CampaignDifficultLevel, endless = -1, easy, normal, hard, expert, nightmare, insane, hellish, impossible, godlike, legendary)

// A stage is one number: difficulty, map and stage, two digits each for the last two. 20103 is the third stage of hard; after
// 20110 comes 20201, after 21010 comes 30101.
struct CampaignHelper {
    static constexpr int GetFirstDefaultCampaignLevel() { return 10101; }
    // The number of a stage, made of its difficulty, its map and its place in the map.
    static constexpr int CalculateCampaignLevel(int difficultLevel, int mediumLevel, int miniLevel) {
        return difficultLevel * 10000 + mediumLevel * 100 + miniLevel;
    }
    static constexpr int GetDifficulty(int stage) { return stage / 10000; }
    static constexpr CampaignDifficultLevel GetDifficultLevel(int stage) {
        const int difficulty = GetDifficulty(stage);
        return difficulty <= static_cast<int>(CampaignDifficultLevel::legendary) ? static_cast<CampaignDifficultLevel>(difficulty)
                                                                                 : CampaignDifficultLevel::endless;
    }
    static constexpr int GetMap(int stage) { return stage / 100 % 100; }
    static constexpr int GetStageInMap(int stage) { return stage % 100; }
    // From the fifth difficulty on the ten maps show the places in reverse order: from the eleventh, which was not seen before, to the second.
    static constexpr bool IsMapOrderReversed(int stage) { return GetDifficulty(stage) >= 5; }
    // The number of the place that the player sees on the stage, which decides its scenery: 1 to PLACE_COUNT.
    static constexpr int GetPlaceNumber(int stage) {
        return IsMapOrderReversed(stage) ? CampaignConstant::PLACE_COUNT + 1 - GetMap(stage) : GetMap(stage);
    }
    static bool IsStage(int number);
    // `number` itself if it is a stage, else the nearest one; the first stage if `number` lies before it or past the last difficulty.
    static int GetNearestStage(int number);
    static int GetNextCampaignLevel(int currentLevel);
    static int GetPreviousCampaignLevel(int currentLevel);    // for the first stage: itself
    static int GetLevelGap(int firstLevel, int secondLevel);  // how many stages the second lies ahead; 0 when it does not
    static std::string GetLocalizeStage(int currentLevel);    // "Normal 2-3", "Endless-1 1-1"
};
