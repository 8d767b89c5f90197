#include "battle/gameplay_mode_controller.h"
#include "foundation/ui/ui_service.h"
#include "home/developer/cheat_tabs.h"
#include "sidemodes/land/world_land_service.h"
#include "sidemodes/mine/field/mine_field.h"
#include "sidemodes/mine/miner_service.h"
#include "sidemodes/tower/mini_game_service.h"

using In = const CheatInputs&;

namespace {

// Opens the mine's stage first and only then starts the run there, like the mine's own button.
Task<> EnterMine(MineGamePlayMessage start) {
    co_await Singleton::Of<GameplayModeController>().OpenGameplayModeAsync(GameplayMode::mine);
    co_await UIService::CloseAllModalsAsync();
    Pub(nullptr, MessageId::on_play_miner_by_cheat, start);
}

}  // namespace

std::vector<CheatTab> SidemodesTabs() {
    return {
        {"CheatMiniGame", {{"inputLevel"}},
            {{"openGateRateBtn", "Floor",
                [](In in) { PlayerService::Of<MiniGameService>().SetLevelMiniGame(std::max(1, in.GetIntegerOr1("inputLevel"))); }}}},
        {"CheatWorldLand", {{"expAdd"}},
            {{"cheatWorldExp", "Experience",
                 [](In in) { PlayerService::Of<WorldLandService>().CheatWorldExp(std::max(0, in.GetIntegerOr1("expAdd"))); }},
                {"cheatAllLands", "All lands", [](In) { PlayerService::Of<WorldLandService>().CheatUnlockAllLand(); }}}},
        {"CheatMine", {{"inputArea"}, {"inputLevel"}},
            {{"unlockAreaBtn", "Unlock area",
                 [](In in) {
                     PlayerService::Of<MinerService>().CheatUnlockArea(
                         std::max(1, in.GetIntegerOr1("inputArea")), std::max(1, in.GetIntegerOr1("inputLevel")));
                 }},
                {"enterBtn", "Enter",
                    [](In in) {
                        EnterMine({std::max(1, in.GetIntegerOr1("inputArea")), std::max(1, in.GetIntegerOr1("inputLevel"))}).Forget();
                    }}}},
    };
}
