#pragma once
// Shows a hero, weapon, piece of armour, skill or pet as a card: its picture in the frame of its rarity, its level, whether it is equipped
// and whether the player owns it. Another component on the same object decides what the card shows.
#include "engine/templates.h"
#include "foundation/ui/view.h"
#include "uikit/reused_items.h"

class CollectibleCard : public engine::Component {
public:
    void SetId(int id) { _id = id; }
    int Id() const { return _id; }
    void SetOnClick(std::function<void(int id)> onClick) { _onClick = std::move(onClick); }
    void SelectItem(int selected) { selectObj->SetActive(selected == _id); }     // selected: the id of the selected thing
    void SetEquipped(int equipped) { equippedObj->SetActive(equipped == _id); }  // equipped: the id of the equipped thing
    void SetLockObj(bool isOwned);  // shows the padlock, and the picture in grey, unless the thing is owned
    void SetNoti(bool isShown) {
        if (notiObj) notiObj->SetActive(isShown);
    }

    Ref<Image> holderRarity, icon;
    Ref<Text> levelTxt;
    Ref<Object> selectObj, equippedObj, lockObj, notiObj;
    Ref<Button> selectBtn;
    DESCRIBE(CollectibleCard, holderRarity, icon, levelTxt, selectObj, equippedObj, lockObj, (notiObj, Optional), selectBtn)

protected:
    void Created() override;

private:
    int _id = -1;
    std::function<void(int)> _onClick;
};

// Scales a page down where its parent is lower than `height`, so that all of it stays in sight, and widens it by as much, so that it still
// reaches from side to side. The page's pivot has to be the middle of its lower edge.
class TallEnough : public engine::Component {
public:
    float height = 0;
    float lower = 0;  // units kept free below the page, such as for the selected button of the menu bar
    float upper = 0;  // units kept free above a page that is scaled down, so that nothing covers its tabs
    DESCRIBE(TallEnough, height, lower, upper)

protected:
    void Enabled() override { FitIntoParent(); }
    void LateFrame(float seconds) override { FitIntoParent(); }

private:
    void FitIntoParent();
};

// Shows `scrollHint` while the list in `scroll` goes on below its lower edge.
class ScrollHint : public engine::Component {
public:
    Ref<ScrollView> scroll;
    Ref<Object> scrollHint;
    DESCRIBE(ScrollHint, scroll, scrollHint)

protected:
    void LateFrame(float seconds) override;
};
