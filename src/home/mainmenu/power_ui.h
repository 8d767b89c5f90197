#pragma once
#include "economy/big_number.h"
#include "foundation/ui/view.h"

// The hero's portrait with the levels of all heroes together; a tap shows who the player is.
class PowerUI : public engine::Component {
public:
    void SetLevel();
    void SetIconHero();
    void OnClickedMyInfoBtn();

    Ref<Text> _totalLevel;
    Ref<Image> iconHero;
    Ref<Button> btn;
    DESCRIBE(PowerUI, _totalLevel, iconHero, btn)

protected:
    void Created() override;
};

namespace UI::Model {

// The power number.
class PowerUI : public engine::Component {
public:
    void Initialize();
    void UpdatePower(const BigNumber& power);

    Ref<Text> _powerTxt;
    DESCRIBE(PowerUI, _powerTxt)
};

}  // namespace UI::Model
