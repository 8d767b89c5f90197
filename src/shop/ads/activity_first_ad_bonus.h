#pragma once
#include "uikit/buttons.h"

// A hero for whoever has watched so many ads. Whoever has him, from wherever, has taken him.
class ActivityFirstAdBonus : public Activity {
public:
    Task<> Initialize(Args args) override;
    void ShowButtons();

    Ref<engine::PuppetView> heroSpine;
    Ref<Image> heroRarityImage;
    Ref<Text> heroNameTxt;
    Ref<AdsButtonUI> adsButtonUI;
    Ref<BaseButtonUI> claimBtn;
    DESCRIBE(ActivityFirstAdBonus, heroSpine, heroRarityImage, heroNameTxt, adsButtonUI, claimBtn)

private:
    void OnClickedClaimBtn();
};
