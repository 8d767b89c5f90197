#include "economy/money_service.h"
#include "growth/talents/alchemy_service.h"
#include "growth/talents/mastery_service.h"
#include "viewsheet/feature_views.h"

namespace {

// Learns so many levels, each of the node that GetFirstNodeToLearn names.
void Learn(TalentTree& tree, int levels) {
    while (levels-- > 0 && tree.Learn(tree.GetFirstNodeToLearn()).IsSuccess()) {}
}

const SampleProgress talents([] {
    auto& heroes = PlayerService::Of<MasteryService>();
    heroes.Mastery().Earn(260);
    Learn(heroes.Mastery(), 174);
    heroes.Ascension().Earn(37);
    Learn(heroes.Ascension(), 27);
    auto& money = PlayerService::Of<MoneyService>();
    auto& bench = PlayerService::Of<AlchemyService>();
    money.SetMoney(MoneyType::ore, BigNumber(UnitType::normal, 9000));
    money.SetMoney(MoneyType::gem, BigNumber(UnitType::normal, 90'000));
    for (int level = 0; level < 33; ++level) Learn(bench, 1), bench.ReduceTimeByGem();
    bench.TakeUnannouncedResearchId();
});

const ViewArguments modalAlchemy("modal_alchemy", [] { return Learn(PlayerService::Of<AlchemyService>(), 1), Args(); });

const ViewArguments researchCompleted("modal_alchemy_completed", [] { return Args{11}; });

}  // namespace
