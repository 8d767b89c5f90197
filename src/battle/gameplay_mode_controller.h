#pragma once
#include "battle/manager_mode_base.h"

// Closes the live mode and opens another: there is never more than one. Reached with Singleton::Of<GameplayModeController>().
//
// A new switch cancels an earlier one whose mode is still opening, together with the task that waits for it. A switch that a listener requests
// during another switch is carried out after that one. If there are several such requests, only the last one counts.
class GameplayModeController {
public:
    Ref<ManagerModeBase> currentModeActive;

    void OpenGameplayMode(GameplayMode gameplayMode);
    engine::Task<> OpenGameplayModeAsync(GameplayMode gameplayMode);
    engine::Task<> OpenCampaignModeAsync() { return OpenGameplayModeAsync(GameplayMode::campaign); }
    bool IsFightingForPrize() const;  // whether a fight goes on that is neither in the campaign nor on the Painted Map (world_land)
    engine::Task<> InitializeActive() { return OpenCampaignModeAsync(); }  // the battle at the start of the game

private:
    // A switch that was asked for and has not begun yet.
    struct WantedMode {
        GameplayMode mode;
        std::unique_ptr<engine::Completion<bool>> done;  // null when no task waits for the switch
    };
    void CloseCurrent();
    void Announce(GameplayMode gameplayMode);  // publishes that this mode begins
    void OpenWantedMode();                     // opens the mode that was asked for during the last switch, if there is one
    std::optional<WantedMode> _wantedMode;
    int64_t _switchCount = 0;   // switches so far; tells one that takes long that another has begun meanwhile
    bool _isSwitching = false;  // a switch is being carried out: the next one waits in _wantedMode
};
