// Sets up the offers for pictures of their pages: combos of packs, and each holiday's packs on the second day of their sale.
#include "outside/outside.h"
#include "playerdata/schedule/server_admin_load_service.h"
#include "shop/offers/segment_service.h"
#include "shop/packs/shop_service.h"
#include "viewsheet/feature_views.h"

namespace {

// Runs the game for a tenth of a second.
void StepFrames(engine::Game& game) {
    for (int i = 0; i < 6; ++i) game.Step(1.0 / 60);
}

void MoveClockToSale(PackType type) {
    engine::Game& game = engine::Game::Current();
    auto& schedule = Singleton::Of<ServerAdminLoadService>();
    schedule.OnOnlineLoadData(true).Forget();
    StepFrames(game);
    const BundleTime& sale = *schedule.BundleTimes().Find(type);
    auto& clock = static_cast<engine::SimulatedDevice&>(game.GetDevice()).clock;
    DateTime day = sale.StartTime + Duration::FromDays(1);
    while (day < clock) day = day + Duration::FromSeconds(sale.Interval);
    clock = day;
    TimeService::CheckUpdateSyncTimeServer();
    StepFrames(game);
    PlayerService::Of<ShopService>().InitPacks();
}

struct HolidaySale : ViewArguments {
    HolidaySale(const std::string& view, PackType type)
        : ViewArguments("activity_" + view + "_suggest", [type] {
              MoveClockToSale(type);
              return Args{};
          }) {}
};
const HolidaySale holidaySales[] = {
    {"valentine", PackType::valentine},
    {"women_day", PackType::woman_day},
    {"easter", PackType::easter},
    {"may_day", PackType::may_day},
    {"children_day", PackType::children_day},
    {"honey_moon", PackType::honey_moon},
    {"mid_autumn", PackType::mid_autumn},
    {"halloween", PackType::halloween},
    {"black_friday", PackType::black_friday},
    {"christmas", PackType::christmas},
};

const ViewArguments combos("activity_segment_suggest", [] {
    engine::Game& game = engine::Game::Current();
    const engine::Value document = engine::Value::Map{{"recommend_package", "combo_house, combo_comfort, combo_choice, combo_clear_way"}};
    outside::Outside::Get()
        .cloud->Write(SegmentService::SEGMENT_COLLECTION_NAME, PlayerSaveLoadService::CurrentPlayerId(), document, game.Forever())
        .Forget();
    PlayerService::Of<SegmentService>().ReloadData().Forget();
    StepFrames(game);
    return Args{false};
});

}  // namespace
