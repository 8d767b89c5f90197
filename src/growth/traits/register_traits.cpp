#include "growth/traits/register_traits.h"

#include "engine/templates.h"
#include "foundation/load_resource_service.h"
#include "growth/traits/trait_views.h"

static TraitService& Traits() { return PlayerService::Of<TraitService>(); }

void RegisterTraits(engine::Game& game) {
    game.GetTemplates()
        .Register<SheetTraitUI, TraitRowUI, SynergyBuffUIController, ModalTraitInfoUI, ItemViewTraitTypeRowUI, ModalTraitSynergyUI,
            ItemViewSetSynergyUI, ItemViewIconUI>();
    PlayerService::Register<TraitService>(10);
    Singleton::Of<LoadResourceService>().AddTableToPreload<Trait::TraitConfigData>();
    EffectService::SetSource(EffectSource::TRAIT, []() -> const EffectList& { return Traits().GetAllActiveTraitEffects(); });
    EffectService::SetSource(EffectSource::TRAIT_SYNERGY, []() -> const EffectList& { return Traits().GetTraitSynergyEffects(); });
    Singleton::Of<NotificationService>().SetTest(NotificationType::trait, [] { return Traits().GetShowTraitNotificationType(); });
}
