// Every page of the game in a row: what one of its frames costs, how long the display waits for it while it opens, and the most memory that
// all of them take. Without a graphics card nearly all of it is the renderer's.
#include <SDL.h>
#include <benchmark/benchmark.h>

#include <algorithm>
#include <numeric>
#include <optional>

#include "engine/draw/canvas.h"
#include "engine/draw/pictures.h"
#include "engine/draw/repaint.h"
#include "engine/painter.h"
#include "measure.h"
#include "measured.h"
#include "support/every_page.h"
#include "support/fresh_folder.h"
#include "uikit/turns.h"

namespace fs = std::filesystem;

namespace {

// What one frame of the measured page costs.
struct Frame {
    double ms = 0;     // processor time that the frame took, on all processors together
    double waits = 0;  // milliseconds until the frame is on the screen, on a machine that does nothing else
    double paintedScreens = 0, batches = 0, layers = 0;  // paintedScreens: 1 is as much as the whole window painted once
};

// What a frame of the page costs on average.
struct Cost {
    std::string page;
    // ms: processor time; clock: milliseconds until the frame is on the screen; opens: the highest `clock` of a frame while the page opens.
    double ms = 0, clock = 0, opens = 0, paintedScreens = 0, batches = 0, layers = 0;
};

void SavePicture(engine::Canvas& canvas, const fs::path& file) {
    std::string error;
    if (!canvas.SavePicture(file, &error)) throw std::runtime_error(error);
}

class PageMeter {
public:
    explicit PageMeter(const GameTest::Options& options) : _test(options) {
        _test.Start();
        if (BenchmarkOptions::Get().player.empty())
            for (const auto& play : SampleProgress::All()) play();
        Turns::HoldWhile([] { return true; });  // views that open by themselves would cover the page that is measured
        _test.Play(6);                          // from 5 s after a touch on, the painter may leave changes for a later frame
        _test.afterStep = [this] { Paint(); };
        _test.Play(1);
        _frames.clear();
    }
    GameTest& Test() { return _test; }

    // Saves two pictures of the page, and measures nothing: one as a player sees it, and one ("_all") for which also everything is painted
    // that other things hide.
    void SavePictures(std::string_view page, const fs::path& folder) {
        _test.Play(1);
        _isPainting = true;
        for (int i = 0; i < 4; ++i) _test.Step(1.0 / 60);
        Paint();  // the same moment again: texts that don't move are then painted on whole pixels
        _isPainting = false;
        SavePicture(_canvas, folder / (std::string(page) + ".png"));
        if (!_canvasThatPaintsAll) {
            SDL_SetHint("LAMPFOLK_PAINTS_ALL", "1");
            _canvasThatPaintsAll.emplace(_window, _test.Game().GetFonts());
            SDL_SetHint("LAMPFOLK_PAINTS_ALL", "0");
        }
        _canvasThatPaintsAll->Begin();
        engine::Painter(*_canvasThatPaintsAll).Paint(_test.Game());
        _canvasThatPaintsAll->End();
        SavePicture(*_canvasThatPaintsAll, folder / (std::string(page) + "_all.png"));
    }

    // Moves a finger up and down on the page, one step a frame, as a player does who scrolls.
    void MoveFinger(const engine::Object& page) {
        using enum engine::InputEvent::Kind;
        const engine::Vec2 middle = page.WorldRect().Center();
        constexpr int kWay = 24;  // frames until the finger turns back
        const int at = _framesSinceTouch++ % (2 * kWay);
        _test.Touch(_framesSinceTouch == 1 ? Down : Move, middle + engine::Vec2{0, 12.f * static_cast<float>(std::min(at, 2 * kWay - at))});
    }
    void LiftFinger() {
        if (std::exchange(_framesSinceTouch, 0) > 0) _test.Touch(engine::InputEvent::Kind::Cancel, {});
    }

