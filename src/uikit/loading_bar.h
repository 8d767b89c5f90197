#pragma once
// A bar that fills while the player waits, with its share in percent.
#include "engine/tween.h"
#include "engine/widgets.h"

class LoadingBar : public engine::Component {
public:
    float Value() const { return _value; }
    void SetData(float value, float duration);  // fills the bar up to `value`, 0 to 1, within so many seconds
    engine::Ref<engine::Image> fillImage;
    engine::Ref<engine::Text> percentTxt;
    DESCRIBE(LoadingBar, fillImage, percentTxt)

protected:
    void Created() override { Show(0); }
    void Disabled() override { _filling.Stop(); }

private:
    void Show(float value);  // value: 0 to 1
    engine::Tween _filling;
    float _value = 0;
};
