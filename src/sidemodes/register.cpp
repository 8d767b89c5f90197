#include "sidemodes/register.h"

#include "engine/templates.h"
#include "foundation/load_resource_service.h"
#include "foundation/questions.h"
#include "sidemodes/instruction_in_steps.h"
#include "sidemodes/land/register_land.h"
#include "sidemodes/mine/register_mine.h"
#include "sidemodes/tower/modal_mini_game.h"
#include "sidemodes/tower/tower_modals.h"
#include "uikit/notification_service.h"

static MiniGameService& Tower() { return PlayerService::Of<MiniGameService>(); }

static void RegisterTower(engine::Game& game) {
    game.GetTemplates()
        .Register<Array2DPoint, GameplayMinigameUI, ToggleButtonUI, TowerTool, OpenChestUI, MiniGameProgressRewardMileStone,
            MiniGameProgressRewardController, ModalMiniGame, ModalNotEnoughTorch, MiniGameProgressRewardUI, ModalMiniGameInstruction,
            MiniGameFloorRateRowUI, MiniGameFloorRateView, ModalMinigameClearFloor>();
    PlayerService::Register<MiniGameService>(21);
    Singleton::Of<LoadResourceService>().AddTableToPreload<MiniGame::MiniGameConfigData>();
    Singleton::Of<NotificationService>().SetTest(NotificationType::expedition_tower, [] { return Dot(Tower().GetNotification()); });
    Asked().miniGameFloor = [] { return Tower().GetFloor(); };
    Asked().clearedTowerCells = [] { return Tower().GetNumberDestroyFog(); };
}

void RegisterSideModes(engine::Game& game) {
    game.GetTemplates().Register<InstructionInSteps>();
    RegisterTower(game);
    RegisterMine(game);
    RegisterLand(game);
}
