#include "shop/ads/activity_first_ad_bonus.h"

#include "economy/resource_service.h"
#include "engine/format.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "heroes/hero_service.h"
#include "heroes/roster/hero_looks.h"
#include "uikit/ads_service.h"
#include "uikit/notification_service.h"

static AdsService& Service() { return PlayerService::Of<AdsService>(); }

Task<> ActivityFirstAdBonus::Initialize(Args) {
    const int heroId = Service().GetFirstAdBonusCsv().heroId;
    HeroLooks::ShowFigure(*heroSpine, heroId);
    heroNameTxt->Set(HeroLooks::Name(heroId));
    heroRarityImage->SetSprite(LoadSpriteService::LoadHeroRarityIcon(PlayerService::Of<HeroService>().GetHeroRarity(heroId)));
    adsButtonUI->onClick = [self = Ref<ActivityFirstAdBonus>(this)] {
        Service().WatchFirstAdBonus(
            [self](bool) {
                Singleton::Of<NotificationService>().PushNotification(NotificationType::first_ad_bonus);
                if (self) self->ShowButtons();
            },
            AdPlacementType::first_ad_bonus, "");
    };
    claimBtn->onClick = [this] { OnClickedClaimBtn(); };
    ShowButtons();
    return {};
}

void ActivityFirstAdBonus::ShowButtons() {
    const bool canClaim = Service().CanClaimFirstAdBonus(), isOwned = Service().IsClaimFirstAdBonus();
    adsButtonUI->Owner().SetActive(!canClaim && !isOwned);
    claimBtn->Owner().SetActive(canClaim || isOwned);
    adsButtonUI->_processTxt->Set(LocalizeService::GetLocalizedString(
        "watch_ads_x", {engine::Format("<color=#FFFF00>({0}/{1})</color>",
                           {Service().FirstAdBonusCount(), Service().GetFirstAdBonusCsv().numberWatchAdRequire})}));
    claimBtn->SetData(LocalizeService::GetLocalizedString(isOwned ? "claimed" : "claim"), !isOwned);
}

void ActivityFirstAdBonus::OnClickedClaimBtn() {
    if (!Service().CanClaimFirstAdBonus()) return;
    const ResourceItem hero(ResourceType::hero, Service().GetFirstAdBonusCsv().heroId, 1);
    ResourceService::Add(hero, EarnSource::first_ad_bonus, std::to_string(hero.ResourceId), ResourceFromType::ads);
    UIService::ShowReward(hero);
    Pub(this, MessageId::claim_first_ad_bonus);
    Singleton::Of<NotificationService>().PushNotification(NotificationType::first_ad_bonus);
    ShowButtons();
}
