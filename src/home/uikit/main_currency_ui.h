#pragma once
#include "economy/money_type.h"
#include "engine/widgets.h"

// The counters of gold and gems. A number that rises pulses.
class MainCurrencyUI : public engine::Component {
public:
    void Initilize();
    engine::Ref<engine::Text> _goldNumberTxt, _gemNumberTxt;
    DESCRIBE(MainCurrencyUI, _goldNumberTxt, _gemNumberTxt)

private:
    void Refresh(MoneyType type);
    engine::Tween _pulse;
};
