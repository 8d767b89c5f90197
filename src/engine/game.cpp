#include "engine/game.h"

#include <atomic>
#include <map>
#include <ranges>

#include "engine/draw/atlas.h"
#include "engine/draw/text.h"
#include "engine/input.h"
#include "engine/log.h"
#include "engine/physics.h"
#include "engine/sound.h"
#include "engine/templates.h"
#include "engine/text_lines.h"
#include "engine/tween.h"
#include "engine/widgets.h"

namespace engine {

static std::vector<Game*> s_games;  // all there are, the newest last

// Finds one of the system's fonts by the name of its file, as the folders differ from one Linux to the next.
static std::filesystem::path SystemFont(const std::string& name) {
    static const auto s_files = [] {
        std::map<std::string, std::filesystem::path> files;
        for (const char* folder : {"/usr/share/fonts", "/usr/local/share/fonts"}) {
            std::error_code error;
            std::filesystem::recursive_directory_iterator at(folder, std::filesystem::directory_options::skip_permission_denied, error);
            for (; !error && at != end(at); at.increment(error)) files.emplace(at->path().filename(), at->path());
        }
        return files;
    }();
    const auto found = s_files.find(name);
    return found == s_files.end() ? std::filesystem::path(name) : found->second;
}

static std::vector<std::filesystem::path> FontFiles(const std::filesystem::path& assets) {
    std::vector<std::filesystem::path> files;
    const std::filesystem::path list = assets / "fonts.txt";
    for (const auto& [number, line] : TextLines(list)) {
        if (line[0] == '#') continue;
        const bool isOurs = line.find('/') != line.npos;
        files.push_back(isOurs ? assets / line : SystemFont(line));
        if (isOurs && !std::filesystem::exists(files.back())) LogError("{}:{}: there is no file \"{}\"", list.string(), number, line);
    }
    return files;
}

// Reads which colours are printed in place of those that texts ask for. Only "# " begins a remark, for a colour begins with # too.
static void ReadColorReplacements(const std::filesystem::path& assets, Fonts& fonts) {
    const std::filesystem::path list = assets / "inks.txt";
    for (const auto& [number, line] : TextLines(list)) {
        if (line.starts_with("# ")) continue;
        const size_t space = std::min(line.find(' '), line.size());
        const auto asked = Color::Parse(line.substr(0, space)), printed = Color::Parse(line.substr(std::min(space + 1, line.size())));
        if (asked && printed) fonts.SetColorReplacement(*asked, *printed);
        else LogError("{}:{}: \"{}\" are not two colours", list.string(), number, line);
    }
}

Game::Game(Options options) : _options(std::move(options)), _random(_options.seed), _nextInstanceId(1'000'000) {
    s_games.push_back(this);
    MakeCurrent();
    if (!_options.saves.has_filename())
        _options.saves = _options.saves.parent_path();  // drops a slash at the end: some files lie beside the folder
    if (!_options.device) _options.device = std::make_shared<SimulatedDevice>();
    _simulatedDevice = dynamic_cast<SimulatedDevice*>(_options.device.get());
    _atlases = std::make_unique<Atlases>(_options.art);
    _fonts = std::make_unique<Fonts>(FontFiles(_options.assets), _atlases.get());
    ReadColorReplacements(_options.assets, *_fonts);
    _templates = std::make_unique<Templates>(*this);
    _tweens = std::make_unique<Tweens>();
    _physics = std::make_unique<Physics>();
    _input = std::make_unique<Input>(*this);
    _sound = std::make_unique<SoundPlayer>(_options.art / "sounds", _options.sound);
    RegisterWidgets(*_templates);
    _world = Object::Make("world", nullptr);
    _interface = Object::Make("interface", nullptr);
    _interface->_realm = Realm::Interface;
    SetScreen(_options.screen);
    _world->UpdateActive(true);
    _interface->UpdateActive(true);
}

Game::~Game() {
    MakeCurrent();
    _forever.End();
    _interface->Destroy();
    _world->Destroy();
    FreeDestroyed();
    while (!_cleanup.empty()) {  // the newest service goes first, as its destructor may still use older ones
        const Cleanup last = _cleanup.back();
        _cleanup.pop_back();
        for (void*& slot : _services)
            if (slot == last.what) slot = nullptr;
        last.destroy(last.what);
    }
    std::erase(s_games, this);
    s_current = s_games.empty() ? nullptr : s_games.back();
}

size_t Game::NextServiceIndex() {
    static std::atomic<size_t> next = 0;
    return next++;
}

void Game::KeepService(size_t number, void* made, void (*destroy)(void*)) {
    if (number >= _services.size()) _services.resize(number + 16);
    _services[number] = made;
    _cleanup.push_back({made, destroy});
}

void Game::SetScreen(Vec2 size) {
    _options.screen = size;
    _interface->SetPivot({0, 0});
    _interface->SetSizeDelta(size);
}

void Game::LoadScene(int number) {
    const std::vector<Object*> stage(_world->Children().begin(), _world->Children().end());
    for (Object* object : stage)
        if (!object->survives) object->Destroy();
    const std::string key = "scene_" + std::to_string(number);
    if (_templates->Has(key)) _templates->Make(key, _world);
}

// Runs the steps in reverse order, as Pause() does: the services that were there first come last, and save what the others leave behind.
void Game::RunQuitSteps() {
    MakeCurrent();
    const auto steps = std::exchange(_atQuit, {});
    for (const auto& step : std::views::reverse(steps)) {
        try {
            step();
        } catch (...) { ReportTaskError(std::current_exception()); }
    }
}

// ---------------------------------------------------------------- hooks

void Game::EnableComponent(Component& c) {
    if (c._enabled || !c._created) return;
    c._enabled = true;
    const uint32_t hooks = c._class->hooks;
    HookList* lists = _lists[static_cast<int>(c._owner->_realm)];
    if (hooks & ComponentClass::kFrame) lists[kFrame].items.push_back(&c);
    if (hooks & ComponentClass::kLateFrame) lists[kLateFrame].items.push_back(&c);
    if (hooks & ComponentClass::kPhysics) lists[kPhysics].items.push_back(&c);
    if (!c._started) _toStart.push_back(&c);
    try {
        c.Enabled();
    } catch (...) { ReportTaskError(std::current_exception()); }
}

void Game::DisableComponent(Component& c) {
    if (!c._enabled) return;
    c._enabled = false;
    constexpr uint32_t kHooks[kListCount] = {ComponentClass::kFrame, ComponentClass::kLateFrame, ComponentClass::kPhysics};
    for (auto& realm : _lists)
        for (int i = 0; i < kListCount; ++i) {
            if (!(c._class->hooks & kHooks[i])) continue;
            HookList& list = realm[i];
            const auto it = std::find(list.items.begin(), list.items.end(), &c);
            if (it == list.items.end()) continue;
            *it = nullptr;
            list.hasNulls = true;
        }
    try {
        c.Disabled();
    } catch (...) { ReportTaskError(std::current_exception()); }
}

template <class F>
void Game::CallHooks(HookList& list, F&& call) {
    const bool outermost = !std::exchange(list.isCalling, true);
    const size_t end = list.items.size();  // components that `call` adds to the list wait for the next walk
    for (size_t i = 0; i < end && i < list.items.size(); ++i) {
        Component* c = list.items[i];
        if (!c) continue;
        try {
            call(*c);
        } catch (...) { ReportTaskError(std::current_exception()); }
    }
    if (!outermost) return;
    list.isCalling = false;
    if (std::exchange(list.hasNulls, false)) std::erase(list.items, nullptr);
}

void Game::StartNewComponents() {
    for (size_t i = 0; i < _toStart.size(); ++i) {
        Component* c = _toStart[i].Get();
        if (!c || c->_started || !c->_enabled) continue;
        c->_started = true;
        try {
            c->Started();
        } catch (...) { ReportTaskError(std::current_exception()); }
    }
    _toStart.clear();
}

void Game::FreeDestroyed() {
    for (size_t i = 0; i < _destroyed.size(); ++i) delete _destroyed[i];
    _destroyed.clear();
}

void Game::Pause(bool paused) {
    MakeCurrent();
    if (_paused == paused) return;
    _paused = paused;
    _sound->SetPaused(paused);
    std::vector<Component*> all;
    _interface->GetAllBelow<Component>(all, false);
    _world->GetAllBelow<Component>(all, false);
    std::vector<Ref<Component>> listeners;
    for (Component* c : all)
        if (c->_class->hooks & ComponentClass::kPaused) listeners.emplace_back(c);
    for (const auto& c : std::views::reverse(listeners))
        if (c) {
            try {
                c->Paused(paused);
            } catch (...) { ReportTaskError(std::current_exception()); }
        }
}

// ---------------------------------------------------------------- time

void Game::Tick() {
    ++_tick;
    HookList* lists = _lists[static_cast<int>(Realm::World)];
    constexpr auto dt = static_cast<float>(kTick);
    StartNewComponents();
    _physics->Step(dt);
    CallHooks(lists[kPhysics], [](Component& c) { c.PhysicsStep(dt); });
    CallHooks(lists[kFrame], [](Component& c) { c.Frame(dt); });
    _tweens->AdvanceTick(dt);
    _worldTimers.Advance(_worldTimers.Now() + kTick);
    CallHooks(lists[kLateFrame], [](Component& c) { c.LateFrame(dt); });
    FreeDestroyed();
}

void Game::Step(double seconds) {
    MakeCurrent();
    FlushLog();
    ++_frame;
    _frameSeconds = static_cast<float>(seconds);
    if (_simulatedDevice) _simulatedDevice->clock = _simulatedDevice->clock + Duration::FromSeconds(seconds);

    // The clocks move first: a wait that begins in this frame must not count the frame's own length.
    const double running = std::min(seconds, kLongestFrame);
    _realTimers.Move(_realTimers.Now() + seconds);
    _pausableTimers.Move(_pausableTimers.Now() + running);
    _untickedSeconds += running * _speed;
    const int64_t before = _tick;
    while (_untickedSeconds >= kTick - 1e-9) {
        _untickedSeconds -= kTick;
        Tick();
    }
    _untickedSeconds = std::max(_untickedSeconds, 0.0);
    _tickFraction = static_cast<float>(_untickedSeconds / kTick);
    _scaledFrameSeconds = static_cast<float>(static_cast<double>(_tick - before) * kTick);

    HookList* lists = _lists[static_cast<int>(Realm::Interface)];
    StartNewComponents();
    _input->Update();
    CallHooks(lists[kPhysics], [this](Component& c) { c.PhysicsStep(_frameSeconds); });
    CallHooks(lists[kFrame], [this](Component& c) { c.Frame(_frameSeconds); });
    _tweens->AdvanceFrame(_frameSeconds, _scaledFrameSeconds);
    _frameTimers.Advance(static_cast<double>(_frame));
    _realTimers.Advance(_realTimers.Now());
    _pausableTimers.Advance(_pausableTimers.Now());
    CallHooks(lists[kLateFrame], [this](Component& c) { c.LateFrame(_frameSeconds); });
    FreeDestroyed();
}

}  // namespace engine
