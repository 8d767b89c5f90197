#pragma once
#include "engine/camera.h"

// The stage trembles when this appears. Only for what is rare and heavy.
class ShakesStage : public engine::Component {
public:
    float strength = 10;  // units of the screen
    float seconds = 0.35f;
    DESCRIBE(ShakesStage, strength, seconds)

protected:
    void Enabled() override;
    void Disabled() override { Push({}); }
    void Frame(float seconds) override;

private:
    void Push(engine::Vec2 way);  // others may shake it at the same time
    engine::Ref<engine::Camera> _camera;
    engine::Vec2 _pushed;
    float _left = 0;
};
