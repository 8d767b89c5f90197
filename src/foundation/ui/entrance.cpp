#include "foundation/ui/entrance.h"

using engine::Lerp, engine::Object;

void Entrance::Created() {
    _finalPlace = Owner().Position();
    _finalScale = Owner().Scale();
    _finalAlpha = Owner().alpha;
    _finalRotation = Owner().Rotation();
}

engine::TweenTime Entrance::Time(float length) const {
    return unscaled ? engine::TweenTime(engine::Unscaled{length}) : engine::TweenTime(engine::Scaled{length});
}

void Entrance::Enabled() {
    const auto show = [this](float share) {  // `share` is 0 at the start and 1 in place; back and elastic eases go beyond 1 on the way
        Object& o = Owner();
        o.SetPosition(_finalPlace + from * (1 - share));
        o.SetScale(Lerp(fromScale * _finalScale, _finalScale, share));
        o.SetRotation(_finalRotation + fromTurn * (1 - share));
        o.alpha = _finalAlpha * std::clamp(Lerp(fromAlpha, 1.0f, share), 0.0f, 1.0f);
    };
    show(0);
    Owner().JumpTo(_finalPlace + from);
    _enterMotion = engine::Animate(Owner(), 0, 1, Time(seconds), show, {.ease = ease, .delay = delay});
    if (leaveAfter <= 0) return;
    const auto leave = [this](float share) {
        Owner().SetPosition(_finalPlace + leaveTo * share);
        Owner().alpha = _finalAlpha * (1 - share);
    };
    _leaveMotion =
        engine::Animate(Owner(), 0, 1, Time(leaveSeconds), leave, {.ease = engine::EaseType::QuadraticEaseIn, .delay = delay + leaveAfter});
}

void Entrance::Stop() {
    _enterMotion.Stop();
    _leaveMotion.Stop();
    Owner().JumpTo(_finalPlace);
    Owner().SetScale(_finalScale);
    Owner().SetRotation(_finalRotation);
    Owner().alpha = _finalAlpha;
}
