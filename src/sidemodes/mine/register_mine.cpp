#include "sidemodes/mine/register_mine.h"

#include "engine/templates.h"
#include "foundation/load_resource_service.h"
#include "playerdata/lasting_purchases.h"
#include "shop/packs/shop_service.h"
#include "shop/purchases/iap_service.h"
#include "sidemodes/mine/field/field_hud.h"
#include "sidemodes/mine/field/merchant.h"
#include "sidemodes/mine/modal_mine.h"

static MinerService& Mine() { return PlayerService::Of<MinerService>(); }

void RegisterMine(engine::Game& game) {
    game.GetTemplates()
        .Register<MinerHeroRecruitUI, UIMarketItemElement, MinerMarketItemUI, ModalMinerMarket, MineClaimButton, ModalMine>();
    game.GetTemplates()
        .Register<ManagerModeMine, MinerGameplayUIManager, ItemConsumableUI, ItemNonConsumableElementUI, MineItemGetUI, ModalMineSelectArea,
            MerchantInstructionItem, ModalAreaInfo, ModalMineSelectHero, ModalMineTarget, ModalMineFinish, ModalMineLose,
            ItemNonConsumableLevelUI, MerchantItemSellUI, ModalMinerMerchant, ModalMerchantInstruction>();
    PlayerService::Register<MinerService>(12);
    Singleton::Of<LoadResourceService>().AddTableToPreload<Miner::Model::MinerConfigData>();
    Singleton::Of<NotificationService>().SetTest(NotificationType::mine, [] { return Mine().GetNotification(); });
    ShopService::SetRule(PackType::mine, {.feature = FeatureType::mine, .isOwned = [] { return Mine().IsPurchasesSpecialPack(); }});
    KeepLastingPurchase("player_miner", &PlayerMinerCollection::IsPurchasedSpecialPack);
    IAPConfirmService::SetGrant(IAPProductType::mine_special_pack, [](const std::string&, const Payment&) {
        Mine().OnPurchaseSpecialPack();
        return true;
    });
}
