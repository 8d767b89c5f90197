#pragma once
#include "engine/camera.h"

// Shakes the stage when its object appears. Meant for rare and heavy blows only.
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
    void Push(engine::Vec2 way);  // replaces this object's last shift of the camera by `way`; shifts by other objects stay
    engine::Ref<engine::Camera> _camera;
    engine::Vec2 _cameraShift;  // how far this object has moved the camera at present
    float _left = 0;
};
