#pragma once
#include <optional>

#include "battle/manager_mode_base.h"
#include "economy/resource_item.h"

// Describes a fight for a prize: its foes, its time, and what it pays. ManagerModeDungeon runs every such fight.
//
//   FightPlan::SetMaker(GameplayMode::gold_dungeon, [] { return FightPlan{.wave = {{boss, 1}}, ...}; });
struct FightPlan {
    struct FoeGroup {
        ManagerModeBase::Foe foe;
        int number = 1;
    };
    std::vector<FoeGroup> wave;  // the foes of each wave, from front to back: all waves are alike
    int waves = 1;
    float delay = 0;     // seconds before a wave appears
    float pause = 1.5f;  // seconds after a wave was won
    // In units. lead: how much further than usual the first foe stands from the hero; step: the distance between two foes; depth: how far above
    // or below the hero's line a foe stands at most.
    float lead = 0, step = 0.5f, depth = 0.5f;
    float seconds = 30;         // the time for the whole fight
    bool cannotBeLost = false;  // every ending is a win, and `reached` decides what it pays

    int level = 1;
    std::string title;
    ScreenType screen{};
    std::optional<MessageId> waveChange, win, runOutOfTime;
    std::function<int(int wavesWon)> reached;                     // the level that the hero has reached; unset: the number of waves won
    std::function<std::vector<ResourceItem>(int reached)> prize;  // what the fight pays for that level
    std::function<void(int reached)> onWin;                       // called with the reached level as soon as the fight is won
    std::function<void()> onWinReturned;                          // called after a win, when the campaign is open again
    std::function<void(BattleEndResultEnum)> onReturned;          // called when the campaign is open again, whatever the result
    std::function<void(bool isWon)> insteadOfReturn;              // if set, it is called instead of opening the campaign

    // For a fight that also pays after a defeat: what it pays then, and the texts above both prizes.
    std::vector<ResourceItem> consolation;
    std::string prizeTitle, consolationTitle;

    // The names of the fight and its stage in reports, if they are not the mode and the level.
    std::string logName;
    std::optional<int> stageIdForLog;
    Analytics::Parameters extraLogParameters;

    static void SetMaker(GameplayMode mode, std::function<FightPlan()> maker);
    static FightPlan Make(GameplayMode mode);  // throws when SetMaker was not called for the mode
};
