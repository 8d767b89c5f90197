#include "uikit/loading_bar.h"

#include "uikit/progress.h"

void LoadingBar::Show(float value) {
    _value = value;
    FillBar(*fillImage, value);
    percentTxt->Set(std::to_string(static_cast<int>(value * 100 + 0.5f)) + "%");
}

void LoadingBar::SetData(float value, float duration) {
    _filling.Stop();
    if (duration <= 0) return Show(value);
    _filling = engine::Animate(Owner(), Value(), value, engine::Unscaled{duration}, [this](float v) { Show(v); }, {.ease = engine::EaseType::Linear});
}
