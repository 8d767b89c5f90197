#pragma once
#include "engine/widgets.h"

// A switch whose knob slides.
class SwitchButtonUI : public engine::Component {
public:
    void Initialize(bool value);
    std::function<void(bool)> OnValueChange;
    engine::Ref<engine::Toggle> _toggle;
    engine::Ref<engine::Image> _spriteToggle, _handleImageRect;
    std::string _onSprite, _offSprite;
    float _duration = 0.15f;
    DESCRIBE(SwitchButtonUI, _toggle, _spriteToggle, _handleImageRect, _onSprite, _offSprite, _duration)

private:
    void HandleOnSwitch(bool on, float seconds);
    float _handlePosition = 0;  // where the knob is when off
};
