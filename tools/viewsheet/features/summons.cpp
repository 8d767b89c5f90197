#include "shop/summon/gacha_service.h"
#include "shop/ads/activity_movable_ads.h"
#include "viewsheet/feature_views.h"

namespace {

const SampleProgress summons([] {
    PlayerService::Of<GachaService>().CheatLevelGacha(GachaType::gear, 12);
    PlayerService::Of<GachaService>().CheatLevelGacha(GachaType::skill, 9);
});

const ViewArguments modalGachaShowRewards("modal_gacha_show_rewards", [] {
    GachaDataReward data;
    for (int i = 0; i < 35; ++i)
        data.rewards.push_back({{i % 2 ? ResourceType::gear_weapon : ResourceType::gear_armor, 1 + i * i % 21, 1}, i % 9 == 0});
    return Args{data, false};
});
const ViewArguments ad("modal_gacha_ad_confirm", [] { return Args{GachaType::skill}; });
const ViewArguments rates("modal_gacha_rate_info", [] { return Args{12}; });
// The question after a tap on the bubble that drifts across the screen and offers gems for an ad.
const ViewArguments bubble("modal_confim_view_movable_ads", [] {
    return Args{ConfirmViewMoveableAdsData{{MoneyType::gem, BigNumber(UnitType::normal, 10)}, {}}};
});

}  // namespace
