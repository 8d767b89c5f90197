// What it costs to tell the makers something, while the player's money changes.
#include <benchmark/benchmark.h>

#include "analytics/trackers.h"
#include "economy/money_service.h"
#include "support/game_test.h"

static void ToldEvent(benchmark::State& state) {
    GameTest game;
    game.Start();
    const auto purse = PlayerSaveLoadService::Slot<PlayerMoneyCollection>("player_moneys").GetSnapshot();
    for (auto _ : state) {
        purse->AddMoney(MoneyType::gold, BigNumber::One());
        FirebaseButtonClickTracker::LogMainBtn("hero");
    }
}
BENCHMARK(ToldEvent)->Unit(benchmark::kMicrosecond);
