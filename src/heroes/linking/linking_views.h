#pragma once
// The views of the collections (see ItemLinkingService): a book with one page each for the sets of weapons, skills and pets.
#include "heroes/collectible/collectible_card.h"
#include "heroes/linking/item_linking_service.h"
#include "uikit/buttons.h"
#include "uikit/sheet_custom_menu_bar_controller.h"

// The book of collections. Each of its pages lists the sets of one kind: weapons, skills or pets.
class ModalLinkingUI : public Modal {
public:
    Task<> Initialize(Args args) override {
        co_await sheetController->Initialize(true);
        sheetController->GoToFirstSheet();
    }
    Ref<SheetCustomMenuBarController> sheetController;
    DESCRIBE(ModalLinkingUI, sheetController)
};

// Shows one weapon, pet or skill of a set.
class LinkingItemViewUI : public engine::Component {
public:
    void SetData(int id, ResourceType resourceType, int levelItem, int levelLinking);
    Ref<Image> _icon, _rarity;
    Ref<Text> _levelTxt;
    Ref<Object> _coverObj;  // shown while this weapon, pet or skill has too low a level for the set's next level
    DESCRIBE(LinkingItemViewUI, _icon, _rarity, _levelTxt, _coverObj)
};

// Shows one set of weapons, pets or skills: what belongs to it, its level, and the button that raises the level.
class LinkingRowItemViewUI : public engine::Component {
public:
    void SetData(ItemLinkingType type, int linkingId, std::function<void(int linkingId)> onClickEnhance);
    void ShowData();
    bool CanEnhance() const;
    int Id() const { return _id; }
    void PlaySealAnimation();                // stamps the seal with the set's level onto the row, after the set was enhanced
    Ref<Text> _name, _buffEffect, _sealTxt;  // _sealTxt: the set's level
    // _coverObj is shown at level 0 until the set can be raised, _sealObj from level 1 on, _maxObj instead of the button at the last level.
    Ref<Object> _coverObj, _sealObj, _maxObj;
    Ref<LinkingItemViewUI> _item;  // the sample that is copied for each thing of the set
    Ref<BaseButtonUI> _enhanceBtn;
    DESCRIBE(LinkingRowItemViewUI, _name, _buffEffect, _sealTxt, _coverObj, _sealObj, _maxObj, _item, _enhanceBtn)

protected:
    void Created() override;

private:
    ReusedItems<LinkingItemViewUI> _itemViews;
    ItemLinkingType _itemLinkingType = ItemLinkingType::gear_weapon;  // whether the set consists of weapons, pets or skills
    int _id = 0;
    std::function<void(int)> _onClickEnhance;  // gets the set's id
};

// The page that lists the sets of weapons, of pets or of skills. A set gives the hero a bonus for the levels of its things.
class SheetLinkingUI : public Sheet {
public:
    Task<> Initialize(Args args) override;
    Task<> WillEnter(Args args) override;
    void DidEnter(Args args) override { ScrollToItemCanEnhance(0); }  // without a movement, as the page is not visible yet
    void ShowTutorialHand();
    void HideTutorial() { handTutorial->Hide(); }

    ItemLinkingType itemLinkingType = ItemLinkingType::gear_weapon;
    float scrollSeconds = 0.4f;
    Ref<LinkingRowItemViewUI> _row;
    Ref<ScrollView> _scrollRect;
    Ref<TutorialHand> handTutorial;
    DESCRIBE(SheetLinkingUI, itemLinkingType, scrollSeconds, _row, _scrollRect, handTutorial)

protected:
    void Created() override;

private:
    void ReloadData();
    void OnClickedEnhance(int linkingId);
    void ScrollToItemCanEnhance(float seconds);
    Task<> ScrollToEnhanceableSetAfterDelay();
    LinkingRowItemViewUI* FindRowToEnhance() const;
    ReusedItems<LinkingRowItemViewUI> _rows;
    engine::Life _scrolling{this};  // restarted for each delayed scroll, which cancels the one that still waits
};
