// Measures the layout of a changed text. Numbers on the stage change in every frame, so it must cost next to nothing.
#include "engine/draw/text.h"

#include <benchmark/benchmark.h>

namespace {

// Measures the layout of a text whose number changes each time.
void ChangingNumber(benchmark::State& state) {
    const std::vector<std::filesystem::path> files{SOURCE_DIR "/assets/fonts/Dosis-ExtraBold.otf"};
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
