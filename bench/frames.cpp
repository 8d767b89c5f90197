// Plays an evening of a rich player, who opens each page, fight and dungeon for the first time. Prints the frames that took most processor
// time of the game's own thread. Nothing is drawn, and the time for allocating textures is counted apart: both are a graphics card's work.
#include <SDL.h>
#include <benchmark/benchmark.h>
#include <dlfcn.h>

#include <algorithm>

#include "battle/gameplay_mode_controller.h"
#include "engine/draw/canvas.h"
#include "engine/draw/pictures.h"
#include "engine/painter.h"
#include "foundation/singleton.h"
#include "heroes/hero_service.h"
#include "home/sleep/sleep_mode_manager.h"
#include "measure.h"
#include "support/every_page.h"
#include "uikit/turns.h"

static double ThreadTime() { return Now(CLOCK_THREAD_CPUTIME_ID); }

bool& IsDrawingEnabled() {
    static bool isDrawn = true;
    return isDrawn;
}
static double s_textureTime = 0;  // milliseconds that SDL_CreateTexture has taken in the present frame

template <class Function>
static Function* FindOriginal(Function*, const char* name) {  // finds the function of SDL that one below replaces
    return reinterpret_cast<Function*>(dlsym(RTLD_NEXT, name));
}

// The linker takes these two functions in place of SDL's: one draws only while IsDrawingEnabled(), the other measures the time that textures take.
extern "C" int SDL_RenderGeometryRaw(SDL_Renderer* renderer, SDL_Texture* texture, const float* xy, int xyStride, const SDL_Color* color,
    int colorStride, const float* uv, int uvStride, int vertices, const void* indices, int indexCount, int indexSize) {
    static const auto real = FindOriginal(&SDL_RenderGeometryRaw, "SDL_RenderGeometryRaw");
    return IsDrawingEnabled()
               ? real(renderer, texture, xy, xyStride, color, colorStride, uv, uvStride, vertices, indices, indexCount, indexSize)
               : 0;
}
// Takes the place of SDL's function, to measure how long it takes.
extern "C" SDL_Texture* SDL_CreateTexture(SDL_Renderer* renderer, Uint32 format, int access, int width, int height) {
    static const auto real = FindOriginal(&SDL_CreateTexture, "SDL_CreateTexture");
    const double start = ThreadTime();
    SDL_Texture* const texture = real(renderer, format, access, width, height);
    s_textureTime += ThreadTime() - start;
    return texture;
}

namespace {

struct Frame {
    double time = 0, textureTime = 0;  // milliseconds of processor time: without textures, and for textures
    std::string_view doing;            // what was done in the frame, such as the page that was opened
};

// Runs a game that is painted after each step, and notes how long each frame took.
class Evening {
public:
    explicit Evening(const GameTest::Options& options) : _test(options) {
        _test.afterStep = [this] { Paint(); };
    }
    GameTest& Test() { return _test; }
    std::vector<Frame>& Frames() { return _frames; }
    void LabelFrames(std::string_view what) {  // notes what was done in the frames since the last call
        for (; _labelledFrameCount < _frames.size(); ++_labelledFrameCount) _frames[_labelledFrameCount].doing = what;
    }

private:
    void Paint() {
        _canvas.Begin();
        engine::Painter(_canvas).Paint(_test.Game());
        _canvas.End();
        const double textureTime = std::exchange(s_textureTime, 0);
        _frames.push_back({ThreadTime() - _start - textureTime, textureTime, {}});
        if (std::exchange(engine::Pictures::MissingCount(), 0)) SDL_Delay(10);  // other threads read the missing pictures meanwhile
        _start = ThreadTime();
    }
    GameTest _test;
    engine::Window _window{{.offscreen = true, .width = 1080, .height = 1920}};
    engine::Canvas _canvas{_window, _test.Game().GetFonts()};
    std::vector<Frame> _frames;
    size_t _labelledFrameCount = 0;  // how many of _frames have got their label from LabelFrames
    double _start = ThreadTime();
};

// Plays through the game as in one long sitting: the first fights, every page, other heroes, every mode and the sleep mode.
void PlayEvening(Evening& evening) {
    GameTest& test = evening.Test();
    auto& modes = Singleton::Of<GameplayModeController>();
    test.Start();
    evening.Frames().erase(evening.Frames().begin());  // the first picture is not counted
    evening.LabelFrames("start");
    test.Play(20);
    evening.LabelFrames("first fights");
    Turns::Clear();
    UIService::CloseAllModals();
    OpenEveryPage(
        test, [&](std::string_view page) { evening.LabelFrames(page); }, true);
    for (const int hero : {102, 103, 104}) {
        PlayerService::Of<HeroService>().OnEquipHero(hero);
        test.Play(5);
        evening.LabelFrames("another hero");
    }
    for (const auto& mode : engine::EnumMembers<GameplayMode>()) {
        if (static_cast<GameplayMode>(mode.value) == GameplayMode::coming_soon) continue;
        modes.OpenGameplayMode(static_cast<GameplayMode>(mode.value));
        test.Play(8);
        evening.LabelFrames(mode.name);
    }
    modes.OpenGameplayMode(GameplayMode::campaign);
    test.Play(5);
    evening.LabelFrames("home again");
    SingleBehaviour::Of<SleepModeManager>().EnterSleepMode();
    test.Play(5);
    evening.LabelFrames("falling asleep");
    test.Drag("activity_sleep_mode/_sliderUnlock", {900, 0});
    test.Play(3);
    evening.LabelFrames("waking");
}

void HomeScreenLongestFrame(benchmark::State& state) {
    SDL_SetHint(SDL_HINT_AUDIODRIVER, "dummy");
    const FreshFolder folder;
    GameTest::Options options;
    options.saves = folder / "saves";
    options.cloud = folder / "cloud";
    {
        GameTest months(options);
        months.Start();
        for (const auto& play : SampleProgress::All()) play();
    }
    options.sound = true;
    for (auto _ : state) {
        IsDrawingEnabled() = false;
        SDL_SetHint("LAMPFOLK_HURRIES", "1");
        Evening evening(options);
        PlayEvening(evening);
        SDL_SetHint("LAMPFOLK_HURRIES", "0");
        IsDrawingEnabled() = true;
        auto& frames = evening.Frames();
        std::sort(frames.begin(), frames.end(), [](const Frame& a, const Frame& b) { return a.time > b.time; });
        for (size_t i = 0; i < 20; ++i)
            std::printf("%5.1f ms, and %4.1f for the renderer's memory: %.*s\n", frames[i].time, frames[i].textureTime,
                static_cast<int>(frames[i].doing.size()), frames[i].doing.data());
        state.counters["ms"] = frames.front().time;
        state.counters["over_16_ms"] =
            static_cast<double>(std::count_if(frames.begin(), frames.end(), [](const Frame& f) { return f.time > 16; }));
        state.counters["frames"] = static_cast<double>(frames.size());
    }
}
BENCHMARK(HomeScreenLongestFrame)->Unit(benchmark::kSecond)->Iterations(1);

}  // namespace
