#include "economy/money_service.h"
#include "heroes/hero_service.h"
#include "heroes/roster/hero_modals.h"
#include "viewsheet/feature_views.h"

namespace {

const SampleProgress heroes([] {
    auto& heroes = PlayerService::Of<HeroService>();
    for (const int id : {102, 103, 104, 106, 108, 111}) heroes.OnEarnNewHero(id);
    for (const auto& [id, level] : {std::pair{101, 100}, {104, 62}, {111, 137}}) heroes.CheatLevelHero(id, level);
    heroes.ReloadHeroOwnedEffects();
    auto& money = PlayerService::Of<MoneyService>();
    money.SetMoney(MoneyType::exp_shard, BigNumber(UnitType::normal, 100'000));
    money.SetMoney(MoneyType::elder_stone, BigNumber(UnitType::normal, 345));
    while (heroes.OnEnhanceHero(101).IsSuccess()) {}  // raises the hero until he has to ascend
});

const ViewArguments ascension("modal_ascension", [] { return Args{101}; });
const ViewArguments swap("modal_swap_hero", [] { return Args{ModalSwapHeroData{.poolHeroes = {101, 102, 103, 104, 105, 106, 107}}}; });
const ViewArguments preview("modal_preview_hero", [] { return Args{104}; });
const ViewArguments previewBattlePass("modal_preview_hero_battle_pass", [] { return Args{106}; });
const ViewArguments previewFlameBornPass("modal_preview_hero_flame_born_pass", [] { return Args{111}; });

}  // namespace
