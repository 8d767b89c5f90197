#pragma once
// A question with the answers yes and no. The action of the chosen answer runs after the popup has closed, so it may open the next view.
#include "economy/resource_item.h"
#include "foundation/ui/clickable_text.h"
#include "foundation/ui/ui_service.h"
#include "uikit/buttons.h"

class ModalPopUpConfirm : public Modal {
public:
    Ref<engine::Button> _buttonYes, _buttonNo;
    Ref<Text> _textYes, _textNo, _content, _title;
    DESCRIBE(ModalPopUpConfirm, _buttonYes, _buttonNo, _textYes, _textNo, _content, _title)
    Task<> Initialize(Args args) override;
    void DidPopExit(Args args) override;

protected:
    virtual void SetData();
    void OnClickYes();
    void OnClickNo();
    ModalConfirmData data;

private:
    bool _onClickYes = false, _onClickNo = false;  // which of the two buttons was tapped
};

// The argument of the popup in which the player chooses how many sweeps to make: wins that are paid without a fight.
struct SweepConfirmData {
    std::string title, description, sweepButtonName;  // texts that the player reads
    ResourceItem resourceItem;                        // the key that each sweep costs, with the number that the player owns
    int sweepAdQuantity = 0;                          // how many sweeps need no key, as the player has ads removed
    std::function<void(int)> onSweep;                 // called with the number of sweeps that the player has chosen
};

// Shows a thing's picture and how many of it there are.
class ItemViewUI : public engine::Component {
public:
    Ref<Image> icon;
    Ref<Text> quantityTxt;
    DESCRIBE(ItemViewUI, icon, quantityTxt)
    void SetData(const ResourceItem& resourceItem);
    void SetData(int quantity, bool active);
};

// Asks how often the player wants to sweep a dungeon: to get the rewards of a level that he has won before, without a fight. Each time costs
// a key or one of the day's ads.
class ModalSweepConfirm : public Modal {
public:
    Ref<Text> titleTxt, descriptionTxt, numberUseTxt, sweepBtnName;  // numberUseTxt: chosen and possible sweeps, "2/5"
    Ref<ItemViewUI> mainItemView, adItemView;                        // the owned keys, and the sweeps that need no key
    Ref<ButtonHold> addBtn, subBtn;
    Ref<engine::Button> minBtn, maxBtn;
    Ref<BaseButtonUI> sweepBtn;
    DESCRIBE(ModalSweepConfirm, titleTxt, descriptionTxt, numberUseTxt, sweepBtnName, mainItemView, adItemView, addBtn, subBtn, minBtn,
        maxBtn, sweepBtn)
    static Task<> Open(std::function<void(int)> onSweep, const ResourceItem& resourceItem, int sweepAdQuantity, std::string title,
        std::string description, std::string sweepButtonName);
    Task<> Initialize(Args args) override;
    void DidPopExit(Args args) override;

private:
    void SetNumberUse(int number);  // chooses how many sweeps the button will do
    SweepConfirmData _confirmData;
    int _maxNumberCanUse = 0, _numberUse = 0;  // sweeps: the most that are possible, and the chosen number
    bool _onClickedSweep = false;              // whether the sweep button was tapped
};

// Asks for the player's age and for consent to the privacy policy. The age is not kept.
class ModalPolicy : public Modal {
public:
    Ref<Text> ageTxt;  // the age that is chosen with the slider
    Ref<ClickableText> policyTxt;
    Ref<Slider> slider;  // sets the player's age
    Ref<engine::Button> acceptBtn;
    DESCRIBE(ModalPolicy, ageTxt, policyTxt, slider, acceptBtn)
    Task<> Initialize(Args args) override;
};

// The argument of a page that tells the player what he has too little of: the function to call afterwards.
struct CallbackModalNotEnough {
    Action callback;
};
