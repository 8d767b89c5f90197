#pragma once
#include "engine/tween.h"

// On a cast whose picture fills the stage. Of several one is seen at a time: the newest at once, then each in its turn. What the skills
// do, they do all the time.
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
    float _left = 0;  // of its turn
    engine::Tween _fading;
};
