#include "engine/game.h"

#include <atomic>

#include "engine/draw/atlas.h"
#include "engine/draw/text.h"
#include "engine/input.h"
#include "engine/log.h"
#include "engine/physics.h"
#include "engine/sound.h"
#include "engine/templates.h"
#include "engine/tween.h"
#include "engine/widgets.h"

namespace engine {

static Game* s_current = nullptr;

Game& Game::Current() { return *s_current; }
Game* Game::CurrentOrNone() { return s_current; }
void Game::Use() { s_current = this; }

static std::vector<std::filesystem::path> FontFiles() {
    return {"/usr/share/fonts/truetype/dosis/Dosis-ExtraBold.ttf", "/usr/share/fonts/opentype/dosis/Dosis-ExtraBold.otf",
            "/usr/share/fonts/truetype/noto/NotoSansCJK-Bold.ttc", "/usr/share/fonts/truetype/dejavu/DejaVuSans-Bold.ttf"};
}

Game::Game(Options options) : options_(std::move(options)), random_(options_.seed), nextInstanceId_(1'000'000) {
    Use();
    if (!options_.device) options_.device = std::make_shared<PaperDevice>();
    atlases_ = std::make_unique<Atlases>(options_.art);
    fonts_ = std::make_unique<Fonts>(FontFiles(), atlases_.get());
    templates_ = std::make_unique<Templates>(*this);
    tweens_ = std::make_unique<Tweens>();
    physics_ = std::make_unique<Physics>();
    input_ = std::make_unique<Input>(*this);
    sound_ = std::make_unique<SoundPlayer>(options_.art / "sounds", options_.sound);
    RegisterWidgets(*templates_);
    world_ = Object::Make("world", nullptr);
    interface_ = Object::Make("interface", nullptr);
    interface_->realm_ = Realm::Interface;
    SetScreen(options_.screen);
    world_->UpdateActive(true);
    interface_->UpdateActive(true);
}

Game::~Game() {
    Use();
    forever_.End();
    interface_->Destroy();
    world_->Destroy();
    FreeDestroyed();
    while (!cleanup_.empty()) {  // services made last go first; one may still reach those before it
        const Cleanup last = cleanup_.back();
        cleanup_.pop_back();
        for (void*& slot : slots_)
            if (slot == last.what) slot = nullptr;
        last.destroy(last.what);
    }
    if (s_current == this) s_current = nullptr;
}

size_t Game::NextSlotNumber() {
    static std::atomic<size_t> next = 0;
    return next++;
}

void*& Game::SlotAt(size_t number) {
    if (number >= slots_.size()) slots_.resize(number + 16);
    return slots_[number];
}

void Game::SetScreen(Vec2 size) {
    options_.screen = size;
    interface_->SetPivot({0, 0});
    interface_->SetSizeDelta(size);
}

void Game::RunQuitSteps() {
    Use();
    for (auto& step : std::exchange(atQuit_, {})) {
        try { step(); } catch (...) { ReportTaskError(std::current_exception()); }
    }
}

// ---------------------------------------------------------------- hooks

void Game::Join(Component& c) {
    if (c.enabled_ || !c.created_) return;
    c.enabled_ = true;
    const uint32_t hooks = c.class_->hooks;
    HookList* lists = lists_[static_cast<int>(c.owner_->realm_)];
    if (hooks & ComponentClass::kFrame) lists[kFrame].items.push_back(&c);
    if (hooks & ComponentClass::kLateFrame) lists[kLateFrame].items.push_back(&c);
    if (hooks & ComponentClass::kPhysics) lists[kPhysics].items.push_back(&c);
    if (!c.started_) toStart_.push_back(&c);
    try { c.Enabled(); } catch (...) { ReportTaskError(std::current_exception()); }
}

void Game::Leave(Component& c) {
    if (!c.enabled_) return;
    c.enabled_ = false;
    constexpr uint32_t kHooks[kLists] = {ComponentClass::kFrame, ComponentClass::kLateFrame, ComponentClass::kPhysics};
    for (auto& realm : lists_)
        for (int i = 0; i < kLists; ++i) {
            if (!(c.class_->hooks & kHooks[i])) continue;
            HookList& list = realm[i];
            const auto it = std::find(list.items.begin(), list.items.end(), &c);
            if (it == list.items.end()) continue;
            *it = nullptr;
            list.holes = true;
        }
    try { c.Disabled(); } catch (...) { ReportTaskError(std::current_exception()); }
}

template <class F>
void Game::Walk(HookList& list, F&& call) {
    const bool outermost = !std::exchange(list.walking, true);
    const size_t end = list.items.size();  // who comes meanwhile is called from the next time on
    for (size_t i = 0; i < end && i < list.items.size(); ++i) {
        Component* c = list.items[i];
        if (!c) continue;
        try { call(*c); } catch (...) { ReportTaskError(std::current_exception()); }
    }
    if (!outermost) return;
    list.walking = false;
    if (std::exchange(list.holes, false)) std::erase(list.items, nullptr);
}

void Game::StartNew() {
    for (size_t i = 0; i < toStart_.size(); ++i) {
        Component* c = toStart_[i].Get();
        if (!c || c->started_ || !c->enabled_) continue;
        c->started_ = true;
        try { c->Started(); } catch (...) { ReportTaskError(std::current_exception()); }
    }
    toStart_.clear();
}

void Game::FreeDestroyed() {
    for (size_t i = 0; i < destroyed_.size(); ++i) delete destroyed_[i];
    destroyed_.clear();
}

void Game::Pause(bool paused) {
    Use();
    if (paused_ == paused) return;
    paused_ = paused;
    std::vector<Component*> all;
    interface_->GetAllBelow<Component>(all, false);
    world_->GetAllBelow<Component>(all, false);
    std::vector<Ref<Component>> listeners;
    for (Component* c : all)
        if (c->class_->hooks & ComponentClass::kPaused) listeners.emplace_back(c);
    for (const auto& c : listeners)
        if (c) {
            try { c->Paused(paused); } catch (...) { ReportTaskError(std::current_exception()); }
        }
}

// ---------------------------------------------------------------- time

void Game::Tick() {
    ++tick_;
    HookList* lists = lists_[static_cast<int>(Realm::World)];
    constexpr auto dt = static_cast<float>(kTick);
    StartNew();
    physics_->Step(dt);
    Walk(lists[kPhysics], [](Component& c) { c.PhysicsStep(dt); });
    Walk(lists[kFrame], [](Component& c) { c.Frame(dt); });
    tweens_->AdvanceTick(dt);
    worldTimers_.Advance(worldTimers_.Now() + kTick);
    Walk(lists[kLateFrame], [](Component& c) { c.LateFrame(dt); });
    FreeDestroyed();
}

void Game::Step(double seconds) {
    Use();
    ++frame_;
    frameSeconds_ = static_cast<float>(seconds);
    if (auto* paper = dynamic_cast<PaperDevice*>(options_.device.get())) paper->clock = paper->clock + Duration::FromSeconds(seconds);

    // A long pause is not caught up: the world goes on where it stood.
    left_ += std::min(seconds, 0.25) * speed_;
    const int64_t before = tick_;
    while (left_ >= kTick - 1e-9) {
        left_ -= kTick;
        Tick();
    }
    left_ = std::max(left_, 0.0);
    blend_ = static_cast<float>(left_ / kTick);
    scaledFrameSeconds_ = static_cast<float>(static_cast<double>(tick_ - before) * kTick);

    HookList* lists = lists_[static_cast<int>(Realm::Interface)];
    StartNew();
    input_->Update();
    Walk(lists[kPhysics], [this](Component& c) { c.PhysicsStep(frameSeconds_); });
    Walk(lists[kFrame], [this](Component& c) { c.Frame(frameSeconds_); });
    tweens_->AdvanceFrame(frameSeconds_, scaledFrameSeconds_);
    frameTimers_.Advance(static_cast<double>(frame_));
    realTimers_.Advance(realTimers_.Now() + seconds);
    Walk(lists[kLateFrame], [this](Component& c) { c.LateFrame(frameSeconds_); });
    FreeDestroyed();
}

}  // namespace engine
