#include "foundation/ui/entrance.h"

using engine::Lerp, engine::Object;

void Entrance::Created() {
    _place = Owner().Position();
    _scale = Owner().Scale();
    _alpha = Owner().alpha;
    _turn = Owner().Rotation();
}

engine::TweenTime Entrance::Time(float length) const {
    return unscaled ? engine::TweenTime(engine::Unscaled{length}) : engine::TweenTime(engine::Scaled{length});
}

void Entrance::Enabled() {
    const auto show = [this](float share) {  // `share` is 0 at the start and 1 in place; back and elastic eases go beyond 1 on the way
        Object& o = Owner();
        o.SetPosition(_place + from * (1 - share));
        o.SetScale(Lerp(fromScale * _scale, _scale, share));
        o.SetRotation(_turn + fromTurn * (1 - share));
        o.alpha = _alpha * std::clamp(Lerp(fromAlpha, 1.0f, share), 0.0f, 1.0f);
    };
    show(0);
    Owner().JumpTo(_place + from);
    _coming = engine::Animate(Owner(), 0, 1, Time(seconds), show, {.ease = ease, .delay = delay});
    if (leaveAfter <= 0) return;
    const auto leave = [this](float share) {
        Owner().SetPosition(_place + leaveTo * share);
        Owner().alpha = _alpha * (1 - share);
    };
    _going =
        engine::Animate(Owner(), 0, 1, Time(leaveSeconds), leave, {.ease = engine::EaseType::QuadraticEaseIn, .delay = delay + leaveAfter});
}

void Entrance::Stop() {
    _coming.Stop();
    _going.Stop();
    Owner().JumpTo(_place);
    Owner().SetScale(_scale);
    Owner().SetRotation(_turn);
    Owner().alpha = _alpha;
}
