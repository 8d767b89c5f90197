// What it costs to tell the makers something, while the player's money changes.
#include <benchmark/benchmark.h>

#include "analytics/trackers.h"
#include "economy/money_service.h"
#include "support/game_test.h"

static void ToldEvent(benchmark::State& state) {
    GameTest game;
    game.Start();
    auto& money = PlayerService::Of<MoneyService>();
    for (auto _ : state) {
        money.AddMoney(MoneyType::gold, 1);
        FirebaseButtonClickTracker::LogMainBtn("hero");
    }
}
BENCHMARK(ToldEvent)->Unit(benchmark::kMicrosecond);
