#include "heroes/linking/register_linking.h"

#include "engine/templates.h"
#include "foundation/load_resource_service.h"
#include "foundation/singleton.h"
#include "heroes/linking/linking_views.h"
#include "uikit/notification_service.h"

void RegisterLinking(engine::Game& game) {
    game.GetTemplates().Register<ModalLinkingUI, SheetLinkingUI, LinkingRowItemViewUI, LinkingItemViewUI>();
    Singleton::Of<LoadResourceService>().AddTableToPreload<ItemLinking::ItemLinkingConfigData>();
    PlayerService::Register<ItemLinkingService>(3);
    PlayerSaveLoadService::Slot<PlayerItemLinkingCollection>("player_item_linking");
    for (const ItemLinkingType type : ITEM_LINKING_TYPES)
        Singleton::Of<NotificationService>().SetTest(
            ItemLinkingService::RedDotOf(type), [type] { return Dot(PlayerService::Of<ItemLinkingService>().CanEnhanceAll(type)); });
    EffectService::SetSource(
        EffectSource::COLLECTION, []() -> const EffectList& { return PlayerService::Of<ItemLinkingService>().GetAllActiveEffect(); });
}
