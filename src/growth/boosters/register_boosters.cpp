#include "growth/boosters/register_boosters.h"

#include "economy/resource_service.h"
#include "engine/templates.h"
#include "foundation/load_resource_service.h"
#include "growth/boosters/booster_views.h"
#include "playerdata/lasting_purchases.h"
#include "shop/packs/shop_service.h"

static BoosterService& Boosters() { return PlayerService::Of<BoosterService>(); }

void RegisterBoosters(engine::Game& game) {
    game.GetTemplates().Register<ModalBooster, BoosterElement, BoosterVipController, ModalBoosterVip, BossterIconController>();
    PlayerService::Register<BoosterService>(16);
    PlayerService::Register<BoosterVipService>(16);
    auto& tables = Singleton::Of<LoadResourceService>();
    tables.AddTableToPreload<Booster::BoosterConfigData>();
    tables.AddTableToPreload<Booster::BoosterVipConfigData>();
    EffectService::SetSource(EffectSource::BLESSING, []() -> const EffectList& { return Boosters().GetBoosterEffectSummary(); });
    EffectService::SetSource(
        EffectSource::AD_VIP, []() -> const EffectList& { return PlayerService::Of<BoosterVipService>().GetEffects(); });
    Singleton::Of<NotificationService>().SetTest(NotificationType::booster, [] { return Boosters().GetShowNotificationType(); });
    ResourceService::SetOwner(ResourceType::auto_booster, [](const ResourceItem&) { Boosters().OnUnlockAutoBooster(); });
    ShopService::SetRule(
        PackType::auto_booster, {.feature = FeatureType::booster, .isOwned = [] { return Boosters().GetAutoBoosterRemainTime() < 0; }});
    KeepLastingPurchase("player_booster", &PlayerBoosterCollection::UnlockAutoBooster);
    Sub(&game, TutorialMessageId::main_menu_function_opened, [](const Message& m) {
        if (m.As<FeatureType>() == FeatureType::booster) Boosters().OnClickBoosterMainMenu();
    });
}
