#pragma once
#include "engine/tween.h"

// For skills whose picture fills the stage: shows only one of them at a time, the newest at once, then each in its turn. The skills themselves
// all go on working.
class LargePicture : public engine::Component {
public:
    float turn = 1.6f, fade = 0.2f;  // seconds
    DESCRIBE(LargePicture, turn, fade)

protected:
    void Enabled() override;
    void Disabled() override;
    void Frame(float seconds) override;

private:
    void Show(bool on);
    float _left = 0;  // seconds left of its turn
    engine::Tween _fading;
};
