#pragma once
#include "uikit/buttons.h"

// The button of a summons for gems, with the number of pulls and their price.
class GachaButtonUI : public engine::Component {
public:
    Ref<SpentButtonUI> _spentButtonUI;
    Ref<Text> _numberOfGacha;  // how many pulls one press makes
    Ref<Object> notificationBadge;
    DESCRIBE(GachaButtonUI, _spentButtonUI, _numberOfGacha, (notificationBadge, Optional))
    // Shows the price (`quantity`), the number of pulls, and whether the player can pay for them.
    void SetData(const BigNumber& quantity, int numberOfGacha, bool canGacha);
    Action OnClick;

protected:
    void Created() override {
        _spentButtonUI->onClick = [this] {
            if (OnClick) OnClick();
        };
    }
};

// The button of a summons for an ad, with the ads that are left today, or the time until the next.
class GachaButtonAdsUI : public BaseGachaButtonUI {
public:
    Ref<Text> _adsProcess;  // the ads that are left today, such as 2/3
    Ref<TimeRemainUI> _timeRemainUI;
    Ref<Object> _adsObj, notificationBadge;  // _adsObj: the row with _adsProcess, hidden while _timeRemainUI is shown
    DESCRIBE(GachaButtonAdsUI, _adsProcess, _timeRemainUI, _adsObj, notificationBadge)
    void SetData(int numberOfGacha, const AdLimit& ads, Action callback);
};
