#pragma once
#include "engine/widgets.h"
#include "foundation/time_update_service.h"

// The button for double speed: the first time for nothing, then for an ad. A player who has removed ads switches double speed on and off with it.
class X2SpeedAdsUI : public engine::Component, public IUpdateRealTime {
public:
    engine::Ref<engine::Object> lockObj, adIcon, x2CountTimeObj;
    engine::Ref<engine::Button> x2SpeedAdsBtn, x2SpeedRemoveAdBtn;  // x2SpeedRemoveAdBtn: the switch for players who have removed ads
    engine::Ref<engine::Text> x2SpeedRemoveAdTxt, countTimeX2Txt;   // whether the switch is on, and how long double speed still lasts
    DESCRIBE(X2SpeedAdsUI, lockObj, adIcon, x2CountTimeObj, x2SpeedAdsBtn, x2SpeedRemoveAdBtn, x2SpeedRemoveAdTxt, countTimeX2Txt)
    void UpdateRealTime(float dt) override;

protected:
    void Created() override;
    void Enabled() override { Refresh(); }

private:
    void Refresh();
    void OnClickAd();
    void ToggleDoubleSpeed();
    bool _wasSpeedDoubled = false;  // whether double speed was on at the last Refresh()
};
