// The home screen in a fight: what one frame costs, and what a long sitting leaves behind.
#include <benchmark/benchmark.h>
#include <time.h>

#include <fstream>
#include <string>

#include "app/session.h"
#include "economy/money_service.h"
#include "engine/painter.h"
#include "foundation/messages.h"
#include "support/fresh_folder.h"
#include "uikit/menu_messages.h"

namespace {

struct Evening {
    const FreshFolder folder;
    std::unique_ptr<Session> session;

    Evening() {
        AppOptions options;
        options.offscreen = true;
        options.saves = folder / "saves";
        options.cloud = folder / "cloud";
        options.assets = SOURCE_DIR "/assets";
        options.art = BINARY_DIR "/art";
        options.width = 1080;
        options.height = 1920;
        session = std::make_unique<Session>(options);
        bool ready = false;
        Sub(this, MessageId::can_play_game, [&ready](const Message&) { ready = true; });
        for (int i = 0; i < 60 * 60 && !ready; ++i) session->Step(1.0 / 60);
        if (!ready) throw std::runtime_error("the game did not become playable");
        PlayerService::Of<MoneyService>().AddMoney(MoneyType::gold, BigNumber(UnitType::A, 5));
        for (int i = 0; i < 600; ++i) session->Step(1.0 / 60);
    }
};

double MemoryInMegabytes() {
    std::ifstream status("/proc/self/status");
    for (std::string line; std::getline(status, line);)
        if (line.starts_with("VmRSS:")) return std::stod(line.substr(6)) / 1024;
    return 0;
}

// The game's own work for a frame: a step and everything it paints. What the renderer then does with it is a matter of the machine
// (without a graphics card it copies the whole picture), and stands beside it.
void HomeScreenFrame(benchmark::State& state) {
    Evening evening;
    engine::Game& game = evening.session->Game();
    if (state.range(0)) {  // the page of the heroes lies over the list
        Pub(nullptr, MessageId::go_to_main_menu_sheet, GotoMainMenuSheet{SheetType::sheet_hero});
        for (int i = 0; i < 60; ++i) evening.session->Step(1.0 / 60);
    }
    engine::Window window({.offscreen = true, .width = 1080, .height = 1920});
    engine::Canvas canvas(window, game.GetFonts());
    double renderer = 0;
    const auto now = [] {
        timespec t;
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &t);
        return static_cast<double>(t.tv_sec) * 1000 + static_cast<double>(t.tv_nsec) / 1e6;
    };
    const auto frame = [&] {
        const double start = now();
        evening.session->Step(1.0 / 60);
        canvas.Begin();
        engine::Painter(canvas).Paint(game);
        const double painted = now();
        canvas.End();
        renderer += now() - painted;
        return (painted - start) / 1000;
    };
    for (int i = 0; i < 60; ++i) frame();  // all pictures are there
    renderer = 0;
    for (auto _ : state) state.SetIterationTime(frame());
    state.counters["renderer ms"] = renderer / static_cast<double>(state.iterations());
    state.counters["batches"] = canvas.GetStats().batches;
    state.counters["MB with textures"] = MemoryInMegabytes();
}
BENCHMARK(HomeScreenFrame)->ArgName("heroes")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(300);

void HomeScreenStep(benchmark::State& state) {
    Evening evening;
    for (auto _ : state) evening.session->Step(1.0 / 60);
    state.counters["MB"] = MemoryInMegabytes();
}
BENCHMARK(HomeScreenStep)->Unit(benchmark::kMillisecond);

}  // namespace
