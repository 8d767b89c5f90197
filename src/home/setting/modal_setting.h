#pragma once
#include "heroes/roster/hero_detail_ui.h"
#include "home/setting/player_id_ui.h"
#include "uikit/buttons.h"
#include "uikit/sheet_custom_menu_bar_controller.h"
#include "uikit/tutorial_hand.h"

class ModalSetting : public Modal {
public:
    Task<> Initialize(Args args) override;
    Ref<SheetCustomMenuBarController> sheetController;
    Ref<PlayerIdUI> playerIdUI;
    DESCRIBE(ModalSetting, sheetController, playerIdUI)
};

// The page with the switches for music, sounds and sleep mode, and the buttons for account, language, help and gift codes.
class SheetSetting : public Sheet {
public:
    Task<> Initialize(Args args) override;
    void ShowTutorialAccount();  // points at the account button
    void HideTutorialHand() { handTutorial->Hide(); }

    Ref<SwitchButtonUI> _bmgBtn, _soundEffectBtn, _autoSleepBtn;  // switches for music, sounds and sleep mode
    Ref<Button> _accountBtn, _languageBtn, _policyBtn, _supportBtn, _enterSleepModeBtn, _couponBtn;
    Ref<Object> supportReward;  // the sign of a gift at _supportBtn, until the player has taken it
    Ref<TutorialHand> handTutorial;
    DESCRIBE(SheetSetting, _bmgBtn, _soundEffectBtn, _autoSleepBtn, _accountBtn, _languageBtn, _policyBtn, _supportBtn, _enterSleepModeBtn,
        _couponBtn, supportReward, handTutorial)

private:
    void OnClickSupport();
};

// The player's card: who he is and how far he has come.
class SheetMyInfo : public Sheet {
public:
    Task<> Initialize(Args args) override;
    Ref<engine::PuppetView> heroSpine;
    // totalLevel: the sum of all heroes' levels
    Ref<Text> power, totalLevel, playerName, currentStage, heroOwned, discoveredRelic, clearedTowerFloor, dungeonTraitLevel;
    Ref<Button> renameBtn;
    Ref<RemoveAdUI> removeAdUI;
    DESCRIBE(SheetMyInfo, heroSpine, power, totalLevel, playerName, currentStage, heroOwned, discoveredRelic, clearedTowerFloor,
        dungeonTraitLevel, renameBtn, removeAdUI)

private:
    void LoadName();  // shows the player's name and totalLevel
};

// Shows only the player's card. A tap on the portrait of the home screen opens it.
class ModalMyInfo : public Modal {
public:
    Task<> Initialize(Args args) override;
    Ref<SheetMyInfo> info;
    Ref<PlayerIdUI> playerIdUI;
    DESCRIBE(ModalMyInfo, info, playerIdUI)
};

// Gives the player another name: the first time for nothing, then for gems.
class ModalRename : public Modal {
public:
    static constexpr int PRICE_RENAME = 1000;  // in gems
    Task<> Initialize(Args args) override;
    Ref<engine::TextInput> inputField;
    Ref<Text> priceRename;
    Ref<BaseButtonUI> renameBtn;
    engine::Color enoughColor, poorColor;
    DESCRIBE(ModalRename, inputField, priceRename, renameBtn, enoughColor, poorColor)

protected:
    void Created() override;

private:
    void SetPriceRename();
    void OnRenamed();  // shows the price of the next change, and empties the text field
    BigNumber _price;
};
