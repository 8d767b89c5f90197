#pragma once
// One running game: both object trees, the clocks, the tasks, the random numbers, and one instance of every service. None of it is
// global, so a test may hold two games, and nothing of one player reaches the next.
//
// The caller decides how time passes: Step(1/60 s) once for each drawn frame, or as fast as the machine can. Each step runs
// the world in ticks of 0.02 s of game time (contacts and physics, frame hooks, tweens, waits, late hooks), then the interface once.
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/device.h"
#include "engine/object.h"
#include "engine/random.h"

namespace engine {

class Atlases;
class Fonts;
class Input;
class Physics;
class SoundPlayer;
class Templates;
class Tweens;

class Game {
public:
    static constexpr double kTick = 0.02;
    static constexpr double kLongestFrame = 0.25;  // seconds: after a longer pause the world goes on as if only so much had passed

    struct Options {
        std::filesystem::path assets;    // tables, views, strings: read as they are
        std::filesystem::path art;       // built atlases and sounds
        std::filesystem::path saves;     // the player's files
        std::filesystem::path cloud;     // data of the local accounts, cloud, ads and store (src/outside)
        std::shared_ptr<Device> device;  // a SimulatedDevice when none is given
        uint64_t seed = 1;
        bool sound = false;       // play it through the loudspeaker
        bool watched = true;      // false: there will be no picture, so sparks and the like can be left out
        Vec2 screen{1080, 1920};  // design units
    };

    explicit Game(Options options);
    ~Game();
    Game(const Game&) = delete;

    // The game whose code is running. Constructing, stepping or destroying a game makes it the current one; so does MakeCurrent().
    static Game& Current() { return *s_current; }
    static Game* CurrentOrNone() { return s_current; }
    void MakeCurrent() { s_current = this; }

    const Options& GetOptions() const { return _options; }
    bool IsPainted() const { return _options.watched; }  // false in a game that is only simulated, without pictures
    Device& GetDevice() { return *_options.device; }

    // ---- time
    void Step(double seconds);  // real seconds since the last step
    double Speed() const { return _speed; }
    void SetSpeed(double speed) { _speed = speed < 0 ? 0 : speed; }
    double ScaledNow() const { return _worldTimers.Now(); }   // seconds of game time since the game's start
    double UnscaledNow() const { return _realTimers.Now(); }  // real seconds since the game's start
    double SecondsUnpaused() const { return _pausableTimers.Now(); }
    float ScaledFrameSeconds() const { return _scaledFrameSeconds; }  // game time that passed in the present frame
    int64_t FrameNumber() const { return _frame; }
    int64_t TickNumber() const { return _tick; }
    float TickFraction() const { return _tickFraction; }  // where drawing stands between the last two ticks, 0 to 1

    // ---- things
    Object& World() { return *_world; }
    Object& Interface() { return *_interface; }
    // Destroys the objects directly below the world, except those with Object::survives, and makes the template scene_<number> there, if
    // there is one. The interface stays as it is.
    void LoadScene(int number);
    void SetScreen(Vec2 size);            // the interface's size, when the window changes
    Life& Forever() { return _forever; }  // for waits that end only with the game
    void Pause(bool paused);              // told to all components: the game went to the background or came back
    // Grows whenever an object of the realm comes, goes, changes its size or its place among its siblings. Layouts are checked only then.
    int64_t LayoutChanges(Realm realm) const { return _layoutChanges[static_cast<int>(realm)]; }
    bool isHurrying = false;           // set while the game loads: frames do not wait for the display
    void Quit() { _quitting = true; }  // ends the game after this frame
    bool IsQuitting() const { return _quitting; }
    // `step` runs once after the loop, before anything is destroyed.
    void AtQuit(std::function<void()> step) { _atQuit.push_back(std::move(step)); }
    void RunQuitSteps();

    // ---- parts of the engine
    Random& GetRandom() { return _random; }
    Templates& GetTemplates() { return *_templates; }
    Tweens& GetTweens() { return *_tweens; }
    Physics& GetPhysics() { return *_physics; }
    Input& GetInput() { return *_input; }
    Atlases& GetAtlases() { return *_atlases; }
    Fonts& GetFonts() { return *_fonts; }
    SoundPlayer& GetSound() { return *_sound; }

    // ---- the one instance of T in this game, made on first use. They are destroyed in reverse order.
    template <class T>
    T& Of() {
        const size_t number = IndexOfService<T>();
        if (number >= _services.size() || !_services[number]) KeepService(number, new T(), [](void* t) { delete static_cast<T*>(t); });
        return *static_cast<T*>(_services[number]);
    }
    template <class T>
    bool Has() {
        const size_t number = IndexOfService<T>();
        return number < _services.size() && _services[number];
    }

private:
    friend class Object;
    friend class Component;
    friend TimeWait Delay(Scaled, Life&);
    friend TimeWait Delay(Unscaled, Life&);
    friend TimeWait Delay(UnscaledSecondsWhileRunning, Life&);
    friend TimeWait Frames(int, Life&);

    template <class T>
    static size_t IndexOfService() {
        static const size_t number = NextServiceIndex();
        return number;
    }
    static size_t NextServiceIndex();
    void KeepService(size_t number, void* made, void (*destroy)(void*));

    // Components with a hook, in the order in which they were enabled. A disabled one leaves null in its place, which is removed at the end of
    // the next walk through the list.
    struct HookList {
        std::vector<Component*> items;
        bool hasNulls = false, isCalling = false;
    };
    // The places in _lists: a HookList for each of these hooks.
    enum List { kFrame, kLateFrame, kPhysics, kListCount };
    void EnableComponent(Component& component);
    void DisableComponent(Component& component);
    template <class F>
    void CallHooks(HookList& list, F&& call);
    void StartNewComponents();
    void Tick();
    void FreeDestroyed();

    inline static Game* s_current = nullptr;
    Options _options;
    SimulatedDevice* _simulatedDevice = nullptr;  // the device in _options if it is a simulated one, whose clock this game sets; else null
    std::vector<void*> _services;
    struct Cleanup {
        void* what;
        void (*destroy)(void*);
    };
    std::vector<Cleanup> _cleanup;  // how to destroy each of _services, in the order in which they were made
    Random _random;
    // Waits in game time, in real time, in real time without long pauses, and in frames.
    Timers _worldTimers, _realTimers, _pausableTimers, _frameTimers;
    double _speed = 1, _untickedSeconds = 0;  // _untickedSeconds: game time that has passed since the last tick
    float _frameSeconds = 0, _scaledFrameSeconds = 0, _tickFraction = 1;
    int64_t _frame = 0, _tick = 0, _layoutChanges[2] = {};  // _layoutChanges: a count for each Realm
    bool _paused = false, _quitting = false;
    Life _forever{nullptr};  // ends only with the game; see Forever()
    HookList _lists[2][kListCount];
    std::vector<Ref<Component>> _toStart;
    std::vector<Object*> _destroyed;
    std::vector<std::function<void()>> _atQuit;
    int32_t _nextInstanceId;
    std::unique_ptr<Atlases> _atlases;
    std::unique_ptr<Fonts> _fonts;
    std::unique_ptr<Templates> _templates;
    std::unique_ptr<Tweens> _tweens;
    std::unique_ptr<Physics> _physics;
    std::unique_ptr<Input> _input;
    std::unique_ptr<SoundPlayer> _sound;
    Object* _world = nullptr;
    Object* _interface = nullptr;  // the root of all objects of the user interface
};

inline Game& Component::GetGame() const { return _owner->GetGame(); }

}  // namespace engine
