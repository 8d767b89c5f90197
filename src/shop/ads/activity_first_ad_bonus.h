#pragma once
#include "uikit/buttons.h"

// Offers a hero for a number of watched ads. Players who have him already, from wherever, count as having taken him.
class ActivityFirstAdBonus : public Activity {
public:
    Task<> Initialize(Args args) override;
    void ShowButtons();  // shows the button for the next ad, or the one that claims the hero

    Ref<engine::PuppetView> heroSpine;
    Ref<Image> heroRarityImage;
    Ref<Text> heroNameTxt;
    Ref<AdsButtonUI> adsButtonUI;
    Ref<BaseButtonUI> claimBtn;
    DESCRIBE(ActivityFirstAdBonus, heroSpine, heroRarityImage, heroNameTxt, adsButtonUI, claimBtn)

private:
    void OnClickedClaimBtn();
};
