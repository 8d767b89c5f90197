#pragma once
#include "engine/object.h"

// A figure that looks over the upper edge of its parent, a card. Where the window is too low for both, the card moves down as far as there
// is room below it. If that is not enough, the figure is drawn smaller, or hidden when too little of it would be left.
class SitsOnTop : public engine::Component {
public:
    float height = 0;  // how far the figure reaches above the card's upper edge
    DESCRIBE(SitsOnTop, height)

protected:
    void Created() override;
    void Enabled() override { Place(); }
    void LateFrame(float seconds) override;  // places the figure again when the height of window or card has changed

private:
    void Place();
    engine::Vec2 Room() const;  // x: the height of the window; y: the height of the card. The figure's place depends on both
    engine::Vec2 _cardPosition, _scale, _room;  // _room: the heights of window and card for which the figure was placed last
};

// Keeps its object upright while its parent turns, like a cabin of a Ferris wheel.
class StaysUpright : public engine::Component {
public:
    DESCRIBE(StaysUpright)

protected:
    void Enabled() override { LateFrame(0); }
    void LateFrame(float seconds) override;
};
