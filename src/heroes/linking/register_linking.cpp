#include "heroes/linking/register_linking.h"

#include "engine/templates.h"
#include "foundation/load_resource_service.h"
#include "foundation/singleton.h"
#include "heroes/linking/linking_views.h"

void RegisterLinking(engine::Game& game) {
    game.GetTemplates().Register<ModalLinkingUI, SheetLinkingUI, LinkingRowItemViewUI, LinkingItemViewUI>();
    Singleton::Of<LoadResourceService>().AddPreload<ItemLinking::ItemLinkingConfigData>();
    PlayerService::Register<ItemLinkingService>(3);
    PlayerSaveLoadService::Slot<PlayerItemLinkingCollection>("player_item_linking");
    EffectService::SetSource(EffectSource::COLLECTION, []() -> const EffectList& { return PlayerService::Of<ItemLinkingService>().GetAllActiveEffect(); });
}
