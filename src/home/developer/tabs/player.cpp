#include "analytics/tool_tracking_service.h"
#include "foundation/ui/ui_service.h"
#include "home/developer/cheat_tabs.h"
#include "playerdata/player_auth_service.h"

using In = const CheatInputs&;

namespace {

void DeletePlayer() {
    UIService::OpenModalPopupWarning(
        [] {
            const auto deleteAll = [](PlayerSaveLoadService& saves) -> Task<> {
                if (!co_await saves.DeletePlayerAsync())
                    UIService::ShowToastNotification("The cloud does not give this player up. Nothing was deleted.");
                else UIService::ShowToastNotification("Deleted. Close the game now.");
            };
            deleteAll(Singleton::Of<PlayerSaveLoadService>()).Forget();
        },
        "Delete this player, here and in the cloud?")
        .Forget();
}

}  // namespace

std::vector<CheatTab> PlayerTabs() {
    const auto reload = [](In in) {
        UIService::OpenActivityAsync(
            ActivityType::activity_reload_game, true, UiConstant::Activities, {in.Text("documentName"), in.IsOn("toggle")})
            .Forget();
    };
    return {
        {"CheatOnlineTime", {{"inputTimeCheat"}},
            {{"addTimeCheatBtn", "Add seconds",
                [](In in) {
                    PlayerService::Of<PlayerAuthService>().SetPlayerOnlineTime(
                        static_cast<int64_t>(std::clamp(in.GetRealOr1("inputTimeCheat"), 0.0, 1e9)));
                    UIService::ShowToastNotification(
                        fmt::format("Online Time: {:.0f}", PlayerService::Of<PlayerAuthService>().GetPlayerOnlineTime()));
                }}}},
        {"CheatTime", {{"inputTimeCheat"}},
            {{"addTimeCheatBtn", "Clock ahead",
                [](In in) { TimeService::CheatTime() += std::clamp(in.GetRealOr1("inputTimeCheat"), -1e9, 1e9); }}}},
        {"CheatToolPlayTest", {},
            {{"startSessionBtn", "Start", [](In) { ToolTrackingService::StartSession(); }},
                {"endSessionBtn", "End and write", [](In) { ToolTrackingService::EndSession(); }}}},
        {"CheatToolSaveLoad", {{"documentName"}, {"toggle", {"off", "on"}}},
            {{"loadBtn", "Load", reload},
                {"saveBtn", "Save",
                    [](In in) { Singleton::Of<PlayerSaveLoadService>().BindDataToSave(in.Text("documentName")).Forget(); }}}},
        {"CheatDelete", {}, {{"deleteBtn", "Delete player", [](In) { DeletePlayer(); }}}},
    };
}
