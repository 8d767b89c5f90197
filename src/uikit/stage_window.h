#pragma once
#include "engine/object.h"

// Fits the fight into what the home screen leaves of a short screen: the eye steps back and the signs above move up.
class StageWindow : public engine::Component {
public:
    float fullHeight = 1920, shortHeight = 1440;  // of the screen
    float zoom = 1, shortZoom = 0.8f;
    float hero = 0.28f;                     // how far from the left he stands, as a share of the width
    float ground = 185, shortGround = 140;  // how far above the middle of the screen the fighters stand
    engine::Ref<engine::Object> signs;
    float shortRise = 50;  // of the signs
    DESCRIBE(StageWindow, fullHeight, shortHeight, zoom, shortZoom, hero, ground, shortGround, signs, shortRise)

protected:
    void Frame(float seconds) override;

private:
    float _height = 0, _signsAt = 0;
};
