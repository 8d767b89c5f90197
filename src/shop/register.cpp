#include "shop/register.h"

#include "economy/resource_service.h"
#include "engine/templates.h"
#include "foundation/load_resource_service.h"
#include "foundation/questions.h"
#include "shop/ads/activity_first_ad_bonus.h"
#include "shop/ads/activity_movable_ads.h"
#include "shop/offers/register_offers.h"
#include "shop/packs/register_packs.h"
#include "shop/passes/register_passes.h"
#include "shop/sheet_shop.h"
#include "shop/summon/modal_gacha_show_reward.h"
#include "shop/summon/sheet_summon.h"
#include "shop/wheel/modal_roulette_ui.h"

void RegisterShop(engine::Game& game) {
    engine::Templates& t = game.GetTemplates();
    t.Register<SheetShop, SheetSummon, GachaElementViewUI, GachaButtonUI, GachaButtonAdsUI, ModalGachaAdConfirm, GachaRateRowUI,
        ModalGachaRateInfoUI, GachaRewardUI, SummonCrate, ModalGachaShowReward>();
    t.Register<ModalRouletteUI, SpinWheel, ItemSpinWheel, ActivityMovableAds, ModalConfirmViewMovableAds, ActivityFirstAdBonus>();
    PlayerService::Register<GachaService>(4);
    PlayerService::Register<RouletteService>(9);

    auto& tables = Singleton::Of<LoadResourceService>();
    tables.AddTableToPreload<Gacha::GachaConfigData>();
    tables.AddTableToPreload<GachaChest::GachaChestConfigData>();
    tables.AddTableToPreload<Roulette::RouletteDataConfig>();

    ResourceService::SetConverter(ResourceType::gacha_chest, [](const ResourceItem& chests) {
        std::vector<ResourceItem> items;
        for (int i = chests.ResourceBigNumber.GetValueInInteger(); i > 0; --i)
            std::ranges::move(Singleton::Of<GachaChestService>().GetResourceItems(chests.ResourceId), std::back_inserter(items));
        return ResourceService::CombineResources(items);
    });
    Asked().gachaPulls = [](int pool) { return PlayerService::Of<GachaService>().GetNumberOfGacha(static_cast<GachaType>(pool)); };

    auto& dots = Singleton::Of<NotificationService>();
    dots.SetTest(NotificationType::shop_summon, [] { return PlayerService::Of<GachaService>().GetShowNotificationType(); });
    dots.SetTest(NotificationType::roulette, [] { return PlayerService::Of<RouletteService>().CanShowNotification(); });
    dots.SetTest(NotificationType::first_ad_bonus, [] {
        auto& ads = PlayerService::Of<AdsService>();
        return ads.IsClaimFirstAdBonus()    ? ShowNotificationType::none
               : ads.CanClaimFirstAdBonus() ? ShowNotificationType::dot
                                            : ShowNotificationType::ad;
    });
    RegisterPacks(game);
    RegisterPasses(game);
    RegisterOffers(game);
}
