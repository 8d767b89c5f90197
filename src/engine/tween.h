#pragma once
// Movements that take a while. The kind of time in the call decides what they follow: Scaled ones stop at game speed 0,
// Unscaled ones never do. A tween ends without finishing when its object is destroyed; a hidden object's goes on.
//
//   MoveTo(card, {0, 40}, Unscaled{0.3}, {.ease = EaseType::BackEaseOut});
//   ScaleTo(*this, {0.9f, 0.9f}, Unscaled{0.08}).Then([this] { ... });
#include <functional>
#include <memory>
#include <span>
#include <vector>

#include "engine/describe.h"
#include "engine/object.h"

namespace engine {

ENUM(EaseType, Linear, QuadraticEaseIn, QuadraticEaseOut, QuadraticEaseInOut, CubicEaseIn, CubicEaseOut, CubicEaseInOut, QuarticEaseIn,
    QuarticEaseOut, QuarticEaseInOut, QuinticEaseIn, QuinticEaseOut, QuinticEaseInOut, SineEaseIn, SineEaseOut, SineEaseInOut,
    CircularEaseIn, CircularEaseOut, CircularEaseInOut, ExponentialEaseIn, ExponentialEaseOut, ExponentialEaseInOut, ElasticEaseIn,
    ElasticEaseOut, ElasticEaseInOut, BackEaseIn, BackEaseOut, BackEaseInOut, BounceEaseIn, BounceEaseOut, BounceEaseInOut)

float Ease(EaseType type, float t);  // turns the share of the time into the share of the way, both 0 to 1; back and elastic types overshoot

// How long a tween takes, and by which clock.
struct TweenTime {
    TweenTime(Scaled s) : seconds(static_cast<float>(s.seconds)), unscaled(false) {}
    TweenTime(Unscaled s) : seconds(static_cast<float>(s.seconds)), unscaled(true) {}
    float seconds;
    bool unscaled;
};

struct TweenOptions {
    EaseType ease = EaseType::QuadraticEaseOut;
    float delay = 0;
    int loops = 1;  // -1: for ever
    bool backAndForth = false;
    std::span<const Vec2> curve{};  // an authored curve in place of the easing: time and value, both 0 to 1
};

// A handle of a running tween, which goes on without it. Calls on a finished or stopped tween do nothing, except Then().
class Tween {
public:
    Tween() = default;
    bool IsRunning() const;
    void Stop();                              // leaves the object as it is now; the Then function is not called
    void Complete();                          // jumps to the end; the Then function is called
    Tween& Then(std::function<void()> done);  // calls `done` when the tween ends, or now if it has ended
    Task<> Wait(Life& life);                  // until the tween has ended or was stopped

private:
    friend class Tweens;
    friend struct TweenAccess;
    class Tweens* _tweens = nullptr;
    uint32_t _slot = 0, _generation = 0;
};

Tween MoveTo(Object& what, Vec2 position, TweenTime time, TweenOptions options = {});
Tween MoveWorldTo(Object& what, Vec2 worldPosition, TweenTime time, TweenOptions options = {});
Tween ScaleTo(Object& what, Vec2 scale, TweenTime time, TweenOptions options = {});
Tween RotateTo(Object& what, float degrees, TweenTime time, TweenOptions options = {});
Tween FadeTo(Object& what, float alpha, TweenTime time, TweenOptions options = {});
Tween JumpTo(Object& what, Vec2 position, float height, int jumps, TweenTime time, TweenOptions options = {});
Tween Punch(Object& what, Vec2 scale, TweenTime time, int swings = 3);  // swings the object's scale by `scale` and back, less each time
// Shakes the object's position by up to `strength`, less with each swing.
Tween Shake(Object& what, Vec2 strength, TweenTime time, int swings = 10);
// Animates any value: `apply` gets the present value in each frame, first `from`, at last `to`. Ends when `owner` is destroyed.
Tween Animate(Object& owner, float from, float to, TweenTime time, std::function<void(float)> apply, TweenOptions options = {});
void StopTweens(Object& what);

// All running tweens of a game.
class Tweens {
public:
    Tweens();
    ~Tweens();
    void AdvanceTick(float seconds);                          // moves on the tweens of objects in the world that follow game time
    void AdvanceFrame(float realSeconds, float gameSeconds);  // moves on the tweens of the interface, and all that follow real time

    struct Data;
    Data& Get() { return *_data; }

private:
    std::unique_ptr<Data> _data;
};

// Plays tweens one after the other or at the same time, with pauses and calls between them.
class Sequence {
public:
    explicit Sequence(Object& owner);
    Sequence& Append(std::function<Tween()> step);  // starts when all before have ended
    Sequence& Join(std::function<Tween()> step);    // starts together with the last appended
    Sequence& Pause(TweenTime time);
    Sequence& Call(std::function<void()> action);  // runs the action when all before have ended
    void Play();
    void Stop();

    struct Data;

private:
    std::shared_ptr<Data> _data;
};

}  // namespace engine
