#pragma once
// One running game: both object trees, the clocks, the tasks, chance, and one instance of every service. Nothing of it lives
// outside, so a test may hold two games and nothing of one player reaches the next.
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

    struct Options {
        std::filesystem::path assets;   // tables, views, strings: read as they are
        std::filesystem::path art;      // built atlases and sounds
        std::filesystem::path saves;    // the player's files
        std::filesystem::path cloud;    // the local outside world
        std::shared_ptr<Device> device; // a PaperDevice when none is given
        uint64_t seed = 1;
        bool sound = false;             // play it through the loudspeaker
        Vec2 screen{1080, 1920};        // design units
    };

    explicit Game(Options options);
    ~Game();
    Game(const Game&) = delete;

    // The game whose code is running. Constructing, stepping or destroying a game makes it the current one; so does Use().
    static Game& Current();
    static Game* CurrentOrNone();
    void Use();

    const Options& GetOptions() const { return options_; }
    Device& GetDevice() { return *options_.device; }

    // ---- time
    void Step(double seconds);                    // real seconds since the last step
    double Speed() const { return speed_; }
    void SetSpeed(double speed) { speed_ = speed < 0 ? 0 : speed; }
    double ScaledNow() const { return worldTimers_.Now(); }
    double UnscaledNow() const { return realTimers_.Now(); }
    float FrameSeconds() const { return frameSeconds_; }              // real, of the present frame
    float ScaledFrameSeconds() const { return scaledFrameSeconds_; }  // game time that passed in it
    int64_t FrameNumber() const { return frame_; }
    int64_t TickNumber() const { return tick_; }
    float Blend() const { return blend_; }        // where drawing stands between the last two ticks, 0 to 1

    // ---- things
    Object& World() { return *world_; }
    Object& Interface() { return *interface_; }
    void SetScreen(Vec2 size);                    // the interface's size, when the window changes
    Life& Forever() { return forever_; }          // for waits that belong to nobody
    void Pause(bool paused);                      // told to all components: the game went to the background or came back
    bool IsPaused() const { return paused_; }
    void Quit() { quitting_ = true; }             // asked by the game: the loop ends after this frame
    bool IsQuitting() const { return quitting_; }
    void AtQuit(std::function<void()> step) { atQuit_.push_back(std::move(step)); }  // runs once when the loop has ended, before anything goes
    void RunQuitSteps();

    // ---- parts of the engine
    Random& Chance() { return random_; }
    Templates& GetTemplates() { return *templates_; }
    Tweens& GetTweens() { return *tweens_; }
    Physics& GetPhysics() { return *physics_; }
    Input& GetInput() { return *input_; }
    Atlases& GetAtlases() { return *atlases_; }
    Fonts& GetFonts() { return *fonts_; }
    SoundPlayer& GetSound() { return *sound_; }

    // ---- the one instance of T in this game, made on first use. Those made first go last.
    template <class T>
    T& Of() {
        void*& slot = SlotAt(SlotNumber<T>());
        if (!slot) {
            auto* made = new T();
            SlotAt(SlotNumber<T>()) = made;  // the constructor may have made others
            cleanup_.push_back({made, [](void* t) { delete static_cast<T*>(t); }});
            return *made;
        }
        return *static_cast<T*>(slot);
    }
    template <class T>
    bool Has() { return SlotAt(SlotNumber<T>()) != nullptr; }

private:
    friend class Object;
    friend class Component;
    friend TimeWait Delay(Scaled, Life&);
    friend TimeWait Delay(Unscaled, Life&);
    friend TimeWait Frames(int, Life&);

    template <class T>
    static size_t SlotNumber() { static const size_t number = NextSlotNumber(); return number; }
    static size_t NextSlotNumber();
    void*& SlotAt(size_t number);

    // Components with a hook, in the order in which they were enabled. One that leaves during a walk leaves a hole.
    struct HookList {
        std::vector<Component*> items;
        bool holes = false, walking = false;
    };
    enum List { kFrame, kLateFrame, kPhysics, kLists };
    void Join(Component& component);
    void Leave(Component& component);
    template <class F> void Walk(HookList& list, F&& call);
    void StartNew();
    void Tick();
    void FreeDestroyed();

    Options options_;
    std::vector<void*> slots_;
    struct Cleanup { void* what; void (*destroy)(void*); };
    std::vector<Cleanup> cleanup_;
    Random random_;
    Timers worldTimers_, realTimers_, frameTimers_;
    double speed_ = 1, left_ = 0;
    float frameSeconds_ = 0, scaledFrameSeconds_ = 0, blend_ = 1;
    int64_t frame_ = 0, tick_ = 0;
    bool paused_ = false, quitting_ = false;
    Life forever_;
    HookList lists_[2][kLists];
    std::vector<Ref<Component>> toStart_;
    std::vector<Object*> destroyed_;
    std::vector<std::function<void()>> atQuit_;
    int32_t nextInstanceId_;
    std::unique_ptr<Atlases> atlases_;
    std::unique_ptr<Fonts> fonts_;
    std::unique_ptr<Templates> templates_;
    std::unique_ptr<Tweens> tweens_;
    std::unique_ptr<Physics> physics_;
    std::unique_ptr<Input> input_;
    std::unique_ptr<SoundPlayer> sound_;
    Object* world_ = nullptr;
    Object* interface_ = nullptr;
};

}  // namespace engine
