#pragma once
#include "engine/widgets.h"

// The button that lets the fight run twice as fast for an ad.
class X2SpeedAdsUI : public engine::Component {
public:
    engine::Ref<engine::Button> button;
    engine::Ref<engine::Object> lockObj, adObj;
    DESCRIBE(X2SpeedAdsUI, button, lockObj, adObj)

protected:
    void Created() override;
    void Enabled() override { Refresh(); }

private:
    void Refresh();
    void OnClick();
};
