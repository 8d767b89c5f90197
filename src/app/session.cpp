#include "app/session.h"

#include <SDL.h>
#include <dlfcn.h>
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <random>
#include <thread>

#include <fmt/format.h>

#include "app/desktop_device.h"
#include "app/register.h"
#include "app/script.h"
#include "app/window_icon.h"
#include "engine/http.h"
#include "engine/input.h"
#include "engine/log.h"
#include "engine/templates.h"
#include "engine/widgets.h"
#include "foundation/preferences.h"
#include "foundation/utility_game.h"
#include "outside/outside.h"
#include "playerdata/last_played.h"
#include "start/start_game.h"

using engine::Vec2;

// Locks the folder of the saves until the result is closed: two games that write the same files would mix them up. Throws when another game
// has locked it.
static int LockFolder(const std::filesystem::path& saves) {
    std::error_code error;
    std::filesystem::create_directories(saves, error);
    const int folder = open(saves.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (folder < 0 || flock(folder, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return folder;
    close(folder);
    throw std::runtime_error("It is open already, with the player in " + saves.string() + ". The option --saves names another one.");
}

Session::Lock::~Lock() {
    if (folder >= 0) close(folder);
}

static Session* s_inWindow = nullptr;  // the session that has a window

Session::Session(const AppOptions& options) : _lock{LockFolder(options.saves)}, _options(options) {
    engine::Game::Options game;
    game.assets = options.assets;
    game.art = options.art;
    game.saves = options.saves;
    game.cloud = options.cloud;
    game.sound = !options.offscreen && !options.mute;
    game.watched = options.watched;
    game.seed = options.seed ? options.seed : options.offscreen ? 1 : std::random_device()();
    if (options.offscreen) {
        auto simulated = std::make_shared<engine::SimulatedDevice>();
        if (!options.language.empty()) simulated->culture = options.language;
        // The simulated clock begins at the same date for each new player. For a player who has played before, it begins on the day after his
        // last one.
        try {
            const engine::DateTime next = DayAfterLastPlayed(options.saves);
            if (next > simulated->clock) simulated->clock = next;
        } catch (const engine::Unreadable&) {  // the loading screen reports that the saves can't be read, and tries again
        }
        game.device = std::move(simulated);
        if (options.width > 0) game.screen = {engine::DesignWidth, engine::Fit::For(options.width, options.height).designHeight};
    } else {
        game.device = std::make_shared<DesktopDevice>(options.language);
        Open();
        game.screen = {engine::DesignWidth, _window->GetFit().designHeight};
    }
    _game = std::make_unique<engine::Game>(std::move(game));
    RegisterGame(*_game, options.withoutLessonsBecause);
    if (!options.offscreen) SetWindowIcon(_window->Renderer(), _game->GetAtlases().Find("app/icon"));
    BeginGame(*_game);
    _game->GetTemplates().Make("window_house", &_game->Interface());
}

Session::~Session() {
    Close();
    s_inWindow = nullptr;
    _canvas.reset();
    _game.reset();
    _window.reset();
}

// Saves the player's files when the X server dies, as the X library then ends the whole program. When a Wayland server dies, the game ends as if
// its window had been closed.
static void SaveWhenTheDisplayDies() {
    if (std::string_view(SDL_GetCurrentVideoDriver()) != "x11") return;
    void* const x = dlopen("libX11.so.6", RTLD_LAZY | RTLD_NOLOAD);  // only if SDL has loaded the library already
    if (!x) return;
    using Handler = int (*)(void* display);
    if (const auto set = reinterpret_cast<Handler (*)(Handler)>(dlsym(x, "XSetIOErrorHandler")))
        set([](void*) -> int {
            if (Session* session = std::exchange(s_inWindow, nullptr)) session->Close();
            std::_Exit(1);
        });
    dlclose(x);
}

void Session::Open() {
    if (_window) return;
    engine::Window::Options window;
    window.offscreen = _options.offscreen;
    window.width = _options.width;
    window.height = _options.height;
    _window = std::make_unique<engine::Window>(window);
    if (_options.offscreen) return;
    s_inWindow = this;
    SaveWhenTheDisplayDies();
}

void Session::Close() {
    if (!_game || std::exchange(_closed, true)) return;
    _game->RunQuitSteps();
}

void Session::Step(double seconds) {
    _game->MakeCurrent();
    outside::Outside::Get().http->Update();
    _game->Step(seconds);
    if (_film.every <= 0 || (_film.passed += seconds) < _film.every - 1e-6) return;
    _film.passed -= _film.every;
    if (!SavePicture(_film.folder / fmt::format("{:03}.png", ++_film.pictures))) _film = {}, _hasFilmFailed = true;
}

void Session::Paint() {
    Open();
    if (!_canvas) {
        _canvas = std::make_unique<engine::Canvas>(*_window, _game->GetFonts());
        _painter = std::make_unique<engine::Painter>(*_canvas);
    }
    _game->MakeCurrent();
    _canvas->Begin();
    _painter->Paint(*_game);
    _canvas->End();
}

bool Session::SavePicture(const std::filesystem::path& file) {
    Paint();
    std::string error;
    _canvas->Begin();  // paints a second frame: letters are sharp only from then on, and a window's frame can't be read once it is shown
    _painter->Paint(*_game);
    const bool saved = _canvas->SavePicture(file, &error);
    _canvas->End();
    if (saved) return true;
    std::fprintf(stderr, "The picture cannot be written: %s\n", error.c_str());
    return false;
}

int Session::Run() { return _options.offscreen ? PlayOffscreen() : PlayInWindow(); }

// Ctrl+C and the end of the desktop's session are like closing the window: the player's files are written first.
static volatile std::sig_atomic_t s_isQuitRequested = 0;

// Whether the game has stood still for a minute without a touch, as behind an ad that is over or a question that stops the fight.
static bool IsStoppedAndUntouched(engine::Game& game) {
    constexpr double kLongerThanAnyAd = 60;
    return game.Speed() <= 0 && !game.GetInput().IsTouched() && game.UnscaledNow() - game.GetInput().LastTouch() > kLongerThanAnyAd;
}

int Session::WaitForInput() const {
    if (_window->IsHidden()) return kHiddenWindowSleep;
    if (!UtilityGame::IsSleepModeShown() && !IsStoppedAndUntouched(*_game)) return 0;
    const auto sinceLast = std::chrono::duration_cast<std::chrono::milliseconds>(Clock::now() - _frameStart).count();
    return std::max(0, kIdleFrameInterval - static_cast<int>(sinceLast));
}

void Session::TakeInput() {
    for (const engine::InputEvent& event : _window->Poll(WaitForInput())) switch (event.kind) {
            case engine::InputEvent::Kind::Pause: _game->Pause(true); break;
            case engine::InputEvent::Kind::Resume: _game->Pause(false); break;
            case engine::InputEvent::Kind::Quit: _game->Quit(); break;
            default: _game->GetInput().Handle(event); break;
        }
    const engine::TextInput* field = _game->GetInput().FocusedTextInput();
    if (std::exchange(_textField, field) == field) return;
    if (field) _window->StartTyping(field->Owner().WorldRect());
    else _window->StopTyping();
}

static double ProcessorSeconds() {  // seconds that the processor has spent on this thread
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

int Session::PlayInWindow() {
    for (const int signal : {SIGINT, SIGTERM, SIGHUP}) std::signal(signal, [](int) { s_isQuitRequested = 1; });
    std::signal(SIGPIPE, [](int) {});  // otherwise a closed pipe or connection would end the program
    Clock::time_point painted;
    const auto start = _frameStart = Clock::now();
    auto busy = start;  // when a frame last cost the processor more than a millisecond
    bool waits = true;
    while (!_game->IsQuitting()) {
        TakeInput();
        if (s_isQuitRequested) _game->Quit();
        const auto now = Clock::now();
        const double seconds = std::chrono::duration<double>(now - _frameStart).count();
        if (_window->IsHidden()) continue;  // the next step covers the hidden time, too
        _frameStart = now;
        const Vec2 screen{engine::DesignWidth, _window->GetFit().designHeight};
        if (screen != _game->GetOptions().screen) _game->SetScreen(screen);
        const double worked = ProcessorSeconds();
        Step(seconds);
        // While the game loads, a picture now and then is enough: the time is better spent on loading. When it only waits for its player
        // or a server, which costs the processor nothing, it paints as usual.
        if (ProcessorSeconds() - worked > 0.001) busy = now;
        const bool isLoading = _game->isHurrying && now - busy < std::chrono::milliseconds(500);
        if (std::exchange(waits, !isLoading) == isLoading) _window->SetVerticalSync(waits);
        if (waits || Clock::now() - painted > std::chrono::milliseconds(30)) {
            Paint();
            painted = Clock::now();
        }
        if (waits) {
            const auto since = [now](Clock::time_point time) { return std::chrono::duration<double>(time - now).count(); };
            std::this_thread::sleep_for(std::chrono::duration<double>(_window->GetPace().Next(0, since(painted)) - since(Clock::now())));
        }
        if (_options.seconds > 0 && std::chrono::duration<double>(now - start).count() >= _options.seconds) _game->Quit();
    }
    const bool drawn = _options.picture.empty() || SavePicture(_options.picture);
    Close();
    return drawn && !GetSaveStore().LastProblem() ? 0 : 1;
}

int Session::PlayOffscreen() {
    bool held = true;
    if (!_options.script.empty()) held = PlayScript(*this, _options.script);
    for (double left = _options.seconds; left > 1e-9 && !_game->IsQuitting(); left -= 1.0 / 60) Step(1.0 / 60);
    if (!_options.picture.empty()) held = SavePicture(_options.picture) && held;
    const bool hasStarted = !StartGame::HasFailed();
    Close();
    return held && hasStarted && !_hasFilmFailed && !GetSaveStore().LastProblem() ? 0 : 1;
}
