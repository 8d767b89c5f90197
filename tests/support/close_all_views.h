#pragma once
#include "foundation/ui/ui_service.h"
#include "support/game_test.h"

// Plays for ten seconds and closes all views that open by themselves, as on a new day or when features have opened.
inline void CloseAllViews(GameTest& game) {
    for (int i = 0; i < 10; ++i) {
        game.Play(1);
        UIService::CloseAllModals();
        UIService::CloseAllActivities(*ActivityContainer::TryFind(UiConstant::Activities)).Forget();
    }
}
