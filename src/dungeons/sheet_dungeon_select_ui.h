#pragma once
#include "dungeons/dungeon_service.h"
#include "engine/camera.h"
#include "uikit/buttons.h"
#include "uikit/countdown.h"
#include "uikit/lock_overlay.h"
#include "uikit/tutorial_hand.h"

// The card of one dungeon: its scenery, its reward, the keys left, and the button that leads in.
class DungeonSelectElement : public engine::Component {
public:
    void InitData(::GameplayMode gameplayMode);
    void ReloadData();
    ::GameplayMode GameplayMode() const { return _mode; }
    // The button that leads into the dungeon: the one for an ad if the player has no key. It is hidden if no ad is left either.
    const Object& EnterBtnTransform() const { return (enterByAdBtn->IsActive() ? enterByAdBtn : enterBtn)->Owner(); }

    Ref<Image> background, moneyIcon, keyIcon;
    Ref<engine::Backdrop> backdrop;
    Ref<engine::PuppetView> figure;
    Ref<Text> titleTxt, keyRemainTxt;
    // curtain: shown while the dungeon is locked; ways: the dungeon's buttons, hidden then.
    Ref<Object> curtain, ways, holderMoneyIcon, holderKeyIcon;
    // keyBtn: shows the number of keys; enterEndKeyBtn: takes the place of enterBtn when neither a key nor an ad is left; rewardBtn: shows
    // what a win pays.
    Ref<Button> keyBtn, enterBtn, enterByAdBtn, enterEndKeyBtn, rewardBtn;
    Ref<UIUnlockFeature> uiUnlockFeature;
    DESCRIBE(DungeonSelectElement, background, moneyIcon, keyIcon, backdrop, figure, curtain, ways, titleTxt, keyRemainTxt, holderMoneyIcon,
        holderKeyIcon, keyBtn, enterBtn, enterByAdBtn, enterEndKeyBtn, rewardBtn, uiUnlockFeature)

protected:
    void Created() override;

private:
    void LoadChangeDetail();  // shows the keys or ads that are left, and the button that fits
    void LoadLockUI();
    void OnClickEnter();  // opens the choice of levels, or goes on with an unfinished climb
    void OnClickEnterByAd();
    void OnClickedEnterNotEnoughKey();
    void OnClickReward();  // shows what a victory in the chosen level pays
    ::GameplayMode _mode = GameplayMode::coming_soon;
};

// The page with the cards of all dungeons and the time until there are new keys.
class SheetDungeonSelectUI : public Sheet {
public:
    Task<> WillEnter(Args args) override;

    // Points a hand at the button of the dungeon's card, for the lessons.
    Task<> ShowTutorialHand(GameplayMode gameplayMode, bool autoHide);
    void HideTutorialHand() { handTutorial->Hide(); }

    Ref<TimeRemainUI> _timeRemainUI;
    Ref<DungeonSelectElement> element;
    Ref<engine::ScrollView> scrollRect;
    Ref<TutorialHand> handTutorial;
    DESCRIBE(SheetDungeonSelectUI, _timeRemainUI, element, scrollRect, handTutorial)

protected:
    void Created() override;
    void Enabled() override;

private:
    void ReloadData();
    std::vector<Ref<DungeonSelectElement>> _allDungeonElements;
};
