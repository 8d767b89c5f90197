#pragma once
#include "foundation/ui/ui_service.h"
#include "support/game_test.h"

// Closes what shows itself when somebody has come far, or on another day.
inline void SendAllAway(GameTest& game) {
    for (int i = 0; i < 10; ++i) {
        game.Play(1);
        UIService::CloseAllModals();
        UIService::CloseAllActivities(*ActivityContainer::TryFind(UiConstant::Activities)).Forget();
    }
}
