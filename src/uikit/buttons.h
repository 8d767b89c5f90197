#pragma once
// The buttons of the game. All squash, overshoot and click alike (engine::Button); these add a label, a look when disabled, a red
// dot, prices, ads, and buttons that open or close a page. They hold no state of the game: screens drive them.
#include <string>

#include "economy/big_number.h"
#include "economy/money_type.h"
#include "engine/clip_player.h"
#include "foundation/ui/ui_service.h"
#include "uikit/ad_limit.h"
#include "uikit/countdown.h"

class BaseButtonUI : public engine::Button {
public:
    std::string text;           // the button's label, as a template writes it
    std::string disableSprite;  // the button's picture while it cannot be pressed; empty: the usual one
    Ref<Text> _buttonNameTxt;
    Ref<Object> _noti;  // the dot that tells the player that something waits behind the button
    DESCRIBE(BaseButtonUI, text, disableSprite, (_buttonNameTxt, Optional), (_noti, Optional))

    void SetInteractable(bool value, bool changeSprite = true, bool changeColor = false);
    void SetData(const std::string& buttonName, bool canInteract);
    void SetButtonName(const std::string& buttonName);  // sets the text on the button
    void SetNoti(bool value);
    void SetSprite(bool usual);  // only changes the picture: the button can be pressed as before
    bool IsInteractable() const { return interactable; }
    virtual void OnClickBtn() { Button::Click(); }
    void Click() override { OnClickBtn(); }

protected:
    void Created() override;
    // Whether a click would do anything now.
    bool CanBeClicked() const { return interactable && Touchable::IsInteractable() && IsActive(); }
    Image* TargetImage() const { return Owner().Get<Image>(); }
    std::string _normalSprite;
};

// A button that unfolds or folds a list, with an icon for each.
class ExpandButtonUI : public BaseButtonUI {
public:
    Ref<Object> _iconExpand, _iconUnExpand;  // shown while the list is folded, and while it is unfolded
    DESCRIBE(ExpandButtonUI, _iconExpand, _iconUnExpand)
    void Initialize(bool expand, Action callback);
    void SetIconExpand(bool expand);  // expand: the list is unfolded, so the icon for folding it is shown
    void OnClickBtn() override;

private:
    Action _callback;
};

// A button for an ad. It shows the icon of an ad, or another one while the player has ads removed.
class AdsButtonUI : public BaseButtonUI {
public:
    Ref<Object> iconAd, objDisplay;  // the button's icon while the player gets ads, and while he has them removed
    Ref<Text> _processTxt;           // the label; SetData shows in it how many ads are left today
    DESCRIBE(AdsButtonUI, (iconAd, Optional), (objDisplay, Optional), (_processTxt, Optional))
    void SetData(const AdLimit& ads, bool canWatchAd);
    virtual void SetIconAd();  // shows iconAd, or objDisplay while the player has ads removed

protected:
    void Created() override;
    void Enabled() override { SetIconAd(); }
};

// An AdsButtonUI with a countdown to the next ad.
class AdsButtonRemainUI : public AdsButtonUI {
public:
    Ref<TimeRemainUI> _timeRemainUI;
    DESCRIBE(AdsButtonRemainUI, _timeRemainUI)
    void SetData(const AdLimit& ads, Action onFinish);
};

// The button of a summons, with the number of its pulls.
class BaseGachaButtonUI : public BaseButtonUI {
public:
    Ref<Text> _numberOfGacha;
    DESCRIBE(BaseGachaButtonUI, _numberOfGacha)
    void SetNumberOfGacha(int numberOfGacha);
};

// Claims a quest. It is grey until the quest can be claimed.
class QuestButtonUI : public BaseButtonUI {
public:
    DESCRIBE(QuestButtonUI)
    void SetData(bool isClaimable, Action whenClicked);
    void OnClickBtn() override;

private:
    Action _onClick;
};

class OpenModalButtonUI : public BaseButtonUI {
public:
    ModalType _modalType{};
    DESCRIBE(OpenModalButtonUI, _modalType)
    void OpenModal() { UIService::OpenModal(_modalType); }

protected:
    void Created() override;
};

