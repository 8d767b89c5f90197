#include "engine/tween.h"

#include <algorithm>
#include <cmath>

#include "engine/game.h"

namespace engine {

// ---------------------------------------------------------------- easings

// The ease-in curve of a family. Each family has three members in EaseType, beginning with the quadratic ones as family 0.
static float EaseIn(int family, float t) {
    constexpr float kPi = 3.14159265f;
    switch (family) {
        case 0: return t * t;
        case 1: return t * t * t;
        case 2: return t * t * t * t;
        case 3: return t * t * t * t * t;
        case 4: return 1 - std::cos(t * kPi / 2);
        case 5: return 1 - std::sqrt(std::max(0.f, 1 - t * t));
        case 6: return t <= 0 ? 0 : std::exp2(10 * (t - 1));
        case 7: return t <= 0 || t >= 1 ? t : -std::exp2(10 * (t - 1)) * std::sin((t - 1.075f) * 2 * kPi / 0.3f);
        case 8: return t * t * (2.70158f * t - 1.70158f);
        default: {  // BounceEaseIn: the bounces of a falling ball, played backwards
            const float u = 1 - t;
            const auto bounce = [](float x) {
                if (x < 1 / 2.75f) return 7.5625f * x * x;
                if (x < 2 / 2.75f) return x -= 1.5f / 2.75f, 7.5625f * x * x + 0.75f;
                if (x < 2.5f / 2.75f) return x -= 2.25f / 2.75f, 7.5625f * x * x + 0.9375f;
                return x -= 2.625f / 2.75f, 7.5625f * x * x + 0.984375f;
            };
            return 1 - bounce(u);
        }
    }
}

float Ease(EaseType type, float t) {
    t = std::clamp(t, 0.f, 1.f);
    if (type == EaseType::Linear) return t;
    const int n = static_cast<int>(type) - 1;
    switch (n % 3) {
        case 0: return EaseIn(n / 3, t);
        case 1: return 1 - EaseIn(n / 3, 1 - t);
        default: return t < 0.5f ? EaseIn(n / 3, 2 * t) / 2 : 1 - EaseIn(n / 3, 2 - 2 * t) / 2;
    }
}

static float ValueOnCurve(std::span<const Vec2> curve, float t) {
    if (t <= curve.front().x) return curve.front().y;
    for (size_t i = 1; i < curve.size(); ++i)
        if (t <= curve[i].x) return Lerp(curve[i - 1].y, curve[i].y, (t - curve[i - 1].x) / std::max(1e-6f, curve[i].x - curve[i - 1].x));
    return curve.back().y;
}

// ---------------------------------------------------------------- running tweens

struct Tweens::Data {
    enum class What : uint8_t { Position, Scale, Rotation, Alpha, Jump, Punch, Shake, Free };  // what a tween changes
    // When a tween moves on: with the world's ticks, or in each frame by game time or by real time.
    enum Clock : uint8_t { Tick, ScaledFrame, RealFrame, ClockCount };
    struct RunningTween {
        // generation: changes when the slot is used for another tween, so that a Tween knows whether its own still runs.
        uint32_t generation = 0, slot = 0;
        bool alive = false;
        What what{};
        Clock clock{};
        Ref<Object> target;
        float seconds = 0, passed = 0, height = 0;
        float from[4]{}, to[4]{};
        int swings = 0;  // how many hops a Jump has, or how many swings to one side a Punch or a Shake
        TweenOptions options;
        std::vector<Vec2> curve;
        std::function<void(float)> apply;
        std::function<void()> done;
        std::vector<Completion<>*> waiters;
    };
    std::deque<RunningTween> slots;  // a deque, so that running tweens keep their addresses while handlers start new ones
    std::vector<uint32_t> free;      // the indices of slots without a running tween
    struct List {
        std::vector<RunningTween*> order;                  // the running tweens, the oldest first
        bool isAdvancing = false, hasEndedTweens = false;  // hasEndedTweens: `order` has tweens to remove
    } tweensByClock[ClockCount];

