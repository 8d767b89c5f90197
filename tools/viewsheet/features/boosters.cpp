#include "growth/boosters/booster_service.h"
#include "uikit/ads_service.h"
#include "viewsheet/feature_views.h"

namespace {

// Three boosters: one is running, one has ended after its free use, one was never used.
const SampleProgress boosters([] {
    for (int i = 0; i < 70; ++i) PlayerService::Of<AdsService>().IncreaseNumberWatchAds();
    auto& boosters = PlayerService::Of<BoosterService>();
    boosters.GetBoosterFree(2);
    boosters.ShortenRunningBoosters(1e6f);
    boosters.GetBoosterFree(1);
});

}  // namespace
