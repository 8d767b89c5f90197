#pragma once
#include "heroes/roster/hero_change_hero_item.h"
#include "sidemodes/mine/miner_service.h"
#include "uikit/reused_items.h"

// ---------------------------------------------------------------- before a play

// Lets the player choose the area in which to dig, and shows its levels.
class ModalMineSelectArea : public Modal {
public:
    engine::Color passedColor, notPassedColor;  // of levels that the player has passed, and of the others
    Ref<Text> currentAreaTxt;
    Ref<Object> completedObj;
    Ref<Image> levelSample;  // copied for each level of the area
    Ref<BaseButtonUI> previousBtn, nextBtn, playBtn, sweepBtn;
    Ref<AdsButtonUI> playByAdBtn;
    Ref<Button> infoBtn;
    DESCRIBE(ModalMineSelectArea, passedColor, notPassedColor, currentAreaTxt, completedObj, levelSample, previousBtn, nextBtn, playBtn,
        sweepBtn, playByAdBtn, infoBtn)
    Task<> Initialize(Args args) override;

private:
    void Select(int areaId);
    void Play();
    void Sweep();  // claims the crystals of an area that the player has cleared, without playing it again
    static Task<> Enter(int areaId);
    ReusedItems<Image> _levels;  // the pictures with the numbers of the area's levels
    int _currentSelectArea = 1;
};

// A row of the lists that explain obstacles and the merchant's goods: a picture and a sentence.
class MerchantInstructionItem : public engine::Component {
public:
    Ref<Image> icon;
    Ref<Text> descriptionTxt;
    DESCRIBE(MerchantInstructionItem, icon, descriptionTxt)
    void SetData(const engine::Sprite* picture, const std::string& description);
};

// The argument of ModalAreaInfo: which of the mine's obstacles the page explains.
struct ModalAreaInfoData {
    std::vector<int> obstacleIds;
};

// Lists obstacles, with what each of them does.
class ModalAreaInfo : public Modal {
public:
    Ref<MerchantInstructionItem> sample;
    DESCRIBE(ModalAreaInfo, sample)
    Task<> Initialize(Args args) override;

private:
    ReusedItems<MerchantInstructionItem> _items;
};

// Lets the player choose the hero who digs.
class ModalMineSelectHero : public Modal {
public:
    Ref<engine::PuppetView> heroSpine;
    Ref<Text> heroNameTxt, heroLevelTxt;
    Ref<Image> heroRarity;
    Ref<HeroChangeHeroItem> sample;
    Ref<BaseButtonUI> equipBtn;
    DESCRIBE(ModalMineSelectHero, heroSpine, heroNameTxt, heroLevelTxt, heroRarity, sample, equipBtn)
    Task<> Initialize(Args args) override;

private:
    void Select(int heroId);
    void LoadEquipButton();
    ReusedItems<HeroChangeHeroItem> _heroItems;
    int _heroChoosing = 0;
};

// A level of the mine and the score that it asks for, which ModalMineTarget shows.
struct ModalMineTargetData {
    int level = 0, target = 0;  // target: the score to reach
    Action callback;            // called when the page has closed
};

// Shows the score that a level asks for.
class ModalMineTarget : public Modal {
public:
    Ref<Text> levelTxt, targetTxt;
    DESCRIBE(ModalMineTarget, levelTxt, targetTxt)
    Task<> Initialize(Args args) override;
    void DidPopExit(Args args) override;

private:
    Action _callback;
};

// ---------------------------------------------------------------- after a play

// Argument of ModalMineFinish and ModalMineLose.
struct ModalMineFinishData {
    int areaId = 0, level = 0, maxLevel = 0;  // level: how many of the area's maxLevel levels the player has passed
    bool showAd = false;                      // whether the player may try again for an ad
    Action onQuit, onClickAd;
};

// Shown when the player has cleared an area.
class ModalMineFinish : public Modal {
public:
    engine::Color colorLevelPassed;  // of the numbers in levelPassedTxt
    Ref<Text> areaTxt, levelPassedTxt;
    DESCRIBE(ModalMineFinish, colorLevelPassed, areaTxt, levelPassedTxt)
    Task<> Initialize(Args args) override;
    void DidPopExit(Args args) override;

protected:
    ModalMineFinishData data;
};

// Shown when the time is up. Offers another try for an ad if `showAd` is set.
class ModalMineLose : public ModalMineFinish {
public:
    Ref<Object> containerAd, tabToCloseBtn;  // the offer of an ad, and what is shown when there is none
    Ref<Button> adBtn;
    Ref<Text> reTryText;  // offers to watch an ad and try the level again
    DESCRIBE(ModalMineLose, containerAd, tabToCloseBtn, adBtn, reTryText)
    Task<> Initialize(Args args) override;
    void DidPopExit(Args args) override;

private:
    bool _onClickedAd = false;  // whether the player has watched the ad that gives another try
};
