#include "growth/talents/register_talents.h"

#include "engine/templates.h"
#include "foundation/load_resource_service.h"
#include "foundation/questions.h"
#include "foundation/singleton.h"
#include "growth/talents/modal_alchemy_ui.h"
#include "growth/talents/sheet_mastery_ui.h"
#include "uikit/feature_gate.h"

static MasteryService& HeroMastery() { return PlayerService::Of<MasteryService>(); }
static AlchemyService& Alchemy() { return PlayerService::Of<AlchemyService>(); }

void RegisterTalents(engine::Game& game) {
    game.GetTemplates()
        .Register<TalentElement, TalentDetail, TalentBoard, PointBoard, SheetMasteryUI, ModalAlchemyUI, ModalAlchemyCompleted,
            ModalNotEnoughOre>();
    PlayerService::Register<AlchemyService>(8);
    PlayerService::Register<MasteryService>(10);
    EffectService::SetSource(EffectSource::ALCHEMY, []() -> const EffectList& { return Alchemy().GetAllEffects(); });
    EffectService::SetSource(EffectSource::MASTERY, []() -> const EffectList& { return HeroMastery().Mastery().GetAllActiveEffects(); });
    EffectService::SetSource(
        EffectSource::ASCENSION, []() -> const EffectList& { return HeroMastery().Ascension().GetAllActiveEffects(); });
    Asked().totalResearchLevel = [] { return Alchemy().GetTotalLevel(); };
    Asked().earnMasteryPoints = [](int points) { HeroMastery().Mastery().Earn(points); };
    Asked().earnAscensionPoints = [](int points) { HeroMastery().Ascension().Earn(points); };
    auto& dots = Singleton::Of<NotificationService>();
    dots.SetTest(NotificationType::mastery_normal,
        [] { return Dot(FeatureGate::IsOpen(FeatureType::mastery) && HeroMastery().Mastery().CanLearnAny()); });
    dots.SetTest(NotificationType::mastery_ascension, [] { return Dot(HeroMastery().Ascension().CanLearnAny()); });
    dots.SetTest(NotificationType::expedition_alchemy, [] { return Dot(Alchemy().CanShowNotification()); });
    Singleton::Of<LoadResourceService>().AddTableToPreload<MasteryConfigData>();
    Singleton::Of<LoadResourceService>().AddTableToPreload<ResearchConfigData>();
}
