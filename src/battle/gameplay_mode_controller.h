#pragma once
#include "battle/manager_mode_base.h"

// Closes the live mode and opens another: there is never more than one. Reached with Singleton::Of<GameplayModeController>().
//
// A new switch cancels one whose mode is still opening, together with the task that waits for it. If a listener asks for a switch while another is
// being carried out, it follows when the other has announced its mode. If several are asked for then, only the last one follows.
class GameplayModeController {
public:
    Ref<ManagerModeBase> currentModeActive;

    void OpenGameplayMode(GameplayMode gameplayMode);
    engine::Task<> OpenGameplayModeAsync(GameplayMode gameplayMode);
    engine::Task<> OpenCampaignModeAsync() { return OpenGameplayModeAsync(GameplayMode::campaign); }
    bool IsFightingForPrize() const;  // whether a fight goes on that is neither in the campaign nor on the Painted Map (world_land)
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
    bool _isSwitching = false;  // a switch is being carried out: the next one waits in _wanted
};
