#pragma once
// The closed curtain of the start. When the game is ready it opens on the stage and is gone.
#include "engine/widgets.h"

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
