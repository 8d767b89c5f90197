#pragma once
#include "sidemodes/land/world_land_service.h"
#include "uikit/buttons.h"
#include "uikit/countdown.h"
#include "uikit/reused_items.h"
#include "uikit/rewards.h"
#include "uikit/tutorial_hand.h"

// The page of one land, below it on the map: who works there, what he gathers, and what the next level costs.
class ModalLandDetail : public Modal {
public:
    Task<> Initialize(Args args) override;  // args: the land's id
    Task<> WillPopExit(Args args) override;
    void ShowTutorial() { handTutorial->PointAt(heroBtn->Owner(), TutorialHandDirection::left_up); }
    void HideTutorial() { handTutorial->Hide(); }

    // classTxt: the land's class; a hero of the same class gathers more there.
    Ref<Text> _title, classTxt, descriptionTxt, idleSoulTxt, maxStorageTxt;
    Ref<Image> classIcon;  // of the land's class
    Ref<ModuleUiItemReward> heroItem;
    Ref<BaseButtonUI> heroBtn, claimBtn;  // heroBtn: opens the choice of the hero who works there
    Ref<SpentButtonHoldUI> enhanceBtn;
    Ref<Object> maxObj;  // shown at the highest level
    Ref<TutorialHand> handTutorial;
    DESCRIBE(ModalLandDetail, _title, classTxt, descriptionTxt, idleSoulTxt, maxStorageTxt, classIcon, heroItem, heroBtn, claimBtn,
        enhanceBtn, maxObj, handTutorial)

protected:
    void Created() override;

private:
    void LoadData();
    void LoadButton();  // updates the button that raises the land's level
    int _landId = WorldLandConstant::LAND_ID_UNLOCK_DEFAULT;
};

// A hero who could be sent to a land, and what he would gather there.
class HeroBindingElement : public engine::Component {
public:
    void InitData(int heroId, int landId, std::function<void(int heroId)> onClickAction);
    void SelectItem(int heroSelecting) { selectObj->SetActive(heroSelecting == _heroId); }
    int HeroId() const { return _heroId; }
    bool IsOwned() const { return !unownedObj->ActiveSelf(); }

    Ref<Image> holderRarity, icon, classIcon;
    Ref<Text> soulTxt;                                        // the soul that the hero would gather in one round
    Ref<Object> equippedObj, unownedObj, freeObj, selectObj;  // freeObj: shown on an owned hero who is in no land
    Ref<Button> selectBtn;
    DESCRIBE(HeroBindingElement, holderRarity, icon, classIcon, soulTxt, equippedObj, unownedObj, freeObj, selectObj, selectBtn)

private:
    int _heroId = WorldLandConstant::HERO_BINDING_NONE;
};

// The page on which the player chooses the hero who works in a land.
class ModalHeroSelect : public Modal {
public:
    Task<> Initialize(Args args) override;  // args: the land's id
    bool IsSelectingValidHero() const;
    void ShowTutorialSelectHero();  // points at the first hero who is owned
    void ShowTutorialConfirmHero() { handTutorial->PointAt(selectBtn->Owner(), TutorialHandDirection::left_down); }
    void HideTutorial() { handTutorial->Hide(); }

    Ref<Text> classTxt, idleSoulTxt, hintTxt;  // hintTxt: shown until an owned hero is selected
    Ref<Image> classIcon;
    Ref<HeroBindingElement> heroElement;  // copied for each hero
    Ref<BaseButtonUI> selectBtn;
    Ref<TutorialHand> handTutorial;
    DESCRIBE(ModalHeroSelect, classTxt, idleSoulTxt, hintTxt, classIcon, heroElement, selectBtn, handTutorial)

protected:
    void Created() override;

private:
    void OnSelectHeroElement(int heroId);
    void OnClickSelectHero();
    void LoadSelected();
    ReusedItems<HeroBindingElement> _allElements;
    // _heroSelecting: the hero who is selected in the list. He is sent to the land only by a tap on selectBtn.
    int _landId = WorldLandConstant::LAND_ID_UNLOCK_DEFAULT, _heroSelecting = WorldLandConstant::HERO_BINDING_NONE;
};

// Shows one of the world's levels and its reward.
class WorldLevelElement : public engine::Component {
public:
    void InitData(int current, const WorldLand::WorldLevelDataCsv& row);
    Ref<Text> levelTxt, amountTxt, landNameTxt;
    Ref<Image> icon;
    Ref<Object> claimedObj, newObj;  // shown at a level that was reached, and at one that brings a new land
    DESCRIBE(WorldLevelElement, levelTxt, amountTxt, landNameTxt, icon, claimedObj, newObj)
};

// Lists the world levels and their rewards.
class ModalWorldLevel : public Modal {
public:
    Task<> Initialize(Args args) override;
    Ref<RecycledList> levels;
    DESCRIBE(ModalWorldLevel, levels)
};

// Lets the player watch an ad that makes all lands gather more soul for some time. A few ads can be watched in advance.
class ModalWorldX2Boost : public Modal {
public:
    Task<> Initialize(Args args) override;
    Ref<Text> descriptionTxt;
    Ref<Image> boostProgress;
    Ref<TimeRemainUI> timeRemain;
    Ref<AdsButtonUI> watchBtn;
    DESCRIBE(ModalWorldX2Boost, descriptionTxt, boostProgress, timeRemain, watchBtn)

protected:
    void Created() override;

private:
    void LoadChangeDetail();
    void OnCountTime();  // run at each update of the countdown: brings the progress bar and the ad button up to date
    void OnClickWatchAd();
};

// What a claim has brought: soul, and experience for the world.
class ModalWorldLandReceiveReward : public Modal {
public:
    Task<> Initialize(Args args) override;  // args: a WorldLandRewardMessage
    Ref<ModuleUiItemReward> reward;
    Ref<Object> expObj;
    Ref<Text> expTxt;
    DESCRIBE(ModalWorldLandReceiveReward, reward, expObj, expTxt)
};
