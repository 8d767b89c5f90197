// Sets up the map of lands for pictures: some lands with a hero, some without one, and some still closed.
#include "economy/money_service.h"
#include "engine/templates.h"
#include "heroes/hero_service.h"
#include "sidemodes/land/world_land_service.h"
#include "viewsheet/feature_views.h"

namespace {

const SampleProgress lands([] {
    auto& lands = PlayerService::Of<WorldLandService>();
    PlayerService::Of<MoneyService>().AddMoney(MoneyType::soul, BigNumber(UnitType::B, 2));
    for (const int id : {2, 3, 4, 5}) {
        lands.OnUnlockLand(id);
        for (int level = 0; level < 4 * id; ++level) lands.OnEnhanceLand(id);
    }
    lands.OnReceiveWorldExp(250'000);
    lands.OnBindingHeroToLand(HeroConstant::HERO_DEFAULT, 1);
    lands.OnBindingHeroToLand(102, 2);
    lands.OnBindingHeroToLand(103, 4);
});

// Builds the map, which belongs to the world and not to the view, and hides all else in the world.
Args ShowMap() {
    engine::Object& world = engine::Game::Current().World();
    for (engine::Object* other : world.Children()) other->SetActive(false);
    engine::Game::Current().GetTemplates().Make("gameplay_mode_world_land", &world);
    return {};
}

const ViewArguments map("screen_world_land", ShowMap);
const ViewArguments land("modal_land_detail", [] { return Args{1}; });
const ViewArguments heroes("modal_land_hero_binding", [] { return Args{4}; });
const ViewArguments claim("modal_world_reward_receive", [] {
    return Args{WorldLandRewardMessage{{MoneyType::soul, BigNumber(UnitType::A, 21.6f)}, 2160}};
});

}  // namespace
