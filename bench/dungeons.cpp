// The promises of the dungeons: one hit that raises the boss of the trait dungeon by 300 levels takes under 0.1 ms, and a hundred
// fights leave the memory as it was.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include "battle/gameplay_mode_controller.h"
#include "dungeons/dungeon_service.h"
#include "dungeons/strongman.h"
#include "economy/money_service.h"
#include "foundation/singleton.h"
#include "foundation/ui/ui_service.h"
#include "support/arena.h"
#include "support/game_test.h"

namespace {

void ClimbOf300Levels(benchmark::State& state) {
    GameTest test;
    Arena arena(test.Game());
    CharacterBridge& strongman = arena.AddFoe(EnemyType::e_trait_dungeon, {.isBoss = true});
    auto& mind = *strongman.GetCharacterBehaviour<EnemyBehaviourDungeonTrait>();
    BigNumber blow, bar, attack;
    for (int level = 1; level <= 300; ++level) {
        DungeonService::Config(GameplayMode::trait_dungeon).GetSpawnStat(level, bar, attack);
        blow = blow + bar;
    }
    for (auto _ : state) {
        state.PauseTiming();
        strongman.GetCharacterStatsBridge<EnemyStatsBridge>()->Level = 1;
        mind.InitData();
        state.ResumeTiming();
        mind.CalculateDamage(blow);
    }
    state.counters["level"] = mind.CurrentLevel();
}
BENCHMARK(ClimbOf300Levels)->Unit(benchmark::kMicrosecond);

// Measures by how many bytes a fight makes the memory grow. The first 400 fights do not count: pools and records still grow in them.
void HourOfDungeons(benchmark::State& state) {
    GameTest test;
    test.Start();
    auto& dungeons = PlayerService::Of<DungeonService>();
    const auto fight = [&](int number) {
        const GameplayMode mode = DungeonConstant::DUNGEONS[number % 4].mode;
        PlayerService::Of<MoneyService>().SetMoney(DungeonService::GetDungeonKey(mode), BigNumber(UnitType::normal, 2));
        dungeons.EnterDungeon(mode);
        test.PlayUntil([] { return ManagerModeBase::instance->gameplayMode == GameplayMode::campaign; }, 100);
        UIService::CloseAllModals();
        test.Play(0.5);
    };
    for (auto _ : state) {
        for (int i = 0; i < 400; ++i) fight(i);
        const size_t before = mallinfo2().uordblks;
        for (int i = 0; i < 100; ++i) fight(i);
        state.counters["bytes a fight"] = (static_cast<double>(mallinfo2().uordblks) - static_cast<double>(before)) / 100;
    }
}
BENCHMARK(HourOfDungeons)->Unit(benchmark::kSecond)->Iterations(1);

}  // namespace
