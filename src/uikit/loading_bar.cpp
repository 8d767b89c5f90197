#include "uikit/loading_bar.h"

#include "engine/format.h"
#include "uikit/progress.h"

void LoadingBar::Show(float value) {
    _value = value;
    FillBar(*fillImage, value);
    percentTxt->Set(engine::Format("{0:P}", {value}));
}

void LoadingBar::SetData(float value, float duration) {
    _filling.Stop();
    if (duration <= 0) return Show(value);
    _filling = engine::Animate(
        Owner(), Value(), value, engine::Unscaled{duration}, [this](float v) { Show(v); }, {.ease = engine::EaseType::Linear});
}
