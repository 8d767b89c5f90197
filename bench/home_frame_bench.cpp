// What a frame of the home screen costs the processor, up to the point where the graphics driver takes over, and what a number
// costs that changes in every frame.
#include "app/session.h"
#include "engine/painter.h"

#include <benchmark/benchmark.h>
#include <ctime>

namespace {

// Of this thread alone: Mesa's software renderer keeps the other cores busy.
double ProcessorSeconds() {
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
}

void HomeScreenPainted(benchmark::State& state) {
    const auto folder = std::filesystem::temp_directory_path() / "lampfolk-home-bench";
    std::filesystem::remove_all(folder);
    {
        AppOptions options;
        options.offscreen = true;
        options.assets = SOURCE_DIR "/assets";
        options.art = BINARY_DIR "/art";
        options.saves = folder / "saves";
        options.cloud = folder / "cloud";
        Session session(options);
        for (int i = 0; i < 900; ++i) session.Step(1 / 60.);  // the start is over, the first fight goes on

        engine::Window window({.offscreen = true});
        engine::Canvas canvas(window, session.Game().GetFonts());
        engine::Painter painter(canvas);
        for (int i = 0; i < 60; ++i) {  // pictures are loaded, letters drawn
            session.Step(1 / 60.);
            canvas.Begin();
            painter.Paint(session.Game());
            canvas.End();
        }
        for (auto _ : state) {
            session.Step(1 / 60.);
            canvas.Begin();
            const double start = ProcessorSeconds();
            painter.Paint(session.Game());
            state.SetIterationTime(ProcessorSeconds() - start);
            canvas.End();
        }
        state.counters["batches"] = canvas.GetStats().batches;
        state.counters["quads"] = canvas.GetStats().quads;
    }
    std::filesystem::remove_all(folder);
}
BENCHMARK(HomeScreenPainted)->UseManualTime()->Iterations(600)->Unit(benchmark::kMillisecond);

void ChangingNumber(benchmark::State& state) {
    const std::vector<std::filesystem::path> files{"/usr/share/fonts/opentype/dosis/Dosis-ExtraBold.otf"};
    const engine::Fonts fonts(files);
    engine::TextLayout text;
    char number[] = "12.5A";
    for (auto _ : state) {
        number[0] = number[0] == '9' ? '1' : char(number[0] + 1);
        text.Set(fonts, number, {.size = 46, .outline = 4}, {300, 60});
        benchmark::DoNotOptimize(text.Size());
    }
}
BENCHMARK(ChangingNumber)->Unit(benchmark::kMicrosecond);

}  // namespace
