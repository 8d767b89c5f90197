// The mine after some weeks: a cart half full, a hero on his fourth run.
#include "economy/money_service.h"
#include "sidemodes/mine/miner_service.h"
#include "viewsheet/feature_views.h"

namespace {

const AfterMonths mine([] {
    auto& service = PlayerService::Of<MinerService>();
    PlayerService::Of<MoneyService>().AddMoney(MoneyType::crystal, 4000);
    service.ClaimIdleReward([](bool) {});
    for (int run = 0; run < 3; ++run) {
        service.OnRecruitHero(113);
        service.EndRun();
    }
    service.OnRecruitHero(113);
    service.OnMarketItemPurchase(service.GetMarketItems().back());
});

}  // namespace
