#pragma once
#include "shop/packs/shop_service.h"
#include "uikit/buttons.h"

// The present for the first purchase. Before that the window shows what is in it, afterwards it gives it out, however it is closed.
class FirstPurchaseActivity : public Activity {
public:
    Ref<Button> receiveBtn, tapToCloseBtn;
    Ref<engine::PuppetView> figure;
    Ref<Text> heroName;
    Ref<Object> offer, thanks;  // what it says before the purchase, and after
    DESCRIBE(FirstPurchaseActivity, receiveBtn, tapToCloseBtn, figure, heroName, offer, thanks)
    Task<> Initialize(Args args) override;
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
