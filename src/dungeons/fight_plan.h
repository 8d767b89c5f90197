#pragma once
#include <optional>

#include "battle/manager_mode_base.h"
#include "economy/resource_item.h"

// What a fight on a stage of its own is made of. One manager plays them all (ManagerModeDungeon), and one screen shows them.
//
//   FightPlan::SetMaker(GameplayMode::gold_dungeon, [] { return FightPlan{.wave = {{boss, 1}}, ...}; });
struct FightPlan {
    struct Group {
        ManagerModeBase::Foe foe;
        int number = 1;
    };
    std::vector<Group> wave;  // they come on one behind the other, and each wave is the same
    int waves = 1;
    float delay = 0;                            // seconds before a wave comes on
    float pause = 1.5f;                         // seconds after a wave has fallen
    float lead = 0, step = 0.5f, depth = 0.5f;  // how far further ahead the first stands, how far apart they are, how far aside
    float seconds = 30;
    bool isRace = false;  // nobody can fall: every ending is a win, and what counts is how far he came

    int level = 1;
    std::string title;
    ScreenType screen{};
    std::optional<MessageId> waveChange, win, runOutOfTime;
    std::function<int(int wavesWon)> reached;                     // how far the hero came; unset: the number of waves won
    std::function<std::vector<ResourceItem>(int reached)> prize;  // what the fight pays for having come that far
    std::function<void(int reached)> atEnd;                       // a win pays at once ...
    std::function<void()> atHome;                                 // ... or once the hero is back
    std::function<void(bool isWon)> over;                         // called in place of the return to the campaign
    std::function<void(BattleEndResultEnum)> afterwards;          // what follows once the hero is back, however it ended

    // For a fight that also pays after a defeat: what it pays then, and the words above both prizes.
    std::vector<ResourceItem> consolation;
    std::string prizeWords, consolationWords;

    // What the log calls the fight and its stage, where that is not its mode and its level.
    std::string logName;
    std::optional<int> logStage;
    Analytics::Parameters logMore;

    static void SetMaker(GameplayMode mode, std::function<FightPlan()> maker);
    static FightPlan Make(GameplayMode mode);  // throws when the mode has no maker
};
