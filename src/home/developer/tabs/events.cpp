#include "events/giant/event_angry_giant_service.h"
#include "home/developer/cheat_tabs.h"

using In = const CheatInputs&;

std::vector<CheatTab> EventsTabs() {
    return {
        {"CheatEventAngryGiant", {{"levelInput"}, {"rankInput"}, {"trophyInput"}},
            {{"setEventAngryGiantBtn", "Rank and level",
                 [](In in) {
                     const auto level = in.GetInteger("levelInput", "Wrong level");
                     const auto rank = level ? in.GetInteger("rankInput", "Wrong rank") : std::nullopt;
                     if (rank)
                         PlayerService::Of<EventAngryGiantService>().CheatSetRankAndLevel(
                             static_cast<EventAngryGiantService::Rank>(*rank), *level);
                 }},
                {"setEventTrophyBtn", "Trophies",
                    [](In in) {
                        if (const auto trophy = in.GetInteger("trophyInput", "Wrong trophy"))
                            PlayerService::Of<EventAngryGiantService>().CheatSetTrophy(*trophy);
                    }},
                {"reRollBotTrophyBtn", "New rivals", [](In) { PlayerService::Of<EventAngryGiantService>().CheatReRollBotTrophy(); }}}},
    };
}
