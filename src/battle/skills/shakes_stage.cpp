#include "battle/skills/shakes_stage.h"

void ShakesStage::Enabled() {
    _camera = engine::Camera::Of(GetGame());
    _left = seconds;
}

void ShakesStage::Frame(float step) {
    if (_left <= 0) return;
    _left = std::max(0.0f, _left - step);
    constexpr float kSwings = 60;  // speed of the shaking in radians a second; sideways it is a little faster
    const float left = _left / seconds;
    Push(engine::Vec2{std::sin(_left * kSwings * 1.3f), std::cos(_left * kSwings)} * (strength * left * left));
}

void ShakesStage::Push(engine::Vec2 way) {
    if (_camera) _camera->shift = _camera->shift + way - _cameraShift;
    _cameraShift = way;
}
