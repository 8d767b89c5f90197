#pragma once
// For developers: goes on with another player's data, or with a dump, without starting anew.
// Arguments: the player's id or the dump's name, and whether it is a player's id.
#include "foundation/ui/ui_service.h"
#include "uikit/loading_bar.h"

class ActivityReloadGame : public Activity {
public:
    static constexpr float LOADING_SECOND = 3;  // seconds in which the loading bar fills
    Task<> Initialize(Args args) override;
    void DidShow(Args args) override;
    DESCRIBE(ActivityReloadGame, loadingBar)

private:
    Task<> DoAllTasks();  // loads the chosen saves, then starts the game anew with them
    Ref<LoadingBar> loadingBar;
    std::string _documentName;  // the saved game to load: a player's id or the name of a dump
    bool _isDataUser = false;   // whether _documentName is a player's id, not the name of a dump
};
