#pragma once
#include "economy/money_type.h"
#include "engine/widgets.h"

// How much the player has of one currency.
class CurrencyMoneyIconUI : public engine::Component {
public:
    MoneyType _moneyType = MoneyType::gold;
    bool _displayInt = false;  // shows the whole number instead of a short one such as "1.2K"; for gems it is always shown
    engine::Ref<engine::Image> _icon;
    engine::Ref<engine::Text> _valueTxt;
    DESCRIBE(CurrencyMoneyIconUI, _moneyType, _displayInt, _icon, _valueTxt)

protected:
    void Created() override;
    void Enabled() override { UpdateValue(); }

private:
    void UpdateValue();
};
