#include "growth/traits/trait_service.h"
#include "economy/money_service.h"
#include "viewsheet/feature_views.h"

namespace {

const SampleProgress traits([] {
    auto& traits = PlayerService::Of<TraitService>();
    for (const MoneyType money : {MoneyType::trait_key, MoneyType::trait_orb}) PlayerService::Of<MoneyService>().AddMoney(money, 300);
    traits.CheatTraitLevel(5);
    traits.TryRollNewTraits();
    traits.UpdateTraits();
    traits.ChangeLockTraitStatus(2);
});

}  // namespace
