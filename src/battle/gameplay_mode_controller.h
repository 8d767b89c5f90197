#pragma once
#include "battle/manager_mode_base.h"

// Closes the live mode and opens another: there is never more than one. Reached with Singleton::Of<GameplayModeController>().
//
// A switch ends whatever the one before has not finished: its opening is cancelled, and with it the task that waits for it. One that
// is asked for by the very steps of another waits until that one has announced its mode; of several the last counts.
class GameplayModeController {
public:
    Ref<ManagerModeBase> currentModeActive;

    void OpenGameplayMode(GameplayMode gameplayMode);
    engine::Task<> OpenGameplayModeAsync(GameplayMode gameplayMode);
    engine::Task<> OpenCampaignModeAsync() { return OpenGameplayModeAsync(GameplayMode::campaign); }
    bool IsFightingForPrize() const;                                       // off the stage, and it is not decided yet
    engine::Task<> InitializeActive() { return OpenCampaignModeAsync(); }  // the battle at the start of the game

private:
    struct Wanted {
        GameplayMode mode;
        std::unique_ptr<engine::Completion<bool>> done;  // none for one that nobody waits for
    };
    void CloseCurrent();
    void Announce(GameplayMode gameplayMode);
    void OpenWanted();
    std::optional<Wanted> _wanted;
    int64_t _switches = 0;
    bool _inSteps = false;  // while a switch takes its steps, further wishes wait
};
