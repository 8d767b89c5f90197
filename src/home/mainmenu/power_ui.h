#pragma once
#include "economy/big_number.h"
#include "foundation/ui/view.h"
#include "uikit/texts.h"

// The hero's portrait with the sum of all heroes' levels. A tap opens the player's card (ModalMyInfo).
class PowerUI : public engine::Component {
public:
    void SetLevel();     // shows the sum of all heroes' levels
    void SetIconHero();  // shows the portrait of the hero in use
    void OnClickedMyInfoBtn();

    Ref<Text> _totalLevel;  // the sum of all heroes' levels
    Ref<Image> iconHero;
    Ref<Button> btn;
    DESCRIBE(PowerUI, _totalLevel, iconHero, btn)

protected:
    void Created() override;
};

namespace UI::Model {

// Shows the player's power as a number, which counts up to each new value.
class PowerUI : public engine::Component {
public:
    void Initialize();
    void UpdatePower(const BigNumber& power) { _powerAnimation.RunTo(*_powerTxt, power, engine::Unscaled{seconds}); }

    Ref<Text> _powerTxt;
    float seconds = 0.3f;
    DESCRIBE(PowerUI, _powerTxt, seconds)

private:
    NumberAnimation _powerAnimation;
};

}  // namespace UI::Model
