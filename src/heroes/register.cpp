#include "heroes/register.h"

#include "economy/effect_service.h"
#include "economy/known_ids.h"
#include "economy/resource_service.h"
#include "engine/templates.h"
#include "foundation/load_resource_service.h"
#include "foundation/questions.h"
#include "foundation/singleton.h"
#include "heroes/collectible/modal_fuse_enhance.h"
#include "heroes/collectible/socket_picker.h"
#include "heroes/gear/register_gear.h"
#include "heroes/hero_previews.h"
#include "heroes/hero_service.h"
#include "heroes/linking/register_linking.h"
#include "heroes/pets/register_pets.h"
#include "heroes/roster/hero_modals.h"
#include "heroes/roster/sheet_hero_change_ui.h"
#include "heroes/roster/sheet_hero_ui.h"
#include "heroes/skills/register_skills.h"
#include "playerdata/lasting_purchases.h"
#include "uikit/notification_service.h"

void RegisterHeroes(engine::Game& game) {
    game.GetTemplates()
        .Register<CollectibleCard, CopiesCard, SeatUI, SocketUI, SocketBoard, SocketPicker, Trembling, UIFuseEnhanceItem, ModalFuseEnhance,
            TallEnough, ScrollHint, SheetHeroUI, SheetHeroInforUI, HeroEquipmentItemDetail, HeroStatElement, ModalStatDetail,
            HeroStatItemDetail, SheetHeroChangeUI, HeroChangeHeroItem, HeroDetailUI, HeroEffectItem, HeroSkillItemUI, HeroOwnedEffectInfo,
            ModalAscension, ModalNotEnoughElderStone, ModalNotEnoughExpShard, ModalSwapHero, ModalPreviewHero, ActivityPreviewHero,
            ModalPreviewHeroBattlePass, ModalPreviewHeroFlameBornPass>();
    PlayerService::Register<HeroService>(1);
    PlayerSaveLoadService::Slot<PlayerHeroCollection>("player_heroes");
    KeepLastingPurchase<PlayerHeroCollection>("player_heroes", [](PlayerHeroCollection& chosen, PlayerHeroCollection& other) {
        const std::vector<int32_t> heroes = AddMissing(chosen.HeroesBought, other.HeroesBought);
        for (const int hero : heroes) chosen.OnEarnNewHero(hero);
        return !heroes.empty();
    });
    Singleton::Of<LoadResourceService>().AddTableToPreload<Player::HeroConfigData>();
    Asked().heroLevelsInSave = [](bool isLocal) {
        const auto heroes = PlayerSaveLoadService::Slot<PlayerHeroCollection>("player_heroes").SnapshotFrom(isLocal);
        return heroes ? heroes->GetTotalHeroLevel() : 1;
    };
    Asked().isHeroOwned = [](int heroId) { return PlayerService::Of<HeroService>().IsHeroOwned(heroId); };
    ResourceService::SetOwner(
        ResourceType::hero, [](const ResourceItem& item) { PlayerService::Of<HeroService>().OnEarnNewHero(item.ResourceId); });
    KnownIds::Set(
        ResourceType::hero, [](int id) { return PlayerService::Of<HeroService>().HeroConfigData().heroDetailConfigMap.Contains(id); });
    RegisterGear(game);
    RegisterPets(game);
    RegisterSkills(game);
    RegisterLinking(game);
    Singleton::Of<NotificationService>().SetTest(
        NotificationType::hero_change, [] { return Dot(PlayerService::Of<HeroService>().GetNoti()); });
    EffectService::SetSource(EffectSource::HERO, [] { return PlayerService::Of<HeroService>().GetAllActiveHeroOwnedEffects(); });
}
