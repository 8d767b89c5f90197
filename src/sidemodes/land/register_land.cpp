#include "sidemodes/land/register_land.h"

#include "economy/known_ids.h"
#include "economy/resource_service.h"
#include "engine/templates.h"
#include "foundation/load_resource_service.h"
#include "foundation/questions.h"
#include "playerdata/lasting_purchases.h"
#include "shop/packs/shop_service.h"
#include "shop/purchases/iap_service.h"
#include "sidemodes/land/land_modals.h"
#include "sidemodes/land/manager_mode_world_land.h"
#include "sidemodes/land/screen_world_land.h"
#include "uikit/notification_service.h"

static WorldLandService& Lands() { return PlayerService::Of<WorldLandService>(); }

// Marks the pack as bought. Its rewards are lasting benefits: they are shown, and there is nothing to give out.
static bool GrantPack(const std::string& gameProductId, const Payment&) {
    const ShopIAPCsv* pack = PlayerService::Of<ShopService>().ShopData().Find(ShopGroup::special, gameProductId);
    if (!pack) return false;
    Lands().OnPurchasePackBuff();
    UIService::ShowRewards(ToResourceItems(pack->rewards));
    Pub(&Lands(), MessageId::shop_special_purchase_success, pack->id);
    return true;
}

void RegisterLand(engine::Game& game) {
    game.GetTemplates()
        .Register<ManagerModeWorldLand, ScreenWorldLand, LandElement, WorldMapPad, ModalLandDetail, ModalHeroSelect, HeroBindingElement,
            ModalWorldLevel, WorldLevelElement, ModalWorldX2Boost, ModalWorldLandReceiveReward>();
    PlayerService::Register<WorldLandService>(13);
    Singleton::Of<LoadResourceService>().AddTableToPreload<WorldLand::WorldLandConfigData>();
    Singleton::Of<NotificationService>().SetTest(
        NotificationType::world_land_idle_soul_max, [] { return Dot(Lands().IsHaveAnyLandReachMaxIdleSoul()); });
    ResourceService::SetOwner(ResourceType::land, [](const ResourceItem& land) { Lands().OnUnlockLand(land.ResourceId); });
    KnownIds::Set(ResourceType::land, [](int id) { return Lands().Config().GetLandData(id) != nullptr; });
    IAPConfirmService::SetGrant(IAPProductType::world_land_pack, GrantPack);
    ShopService::SetRule(PackType::world_land, {.feature = FeatureType::world_land,
                                                   .isOwned = [] { return Lands().IsBuffPackBought(); },
                                                   .refusal = LogicCode::WORLD_LAND_PACK_IS_ALREADY_BOUGHT});
    KeepLastingPurchase("player_world_land", &PlayerWorldLandCollection::PackBuffBought);
    Asked().landLevel = [](int landId) {
        const PlayerLand* land = Lands().GetPlayerLand(landId);
        return land ? std::optional<int>(land->Level) : std::nullopt;
    };
}
