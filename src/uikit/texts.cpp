#include "uikit/texts.h"

std::string TextCost(const BigNumber& currentQuantity, const BigNumber& price) {
    const std::string owned = currentQuantity.GetValueTextInNormal(false), cost = price.GetValueTextInNormal(false);
    return (currentQuantity < price ? "<color=#ff0000>" + owned + "</color>" : owned) + "/" + cost;
}

void NumberAnimation::Show(Text& text, const BigNumber& number) {
    _countTween.Stop();
    _shown = _to = number;
    text.Set(number.GetValueTextInNormal(false));
}

void NumberAnimation::RunTo(Text& text, const BigNumber& number, engine::TweenTime time) {
    _countTween.Stop();
    _to = number;
    const bool isUp = number > _shown;
    const BigNumber from = _shown, way = isUp ? number - from : from - number;
    _countTween = engine::Animate(text.Owner(), 0, 1, time, [this, &text, from, way, isUp](float share) {
        _shown = share >= 1 ? _to : isUp ? from + way * share : from - way * share;
        text.Set(_shown.GetValueTextInNormal(false));
    });
}
