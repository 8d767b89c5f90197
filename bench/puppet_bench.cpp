#include "engine/puppet/puppet_player.h"

#include <benchmark/benchmark.h>

using namespace engine;

// A full battlefield: 46 fighters, one tick each.
static void PuppetsOfABattle(benchmark::State& state) {
    const auto data = PuppetData::Load(SOURCE_DIR "/assets/puppets/character_spine_101.puppet");
    std::vector<PuppetPlayer> fighters(46, PuppetPlayer(data));
    int i = 0;
    for (PuppetPlayer& fighter : fighters) {
        fighter.Play(1, i % 3 ? "run" : "attack", true);
        fighter.Advance(float(i++) * 0.013f);
    }
    size_t parts = 0;
    for (auto _ : state)
        for (PuppetPlayer& fighter : fighters) {
            fighter.Advance(0.02f);
            while (fighter.NextHappening()) {}
            parts += fighter.Parts(0.5f).size();
        }
    benchmark::DoNotOptimize(parts);
    state.counters["each"] = benchmark::Counter(double(state.iterations()) * 46, benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
}
BENCHMARK(PuppetsOfABattle);
