#include "sidemodes/register.h"

#include "engine/templates.h"
#include "foundation/load_resource_service.h"
#include "foundation/questions.h"
#include "shop/packs/shop_service.h"
#include "shop/purchases/iap_service.h"
#include "sidemodes/instruction_in_steps.h"
#include "sidemodes/land/register_land.h"
#include "sidemodes/mine/modal_mine.h"
#include "sidemodes/tower/modal_mini_game.h"
#include "sidemodes/tower/tower_modals.h"
#include "uikit/notification_service.h"

static MiniGameService& Tower() { return PlayerService::Of<MiniGameService>(); }

static void RegisterTower(engine::Game& game) {
    game.GetTemplates().Register<Array2DPoint, GameplayMinigameUI, TowerTool, OpenChestUI, MiniGameProgressRewardMileStone, MiniGameProgressRewardController, ModalMiniGame, ModalNotEnoughTorch,
                                 MiniGameProgressRewardUI, ModalMiniGameInstruction, MiniGameFloorRateRowUI, MiniGameFloorRateView, ModalMinigameClearFloor>();
    PlayerService::Register<MiniGameService>(21);
    Singleton::Of<LoadResourceService>().AddPreload<MiniGame::MiniGameConfigData>();
    Singleton::Of<NotificationService>().SetTest(NotificationType::expedition_tower, [] { return Dot(Tower().GetNotification()); });
    Asked().miniGameFloor = [] { return Tower().GetFloor(); };
    Asked().towerCells = [] { return Tower().GetNumberDestroyFog(); };
}

static MinerService& Mine() { return PlayerService::Of<MinerService>(); }

static void RegisterMine(engine::Game& game) {
    game.GetTemplates().Register<MinerHeroRecruitUI, UIMarketItemElement, MinerMarketItemUI, ModalMinerMarket, ModalMine>();
    PlayerService::Register<MinerService>(12);
    Singleton::Of<LoadResourceService>().AddPreload<Miner::Model::MinerConfigData>();
    Singleton::Of<NotificationService>().SetTest(NotificationType::mine, [] { return Mine().GetNotification(); });
    ShopService::SetRule(PackType::mine, {.feature = FeatureType::mine, .isOwned = [] { return Mine().IsPurchasesSpecialPack(); }});
    IAPConfirmService::SetGrant(IAPProductType::mine_special_pack, [](const std::string&) {
        Mine().OnPurchaseSpecialPack();
        return true;
    });
}

void RegisterSideModes(engine::Game& game) {
    game.GetTemplates().Register<InstructionInSteps>();
    RegisterTower(game);
    RegisterMine(game);
    RegisterLand(game);
}
