#include "heroes/register.h"

#include "economy/effect_service.h"
#include "economy/resource_service.h"
#include "foundation/load_resource_service.h"
#include "foundation/singleton.h"
#include "heroes/hero_service.h"

void RegisterHeroes(engine::Game&) {
    PlayerService::Register<HeroService>(1);
    PlayerSaveLoadService::Slot<PlayerHeroCollection>("player_heroes");
    Singleton::Of<LoadResourceService>().AddPreload<Player::HeroConfigData>();
    ResourceService::SetOwner(ResourceType::hero, [](const ResourceItem& item) { PlayerService::Of<HeroService>().OnEarnNewHero(item.ResourceId); });
    EffectService::SetSource(EffectSource::HERO, [] { return PlayerService::Of<HeroService>().GetAllActiveHeroOwnedEffects(); });
}
