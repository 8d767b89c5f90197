#include "heroes/register.h"

#include "economy/effect_service.h"
#include "economy/resource_service.h"
#include "engine/templates.h"
#include "foundation/load_resource_service.h"
#include "foundation/singleton.h"
#include "heroes/collectible/modal_fuse_enhance.h"
#include "heroes/collectible/socket_picker.h"
#include "heroes/hero_service.h"
#include "heroes/roster/hero_modals.h"
#include "heroes/roster/sheet_hero_change_ui.h"
#include "heroes/roster/sheet_hero_ui.h"
#include "home/preview/hero_previews.h"
#include "home/preview/puppet_scene.h"

void RegisterHeroes(engine::Game& game) {
    game.GetTemplates().Register<CollectibleCard, CopiesCard, SeatUI, SocketUI, SocketBoard, SocketPicker, Trembling, UIFuseEnhanceItem, ModalFuseEnhance,
                                 TallEnough, ScrollHint,
                                 SheetHeroUI, SheetHeroInforUI, HeroEquipmentItemDetail, HeroStatElement, ModalStatDetail, HeroStatItemDetail,
                                 SheetHeroChangeUI, HeroChangeHeroItem, HeroDetailUI, HeroEffectItem, HeroSkillItemUI, HeroOwnedEffectInfo,
                                 ModalAscension, ModalNotEnoughElderStone, ModalNotEnoughExpShard, ModalSwapHero,
                                 ModalPreviewHero, ModalPreviewHeroBattlePass, ModalPreviewHeroFlameBornPass, PuppetScene, SceneCue>();
    PlayerService::Register<HeroService>(1);
    PlayerSaveLoadService::Slot<PlayerHeroCollection>("player_heroes");
    Singleton::Of<LoadResourceService>().AddPreload<Player::HeroConfigData>();
    ResourceService::SetOwner(ResourceType::hero, [](const ResourceItem& item) { PlayerService::Of<HeroService>().OnEarnNewHero(item.ResourceId); });
    EffectService::SetSource(EffectSource::HERO, [] { return PlayerService::Of<HeroService>().GetAllActiveHeroOwnedEffects(); });
}
