// Three combos at once, and a shop in which a season is on.
#include "outside/outside.h"
#include "shop/offers/segment_service.h"
#include "viewsheet/feature_views.h"

namespace {

const ShownWith combos("activity_segment_suggest", [] {
    engine::Game& game = engine::Game::Current();
    const engine::Value document = engine::Value::Map{{"recommend_package", "combo_house, combo_comfort, combo_choice, combo_clear_way"}};
    outside::Outside::Get()
        .cloud->Write(SegmentService::SEGMENT_COLLECTION_NAME, PlayerSaveLoadService::CurrentPlayerId(), document, game.Forever())
        .Forget();
    PlayerService::Of<SegmentService>().ReloadData().Forget();
    for (int i = 0; i < 5; ++i) game.Step(1.0 / 60);
    return Args{false};
});

}  // namespace
