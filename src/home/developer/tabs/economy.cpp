#include "economy/money_service.h"
#include "economy/player_stats_service.h"
#include "home/developer/cheat_tabs.h"

using In = const CheatInputs&;

std::vector<CheatTab> EconomyTabs() {
    return {
        {"CheatMoney", {CheatTab::Choice<MoneyType>("dropDown"), CheatTab::Choice<UnitType>("unitTypeDropDown"), {"idInput"}},
            {{"addMoneyBtn", "Set",
                 [](In in) {
                     const auto amount = in.Whole("idInput", "Value wrong format int");
                     if (amount)
                         PlayerService::Of<MoneyService>().SetMoney(
                             in.Chosen<MoneyType>("dropDown"), BigNumber(in.Chosen<UnitType>("unitTypeDropDown"), std::max(0, *amount)));
                 }},
                {"subMoneyBtn", "Subtract",
                    [](In in) {
                        const auto amount = in.Whole("idInput", "Value wrong format int");
                        if (amount)
                            PlayerService::Of<MoneyService>().SubMoney(in.Chosen<MoneyType>("dropDown"),
                                BigNumber(in.Chosen<UnitType>("unitTypeDropDown"), std::max(0, *amount)), SpendSource::cheat, "");
                    }}}},
        {"CheatStat", {CheatTab::Choice<EnhanceStatType>("dropDown"), {"idInput"}},
            {{"setLevelBtn", "Level",
                [](In in) {
                    if (const auto level = in.Whole("idInput", "Level id wrong format int"))
                        PlayerService::Of<PlayerStatsService>().CheatStatLevel(in.Chosen<EnhanceStatType>("dropDown"), std::max(1, *level));
                }}}},
    };
}
