// Plays the tower, a minigame: spends all torches and other tools when the player opens the game, opens what is found and climbs as far as they last.
#include "economy/money_service.h"
#include "playcurve/feature_player.h"
#include "sidemodes/tower/mini_game_service.h"
#include "uikit/feature_gate.h"

namespace {

class TowerPlayer : public FeaturePlayer {
    static MiniGameService& Tower() { return PlayerService::Of<MiniGameService>(); }

    engine::Task<> ClaimAndPlay() override {
        if (!FeatureGate::IsOpen(FeatureType::mini_game)) co_return;
        Tower().CheckRegenKey();
        std::vector<Array2DIndex> cleared;
        for (bool isClearing = true; isClearing;) {
            Tower().ClaimAllRewardsOpened();
            if (!Tower().ClaimChestReward().empty()) Tower().UnlockNewRoom();
            co_await engine::Delay(engine::Scaled{1}, engine::Game::Current().Forever());  // the player taps once a second
            const MoneyType tool = BestTool();
            isClearing = Tower().Clear(tool, Next(tool), cleared).IsSuccess();
            _taps += isClearing;
        }
        Tower().ClaimProgressRewards(Tower().GetMileStone().first.Floor);
    }

    static MoneyType BestTool() {
        for (const MoneyType tool : {MoneyType::mini_game_magic_wand, MoneyType::mini_game_light_sphere})
            if (Tower().IsEnoughMoney(tool)) return tool;
        return MoneyType::mini_game_torch;
    }
    // Chooses the patch to tap next: one that hides the rest of a chest that can be seen in part, else any. A tool that clears several patches
    // goes where most are still closed.
    static Array2DIndex Next(MoneyType tool) {
        std::vector<Array2DIndex> closed;
        const auto& chest = Tower().GetIndexesOwnChest();
        const bool isFound = std::ranges::any_of(chest, [](Array2DIndex index) { return Tower().IsOpenWeb(index); });
        for (int i = 0; i < MiniGameConstant::ROW * MiniGameConstant::COLUMN; ++i) {
            const Array2DIndex index{i / MiniGameConstant::COLUMN, i % MiniGameConstant::COLUMN};
            if (!Tower().IsOpenWeb(index) && (!isFound || std::ranges::find(chest, index) != chest.end())) closed.push_back(index);
        }
        const auto clears = [tool](Array2DIndex at) {
            return std::ranges::count_if(MiniGameService::Reach(tool, at), [](Array2DIndex index) { return !Tower().IsOpenWeb(index); });
        };
        const auto most = clears(*std::ranges::max_element(closed, {}, clears));
        std::erase_if(closed, [&](Array2DIndex at) { return clears(at) < most; });
        return engine::Game::Current().GetRandom().Pick(closed);
    }
    std::string DescribeProgress() override {
        return fmt::format("tower floor {} after {} patches, {} taps into its fog today", Tower().GetFloor(), Tower().GetNumberDestroyFog(),
            std::exchange(_taps, 0));
    }
    static inline int _taps = 0;  // successful taps into the fog since the last report
};
const RegisterFeaturePlayer<TowerPlayer> tower;

}  // namespace
