#pragma once
// Starts the sleep mode when nobody has touched the screen for a while and the player's setting allows it. The fight goes on behind it.
#include "engine/object.h"

class SleepModeManager : public engine::Component {
public:
    void Initialize(bool autoSleepMode);
    void EnterSleepMode();  // now, whatever the setting
    bool IsSleeping() const { return _isSleeping; }

protected:
    void Frame(float seconds) override;

private:
    void Wake();
    void LeaveForAFight();
    float _timeSleep = 0, _timeCount = 0;  // seconds without a touch until sleep, and those so far; asleep: without a fight
    bool _isSleeping = false, _autoSleepMode = false, _listens = false;
};
