#include "heroes/linking/register_linking.h"

#include "engine/templates.h"
#include "foundation/load_resource_service.h"
#include "foundation/singleton.h"
#include "heroes/linking/linking_views.h"
#include "uikit/notification_service.h"

void RegisterLinking(engine::Game& game) {
    game.GetTemplates().Register<ModalLinkingUI, SheetLinkingUI, LinkingRowItemViewUI, LinkingItemViewUI>();
    Singleton::Of<LoadResourceService>().AddPreload<ItemLinking::ItemLinkingConfigData>();
    PlayerService::Register<ItemLinkingService>(3);
    PlayerSaveLoadService::Slot<PlayerItemLinkingCollection>("player_item_linking");
    constexpr std::pair<NotificationType, ItemLinkingType> kinds[] = {{NotificationType::item_linking_weapon, ItemLinkingType::gear_weapon},
                                                                      {NotificationType::item_linking_skill, ItemLinkingType::skill}, {NotificationType::item_linking_pet, ItemLinkingType::pet}};
    for (const auto& [place, kind] : kinds) Singleton::Of<NotificationService>().SetTest(place, [kind = kind] { return Dot(PlayerService::Of<ItemLinkingService>().CanEnhanceAll(kind)); });
    EffectService::SetSource(EffectSource::COLLECTION, []() -> const EffectList& { return PlayerService::Of<ItemLinkingService>().GetAllActiveEffect(); });
}
