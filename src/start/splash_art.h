#pragma once
#include "engine/widgets.h"

// The closed curtain of the start. It opens on the stage when the game is ready, and is then destroyed.
class SplashArt : public engine::Component {
public:
    void Open();           // draws the curtain aside, then destroys it
    float seconds = 0.7f;  // how long the curtain takes to open
    DESCRIBE(SplashArt, seconds, _back, _left, _right, _front)

protected:
    void Created() override;

private:
    engine::Ref<engine::Object> _back, _left, _right, _front;
};
