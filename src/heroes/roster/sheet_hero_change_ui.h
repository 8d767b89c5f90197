#pragma once
#include "heroes/roster/hero_change_hero_item.h"
#include "heroes/roster/hero_detail_ui.h"
#include "uikit/buttons.h"
#include "uikit/direction_service.h"
#include "uikit/tutorial_hand.h"

// The roster: everybody's card, and the page of the one that is chosen with all that can be done about him. The rules are the hero
// service's; this calls it and shows what came of it. Argument: any int, if the player was sent here to train a hero; the hand then points
// at the button for it.
class SheetHeroChangeUI : public Sheet {
public:
    Task<> WillEnter(Args args) override;
    void LoadHeroes();
    void LoadHeroUsing();
    void OnSelectHero(int heroId);
    void LoadHeroSelected(int heroId);
    void ReloadHeroData();
    void ReloadButtons();

    Ref<HeroDetailUI> detail;
    Ref<HeroChangeHeroItem> heroItem;
    Ref<ScrollView> scroll;
    Ref<SpentButtonHoldUI> _enhanceBtn, enhanceByElderStoneBtn;
    Ref<BaseButtonUI> _equipBtn, _obtainHeroBtn, ascensionBtn, previewBtn;
    Ref<SpentButtonUI> _buyBtn;
    Ref<Text> _obtainTxt;
    Ref<Object> _maxLevelObj, previewReward;
    Ref<TutorialHand> tutorialHand;
    DESCRIBE(SheetHeroChangeUI, detail, heroItem, scroll, _enhanceBtn, enhanceByElderStoneBtn, _equipBtn, _obtainHeroBtn, ascensionBtn,
        previewBtn, _buyBtn, _obtainTxt, _maxLevelObj, previewReward, tutorialHand)

protected:
    void Created() override;

private:
    void LoadButtons(bool isOwned, bool isEquipped);
    void LoadRiseButtons(bool isOwned);
    void LoadBuyBtn();
    void LoadObtainBtn();
    void LoadPreviewReward();
    Task<> PointAtTraining();
    void OnClickEnhance();
    void OnClickEnhanceByElderStone();
    void OnClickEquip();
    void OnClickBuy();
    void OnPreviewClose(int heroId);

    engine::Life _pointing{this};
    int _heroChoosing = 0;
    ReusedItems<HeroChangeHeroItem> _heroItems;
    DirectionType _directionType = DirectionType::none;
    int _targetDirectionId = -1;
};
