#pragma once
#include "engine/tween.h"

// Moves, turns, scales or fades a part of a view into its place each time it appears, and away again after `leaveAfter` seconds if that is
// set. Everything is set in the template:
//   <Image sprite="ui/ribbon"> <has.Entrance from="-900 0" seconds="0.35" ease="BackEaseOut" leaveAfter="1.4" leaveTo="900 0"/> </Image>
class Entrance : public engine::Component {
public:
    engine::Vec2 from, leaveTo;  // the offsets from the object's place at which it starts, and to which it leaves
    engine::Vec2 fromScale{1, 1};
    float fromAlpha = 1, fromTurn = 0;           // fromTurn: by how many degrees the object is turned at the start
    float seconds = 0.3f, delay = 0;             // in game time, which the speed of the game changes, or in real time if `unscaled`
    float leaveAfter = 0, leaveSeconds = 0.25f;  // leaveAfter = 0: the object stays
    engine::EaseType ease = engine::EaseType::BackEaseOut;
    bool unscaled = false;  // whether the motion runs in real time, whatever the game's speed
    DESCRIBE(Entrance, from, leaveTo, fromScale, fromAlpha, fromTurn, seconds, delay, leaveAfter, leaveSeconds, ease, unscaled)

protected:
    void Created() override;
    void Enabled() override;
    void Disabled() override { Stop(); }

private:
    engine::TweenTime Time(float length) const;
    void Stop();
    engine::Vec2 _finalPlace, _finalScale{1, 1};
    float _finalAlpha = 1, _finalRotation = 0;
    engine::Tween _enterMotion, _leaveMotion;
};
