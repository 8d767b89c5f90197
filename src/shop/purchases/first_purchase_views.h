#pragma once
#include "shop/packs/shop_service.h"
#include "uikit/buttons.h"

// The window with the present for the first purchase. Once the player has bought something, closing the window gives the present out.
class FirstPurchaseActivity : public Activity {
public:
    Ref<Button> receiveBtn, tapToCloseBtn;
    Ref<engine::PuppetView> figure;
    Ref<Text> heroName;
    Ref<Object> offer, thanks;  // what the window says before the purchase, and after it
    DESCRIBE(FirstPurchaseActivity, receiveBtn, tapToCloseBtn, figure, heroName, offer, thanks)
    Task<> Initialize(Args args) override;
    void DidShow(Args args) override;
    void DidHide(Args args) override;
    void OnClickedCloseBtn();

protected:
    void Created() override;

private:
    void ClaimReward();
};

class FirstPurchaseBtn : public BaseButtonUI {
public:
    DESCRIBE(FirstPurchaseBtn)
    void ShowUI();
    void OnClickBtn() override;

protected:
    void Created() override;
};
