// What each page costs where there is no graphics card, for a player who has everything: processor time of all threads, and how often each
// pixel is painted, which is nearly all of it.
#include <benchmark/benchmark.h>
#include <time.h>

#include <algorithm>

#include "engine/draw/canvas.h"
#include "engine/draw/thrift.h"
#include "engine/painter.h"
#include "support/every_page.h"
#include "uikit/turns.h"

namespace {

double ProcessTime() {  // in milliseconds
    timespec t;
    clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &t);
    return static_cast<double>(t.tv_sec) * 1000 + static_cast<double>(t.tv_nsec) / 1e6;
}

struct Page {
    std::string name;
    double time = 0, screens = 0, batches = 0;
};

void EveryPage(benchmark::State& state) {
    for (auto _ : state) {
        GameTest test;
        test.Start();
        for (const auto& play : AfterMonths::All()) play();
        Turns::Clear();
        engine::Window window({.offscreen = true, .width = 1080, .height = 1920});
        engine::Canvas canvas(window, test.Game().GetFonts());
        const auto frame = [&] {
            test.Step(1.0 / 60);
            canvas.Begin();
            engine::Painter(canvas).Paint(test.Game());
            canvas.End();
        };
        std::vector<Page> pages;
        OpenEveryPage(test, [&](std::string_view name) {
            constexpr int kFrames = 12;
            for (int i = 0; i < 6; ++i) frame();  // all pictures are there
            Page& page = pages.emplace_back(std::string(name));
            const double start = ProcessTime();
            for (int i = 0; i < kFrames; ++i) {
                frame();
                page.screens += engine::Thrift::Of(canvas).Screens() / kFrames;
                page.batches += double(canvas.GetStats().batches) / kFrames;
            }
            page.time = (ProcessTime() - start) / kFrames;
        });
        Page sum, most;
        for (const Page& page : pages) {
            sum.time += page.time, sum.screens += page.screens, sum.batches += page.batches;
            most.time = std::max(most.time, page.time), most.screens = std::max(most.screens, page.screens);
            most.batches = std::max(most.batches, page.batches);
        }
        std::ranges::sort(pages, std::greater(), &Page::time);
        for (size_t i = 0; i < (std::getenv("ALL") ? pages.size() : 10); ++i)
            std::printf("%5.1f ms, %4.1f screens, %3.0f batches: %s\n", pages[i].time, pages[i].screens, pages[i].batches, pages[i].name.c_str());
        const auto count = double(pages.size());
        state.counters["ms"] = sum.time / count;
        state.counters["most_ms"] = most.time;
        state.counters["screens"] = sum.screens / count;
        state.counters["most_screens"] = most.screens;
        state.counters["batches"] = sum.batches / count;
        state.counters["most_batches"] = most.batches;
        state.counters["pages"] = count;
    }
}
BENCHMARK(EveryPage)->Unit(benchmark::kSecond)->Iterations(1);

}  // namespace
