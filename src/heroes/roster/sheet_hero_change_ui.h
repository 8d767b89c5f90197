#pragma once
#include "heroes/roster/hero_change_hero_item.h"
#include "heroes/roster/hero_detail_ui.h"
#include "uikit/buttons.h"
#include "uikit/direction_service.h"
#include "uikit/tutorial_hand.h"

// The roster: the cards of all heroes, and the page of the chosen one with its buttons. HeroService has the rules; this sheet calls it and
// shows the results. Argument: any int, if the player was sent here to train a hero; the hand then points at the button for that.
class SheetHeroChangeUI : public Sheet {
public:
    Task<> WillEnter(Args args) override;
    void LoadHeroes();
    void LoadHeroUsing();  // selects and shows the hero who fights
    void OnSelectHero(int heroId);
    void LoadHeroSelected(int heroId);  // shows this hero's page, with a button to equip an owned hero, or to get a missing one
    void ReloadHeroData();              // updates the chosen hero and all cards on the screen
    void ReloadButtons();

    Ref<HeroDetailUI> detail;
    Ref<HeroChangeHeroItem> heroItem;
    Ref<ScrollView> scroll;
    Ref<SpentButtonHoldUI> _enhanceBtn, enhanceByElderStoneBtn;
    Ref<BaseButtonUI> _equipBtn, _obtainHeroBtn, ascensionBtn, previewBtn;  // _obtainHeroBtn: leads to where the hero can be won
    Ref<SpentButtonUI> _buyBtn;
    Ref<Text> _obtainTxt;  // tells where the hero can be won, while no button can lead there
    // previewReward: the gem on previewBtn, shown until the player has got the gift for watching the hero's preview.
    Ref<Object> _maxLevelObj, previewReward;
    Ref<TutorialHand> tutorialHand;
    DESCRIBE(SheetHeroChangeUI, detail, heroItem, scroll, _enhanceBtn, enhanceByElderStoneBtn, _equipBtn, _obtainHeroBtn, ascensionBtn,
        previewBtn, _buyBtn, _obtainTxt, _maxLevelObj, previewReward, tutorialHand)

protected:
    void Created() override;

private:
    void LoadButtons(bool isOwned, bool isEquipped);
    void LoadLevelUpButtons(bool isOwned);
    void LoadBuyBtn();               // shows the button with the hero's price, if the hero can be bought
    void LoadObtainBtn();            // shows _obtainHeroBtn or, while that button could lead nowhere, _obtainTxt
    void ShowOrHidePreviewReward();  // shows previewReward until the gift for watching the hero's preview was given
    Task<> PointHandAtTrainingButton();
    void OnClickEnhance();
    void OnClickEnhanceByElderStone();
    void OnClickEquip();
    void OnClickBuy();                // buys the selected hero, after asking the player
    void OnPreviewClose(int heroId);  // gives the player the gift for his first look at this hero

    // Restarted when the hand points at the training button anew, so that the old wait does not hide the hand.
    engine::Life _trainingHandLife{this};
    int _heroChoosing = 0;  // the id of the hero whose page is shown; 0: none yet
    ReusedItems<HeroChangeHeroItem> _heroItems;
    DirectionType _directionType = DirectionType::none;  // where _obtainHeroBtn leads
    int _targetDirectionId = -1;                         // passed to GotoFeature with _directionType, as its targetId; -1: none
};
