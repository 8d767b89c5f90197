#pragma once
#include "engine/object.h"

// What looks over the upper edge of a card. In a low window the card moves down for it, as far as it and what hangs below it have room;
// where that is not enough it is drawn smaller, and where nothing of it would be seen it stays away.
class SitsOnTop : public engine::Component {
public:
    float height = 0;  // how far it reaches above that edge
    DESCRIBE(SitsOnTop, height)

protected:
    void Created() override;
    void Enabled() override { Place(); }
    void LateFrame(float seconds) override;  // window and card may get another shape

private:
    void Place();
    engine::Vec2 Room() const;  // the heights of window and card
    engine::Vec2 _cardAt, _scale, _room;
};

// Can be read however what it hangs on is turned, like a cabin of the great wheel.
class StaysUpright : public engine::Component {
public:
    DESCRIBE(StaysUpright)

protected:
    void Enabled() override { LateFrame(0); }
    void LateFrame(float seconds) override;
};
