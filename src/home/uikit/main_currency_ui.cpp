#include "home/uikit/main_currency_ui.h"

#include "economy/money_service.h"

void MainCurrencyUI::Initilize() {
    Sub(this, MessageId::money_change, [this](const Message& m) { Refresh(m.As<MoneyType>()); });
    Refresh(MoneyType::gem);
    Refresh(MoneyType::gold);
}

void MainCurrencyUI::Refresh(MoneyType type) {
    if (type != MoneyType::gold && type != MoneyType::gem) return;
    const BigNumber amount = PlayerService::Of<MoneyService>().GetMoney(type);
    engine::Text& counter = type == MoneyType::gold ? *_goldNumberTxt : *_gemNumberTxt;
    const std::string text = type == MoneyType::gold ? amount.GetValueTextInNormal(false) : std::to_string(amount.GetValueInInteger());
    if (text == counter.Get()) return;
    counter.Set(text);
    if (!_pulse.IsRunning()) _pulse = engine::Punch(counter.Owner(), {0.1f, 0.1f}, engine::Unscaled{0.2}, 1);
}
