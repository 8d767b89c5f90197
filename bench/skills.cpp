// Six skills at work on forty foes: under 0.1 ms a step, and nothing allocated once all of them have been cast before. An hour of fights
// with full sockets: under 2 s.
#include <benchmark/benchmark.h>

#include "battle/skills/skill_manager.h"
#include "heroes/skills/skill_service.h"
#include "support/arena.h"
#include "support/game_test.h"

size_t CountAllocations();

namespace {

constexpr int kSkills[] = {101, 108, 113, 114, 117, 121};

void FillSockets() {
    PlayerService::SetCheatMode(true);
    auto& skills = PlayerService::Of<SkillService>();
    int slot = 0;
    for (const int id : kSkills) {
        skills.OnEarn(id, 1);
        skills.Equip(id, ++slot);
    }
    SkillManager::Of().Initialize();
}

void SixSkillsOnFortyFoes(benchmark::State& state) {
    GameTest test;
    engine::Game& game = test.Game();
    Arena arena(game);
    for (int i = 0; i < 40; ++i)
        arena.AddFoe(static_cast<EnemyType>(i % 6), {.distance = 2 + 0.05f * static_cast<float>(i), .health = 1e15, .attack = 0});
    const auto castAll = [] {
        for (const int id : kSkills) SkillManager::Of().CastForFree(id);
    };
    for (int i = 0; i < 2000; ++i) {
        if (i % 200 == 0) castAll();
        game.Step(0.02);
    }
    size_t allocations = 0;
    int steps = 0;
    for (auto _ : state) {
        if (steps++ % 200 == 0) {
            state.PauseTiming();
            castAll();
            state.ResumeTiming();
        }
        const size_t before = CountAllocations();
        game.Step(0.02);
        allocations += CountAllocations() - before;
    }
    state.counters["allocations"] = benchmark::Counter(static_cast<double>(allocations), benchmark::Counter::kAvgIterations);
}
BENCHMARK(SixSkillsOnFortyFoes)->Unit(benchmark::kMicrosecond);

void HourWithFullSockets(benchmark::State& state) {
    for (auto _ : state) {
        GameTest test;
        engine::Game& game = test.Game();
        Arena arena(game);
        FillSockets();
        int wave = 0;
        while (game.ScaledNow() < 3600) {
            if (arena.Manager().aliveEnemies.empty())
                for (int i = ++wave, last = i + 6; i < last; ++i)
                    arena.AddFoe(
                        static_cast<EnemyType>(i % 6), {.distance = 8 + 0.8f * static_cast<float>(last - i), .health = 60, .attack = 0.1});
            game.Step(0.1);
        }
        state.counters["waves"] = wave;
    }
}
BENCHMARK(HourWithFullSockets)->Unit(benchmark::kSecond)->Iterations(1);

}  // namespace
