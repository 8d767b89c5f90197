// What analytics costs: the time that an event takes, and the room of the log on the disk.
#include <benchmark/benchmark.h>

#include "analytics/analytics.h"
#include "support/game_test.h"

namespace {

// Logs an event. Each time the log asks for all eleven user properties, one of which has changed.
void EventWithProperties(benchmark::State& state) {
    GameTest game;
    game.Start();
    int level = 0;
    Analytics::SetUserProperty("remaining_coin", [&level] { return std::to_string(level); });
    for (auto _ : state) Analytics::Log("upgrade_power", {{"power_type", "HERO"}, {"power_id", "101"}, {"level", ++level}});
}
BENCHMARK(EventWithProperties)->Unit(benchmark::kMicrosecond)->Iterations(20'000);

// Measures how many bytes an hour of fights adds to the log, without a tap by the player.
void FightsInTheLog(benchmark::State& state) {
    for (auto _ : state) {
        GameTest game;
        game.Start();
        const auto log = game.Game().GetOptions().cloud / "events.log";
        const auto before = std::filesystem::file_size(log);
        game.Play(3600);
        state.counters["KB"] = static_cast<double>(std::filesystem::file_size(log) - before) / 1000;
    }
}
BENCHMARK(FightsInTheLog)->Unit(benchmark::kSecond)->Iterations(1);

}  // namespace
