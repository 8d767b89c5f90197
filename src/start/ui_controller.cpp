#include "start/ui_controller.h"

#include "analytics/tool_tracking_service.h"
#include "foundation/ui/ui_service.h"

void UIController::Created() {
    Owner().survives = true;
    GetGame().isHurrying = true;
}

void UIController::Started() {
    ScreenNavigatorLauncher::Launch();
    ToolTrackingService::StartSession();
    ShowStartGameScreen().Forget();
}

engine::Task<> UIController::ShowStartGameScreen() {
    GetGame().LoadScene(1);
    if (auto* activities = ActivityContainer::Find(UiConstant::Activities)) splashArt->Owner().SetParent(&activities->Owner());
    co_await UIService::OpenActivityAsync(ActivityType::activity_start_game, false, UiConstant::Activities, {initialize, splashArt});
}
