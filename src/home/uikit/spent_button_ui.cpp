#include "home/uikit/spent_button_ui.h"

void SpentButtonUI::SetMoneyIcon(MoneyType moneyType) { _moneyIcon->SetSprite("icon_currency/" + std::string(engine::EnumName(moneyType))); }

void SpentButtonUI::SetData(const std::string& quantity, bool canInteractable, bool changeColor) {
    _quantity->Set(quantity);
    _quantity->color = changeColor ? notEnoughColor : enoughColor;
    targetImage->SetSprite(canInteractable ? normalSprite : disableSprite);
}

void SpentButtonHoldUI::SetData(const std::string& quantity, bool canInteract) {
    _quantity->Set(quantity);
    _quantity->color = canInteract ? enoughColor : notEnoughColor;
    targetImage->SetSprite(canInteract ? normalSprite : disableSprite);
}
