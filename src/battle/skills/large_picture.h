#pragma once
#include "engine/tween.h"

// For skills whose picture fills the stage: shows the picture of only one at a time, the newest first, then each in turn. The hidden skills go
// on working.
class LargePicture : public engine::Component {
public:
    float turn = 1.6f, fade = 0.2f;  // seconds that a picture is shown before the next one, and that it takes to fade
    DESCRIBE(LargePicture, turn, fade)

protected:
    void Enabled() override;
    void Disabled() override;
    void Frame(float seconds) override;

private:
    void Show(bool on);
    float _left = 0;  // seconds until the next waiting picture is shown instead
    engine::Tween _fadeTween;
};
