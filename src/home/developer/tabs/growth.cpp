#include "growth/talents/alchemy_service.h"
#include "growth/talents/mastery_service.h"
#include "growth/traits/trait_service.h"
#include "growth/zodiac/zodiac_service.h"
#include "home/developer/cheat_tabs.h"

using In = const CheatInputs&;

std::vector<CheatTab> GrowthTabs() {
    return {
        {"CheatZodiac", {{"inputId"}, {"inputValue"}},
            {{"addStarBtn", "Star",
                 [](In in) {
                     const auto id = in.GetInteger("inputId", "Wrong id"), count = in.GetInteger("inputValue", "Wrong id");
                     if (id && count && *count > 0 && PlayerService::Of<ZodiacService>().ZodiacConfig().GetStarConfigData(*id))
                         CheatTab::Give({{ResourceType::zodiac_star, *id, *count}});
                 }},
                {"addAllStarBtn", "All stars",
                    [](In in) {
                        std::vector<ResourceItem> stars;
                        for (const auto& star : PlayerService::Of<ZodiacService>().ZodiacConfig().stars)
                            stars.emplace_back(ResourceType::zodiac_star, star.id, std::clamp(in.GetIntegerOr1("inputValue"), 1, 1000));
                        CheatTab::Give(stars);
                    }}}},
        {"CheatTrait", {{"inputLevel"}, {"inputProgress"}},
            {{"btnUpdateTraitLevel", "Level",
                 [](In in) { PlayerService::Of<TraitService>().CheatTraitLevel(in.GetIntegerOr1("inputLevel")); }},
                {"btnUpdateTraitProgress", "Progress",
                    [](In in) { PlayerService::Of<TraitService>().CheatTraitProgress(in.GetIntegerOr1("inputProgress")); }}}},
        {"CheatMasterty", {{"_inputField"}},
            {{"_earnBtn", "Earn",
                 [](In in) {
                     if (const auto points = in.GetInteger("_inputField", "Value wrong format int"))
                         PlayerService::Of<MasteryService>().Mastery().Earn(std::max(0, *points));
                 }},
                {"_removeBtn", "Remove",
                    [](In in) {
                        if (const auto points = in.GetInteger("_inputField", "Value wrong format int"))
                            PlayerService::Of<MasteryService>().Mastery().Earn(
                                -std::clamp(*points, 0, PlayerService::Of<MasteryService>().Mastery().Points()));
                    }}}},
        {"CheatResearch", {}, {{"_resetAdBtn", "Reset ads", [](In) { PlayerService::Of<AlchemyService>().RefreshAds(); }}}},
    };
}
