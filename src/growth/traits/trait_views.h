#pragma once
#include "growth/traits/trait_service.h"
#include "uikit/buttons.h"
#include "uikit/small_widgets.h"
#include "uikit/tutorial_hand.h"

// One stand of the mask table, with its mask (a trait). A tap locks the mask, so that the next roll does not replace it, or unlocks it.
class TraitRowUI : public BaseButtonUI {
public:
    void Initialize(int slotId, const PlayerTrait* trait, bool canLockTrait);
    Object& LockTransform() const { return _lockIcon->Owner(); }

    std::string normalCard, lockedCard, newCard;      // sprites of the card: usually, for a locked trait, and for a newly rolled one
    engine::Color openLock;                           // the padlock's colour while the trait is not locked
    Ref<Image> _card, _mask, _rarityIcon, _lockIcon;  // _mask: the picture of the mask that brings the trait
    Ref<Text> _descriptionTxt, _closedTxt;            // _closedTxt: the level that opens this row
    // _closedObj: shown while the row is still locked. _emptyObj: shown in an open row that has no trait yet.
    Ref<Object> _traitObj, _closedObj, _newObj, _emptyObj;
    DESCRIBE(TraitRowUI, normalCard, lockedCard, newCard, openLock, _card, _mask, _rarityIcon, _lockIcon, _descriptionTxt, _closedTxt,
        _traitObj, _closedObj, _newObj, _emptyObj)

protected:
    void Created() override;

private:
    void OnClicked();
    void SetLockUI(bool isLocked);
    int _slotId = 0;
    std::optional<PlayerTrait> _trait;
    bool _isSlotOpen = false, _canLockTrait = false;  // _canLockTrait: false while the page shows new masks that are not accepted yet
};

// The icon of one race of masks, with the number of masks of this race that the player is using.
class ItemViewIconUI : public engine::Component {
public:
    std::string traitSynergy;                 // the name of a TraitSynergy
    engine::Color activeColor, disableColor;  // of the number: while the player uses such masks, and while it is 0
    float disableAlpha = 0.5f;
    Ref<Image> _imageIcon;
    Ref<Text> _quantity;
    Ref<engine::Button> btnShowSynergyDetail;
    DESCRIBE(ItemViewIconUI, traitSynergy, activeColor, disableColor, disableAlpha, _imageIcon, _quantity, btnShowSynergyDetail)
    void SetData(int quantity);

protected:
    void Started() override;
};

// Shows, for each race, how many of the player's present traits (masks) belong to it.
class SynergyBuffUIController : public engine::Component {
public:
    void ShowSynergy();                      // updates the number of masks at each race's icon
    std::vector<Ref<ItemViewIconUI>> races;  // one icon with a count for each race
    DESCRIBE(SynergyBuffUIController, races)
};

// The page on which the player rolls for traits. It shows them as masks on five stands, and what the next roll costs.
class SheetTraitUI : public Sheet {
public:
    Task<> WillEnter(Args args) override;
    void ShowTutorialHandChangeTrait() { handTutorial->PointAt(changeTraitBtn->Owner(), TutorialHandDirection::right_down); }
    void ShowTutorialHandLock() { handTutorial->PointAt(traitRows.front()->LockTransform(), TutorialHandDirection::left_down); }
    void HideTutorialHand() { handTutorial->Hide(); }

    float rollPauseTime = 0.4f;  // seconds after a roll for which taps on the roll button are ignored
    std::vector<Ref<TraitRowUI>> traitRows;
    Ref<SynergyBuffUIController> synergyBuffs;
    Ref<Button> infoBtn;
    Ref<SpentButtonUI> changeTraitBtn;  // rolls for new masks
    // updateTraitBtn: accepts the new masks; showOriginalBtn: shows the old ones, or the new ones again.
    Ref<BaseButtonUI> updateTraitBtn, showOriginalBtn;
    Ref<Object> hint;  // shown while no newly rolled traits (masks) wait for the player to accept them
    Ref<Image> progressFill;
    Ref<Text> progressTxt, levelTxt;
    Ref<TutorialHand> handTutorial;
    Ref<Button> cheatLevelBtn, cheatProgressBtn;
    DESCRIBE(SheetTraitUI, rollPauseTime, traitRows, synergyBuffs, infoBtn, changeTraitBtn, updateTraitBtn, showOriginalBtn, hint,
        progressFill, progressTxt, levelTxt, handTutorial, cheatLevelBtn, cheatProgressBtn)

protected:
    void Created() override;

private:
    void ShowAllUI();             // fills the whole page anew
    void UpdateRows(bool isNew);  // isNew: shows the new masks that wait to be accepted, instead of those in use
    void UpdateTraitCost();       // shows the price of a roll
    void UpdateProgress(bool showAnim);
    void UpdateShowButton();      // shows updateTraitBtn and showOriginalBtn only while new masks wait to be accepted
    void OnClickedChangeTrait();  // rolls for new masks (traits); asks first if a valuable one from the last roll would be lost
    void ChangeTrait();           // rolls for new masks
    void OnClickedUpdateTrait();  // accepts the new masks, after a question if a valuable old one would be lost
    void AcceptTraits();          // replaces the old masks by those of the last roll, without a question
    bool _isShowingNew = false;   // whether the rows show the masks of the last roll, which the player has not accepted yet
    float _shownProgress = 0;     // the share of the progress bar that is filled now, from 0 to 1
    double _rolledAt = -1;        // Game::UnscaledNow at the last roll
    engine::Tween _progress;      // moves the progress bar to its new length
};

// Shows one rarity of masks, and the chance that a drawn mask has it.
class ItemViewTraitTypeRowUI : public engine::Component {
public:
    void ShowData(const TraitRateItem& item);
    Ref<Image> rarityIcon;
    Ref<Text> rarityTxt, rateTxt;  // rateTxt: the chance of the rank, in percent
    DESCRIBE(ItemViewTraitTypeRowUI, rarityIcon, rarityTxt, rateTxt)
};

// Shows the chance of each rank, level by level.
class ModalTraitInfoUI : public Modal {
public:
    Task<> Initialize(Args args) override;
    Ref<Text> levelTxt;
    Ref<Button> nextBtn, previousBtn;
    std::vector<Ref<ItemViewTraitTypeRowUI>> rows;
    DESCRIBE(ModalTraitInfoUI, levelTxt, nextBtn, previousBtn, rows)

private:
    void ShowData(int level);
    int _currentLevel = 1;
};

// Shows the bonuses for several masks of one race.
class ItemViewSetSynergyUI : public engine::Component {
public:
    void ShowData(const TraitSynergyBuffCsv& row, int count);
    std::vector<std::string> holderSprites;  // sprites for a race with a complete set, and for one without
    engine::Color normalColor, highlightColor;
    Ref<Image> holder, synergyIcon;
    Ref<Text> nameTxt, levelTxt;
    std::vector<Ref<Text>> descriptions;
    DESCRIBE(ItemViewSetSynergyUI, holderSprites, normalColor, highlightColor, holder, synergyIcon, nameTxt, levelTxt, descriptions)
};

// Lists the races of masks, each with its bonuses for several masks of that race.
class ModalTraitSynergyUI : public Modal {
public:
    Task<> Initialize(Args args) override;
    std::vector<Ref<ItemViewSetSynergyUI>> sets;
    DESCRIBE(ModalTraitSynergyUI, sets)
};