    void Set(RunningTween& r, float share);
    void End(RunningTween& r, bool finished);
    void Advance(Clock clock, float seconds);
};

void Tweens::Data::Set(RunningTween& r, float share) {
    Object* o = r.target.Get();
    const float e = r.curve.empty() ? Ease(r.options.ease, share) : ValueOnCurve(r.curve, share);
    const auto at = [&](int i) { return Lerp(r.from[i], r.to[i], e); };
    switch (r.what) {
        case What::Position: o->SetPosition({at(0), at(1)}); break;
        case What::Scale: o->SetScale({at(0), at(1)}); break;
        case What::Rotation: o->SetRotation(at(0)); break;
        case What::Alpha: o->alpha = at(0); break;
        case What::Jump: {
            const float part = std::fmod(share * static_cast<float>(r.swings), 1.f);
            o->SetPosition({at(0), at(1) + (share >= 1 ? 0 : r.height * 4 * part * (1 - part))});
            break;
        }
        case What::Punch: {
            const float swing = share >= 1 ? 0 : std::sin(share * 3.14159265f * static_cast<float>(r.swings)) * (1 - share);
            o->SetScale({r.from[0] + r.to[0] * swing, r.from[1] + r.to[1] * swing});
            break;
        }
        case What::Shake: {
            const float step = std::floor(share * static_cast<float>(r.swings));
            const float side = static_cast<int>(step) % 2 ? -1.f : 1.f;
            const float swing = share >= 1 ? 0 : side * (1 - share);
            o->SetPosition({r.from[0] + r.to[0] * swing, r.from[1] + r.to[1] * swing * (static_cast<int>(step) % 3 ? 1.f : -1.f)});
            break;
        }
        case What::Free:
            if (r.apply) r.apply(at(0));
            break;
    }
}

void Tweens::Data::End(RunningTween& r, bool finished) {
    if (!r.alive) return;
    r.alive = false;
    tweensByClock[r.clock].hasEndedTweens = true;
    r.target = nullptr;
    r.apply = nullptr;
    const auto done = std::exchange(r.done, nullptr);
    if (finished && done) {
        try {
            done();
        } catch (...) { ReportTaskError(std::current_exception()); }
    }
    while (!r.waiters.empty()) {  // a task that is resumed may end the waits of others, which then leave the list
        Completion<>* w = r.waiters.back();
        r.waiters.pop_back();
        w->Set(finished);
    }
}

void Tweens::Data::Advance(Clock clock, float seconds) {
    List& list = tweensByClock[clock];
    const bool outermost = !std::exchange(list.isAdvancing, true);
    const bool isWatched = Game::Current().IsPainted();
    const size_t end = list.order.size();
    for (size_t i = 0; i < end; ++i) {
        RunningTween& r = *list.order[i];
        if (!r.alive) continue;
        if (!r.target) {
            End(r, false);
            continue;
        }
        if (r.options.loops < 0 && clock != Tick && r.what != What::Free && !isWatched) continue;  // endless movement that nobody sees
        r.passed += seconds;
        const float at = r.passed - r.options.delay;
        if (at < 0) continue;
        const float rounds = r.seconds > 0 ? at / r.seconds : 1e9f;
        const bool over = r.options.loops >= 0 && rounds >= static_cast<float>(r.options.loops);
        const float round = over ? static_cast<float>(r.options.loops) : rounds;
        float share = over ? 1 : round - std::floor(round);
        const int number = over ? r.options.loops - 1 : static_cast<int>(round);
        if (r.options.backAndForth && number % 2) share = 1 - share;
        const uint32_t generation = r.generation;
        try {
            Set(r, share);
        } catch (...) { ReportTaskError(std::current_exception()); }
        if (over && r.alive && r.generation == generation) End(r, true);
    }
    if (!outermost) return;
    list.isAdvancing = false;
    if (!std::exchange(list.hasEndedTweens, false)) return;
    std::erase_if(list.order, [&](const RunningTween* r) {
        if (r->alive) return false;
        free.push_back(r->slot);
        return true;
    });
}

Tweens::Tweens() : _data(std::make_unique<Data>()) {}
Tweens::~Tweens() = default;

void Tweens::AdvanceTick(float seconds) { _data->Advance(Data::Tick, seconds); }

void Tweens::AdvanceFrame(float realSeconds, float gameSeconds) {
    if (gameSeconds > 0) _data->Advance(Data::ScaledFrame, gameSeconds);
    _data->Advance(Data::RealFrame, realSeconds);
}

// ---------------------------------------------------------------- handles

// Starts, finds and ends the running tweens that Tween handles refer to.
struct TweenAccess {
    using Data = Tweens::Data;
    using What = Data::What;

