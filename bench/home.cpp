// Measures the home screen during a fight: the time of a frame, of a second and of a simulated hour, the memory, and the start of the game.
#include <SDL.h>
#include <benchmark/benchmark.h>

#include "app/session.h"
#include "engine/painter.h"
#include "foundation/messages.h"
#include "foundation/singleton.h"
#include "foundation/utility_game.h"
#include "home/sleep/sleep_mode_manager.h"
#include "measure.h"
#include "support/fresh_folder.h"
#include "uikit/menu_messages.h"
#include "uikit/turns.h"
#include "viewsheet/feature_views.h"

namespace {

AppOptions OptionsIn(const FreshFolder& folder) {
    AppOptions options;
    options.offscreen = true;
    options.withoutLessonsBecause = "a lesson would cover the home screen";
    options.saves = folder / "saves";
    options.cloud = folder / "cloud";
    options.assets = SOURCE_DIR "/assets";
    options.art = BINARY_DIR "/art";
    options.width = 1080;
    options.height = 1920;
    return options;
}

// A running game on the home screen, for a player who has every feature. Without `watched` the game draws no pictures.
struct Evening {
    const FreshFolder folder;
    std::unique_ptr<Session> session;

    explicit Evening(bool watched = true) {
        AppOptions options = OptionsIn(folder);
        options.watched = watched;
        session = std::make_unique<Session>(options);
        bool ready = false;
        Sub(this, MessageId::can_play_game, [&ready](const Message&) { ready = true; });
        for (int i = 0; i < 60 * 60 && !ready; ++i) session->Step(1.0 / 60);
        if (!ready) throw std::runtime_error("the game did not become playable");
        for (const auto& play : SampleProgress::All()) play();  // the player has every feature, so that all icons are shown
        Turns::Clear();
        for (int i = 0; i < 600; ++i) session->Step(1.0 / 60);
        UIService::CloseAllModals();
    }
};

// Measures the processor time of a whole frame, from the step to the finished picture, on all processors together. Without a graphics card
// the renderer takes nearly all of it, so the counter "own_ms" gives the game's own part.
void HomeScreenFrame(benchmark::State& state) {
    Evening evening;
    engine::Game& game = evening.session->Game();
    if (state.range(0)) {  // measures with the heroes' page open
        Pub(nullptr, MessageId::go_to_main_menu_sheet, GotoMainMenuSheet{SheetType::sheet_hero});
        for (int i = 0; i < 60; ++i) evening.session->Step(1.0 / 60);
    }
    engine::Window window({.offscreen = true, .width = 1080, .height = 1920});
    engine::Canvas canvas(window, game.GetFonts());
    double own = 0, batches = 0;
    const auto frame = [&] {
        const double start = Now(CLOCK_PROCESS_CPUTIME_ID), before = Now(CLOCK_THREAD_CPUTIME_ID);
        evening.session->Step(1.0 / 60);
        canvas.Begin();
        engine::Painter(canvas).Paint(game);
        own += Now(CLOCK_THREAD_CPUTIME_ID) - before;
        canvas.End();  // waits until the picture is finished
        batches += canvas.GetStats().batches;
        return (Now(CLOCK_PROCESS_CPUTIME_ID) - start) / 1000;
    };
    for (int i = 0; i < 20; ++i) frame();  // until all pictures are loaded
    own = batches = 0;
    for (auto _ : state) state.SetIterationTime(frame());
    state.counters["own_ms"] = own / static_cast<double>(state.iterations());
    state.counters["batches"] = batches / static_cast<double>(state.iterations());
    state.counters["MB_with_textures"] = MemoryInMegabytes();
}
BENCHMARK(HomeScreenFrame)->ArgName("heroes")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(40);

// Measures the processor time that a second on the home screen takes, or one in sleep mode, on all processors together.
void SecondOfHomeScreen(benchmark::State& state) {
    Evening evening;
    const bool asleep = state.range(0) != 0;
    if (asleep) SingleBehaviour::Of<SleepModeManager>().EnterSleepMode();
    const int pictures = asleep ? 1000 / Session::kIdleFrameInterval : 60;
    engine::Game& game = evening.session->Game();
    engine::Window window({.offscreen = true, .width = 1080, .height = 1920});
    engine::Canvas canvas(window, game.GetFonts());
    double own = 0;
    const auto second = [&] {
        const double start = Now(CLOCK_PROCESS_CPUTIME_ID);
        for (int i = 0; i < pictures; ++i) {
            const double before = Now(CLOCK_THREAD_CPUTIME_ID);
            evening.session->Step(1.0 / pictures);
            canvas.Begin();
            engine::Painter(canvas).Paint(game);
            own += Now(CLOCK_THREAD_CPUTIME_ID) - before;
            canvas.End();
        }
        return (Now(CLOCK_PROCESS_CPUTIME_ID) - start) / 1000;
    };
    for (int i = 0; i < 3; ++i) second();
    if (UtilityGame::IsSleepModeShown() != asleep) throw std::runtime_error("the game is not as sleepy as it should be");
    own = 0;
    for (auto _ : state) state.SetIterationTime(second());
    state.counters["own_ms"] = own / static_cast<double>(state.iterations());
}
BENCHMARK(SecondOfHomeScreen)->ArgName("asleep")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(2);

void HomeScreenStep(benchmark::State& state) {
    Evening evening;
    for (auto _ : state) evening.session->Step(1.0 / 60);
    state.counters["MB"] = MemoryInMegabytes();
}
BENCHMARK(HomeScreenStep)->Unit(benchmark::kMillisecond);

// Measures an hour that is simulated without pictures, for a player who has every feature. Tests and tools simulate thousands of hours.
void HourAtHome(benchmark::State& state) {
    Evening evening(false);
    for (auto _ : state)
        for (int i = 0; i < 3600 * 60; ++i) evening.session->Step(1.0 / 60);
}
BENCHMARK(HourAtHome)->Unit(benchmark::kSecond)->Iterations(1);

// Measures the processor time from the start of the game to its first picture, for a new player.
void FirstPicture(benchmark::State& state) {
    for (auto _ : state) {
        const double start = Now(CLOCK_PROCESS_CPUTIME_ID);
        const FreshFolder folder;
        Session session(OptionsIn(folder));
        session.Step(1.0 / 60);
        session.Paint();
        state.SetIterationTime((Now(CLOCK_PROCESS_CPUTIME_ID) - start) / 1000);
    }
}
BENCHMARK(FirstPicture)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(5);

}  // namespace
