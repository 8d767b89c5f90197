#pragma once
#include "economy/big_number.h"
#include "engine/tween.h"
#include "foundation/ui/view.h"

// An owned amount and a price as "5/10". The owned amount is red while it is less than the price.
std::string TextCost(const BigNumber& currentQuantity, const BigNumber& price);
inline void SetTextCost(Text& text, const BigNumber& currentQuantity, const BigNumber& price) {
    text.Set(TextCost(currentQuantity, price));
}

// Lets a text run up or down to its new number instead of jumping there.
class NumberAnimation {
public:
    void Show(Text& text, const BigNumber& number);  // shows the number at once, without counting
    void RunTo(Text& text, const BigNumber& number, engine::TweenTime time);
    const BigNumber& Target() const { return _to; }

private:
    BigNumber _shown, _to;
    engine::Tween _countTween;
};
