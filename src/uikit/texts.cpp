#include "uikit/texts.h"

std::string TextCost(const BigNumber& currentQuantity, const BigNumber& price) {
    const std::string owned = currentQuantity.GetValueTextInNormal(false), cost = price.GetValueTextInNormal(false);
    return (currentQuantity < price ? "<color=#ff0000>" + owned + "</color>" : owned) + "/" + cost;
}
