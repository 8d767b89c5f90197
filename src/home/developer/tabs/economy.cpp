#include "economy/money_service.h"
#include "economy/player_stats_service.h"
#include "home/developer/cheat_tabs.h"

using In = const CheatInputs&;

std::vector<CheatTab> EconomyTabs() {
    return {
        {"CheatMoney",
            {CheatTab::MakeChoiceField<MoneyType>("dropDown"), CheatTab::MakeChoiceField<UnitType>("unitTypeDropDown"), {"idInput"}},
            {{"addMoneyBtn", "Set",
                 [](In in) {
                     const auto amount = in.GetInteger("idInput", "Value wrong format int");
                     if (amount)
                         PlayerService::Of<MoneyService>().SetMoney(in.GetChoice<MoneyType>("dropDown"),
                             BigNumber(in.GetChoice<UnitType>("unitTypeDropDown"), std::max(0, *amount)));
                 }},
                {"subMoneyBtn", "Subtract",
                    [](In in) {
                        const auto amount = in.GetInteger("idInput", "Value wrong format int");
                        if (amount)
                            PlayerService::Of<MoneyService>().SubMoney(in.GetChoice<MoneyType>("dropDown"),
                                BigNumber(in.GetChoice<UnitType>("unitTypeDropDown"), std::max(0, *amount)), SpendSource::cheat, "");
                    }}}},
        {"CheatStat", {CheatTab::MakeChoiceField<EnhanceStatType>("dropDown"), {"idInput"}},
            {{"setLevelBtn", "Level",
                [](In in) {
                    if (const auto level = in.GetInteger("idInput", "Level id wrong format int"))
                        PlayerService::Of<PlayerStatsService>().CheatStatLevel(
                            in.GetChoice<EnhanceStatType>("dropDown"), std::max(1, *level));
                }}}},
    };
}
