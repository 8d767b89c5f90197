#include "growth/relics/artifact_views.h"
#include "growth/relics/relic_views.h"
#include "growth/traits/trait_service.h"
#include "growth/traits/trait_views.h"
#include "lessons/lesson_kinds.h"

void AddGrowthKinds(LessonKinds& kinds) {
    using T = TutorialType;
    using M = MessageId;
    kinds[T::relic_find] = {.reached = [](int) -> std::optional<int> { return !PlayerService::Of<RelicService>().GetAllOwnedId().empty(); }, .goals = {{M::relic_unlock_new}},
                            .point = [](TutorialUpdater& goal, int) { auto* page = Seen<SheetRelicUI>(); return page && !goal.IsComplete() && (page->ShowTutorialHand(), true); },
                            .hide = [](int) { if (auto* page = Seen<SheetRelicUI>()) page->HideTutorialHand(); }};
    kinds[T::trait_change] = {.reached = [](int) -> std::optional<int> { return PlayerService::Of<TraitService>().IsHaveTrait(); }, .goals = {{M::trait_buff_change}},
                              .point = [](TutorialUpdater& goal, int) { auto* page = Seen<SheetTraitUI>(); return page && !goal.IsComplete() && (page->ShowTutorialHandChangeTrait(), true); },
                              .hide = [](int) { if (auto* page = Seen<SheetTraitUI>()) page->HideTutorialHand(); }};
    kinds[T::booster] = {.goals = {{M::booster_receive}}};
}
