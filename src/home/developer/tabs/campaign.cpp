#include "battle/gameplay_mode_controller.h"
#include "campaign/campaign_service.h"
#include "dungeons/dungeon_service.h"
#include "foundation/ui/ui_service.h"
#include "home/developer/cheat_tabs.h"

using In = const CheatInputs&;

std::vector<CheatTab> CampaignTabs() {
    return {
        {"CheatCampaign", {{"idInput"}},
            {{"setLevelBtn", "Go to stage",
                [](In in) {
                    const auto stage = in.GetInteger("idInput", "stage Id wrong format int");
                    if (!stage) return;
                    if (!PlayerService::Of<CampaignService>().CheatState(*stage))
                        return UIService::ShowToastNotification("stage Id wrong format int");
                    Pub(nullptr, MessageId::campaign_reach_new_max_stage);
                    // Restarts the fight, in the scenery of the new stage.
                    Singleton::Of<GameplayModeController>().OpenGameplayMode(GameplayMode::campaign);
                }}}},
        {"CheatGameplayMode", {CheatTab::MakeChoiceField<GameplayMode>("dropDown"), {"levelInput"}},
            {{"setDungeonBtn", "Enter",
                [](In in) {
                    const auto mode = in.GetChoice<GameplayMode>("dropDown");
                    if (const auto level = in.GetInteger("levelInput"))
                        PlayerService::Of<DungeonService>().CheatSelectedDungeonLevel(mode, std::max(1, *level));
                    UIService::CloseModal();
                    Singleton::Of<GameplayModeController>().OpenGameplayMode(mode);
                }}}},
    };
}
