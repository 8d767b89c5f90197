#include "growth/talents/register_talents.h"

#include "engine/templates.h"
#include "foundation/load_resource_service.h"
#include "foundation/questions.h"
#include "foundation/singleton.h"
#include "growth/talents/modal_alchemy_ui.h"
#include "growth/talents/sheet_mastery_ui.h"
#include "uikit/feature_gate.h"

static MasteryService& Heroes() { return PlayerService::Of<MasteryService>(); }
static AlchemyService& Bench() { return PlayerService::Of<AlchemyService>(); }

void RegisterTalents(engine::Game& game) {
    game.GetTemplates()
        .Register<TalentElement, TalentDetail, TalentBoard, PointBoard, SheetMasteryUI, ModalAlchemyUI, ModalAlchemyCompleted,
            ModalNotEnoughOre>();
    PlayerService::Register<AlchemyService>(8);
    PlayerService::Register<MasteryService>(10);
    EffectService::SetSource(EffectSource::ALCHEMY, []() -> const EffectList& { return Bench().GetAllEffects(); });
    EffectService::SetSource(EffectSource::MASTERY, []() -> const EffectList& { return Heroes().Mastery().GetAllActiveEffects(); });
    EffectService::SetSource(EffectSource::ASCENSION, []() -> const EffectList& { return Heroes().Ascension().GetAllActiveEffects(); });
    Asked().totalResearchLevel = [] { return Bench().GetTotalLevel(); };
    Asked().earnMasteryPoints = [](int points) { Heroes().Mastery().Earn(points); };
    Asked().earnAscensionPoints = [](int points) { Heroes().Ascension().Earn(points); };
    auto& dots = Singleton::Of<NotificationService>();
    dots.SetTest(NotificationType::mastery_normal,
        [] { return Dot(FeatureGate::IsOpen(FeatureType::mastery) && Heroes().Mastery().CanLearnAny()); });
    dots.SetTest(NotificationType::mastery_ascension, [] { return Dot(Heroes().Ascension().CanLearnAny()); });
    dots.SetTest(NotificationType::expedition_alchemy, [] { return Dot(Bench().CanShowNotification()); });
    Singleton::Of<LoadResourceService>().AddPreload<MasteryConfigData>();
    Singleton::Of<LoadResourceService>().AddPreload<ResearchConfigData>();
}
