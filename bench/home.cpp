// The home screen in a fight: what one frame costs, and what a long sitting leaves behind.
#include <benchmark/benchmark.h>
#include <stdlib.h>
#include <sys/resource.h>

#include <fstream>
#include <string>

#include "app/session.h"
#include "economy/money_service.h"
#include "foundation/messages.h"

namespace {

struct Evening {
    std::string folder = "/tmp/lampfolk-bench-XXXXXX";
    std::unique_ptr<Session> session;

    Evening() {
        if (!mkdtemp(folder.data())) throw std::runtime_error("no folder for the saves");
        AppOptions options;
        options.offscreen = true;
        options.saves = folder + "/saves";
        options.cloud = folder + "/cloud";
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
    ~Evening() {
        session.reset();
        std::filesystem::remove_all(folder);
    }
};

double MemoryInMegabytes() {
    std::ifstream status("/proc/self/status");
    for (std::string line; std::getline(status, line);)
        if (line.starts_with("VmRSS:")) return std::stod(line.substr(6)) / 1024;
    return 0;
}

void HomeScreenFrame(benchmark::State& state) {
    Evening evening;
    for (int i = 0; i < 120; ++i) evening.session->Step(1.0 / 60), evening.session->Paint();  // all pictures are there
    for (auto _ : state) {
        evening.session->Step(1.0 / 60);
        evening.session->Paint();
    }
    state.counters["MB"] = MemoryInMegabytes();
}
BENCHMARK(HomeScreenFrame)->Unit(benchmark::kMillisecond);

void HomeScreenStep(benchmark::State& state) {
    Evening evening;
    for (auto _ : state) evening.session->Step(1.0 / 60);
}
BENCHMARK(HomeScreenStep)->Unit(benchmark::kMillisecond);

}  // namespace