    static Data::RunningTween* Find(const Tween& t) {
        if (!t._tweens) return nullptr;
        Data::RunningTween& r = t._tweens->Get().slots[t._slot];
        return r.alive && r.generation == t._generation ? &r : nullptr;
    }

    static void RemoveWaiter(const Tween& t, Completion<>* over) { std::erase(t._tweens->Get().slots[t._slot].waiters, over); }

    static Tween Start(Object& target, What what, std::initializer_list<float> from, std::initializer_list<float> to, TweenTime time,
        const TweenOptions& options, int swings = 0, float height = 0, std::function<void(float)> apply = {}) {
        Tweens& tweens = target.GetGame().GetTweens();
        Data& data = tweens.Get();
        uint32_t slot;
        if (!data.free.empty()) {
            slot = data.free.back();
            data.free.pop_back();
        } else {
            slot = static_cast<uint32_t>(data.slots.size());
            data.slots.emplace_back();
        }
        Data::RunningTween& r = data.slots[slot];
        ++r.generation;
        r.alive = true;
        r.slot = slot;
        r.what = what;
        r.clock = time.unscaled ? Data::RealFrame : target.GetRealm() == Realm::World ? Data::Tick : Data::ScaledFrame;
        r.target = &target;
        std::copy(from.begin(), from.end(), r.from);
        std::copy(to.begin(), to.end(), r.to);
        r.seconds = time.seconds;
        r.passed = 0;
        r.swings = swings;
        r.height = height;
        r.options = options;
        r.curve.assign(options.curve.begin(), options.curve.end());
        r.options.curve = {};
        r.apply = std::move(apply);
        data.tweensByClock[r.clock].order.push_back(&r);
        Tween t;
        t._tweens = &tweens;
        t._slot = slot;
        t._generation = r.generation;
        if (time.seconds <= 0 && options.delay <= 0) t.Complete();
        return t;
    }