// A button with one price or two. A price that is too high is red; the button can still be pressed, so that the screen can say what is missing.
class SpentButtonUI : public BaseButtonUI {
public:
    std::string money;  // the currency whose icon is shown, such as "gold"
    Ref<Image> _moneyIcon, _secondMoneyIcon;
    Ref<Text> _quantity, _secondQuantity;  // the first and the second price
    Ref<Object> goFirst, goSecond;         // the first and the second price, each with its icon
    DESCRIBE(SpentButtonUI, money, (_moneyIcon, Optional), _quantity, (_secondMoneyIcon, Optional), (_secondQuantity, Optional),
        (goFirst, Optional), (goSecond, Optional))
    void SetMoneyIcon(MoneyType moneyType);
    void SetData(const std::string& quantity, bool canInteractable, bool changeColor);
    void SetData(const BigNumber& quantity, bool canInteractable, bool changeColor) {
        SetData(quantity.GetValueTextInNormal(), canInteractable, changeColor);
    }
    void SetData(int quantity, bool canInteractable, bool changeColor) { SetData(std::to_string(quantity), canInteractable, changeColor); }
    void SetSecondData(int quantity, bool canInteractable, bool changeColor);  // sets the second price
    void ShowMoneys(bool showFirst, bool showSecond);                          // shows or hides each of the two prices
    // Shows the first price after what the player has of that money, as "5/10". canInteractable: whether the button has its usual picture.
    void SetMoneyAndCost(const BigNumber& currentQuantity, const BigNumber& cost, bool canInteractable);
    // The same for the second price.
    void SetSecondMoneyAndCost(const BigNumber& currentQuantity, const BigNumber& cost, bool canInteractable);

protected:
    void Created() override;
};

// Presses again and again while it is held: at once, after half a second, then twenty times a second of game time. A finger that moves
// at once drags the list below and presses nothing. To save only once after many presses, save in onPointerUp.
class ButtonHold : public engine::Touchable {
public:
    bool useAnimation = true;
    std::string clickClip = "press";  // the animation that is played at each press
    bool interactable = true;
    Action onClick, onPointerUp;
    DESCRIBE(ButtonHold, useAnimation, clickClip, interactable)
    bool IsPressing() const { return _isPointerDown && IsActive() && interactable; }
    void Press();  // shows one press and calls onClick
    void StartHolding();
    void StopHolding();
    void OnDown(const engine::PointerEvent& e) override;
    void OnUp(const engine::PointerEvent& e) override;
    void OnCancelled() override;
    bool WantsDrag() const override { return _isFirstPressMade; }  // a thumb that drifts while it holds does not move the list below
    void OnDrag(const engine::PointerEvent& e) override;

protected:
    void Disabled() override { OnCancelled(); }

private:
    Task<> PressWhileHeld();
    void ShowPress();
    void MakeFirstPress();                                   // runs onClick for the first press of a hold, once
    bool _isPointerDown = false, _isFirstPressMade = false;  // _isFirstPressMade: whether this hold has run onClick
    engine::Life _holdLife{this};                            // ends when the finger lets go, and the repeated presses with it
    Ref<engine::ClipPlayer> _clipPlayer;
};

// A button with a price that buys again and again while it is held.
class SpentButtonHoldUI : public ButtonHold {
public:
    std::string disableSprite;
    Ref<Text> _quantity;
    DESCRIBE(SpentButtonHoldUI, disableSprite, _quantity)
    void SetData(const std::string& quantity, bool canInteract);
    void SetSprite(bool canInteract);

protected:
    void Created() override;

private:
    std::string _normalSprite;
};

// ---------------------------------------------------------------- ways through the game

// One of a row of tabs.
class ButtonSheetUI : public engine::Button {
public:
    enum SheetType sheetType {};
    DESCRIBE(ButtonSheetUI, sheetType)
    void SetOnClick(std::function<void(ButtonSheetUI&)> whenClicked);
};

// A button of the bar at the bottom of the home screen.
class MenuButtonUI : public engine::Component {
public:
    Ref<Object> nonClickObj, onClickObj;  // the button's look while its page is closed, and while it is open
    Ref<engine::Button> clickBtn;
    enum SheetType sheetType {};
    DESCRIBE(MenuButtonUI, nonClickObj, onClickObj, clickBtn, sheetType)
    void SetOnClick(std::function<void(MenuButtonUI&)> whenClicked);
    bool IsButtonActive() const { return onClickObj && onClickObj->ActiveSelf(); }  // whether the button shows that its page is open
    void SetStateButton(bool active);  // shows the button's look for an open page, or for a closed one

protected:
    void Created() override { SetStateButton(false); }
};

// Closes the activity of this type.
class CloseActivityButtonUI : public engine::Button {
public:
    enum ActivityType activityType {};
    DESCRIBE(CloseActivityButtonUI, activityType)

protected:
    void Created() override;
};

class CloseModalButtonUI : public engine::Button {
public:
    bool playAnimClose = true;
    DESCRIBE(CloseModalButtonUI, playAnimClose)

protected:
    void Created() override;
};

// On or off, with a knob that slides to the other side.
class SwitchButtonUI : public engine::Toggle {
public:
    std::string onSprite, offSprite;  // of the knob
    std::string onTrack, offTrack;    // sprites of the groove in which the knob slides
    float duration = 0.12f;
    Ref<Image> _handle;
    DESCRIBE(SwitchButtonUI, onSprite, offSprite, onTrack, offTrack, duration, _handle)
    std::function<void(bool)> OnValueChange;
    void Initialize(bool value);

protected:
    void Created() override;

private:
    void ShowValue(bool value, float seconds);
    engine::Vec2 _handlePosition;  // the knob's place while the switch is off, as the template has it
    engine::Tween _tween;
};
