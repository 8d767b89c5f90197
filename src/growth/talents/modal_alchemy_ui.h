#pragma once
#include "growth/talents/alchemy_service.h"
#include "growth/talents/talent_board.h"
#include "uikit/feature_type.h"
#include "uikit/tutorial_hand.h"

// The lamp-maker's bench: what can be brewed, and the clock of what is at work.
class ModalAlchemyUI : public Modal {
public:
    Task<> Initialize(Args args) override;
    void DidPushEnter(Args args) override;

    // For the lessons.
    Task<> ShowTutorialHand();
    void HideTutorialHand();

    Ref<TalentBoard> board;
    Ref<AdsButtonUI> adsBtn;
    Ref<SpentButtonUI> skipGemBtn;
    Ref<TimeRemainUI> timeRemainUi;
    Ref<Object> working, clockHand;  // shown, and turning, while something is at work
    Ref<Object> busyObj;             // in the buttons' place while something else is at work
    Ref<TutorialHand> handTutorial;
    Ref<Button> cheatDoneBtn, cheatAdsBtn;
    DESCRIBE(ModalAlchemyUI, board, adsBtn, skipGemBtn, timeRemainUi, working, clockHand, busyObj, handTutorial, cheatDoneBtn, cheatAdsBtn)

protected:
    void Frame(float seconds) override;

private:
    void Reload();
    void LoadButtons();
    void CountDown();
    void OnLearn(ResultCode result);
    void TellWhatIsDone();
    void PointTheHand();
    bool _isInTutorial = false, _isShown = false;
};

// Tells of a level that is done.
class ModalAlchemyCompleted : public Modal {
public:
    Task<> Initialize(Args args) override;
    Ref<Image> icon;
    Ref<Text> buffTxt;
    DESCRIBE(ModalAlchemyCompleted, icon, buffTxt)
};

// Ore is missing: this is where it comes from.
class ModalNotEnoughOre : public Modal {
public:
    Task<> Initialize(Args args) override;
    int32_t weeklyPackId = 7;  // that sells ore
    Ref<Button> redirectionBtn, dailyQuestBtn;
    Ref<Object> tower;  // the way to the tower; hidden while the game has no page for it
    DESCRIBE(ModalNotEnoughOre, weeklyPackId, redirectionBtn, dailyQuestBtn, tower)

private:
    static void GoTo(FeatureType feature, ModalType modal);
};
