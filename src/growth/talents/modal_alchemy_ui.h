#pragma once
#include "growth/talents/alchemy_service.h"
#include "growth/talents/talent_board.h"
#include "uikit/feature_type.h"
#include "uikit/tutorial_hand.h"

// The page of the research tree (the lamp-maker's bench), with the clock of the current research.
class ModalAlchemyUI : public Modal {
public:
    Task<> Initialize(Args args) override;
    void DidPushEnter(Args args) override;

    // For the tutorial: points at the first node, then at the button that researches it.
    Task<> ShowTutorialHand();
    void HideTutorialHand();

    Ref<TalentBoard> board;
    Ref<AdsButtonUI> adsBtn;
    Ref<SpentButtonUI> skipGemBtn;
    Ref<TimeRemainUI> timeRemainUi;
    Ref<Object> working, clockHand;  // working: shown during a research; clockHand: turns meanwhile
    Ref<Object> busyObj;             // replaces the buttons while another node is being researched
    Ref<TutorialHand> handTutorial;
    Ref<Button> cheatDoneBtn, cheatAdsBtn;  // for developers: end the research at once, and allow all of the day's ads again
    DESCRIBE(ModalAlchemyUI, board, adsBtn, skipGemBtn, timeRemainUi, working, clockHand, busyObj, handTutorial, cheatDoneBtn, cheatAdsBtn)

protected:
    void Frame(float seconds) override;

private:
    void Reload();       // shows the board and the running research as they are now
    void LoadButtons();  // updates the buttons that begin or shorten the research
    void CountDown();
    void OnLearn(ResultCode result);               // follows a tap on the learn button: explains a refusal, and updates the page
    void ShowFinishedResearch();                   // opens the page that announces finished research, if the player has not seen it yet
    void UpdateTutorialHand();                     // points at the first research, then at the button that learns it
    bool _isInTutorial = false, _isShown = false;  // _isShown: whether the page has finished opening
};

// Tells the player that a level has been researched.
class ModalAlchemyCompleted : public Modal {
public:
    Task<> Initialize(Args args) override;
    Ref<Image> icon;
    Ref<Text> buffTxt;
    DESCRIBE(ModalAlchemyCompleted, icon, buffTxt)
};

// Tells the player that ore is missing, and where to get it.
class ModalNotEnoughOre : public Modal {
public:
    Task<> Initialize(Args args) override;
    int32_t weeklyPackId = 7;                   // the weekly pack that sells ore
    Ref<Button> redirectionBtn, dailyQuestBtn;  // redirectionBtn: opens the Fly Tower
    Ref<Object> tower;                          // the row that leads to the Fly Tower; hidden while the game has no page for the tower
    DESCRIBE(ModalNotEnoughOre, weeklyPackId, redirectionBtn, dailyQuestBtn, tower)

private:
    static void GoTo(FeatureType feature, ModalType modal);
};
