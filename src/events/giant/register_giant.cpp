#include "events/giant/register_giant.h"

#include "engine/templates.h"
#include "events/giant/league_views.h"
#include "events/giant/sweet_shop_views.h"
#include "foundation/load_resource_service.h"
#include "foundation/questions.h"
#include "playerdata/lasting_purchases.h"
#include "shop/packs/shop_service.h"
#include "shop/purchases/iap_service.h"

static EventAngryGiantService& League() { return PlayerService::Of<EventAngryGiantService>(); }

void RegisterGiant(engine::Game& game) {
    game.GetTemplates()
        .Register<UIEventAngryGiantRankElement, ModalEventAngryGiantMain, ModalEventAngryGiantEndSeason, ModalEventAngryGiantReward,
            UIEventAngryGiantShopElement, EventAngryGiantShopHero, ModalEventAngryGiantShop>();
    Singleton::Of<LoadResourceService>().AddTableToPreload<EventAngryGiant::EventAngryGiantConfigData>();
    Asked().openAngryGiantShop = [] { League().EnterShop(); };
    ShopService::SetRule(PackType::event_angry_giant,
        {.feature = FeatureType::event_angry_giant, .isOwned = [] { return League().IsPurchaseSpecialPack(); }});
    KeepLastingPurchase("player_event_angry_giant", &EventAngryGiant::PlayerEventAngryGiantCollection::IsPurchaseSpecialPack);
    IAPConfirmService::SetGrant(IAPProductType::ultimate_guardian_pack,
        [](const std::string& gameProductId, const Payment&) { return League().OnPurchaseSpecialPack(gameProductId), true; });
}