    static void End(const Tween& t, bool finished) {
        if (Data::RunningTween* r = Find(t)) {
            if (finished && r->target) t._tweens->Get().Set(*r, r->options.backAndForth && r->options.loops % 2 == 0 ? 0.f : 1.f);
            t._tweens->Get().End(*r, finished);
        }
    }
};

bool Tween::IsRunning() const { return TweenAccess::Find(*this) != nullptr; }
void Tween::Stop() { TweenAccess::End(*this, false); }
void Tween::Complete() { TweenAccess::End(*this, true); }

Tween& Tween::Then(std::function<void()> done) {
    if (auto* r = TweenAccess::Find(*this)) r->done = std::move(done);
    else if (done) done();  // the tween has ended already; one of 0 seconds ends when it is made
    return *this;
}

Task<> Tween::Wait(Life& life) {
    auto* r = TweenAccess::Find(*this);
    if (!r) co_return;
    const Tween self = *this;
    Completion<> over;
    r->waiters.push_back(&over);
    struct Leave {  // takes `over` off the tween's list of waiters when this wait ends, also when it is cancelled
        const Tween& tween;
        Completion<>* over;
        ~Leave() { TweenAccess::RemoveWaiter(tween, over); }
    } leave{self, &over};
    co_await over.Wait(life);
}

Tween MoveTo(Object& what, Vec2 to, TweenTime time, TweenOptions options) {
    const Vec2 from = what.Position();
    return TweenAccess::Start(what, TweenAccess::What::Position, {from.x, from.y}, {to.x, to.y}, time, options);
}

Tween MoveWorldTo(Object& what, Vec2 to, TweenTime time, TweenOptions options) {
    const Vec2 from = what.Position();
    what.SetWorldPosition(to);
    const Vec2 end = what.Position();
    what.JumpTo(from);
    return MoveTo(what, end, time, options);
}

Tween ScaleTo(Object& what, Vec2 to, TweenTime time, TweenOptions options) {
    const Vec2 from = what.Scale();
    return TweenAccess::Start(what, TweenAccess::What::Scale, {from.x, from.y}, {to.x, to.y}, time, options);
}

Tween RotateTo(Object& what, float degrees, TweenTime time, TweenOptions options) {
    return TweenAccess::Start(what, TweenAccess::What::Rotation, {what.Rotation()}, {degrees}, time, options);
}

Tween FadeTo(Object& what, float alpha, TweenTime time, TweenOptions options) {
    return TweenAccess::Start(what, TweenAccess::What::Alpha, {what.alpha}, {alpha}, time, options);
}

Tween JumpTo(Object& what, Vec2 to, float height, int jumps, TweenTime time, TweenOptions options) {
    const Vec2 from = what.Position();
    options.ease = EaseType::Linear;
    return TweenAccess::Start(what, TweenAccess::What::Jump, {from.x, from.y}, {to.x, to.y}, time, options, std::max(1, jumps), height);
}

Tween Punch(Object& what, Vec2 scale, TweenTime time, int swings) {
    const Vec2 from = what.Scale();
    return TweenAccess::Start(what, TweenAccess::What::Punch, {from.x, from.y}, {scale.x, scale.y}, time, {}, swings);
}

Tween Shake(Object& what, Vec2 strength, TweenTime time, int swings) {
    const Vec2 from = what.Position();
    return TweenAccess::Start(what, TweenAccess::What::Shake, {from.x, from.y}, {strength.x, strength.y}, time, {}, swings);
}

Tween Animate(Object& owner, float from, float to, TweenTime time, std::function<void(float)> apply, TweenOptions options) {
    return TweenAccess::Start(owner, TweenAccess::What::Free, {from}, {to}, time, options, 0, 0, std::move(apply));
}

void StopTweens(Object& what) {
    Tweens::Data& data = what.GetGame().GetTweens().Get();
    for (const Tweens::Data::List& list : data.tweensByClock)
        for (size_t i = 0; i < list.order.size(); ++i)
            if (Tweens::Data::RunningTween& r = *list.order[i]; r.alive && r.target.Get() == &what) data.End(r, false);
}

// ---------------------------------------------------------------- sequences

struct Sequence::Data {
    struct Step {
        std::vector<std::function<Tween()>> tweens;
        std::function<void()> action;
        float seconds = 0;
        bool unscaled = false;
    };
    Ref<Object> owner;
    std::vector<Step> steps;
    std::vector<Tween> running;
    Life life{nullptr};
};

Sequence::Sequence(Object& owner) : _data(std::make_shared<Data>()) { _data->owner = &owner; }

Sequence& Sequence::Append(std::function<Tween()> step) {
    _data->steps.push_back({{std::move(step)}, {}, 0, false});
    return *this;
}

Sequence& Sequence::Join(std::function<Tween()> step) {
    if (_data->steps.empty()) return Append(std::move(step));
    _data->steps.back().tweens.push_back(std::move(step));
    return *this;
}

Sequence& Sequence::Pause(TweenTime time) {
    _data->steps.push_back({{}, {}, time.seconds, time.unscaled});
    return *this;
}

Sequence& Sequence::Call(std::function<void()> action) {
    _data->steps.push_back({{}, std::move(action), 0, false});
    return *this;
}

static Task<> PlaySteps(std::shared_ptr<Sequence::Data> data) {
    for (size_t i = 0; i < data->steps.size(); ++i) {
        if (!data->owner) co_return;
        const auto& step = data->steps[i];
        if (step.action) step.action();
        if (step.seconds > 0) {
            if (step.unscaled) co_await Delay(Unscaled{step.seconds}, data->life);
            else co_await Delay(Scaled{step.seconds}, data->life);
        }
        data->running.clear();
        for (const auto& start : step.tweens) data->running.push_back(start());
        for (size_t t = 0; t < data->running.size(); ++t) co_await data->running[t].Wait(data->life);
    }
}

void Sequence::Play() {
    _data->life.Restart();
    PlaySteps(_data).Forget();
}

void Sequence::Stop() {
    const auto data = _data;
    for (Tween& t : data->running) t.Stop();
    data->life.End();
}

}  // namespace engine
