// Sample texts and rewards for pictures of the views that all features use.
#include "foundation/localize_service.h"
#include "uikit/feature_type.h"
#include "uikit/modal_select_customize_reward.h"
#include "uikit/popups.h"
#include "viewsheet/feature_views.h"

std::vector<ResourceItem> SampleRewards(int count) {
    std::vector<ResourceItem> rewards{
        {MoneyType::gold, BigNumber(UnitType::C, 12.5f)}, {MoneyType::gem, BigNumber(UnitType::normal, 1500)}};
    if (count < 2) rewards.pop_back();
    for (int i = 0; i < count - 2; ++i) {
        constexpr ResourceType kinds[] = {
            ResourceType::gear_weapon, ResourceType::gear_armor, ResourceType::skill, ResourceType::hero, ResourceType::gacha_chest};
        rewards.emplace_back(kinds[i % 5], i % 5 < 2 ? 1 + i * 3 % 21 : i % 5 == 4 ? 1 : 101 + i / 5, 1 + i * i);
    }
    return rewards;
}

namespace {

const ViewArguments confirm("modal_pop_up_confirm", [] {
    return Args{ModalConfirmData{
        Localized("notice"), "Fold all five blades into one better blade?", {}, {}, Localized("confirm"), Localized("no")}};
});
const ViewArguments warning("modal_pop_up_warning", [] {
    return Args{
        ModalConfirmData{Localized("warning"), Localized("are_you_sure_to_quit"), {}, {}, Localized("confirm"), Localized("cancel")}};
});
const ViewArguments sweep("modal_sweep_confirm", [] {
    return Args{SweepConfirmData{Localized("sweep"), "Run through the gold dungeon without a fight.", Localized("sweep"),
        {ResourceType::money, static_cast<int>(MoneyType::dungeon_gold_key), 3}, 2, {}}};
});
const ViewArguments unlocked("modal_on_unlock_feature", [] { return Args{FeatureType::pet}; });
const ViewArguments choice("modal_select_customize_reward", [] { return Args{SelectRewardData{SampleRewards(14), {}}}; });
const ViewArguments roulette("modal_show_rewards_roulette", [] { return Args{SampleRewards(2)[1]}; });

}  // namespace
