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
    void Wake();  // notes that the sleep mode is over, and counts the seconds without a touch from 0 again
    void ReturnToCampaign();
    float _timeSleep = 0;  // after so many seconds without a touch the sleep mode starts
    float _timeCount = 0;  // seconds without a touch so far or, in sleep mode, without a fight
    // _autoSleepMode: the sleep mode starts by itself. _isSubscribed: Initialize has subscribed to the messages already.
    bool _isSleeping = false, _autoSleepMode = false, _isSubscribed = false;
};