    Cost Measure(std::string_view page) {
        constexpr size_t kOpens = 60, kFrames = 12, kTimes = 3;
        // The frames in which the previous page still closes.
        const size_t closes = std::exchange(_isModal, page.starts_with("modal")) && _isModal ? 6 : 0;
        while (_frames.size() < closes + kOpens) _test.Step(1.0 / 60);
        Cost cost{std::string(page)};
        for (size_t i = closes; i < _frames.size(); ++i) cost.opens = std::max(cost.opens, _frames[i].waits);
        const engine::Object* const shown = BenchmarkOptions::Get().isTouched ? _test.Find(page) : nullptr;
        for (size_t time = 0; time < kTimes; ++time) {  // measures several times and keeps the least, since other programs may disturb
            _frames.clear();
            for (size_t i = 0; i < kFrames; ++i) {
                if (shown) MoveFinger(*shown);
                _test.Step(1.0 / 60);
            }
            const auto mean = [&](double Frame::*what) {
                return std::accumulate(_frames.begin(), _frames.end(), 0.0, [&](double sum, const Frame& f) { return sum + f.*what; }) /
                       kFrames;
            };
            if (time > 0 && mean(&Frame::ms) >= cost.ms) continue;
            cost.ms = mean(&Frame::ms), cost.paintedScreens = mean(&Frame::paintedScreens), cost.batches = mean(&Frame::batches);
            cost.layers = mean(&Frame::layers), cost.clock = mean(&Frame::waits);
        }
        LiftFinger();
        _frames.clear();
        // Stays on each page for a second at least, like a player: meanwhile pictures that were not seen for long leave the memory.
        constexpr double kLeast = 1000;
        if (const double spent = Now(CLOCK_MONOTONIC) - _openedAt; spent < kLeast && !BenchmarkOptions::Get().onlyCounts)
            SDL_Delay(static_cast<Uint32>(kLeast - spent));
        _openedAt = Now(CLOCK_MONOTONIC);
        return cost;
    }

private:
    void Paint() {
        if (!_isPainting) return;
        _canvas.Begin();
        engine::Painter(_canvas).Paint(_test.Game());
        _canvas.End();  // waits until the picture is finished
        const double own = Now(CLOCK_THREAD_CPUTIME_ID) - _start;
        const PainterThreads::SpentTime spent = _painters.TakeSpentTime();
        _frames.push_back({own + spent.all, own + spent.busiestThread, _canvas.GetRepaint().Screens(),
            static_cast<double>(_canvas.GetStats().batches), static_cast<double>(_canvas.GetStats().layers)});
        if (std::exchange(engine::Pictures::MissingCount(), 0)) SDL_Delay(10);  // other threads read the missing pictures meanwhile
        _start = Now(CLOCK_THREAD_CPUTIME_ID);
    }
    GameTest _test;
    engine::Window _window{{.offscreen = true, .width = BenchmarkOptions::Get().width, .height = BenchmarkOptions::Get().height}};
    engine::Canvas _canvas{_window, _test.Game().GetFonts()};
    std::optional<engine::Canvas> _canvasThatPaintsAll;
    PainterThreads _painters;
    std::vector<Frame> _frames;
    int _framesSinceTouch = 0;  // frames since the finger came down
    // _isPainting: whether steps are painted. When pictures are saved, only the steps before a picture are.
    bool _isModal = false, _isPainting = BenchmarkOptions::Get().pictures.empty();
    double _start = Now(CLOCK_THREAD_CPUTIME_ID), _openedAt = Now(CLOCK_MONOTONIC);
};

void HomeScreenAndEveryPage(benchmark::State& state) {
    const BenchmarkOptions& measured = BenchmarkOptions::Get();
    const FreshFolder folder;
    if (!measured.pictures.empty()) fs::create_directories(measured.pictures);
    GameTest::Options options;
    options.screen.y = engine::Fit::For(measured.width, measured.height).designHeight;
    if (!measured.player.empty()) {
        fs::copy(measured.player, folder / "player", fs::copy_options::recursive);
        options.saves = folder / "player/saves", options.cloud = folder / "player/cloud";
    }
    for (auto _ : state) {
        SDL_SetHint("LAMPFOLK_HURRIES", measured.pictures.empty() ? "1" : "0");
        IsDrawingEnabled() = !measured.onlyCounts || !measured.pictures.empty();
        PageMeter meter(options);
        SDL_SetHint("LAMPFOLK_HURRIES", "0");
        std::vector<Cost> costs;
        double most = 0;
        OpenEveryPage(
            meter.Test(),
            [&](std::string_view page) {
                if (!measured.pictures.empty()) return meter.SavePictures(page, measured.pictures);
                costs.push_back(meter.Measure(page));
                most = std::max(most, MemoryInMegabytes());
            },
            true, measured.pages);
        IsDrawingEnabled() = true;
        if (costs.empty()) continue;
        std::ranges::sort(costs, std::greater(), measured.onlyCounts ? &Cost::paintedScreens : &Cost::ms);
        std::printf("%9s %9s %9s %9s %9s %9s\n", "ms", "clock ms", "opens ms", "batches", "layers", "screens");
        for (const Cost& cost : costs)
            std::printf("%9.1f %9.1f %9.1f %9.0f %9.1f %9.2f  %s\n", cost.ms, cost.clock, cost.opens, cost.batches, cost.layers,
                cost.paintedScreens, cost.page.c_str());
        const auto tell = [&](const std::string& name, double Cost::*what) {
            double sum = 0;
            for (const Cost& cost : costs) sum += cost.*what;
            state.counters[name] = sum / static_cast<double>(costs.size());
            state.counters["most_" + name] = std::ranges::max(costs, {}, what).*what;
        };
        tell("ms", &Cost::ms);
        tell("clock_ms", &Cost::clock);
        tell("opens_ms", &Cost::opens);
        tell("screens", &Cost::paintedScreens);
        tell("batches", &Cost::batches);
        state.counters["pages"] = static_cast<double>(costs.size());
        state.counters["MB"] = most;
    }
}
BENCHMARK(HomeScreenAndEveryPage)->Unit(benchmark::kSecond)->Iterations(1);

}  // namespace
