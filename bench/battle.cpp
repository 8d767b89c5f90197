// How long a fight takes the processor, and what it takes from the heap. Nothing is allocated while nothing new happens.
#include <benchmark/benchmark.h>

#include <cstdlib>
#include <new>

#include "battle/character/bullet.h"
#include "battle/character/character_state_controller.h"
#include "foundation/pool_service.h"
#include "foundation/singleton.h"
#include "support/arena.h"
#include "support/game_test.h"

static thread_local size_t s_allocations = 0;  // counted for each thread: those that save and load allocate, too

void* operator new(size_t size) {
    ++s_allocations;
    if (void* memory = std::malloc(size ? size : 1)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

size_t CountAllocations() { return s_allocations; }

namespace {

struct Play {
    GameTest test;
    engine::Game& game = test.Game();
    Arena arena{game};
};

// Measures a step with the hero, five more heroes, 40 foes and 80 bullets in the air.
void CrowdedStep(benchmark::State& state) {
    Play play;
    CharacterBridge* last = nullptr;
    for (int i = 0; i < 40; ++i)
        last =
            &play.arena.AddFoe(static_cast<EnemyType>(i % 18), {.distance = 3 + 0.1f * static_cast<float>(i), .health = 1e12, .attack = 0});
    for (int i = 0; i < 5; ++i) GamePlayHelper::SpawnPlayer({0, 0}, 101 + i % 4)->ReloadData();
    for (int i = 0; i < 80; ++i) {
        Object* shot = SingleBehaviour::Of<PoolService>().Spawn(i % 2 ? "bullet_101" : "bullet_e8");
        shot->JumpTo({-9, static_cast<float>(i % 9) * 0.2f});
        auto* bullet = shot->Get<Bullet>();
        bullet->speed = 0.001f;
        bullet->Launch(last->HitPosition(), {BigNumber::One(), false, &play.arena.Hero(), last, {}}, true);
    }
    for (int i = 0; i < 300; ++i) play.game.Step(0.02);
    const size_t before = s_allocations;
    for (auto _ : state) play.game.Step(0.02);
    state.counters["allocations"] = benchmark::Counter(static_cast<double>(s_allocations - before), benchmark::Counter::kAvgIterations);
}
BENCHMARK(CrowdedStep)->Unit(benchmark::kMicrosecond);

// Measures a step in which all fighters walk and none strikes. Nothing may be allocated.
void SteadyStep(benchmark::State& state) {
    Play play;
    std::vector<CharacterBridge*> foes;
    for (int i = 0; i < 10; ++i) foes.push_back(&play.arena.AddFoe(static_cast<EnemyType>(i), {.distance = 900, .attack = 0}));
    for (int i = 0; i < 100; ++i) play.game.Step(0.02);
    size_t allocations = 0;
    int steps = 0;
    for (auto _ : state) {
        const size_t before = s_allocations;
        play.game.Step(0.02);
        allocations += s_allocations - before;
        if (++steps % 5000) continue;
        play.arena.Hero().Owner().JumpTo({});  // puts the hero and the foes far apart again before they meet
        for (CharacterBridge* foe : foes) foe->Owner().JumpTo({900, 0});
    }
    state.counters["allocations"] = static_cast<double>(allocations);
}
BENCHMARK(SteadyStep)->Unit(benchmark::kMicrosecond)->Iterations(100'000);

// Measures a step in which five pets shoot at a foe that doesn't die, while the hero does nothing. Nothing may be allocated.
void StepWithPets(benchmark::State& state) {
    Play play;
    Arena::BringPets({1, 3, 8, 11, 21});
    play.arena.Hero().StopAction();
    CharacterBridge& foe = play.arena.AddFoe(EnemyType::e1, {.distance = 2, .health = 1e15, .attack = 0});
    foe.StopAction();
    for (int i = 0; i < 3000; ++i) play.game.Step(0.02);
    const size_t before = s_allocations;
    for (auto _ : state) play.game.Step(0.02);
    state.counters["allocations"] = static_cast<double>(s_allocations - before);
}
BENCHMARK(StepWithPets)->Unit(benchmark::kMicrosecond)->Iterations(50'000);

// Plays an hour of fights, wave after wave as the campaign sends them, with as many pets as the argument says.
void HourOfFighting(benchmark::State& state) {
    for (auto _ : state) {
        Play play;
        std::vector<int> pets = {1, 3, 8, 11, 21};
        pets.resize(static_cast<size_t>(state.range(0)));
        Arena::BringPets(pets);
        int wave = 0, beaten = 0;
        while (play.game.ScaledNow() < 3600) {
            if (play.arena.Manager().aliveEnemies.empty()) {
                ++wave;
                for (int i = 0; i < 6; ++i)
                    play.arena.AddFoe(static_cast<EnemyType>((wave + i) % 6),
                        {.distance = 8 + 0.8f * static_cast<float>(i), .health = 30, .attack = 0.1});
                beaten += 6;
            }
            play.game.Step(0.1);
        }
        state.counters["foes"] = beaten;
    }
}
BENCHMARK(HourOfFighting)->Arg(0)->Arg(5)->Unit(benchmark::kSecond)->Iterations(1);

}  // namespace
