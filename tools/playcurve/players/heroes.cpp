// The cast: every shard goes to the hero on the stage.
#include "heroes/hero_service.h"
#include "playcurve/feature_player.h"

namespace {

class HeroesPlayer : public FeaturePlayer {
    void Spend() override {
        HeroService& heroes = PlayerService::Of<HeroService>();
        const int hero = heroes.GetHeroUsing();
        while (heroes.OnEnhanceHero(hero).IsSuccess() || heroes.OnEnhanceHeroByElderStone(hero).IsSuccess()) {}
    }
    std::string Tell() override { return fmt::format("hero levels {}", PlayerService::Of<HeroService>().GetTotalHeroLevel()); }
};
const TakesPart<HeroesPlayer> heroes;

}  // namespace
