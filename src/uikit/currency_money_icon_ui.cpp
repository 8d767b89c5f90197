#include "uikit/currency_money_icon_ui.h"

#include "economy/money_service.h"
#include "foundation/load_sprite_service.h"

void CurrencyMoneyIconUI::Created() {
    Sub(this, MessageId::money_change, [this](const Message& m) {
        if (m.As<MoneyType>() == _moneyType) UpdateValue();
    });
    Sub(this, MessageId::select_snapshot_finish, [this](const Message&) { UpdateValue(); });
    _icon->SetSprite(LoadSpriteService::LoadCurrencyIcon(_moneyType));
}

void CurrencyMoneyIconUI::UpdateValue() {
    const BigNumber amount = PlayerService::Of<MoneyService>().GetMoney(_moneyType);
    _valueTxt->Set(
        _displayInt || _moneyType == MoneyType::gem ? std::to_string(amount.GetValueInInteger()) : amount.GetValueTextInNormal(false));
}
