#include "home/uikit/switch_button_ui.h"

void SwitchButtonUI::Initialize(bool value) {
    _handlePosition = -std::abs(_handleImageRect->Owner().Position().x);
    _toggle->Set(value, false);
    HandleOnSwitch(value, 0);
    _toggle->onChange = [this](bool on) {
        HandleOnSwitch(on, _duration);
        if (const auto changed = OnValueChange) changed(on);
    };
}

void SwitchButtonUI::HandleOnSwitch(bool on, float seconds) {
    _spriteToggle->SetSprite(on ? _onSprite : _offSprite);
    engine::Object& knob = _handleImageRect->Owner();
    const engine::Vec2 place{on ? -_handlePosition : _handlePosition, knob.Position().y};
    if (seconds > 0) engine::MoveTo(knob, place, engine::Unscaled{seconds}, {.ease = engine::EaseType::BackEaseInOut});
    else knob.JumpTo(place);
}
