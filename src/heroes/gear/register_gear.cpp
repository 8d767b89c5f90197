#include "heroes/gear/register_gear.h"

#include "economy/item_random_service.h"
#include "economy/known_ids.h"
#include "economy/resource_service.h"
#include "engine/templates.h"
#include "foundation/load_resource_service.h"
#include "foundation/load_sprite_service.h"
#include "foundation/questions.h"
#include "foundation/singleton.h"
#include "heroes/gear/gear_views.h"
#include "heroes/linking/item_linking_service.h"
#include "uikit/notification_service.h"

template <GearType Type>
static void RegisterKind(ResourceType kind, NotificationType redDot) {
    Singleton::Of<NotificationService>().SetTest(redDot, [] { return Dot(PlayerService::Of<GearService>().CanShowNoti(Type)); });
    ResourceService::SetOwner(kind, [](const ResourceItem& item) {
        PlayerService::Of<GearService>().OnEarn(Type, item.ResourceId, item.ResourceBigNumber.GetValueInInteger());
    });
    KnownIds::Set(kind, [](int id) { return PlayerService::Of<GearService>().Ladder(Type).IsKnown(id); });
    RarityService::Register(
        kind, +[](int id) { return Gear::GearConfigData::Load().GetRarity(Type, id); });
    Singleton::Of<ItemRandomService>().SetRarityData(kind, [] { return Gear::GearConfigData::Load().GetRarityData(Type); });
}

static std::optional<WornPiece> GetWornPiece(GearType type) {
    auto& gear = PlayerService::Of<GearService>();
    const int id = gear.GetEquipped(type);
    if (id == GearConstant::EQUIP_NONE) return {};
    return WornPiece{id, gear.Ladder(type).GetLevel(id), gear.Ladder(type).GetRarity(id)};
}

void RegisterGear(engine::Game& game) {
    game.GetTemplates().Register<ModalGearDetailUI, ModalGearUI>();
    Singleton::Of<LoadResourceService>().AddTableToPreload<Gear::GearConfigData>();
    PlayerService::Register<GearService>(2);
    PlayerSaveLoadService::Slot<PlayerGearCollection>("player_gears");
    RegisterKind<GearType::weapon>(ResourceType::gear_weapon, NotificationType::weapon);
    RegisterKind<GearType::armor>(ResourceType::gear_armor, NotificationType::armor);
    ItemLinkingService::RegisterItems(ItemLinkingType::gear_weapon,
        []() -> const CollectibleLadder& { return PlayerService::Of<GearService>().Ladder(GearType::weapon); });
    Asked().wornWeapon = [] { return GetWornPiece(GearType::weapon); };
    Asked().wornArmor = [] { return GetWornPiece(GearType::armor); };
    EffectService::SetSource(
        EffectSource::WEAPON, []() -> const EffectList& { return PlayerService::Of<GearService>().GetTotalEffects(); });
}
