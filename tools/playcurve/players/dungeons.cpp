// Spends all keys of the dungeons when the player opens the game, always on the highest level, and on the one below when that was too hard.
#include "battle/gameplay_mode_controller.h"
#include "dungeons/dungeon_service.h"
#include "foundation/singleton.h"
#include "foundation/ui/ui_service.h"
#include "playcurve/feature_player.h"
#include "uikit/feature_gate.h"

namespace {

class DungeonPlayer : public FeaturePlayer {
    engine::Task<> ClaimAndPlay() override {
        if (!person->entersDungeons) co_return;
        auto& service = PlayerService::Of<DungeonService>();
        for (const GameplayMode mode :
            {GameplayMode::gold_dungeon, GameplayMode::gem_dungeon, GameplayMode::relic_dungeon, GameplayMode::trait_dungeon}) {
            if (!FeatureGate::IsOpen(DungeonFactsOf(mode).feature)) continue;
            ScreenNavigatorLauncher::Launch();  // creates the screens: the clock that ends a fight is part of its screen
            service.SetSelectedDungeonLevel(mode, service.GetCurrentDungeonLevel(mode));
            for (int ads = person->watchesAds ? service.GetNumberWatchAdRemain(mode) : 0; ads > 0; --ads)
                service.OnDungeonWatchAdSuccess(mode);
            while (service.CountKeys(mode) > 0) {
                const int keys = service.CountKeys(mode), level = service.GetSelectedDungeonLevel(mode);
                if (!service.EnterDungeon(mode).IsSuccess()) break;
                co_await Until([] { return ManagerModeBase::instance->gameplayMode == GameplayMode::campaign; }, 120);
                UIService::CloseAllModals();
                if (service.CountKeys(mode) < keys) continue;
                if (level < service.GetCurrentDungeonLevel(mode) || level == 1) break;  // the player tries again in the next session
                service.SetSelectedDungeonLevel(mode, level - 1);
            }
        }
    }
    std::string DescribeProgress() override {
        std::string told = "dungeons";
        for (const GameplayMode mode : {GameplayMode::gold_dungeon, GameplayMode::gem_dungeon, GameplayMode::relic_dungeon,
                 GameplayMode::trait_dungeon, GameplayMode::ring_dungeon})
            told += fmt::format(" {}", PlayerService::Of<DungeonService>().GetCurrentDungeonLevel(mode));
        return told;
    }
};
const RegisterFeaturePlayer<DungeonPlayer> dungeons;

}  // namespace
