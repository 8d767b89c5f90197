// Watches ads, if this kind of player does: for double speed all the time, and for each reward as soon as it is offered. An ad takes no time here.
// Ads for keys, for the idle reward and for the last daily quest are watched in the files of these features.
#include "growth/boosters/booster_service.h"
#include "growth/talents/alchemy_service.h"
#include "growth/zodiac/zodiac_service.h"
#include "heroes/hero_service.h"
#include "playcurve/feature_player.h"
#include "shop/summon/gacha_service.h"
#include "shop/wheel/roulette_service.h"
#include "sidemodes/land/world_land_service.h"
#include "sidemodes/mine/miner_service.h"
#include "sidemodes/tower/mini_game_service.h"
#include "uikit/feature_gate.h"

namespace {

class AdsPlayer : public FeaturePlayer {
    engine::Task<> ClaimAndPlay() override {
        if (!person->watchesAds) co_return;
        auto& ads = PlayerService::Of<AdsService>();
        if (!ads.CanActiveRemoveAd()) ads.OnAddNewRemoveAd(AdConstant::INFINITY_DURATION);
        while (FeatureGate::IsOpen(FeatureType::mine) && PlayerService::Of<MinerService>().GetPlayMineType() != PlayMineType::None)
            PlayerService::Of<MinerService>().ClaimIdleReward([](bool) {});
        while (FeatureGate::IsOpen(FeatureType::zodiac) && PlayerService::Of<ZodiacService>().CanWatchAdGetTicket())
            if (!PlayerService::Of<ZodiacService>().OnWatchAdGetTicket().IsSuccess()) break;
        while (FeatureGate::IsOpen(FeatureType::mini_game) && PlayerService::Of<MiniGameService>().CanWatchAd())
            PlayerService::Of<MiniGameService>().HandleOnWatchAds([](bool) {});
        while (FeatureGate::IsOpen(FeatureType::world_land) && PlayerService::Of<WorldLandService>().CanWatchAd())
            if (!PlayerService::Of<WorldLandService>().OnWatchAdGetBuff().IsSuccess()) break;
    }
    void SpendAndEquip() override {
        if (!person->watchesAds) return;
        auto& gacha = PlayerService::Of<GachaService>();
        std::vector<GachaResourceData> finds;
        for (const GachaType pool : {GachaType::gear, GachaType::skill, GachaType::pet})
            if (FeatureGate::IsOpen(FeatureType::shop) && FeatureGate::IsOpen(GachaService::GetFeature(pool)) &&
                gacha.CheckCanWatchAd(pool).IsSuccess())
                gacha.GachaByAds(pool, finds);
        if (FeatureGate::IsOpen(FeatureType::roulette)) PlayerService::Of<RouletteService>().SpinByAd([](const RouletteSpin&) {});
        if (FeatureGate::IsOpen(FeatureType::booster))
            for (const auto& type : engine::EnumMembers<BoosterType>())
                if (!PlayerService::Of<BoosterService>().GetPlayerBooster(type.value).IsRunning())
                    PlayerService::Of<BoosterService>().HandleOnWatchAds(type.value, [](bool) {});
        if (FeatureGate::IsOpen(FeatureType::research)) PlayerService::Of<AlchemyService>().ReduceTimeByAd([](bool) {});
        if (FeatureGate::IsOpen(FeatureType::change_hero) && PlayerService::Of<HeroService>().CanWatchAd())
            PlayerService::Of<HeroService>().HandleOnWatchAd([](bool) {});
    }
};
const RegisterFeaturePlayer<AdsPlayer> ads;

}  // namespace
