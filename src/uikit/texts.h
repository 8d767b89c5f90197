#pragma once
#include "economy/big_number.h"
#include "foundation/ui/view.h"

// "5/10", what is owned in red while it does not cover the price.
std::string TextCost(const BigNumber& currentQuantity, const BigNumber& price);
inline void SetTextCost(Text& text, const BigNumber& currentQuantity, const BigNumber& price) { text.Set(TextCost(currentQuantity, price)); }
