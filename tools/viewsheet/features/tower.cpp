// Sets up the fly tower for pictures: floor 37 is half cleared, and the player has tools left.
#include "economy/money_service.h"
#include "sidemodes/tower/mini_game_service.h"
#include "viewsheet/feature_views.h"

namespace {

const SampleProgress tower([] {
    auto& service = PlayerService::Of<MiniGameService>();
    auto& money = PlayerService::Of<MoneyService>();
    std::vector<Array2DIndex> cleared;
    for (const MoneyType tool : MiniGameService::TOOLS) money.AddMoney(tool, 2000);
    service.SetShowTutorial();
    while (service.GetFloor() < 37) {
        for (int32_t row = 0; row < MiniGameConstant::ROW; ++row) service.Clear(MoneyType::mini_game_magic_wand, {row, 3}, cleared);
        service.ClaimChestReward();
        service.UnlockNewRoom();
    }
    service.ClaimProgressRewards(20);
    service.Clear(MoneyType::mini_game_light_sphere, {1, 1}, cleared);
    service.Clear(MoneyType::mini_game_magic_wand, {4, 4}, cleared);
    for (const MoneyType tool : MiniGameService::TOOLS)
        money.SetMoney(tool, BigNumber(UnitType::normal, tool == MoneyType::mini_game_torch ? 17 : 3));
});

// Returns `others` rewards of many kinds, followed by two of each tool of the tower.
std::vector<ResourceItem> SampleToolRewards(int others) {
    std::vector<ResourceItem> rewards = SampleRewards(others);
    for (const MoneyType tool : MiniGameService::TOOLS) rewards.emplace_back(tool, BigNumber(UnitType::normal, 2));
    return rewards;
}

const ViewArguments floorDone("modal_mini_game_clear_floor", [] { return Args{AutoRewardData{.rewards = SampleToolRewards(4)}}; });
const ViewArguments floorsClimbed("modal_mini_game_auto_rewards",
    [] { return Args{AutoRewardData{.oldFloor = 37, .currentFloor = 41, .rewards = SampleToolRewards(12)}}; });
const ViewArguments found("modal_mini_game_reward", [] { return Args{SampleRewards(4)}; });

}  // namespace
