#include "home/uikit/button_hold.h"

using engine::Delay, engine::PointerEvent, engine::Scaled;

void ButtonHold::OnDown(const PointerEvent&) {
    _isPointerDown = true;
    CheckHolding();
}

void ButtonHold::OnUp(const PointerEvent&) {
    _isPointerDown = false;
    CheckHolding();
    if (const auto up = onPointerUp) up();
}

void ButtonHold::OnCancelled() {
    if (!std::exchange(_isPointerDown, false)) return;
    StopHolding();
    if (const auto up = onPointerUp) up();  // what was bought until here is summed up, too
}

void ButtonHold::Disabled() {
    _isPointerDown = false;
    StopHolding();
}

void ButtonHold::StartHolding() {
    if (_isHolding) return;
    _isHolding = true;
    _holding.Restart();
    Repeat().Forget();
}

void ButtonHold::StopHolding() {
    _isHolding = false;
    _holding.End();
}

engine::Task<> ButtonHold::Repeat() {
    Press();
    for (double wait = 0.5; IsPressing(); wait = 0.05) {
        co_await Delay(Scaled{wait}, _holding);
        Press();
    }
}

void ButtonHold::Press() {
    if (!IsActive()) return;
    _squash.Stop();
    Owner().SetScale(1);
    _squash = engine::Punch(Owner(), {-0.06f, -0.06f}, engine::Unscaled{0.12}, 1);
    if (const auto press = onClick) press();
}
