#pragma once
// Buttons that cost something. They show what, and whether it can be paid; a poor player's tap is answered all the same.
#include "economy/money_service.h"
#include "home/uikit/button_hold.h"

class SpentButtonUI : public engine::Button {
public:
    void SetMoneyIcon(MoneyType moneyType);
    void SetData(const std::string& quantity, bool canInteractable, bool changeColor);
    void SetData(const BigNumber& quantity, bool canInteractable, bool changeColor) { SetData(quantity.GetValueTextInNormal(), canInteractable, changeColor); }
    void SetData(int quantity, bool canInteractable, bool changeColor) { SetData(std::to_string(quantity), canInteractable, changeColor); }

    engine::Ref<engine::Image> targetImage, _moneyIcon;
    engine::Ref<engine::Text> _quantity;
    std::string normalSprite, disableSprite;
    engine::Color enoughColor, notEnoughColor;
    DESCRIBE(SpentButtonUI, targetImage, _moneyIcon, _quantity, normalSprite, disableSprite, enoughColor, notEnoughColor)
};

// The same, and it goes on buying while it is held.
class SpentButtonHoldUI : public ButtonHold {
public:
    void SetData(const std::string& quantity, bool canInteract);

    engine::Ref<engine::Image> targetImage;
    engine::Ref<engine::Text> _quantity;
    std::string normalSprite, disableSprite;
    engine::Color enoughColor, notEnoughColor;
    DESCRIBE(SpentButtonHoldUI, targetImage, _quantity, normalSprite, disableSprite, enoughColor, notEnoughColor)
};
