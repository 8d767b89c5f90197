#pragma once
#include "battle/manager_mode_base.h"

// Closes the live mode and opens another: there is never more than one. Reached with Singleton::Of<GameplayModeController>().
//
// A new switch cancels one whose mode is still opening, together with the task that waits for it. A switch that is asked for from within
// the steps of another, by a listener for example, follows once that one has announced its mode; of several the last counts.
class GameplayModeController {
public:
    Ref<ManagerModeBase> currentModeActive;

    void OpenGameplayMode(GameplayMode gameplayMode);
    engine::Task<> OpenGameplayModeAsync(GameplayMode gameplayMode);
    engine::Task<> OpenCampaignModeAsync() { return OpenGameplayModeAsync(GameplayMode::campaign); }
    bool IsFightingForPrize() const;  // whether a fight outside the campaign and the lands is undecided
    engine::Task<> InitializeActive() { return OpenCampaignModeAsync(); }  // the battle at the start of the game

private:
    struct Wanted {
        GameplayMode mode;
        std::unique_ptr<engine::Completion<bool>> done;  // null when no task waits for the switch
    };
    void CloseCurrent();
    void Announce(GameplayMode gameplayMode);
    void OpenWanted();
    std::optional<Wanted> _wanted;
    int64_t _switches = 0;
    bool _inSteps = false;  // a switch is being carried out: the next one waits in _wanted
};
