// Sets up the mine for pictures: one cart is claimed today, and the fourth run to recruit a hero has begun.
#include "economy/money_service.h"
#include "sidemodes/mine/field/merchant.h"
#include "viewsheet/feature_views.h"

namespace {

const SampleProgress mine([] {
    auto& service = PlayerService::Of<MinerService>();
    PlayerService::Of<MoneyService>().AddMoney(MoneyType::crystal, 4000);
    service.ClaimIdleReward([](bool) {});
    for (int run = 0; run < 3; ++run) {
        service.OnRecruitHero(113);
        service.CompleteMineCartRun();
    }
    service.OnRecruitHero(113);
    service.OnMarketItemPurchase(service.GetMarketItems().back());
    // The game has no mode yet in which the player digs in the mine. Its pages exist already, and read the part of the record that is filled here.
    PlayerMinerCollection& field = service.RecordForPlayField();
    field.CurrentArea = {.Id = 3, .MaxLevel = 4};
    field.Gold = 1240;
    field.ItemNonConsumableLevels = {{1, 2}, {3, 4}, {8, 1}};
    field.ItemConsumableQuantities = {{10, 3}, {12, 1}};
    field.IsTutorialMerchantActivated = true;
});

const ViewArguments obstacles("modal_mine_area_info", [] { return Args{ModalAreaInfoData{{0, 1, 5, 7, 11}}}; });
const ViewArguments target("modal_mine_target", [] { return Args{ModalMineTargetData{5, 1850, {}}}; });
const ViewArguments cleared("modal_mine_clear_area", [] { return Args{ModalMineFinishData{3, 10, 10, false, {}, {}}}; });
const ViewArguments lost("modal_mine_lose_area", [] { return Args{ModalMineFinishData{3, 4, 10, true, {}, {}}}; });

}  // namespace
