// How loud the fight is: while the player watches it, behind the page of the wheel, and in the sleep mode.
#include <benchmark/benchmark.h>

#include "foundation/singleton.h"
#include "foundation/ui/ui_service.h"
#include "home/sleep/sleep_mode_manager.h"
#include "listen/audience.h"

extern const ModalType modal_roulette;

namespace {

enum { watchingFight, onWheelPage, asleep };

// Measures how loud the game is during a fight, on the page of the daily wheel, and in sleep mode.
void FightLoudness(benchmark::State& state) {
    GameTest::Options options;
    options.sound = true;
    SoundMeter meter(options);
    if (state.range(0) == onWheelPage) UIService::OpenModal(modal_roulette);
    if (state.range(0) == asleep) SingleBehaviour::Of<SleepModeManager>().EnterSleepMode();
    meter.Listen(2);
    SoundLevels heard;
    for (auto _ : state) heard = meter.Listen(state.range(0) == watchingFight ? 60 : 15);
    state.counters["LUFS"] = heard.loudness;
    state.counters["peak"] = heard.peak;
    state.counters["bent"] = heard.softened;
}
BENCHMARK(FightLoudness)->ArgName("place")->Arg(watchingFight)->Arg(onWheelPage)->Arg(asleep)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace
