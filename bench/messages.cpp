// What it costs to publish a message to ten listeners.
#include <benchmark/benchmark.h>

#include "engine/game.h"
#include "foundation/messages.h"

static void PublishToTen(benchmark::State& state) {
    engine::Game game({.assets = SOURCE_DIR "/assets"});
    int heard = 0;
    for (int i = 0; i < 10; ++i)
        Sub(
            &game, MessageId::money_use, [&heard](const Message&) { ++heard; }, i % 2 ? 0 : 99);
    for (auto _ : state) Pub(&game, MessageId::money_use);
    benchmark::DoNotOptimize(heard);
}
BENCHMARK(PublishToTen);
