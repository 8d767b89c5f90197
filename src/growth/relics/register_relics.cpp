#include "growth/relics/register_relics.h"

#include "foundation/load_resource_service.h"
#include "foundation/questions.h"
#include "growth/relics/artifact_views.h"
#include "growth/relics/relic_views.h"

static RelicService& Relics() { return PlayerService::Of<RelicService>(); }
static ArtifactService& Artifacts() { return PlayerService::Of<ArtifactService>(); }

void RegisterRelics(engine::Game& game) {
    game.GetTemplates()
        .Register<CurioPicture, CurioItemUI, CurioCollectionItemUI, CurioCollectionUI, ModalCurioDescriptionDetail, RelicEquippedUI,
            SheetRelicUI, ModalRelicDetail, ModalRelicNewUnlock, ModalRelicCollectionUI, ArtifactEquippedUI, ModalArtifactMain,
            ModalArtifactDetail, ModalArtifactCollectionUI>();
    auto& resources = Singleton::Of<LoadResourceService>();
    resources.AddTableToPreload<Relic::RelicConfigData>();
    resources.AddTableToPreload<Artifact::ArtifactConfigData>();
    PlayerService::Register<RelicService>(11);
    PlayerService::Register<ArtifactService>(14);
    EffectService::SetSource(EffectSource::RELIC, []() -> const EffectList& { return Relics().GetTotalEffects(); });
    EffectService::SetSource(EffectSource::ARTIFACT, []() -> const EffectList& { return Artifacts().GetTotalEffects(); });
    Asked().relicsDiscovered = [] { return Relics().GetDiscoveredText(); };
    Asked().isAnyArtifactUnlocked = [] { return Artifacts().IsAnyArtifactUnlocked(); };
    auto& dots = Singleton::Of<NotificationService>();
    dots.SetTest(NotificationType::relic, [] { return Relics().GetShowNotificationType(); });
    dots.SetTest(NotificationType::artifact_can_equip, [] { return Dot(Artifacts().IsHaveArtifactCanEquip()); });
}
