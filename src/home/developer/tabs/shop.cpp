#include "economy/chest_type.h"
#include "economy/gacha_type.h"
#include "foundation/ui/ui_service.h"
#include "home/developer/cheat_tabs.h"
#include "shop/offers/segment_service.h"
#include "shop/passes/pass.h"
#include "shop/summon/gacha_service.h"

using In = const CheatInputs&;

namespace {

CheatTab PassTab(const char* name, FeatureType feature) {
    return {name, {{"inputLevel"}, {"inputExp"}},
        {{"earnLevelBtn", "Level", [=](In in) { Pass::Of(feature).CheatLevel(in.GetIntegerOr1("inputLevel")); }},
            {"earnExpBtn", "Experience", [=](In in) { Pass::Of(feature).AddExp(std::max(0, in.GetIntegerOr1("inputExp"))); }}}};
}

}  // namespace

std::vector<CheatTab> ShopTabs() {
    return {
        {"CheatGacha", {CheatTab::MakeChoiceField<GachaType>("dropDown"), {"inputGachaLevel"}},
            {{"setLevelBtn", "Level",
                 [](In in) {
                     PlayerService::Of<GachaService>().CheatLevelGacha(
                         in.GetChoice<GachaType>("dropDown"), std::clamp(in.GetIntegerOr1("inputGachaLevel"), 1, 10));
                 }},
                {"resetAds", "Reset ads", [](In) { PlayerService::Of<GachaService>().RefreshNumberOfWatchAds(); }}}},
        {"GachaChestCheat", {CheatTab::MakeChoiceField<GachaChestType>("dropDown")},
            {{"openBtn", "Open",
                [](In in) {
                    CheatTab::Give({{ResourceType::gacha_chest, static_cast<int32_t>(in.GetChoice<GachaChestType>("dropDown")), 1}});
                }}}},
        PassTab("CheatBattlePass", FeatureType::battle_pass),
        PassTab("CheatFlameBornPass", FeatureType::flame_born_pass),
        {"CheatSegment", {{"idInput"}},
            {{"setGroupBtn", "Load",
                [](In in) {
                    const auto load = [](std::string player) -> Task<> {
                        co_await PlayerService::Of<SegmentService>().LoadPlayerSegment(player);
                        UIService::ShowToastNotification("Load Segment data success");
                    };
                    load(in.Text("idInput")).Forget();
                }}}},
    };
}
