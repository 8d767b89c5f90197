#pragma once
#include "growth/boosters/booster_service.h"
#include "uikit/buttons.h"
#include "uikit/progress.h"
#include "uikit/tutorial_hand.h"

// The card of one booster: what it gives, how long it still runs, and the buttons that get the next one.
class BoosterElement : public engine::Component, public IUpdateRealTime {
public:
    void InitData(const BoosterBuffConfigCsv& data, int64_t duration);
    void UpdateRealTime(float dt) override { ShowTime(); }
    const Object& FreeButton() const { return receiveFreeBtn->Owner(); }  // the button that takes a free booster; active while there is one

    // The puppet's name, with {0} for the booster's id, and its clips for a booster that is not running, is running or has just been taken.
    std::string puppetOf, disableClip, activeClip, onStartClip;
    // activeBoard: the green background of a running booster; progressMax: the word "MAX" at the highest level; countingObj: the clock with
    // the time for which the booster still runs.
    Ref<Object> activeBoard, progressMax, countingObj;
    // durationGetTxt: for how long the booster runs in all; countTimeTxt: for how long this booster still runs.
    Ref<Text> titleTxt, effectTxt, durationGetTxt, levelTxt, countTimeTxt;
    Ref<ProcessUI> numberUse;  // how many of the uses that the next level takes have been made
    Ref<engine::PuppetView> iconImg;
    Ref<BaseButtonUI> receiveFreeBtn, receiveBtn;
    DESCRIBE(BoosterElement, puppetOf, disableClip, activeClip, onStartClip, activeBoard, progressMax, countingObj, titleTxt, effectTxt,
        durationGetTxt, levelTxt, numberUse, iconImg, receiveFreeBtn, receiveBtn, countTimeTxt)

protected:
    void Created() override;
    void Enabled() override { SingleBehaviour::Of<TimeUpdateService>().RegisterUpdateRealTime(this); }
    void Disabled() override { SingleBehaviour::Of<TimeUpdateService>().RemoveUpdateRealTime(this); }

private:
    void Load();
    void ShowTime();                  // shows how long the booster still runs
    void PlayPuppetClip(bool isNew);  // shows whether the booster runs; isNew: the booster has just been started
    int _boosterId = 0;
    BoosterBuffConfigCsv _data;
};

// Shows the VIP level and its bonuses, with the button that opens its page.
class BoosterVipController : public engine::Component {
public:
    Ref<Text> _vipTxt, _effectTxt;
    Ref<Button> _openModalBoosterVipBtn;
    DESCRIBE(BoosterVipController, _vipTxt, _effectTxt, _openModalBoosterVipBtn)

protected:
    void Created() override;
    void Enabled() override { Show(); }

private:
    void Show();
};

// The page of all boosters.
class ModalBooster : public Modal {
public:
    Task<> Initialize(Args args) override;
    bool PointAtFreeBooster();  // points at the first free booster; returns false when there is none
    std::vector<Ref<BoosterElement>> boosters;
    Ref<Object> autoBoosterObj;                 // advertises the pack that keeps all boosters running; hidden once the player has it
    Ref<Button> directionToShop, cheatWiltBtn;  // cheatWiltBtn: for developers: ends all running boosters
    Ref<TutorialHand> handTutorial;
    DESCRIBE(ModalBooster, boosters, autoBoosterObj, directionToShop, cheatWiltBtn, handTutorial)

private:
    static void OnClickShop();
};

// The page of the VIP level: its bonuses, and the ads that the next level needs.
class ModalBoosterVip : public Modal {
public:
    Task<> Initialize(Args args) override;
    Ref<Text> vipTxt, vipBuffTxt, nextTxt;  // nextTxt: how many more ads the next level needs
    Ref<ProcessUI> vipProcess;
    DESCRIBE(ModalBoosterVip, vipTxt, vipBuffTxt, nextTxt, vipProcess)
};

// A small picture of each booster, which shows whether it is running.
class BossterIconController : public engine::Component {
public:
    std::vector<Ref<Image>> _boosterImages;  // in the order of BoosterType
    std::vector<std::string> fresh, wilted;  // pictures of the boosters while they run and while they don't, in the same order
    DESCRIBE(BossterIconController, _boosterImages, fresh, wilted)

protected:
    void Created() override;
    void Enabled() override { Show(); }

private:
    void Show();
};
