#pragma once
#include "foundation/ui/ui_service.h"
#include "heroes/roster/hero_change_hero_item.h"
#include "uikit/buttons.h"

// Shows what the next ascension changes and costs, with the button for it.
class ModalAscension : public Modal {
public:
    Task<> Initialize(Args args) override;
    void DidPushEnter(Args args) override;
    void LoadCost();

    // singleEffectTxt: the effect of the first ascension, shown in place of the two others until the hero has ascended.
    Ref<Text> heroNameTxt, currentLevelTxt, nextLevelTxt, currentEffectTxt, nextEffectTxt, singleEffectTxt, costTxt;
    Ref<engine::PuppetView> _heroSpine;
    Ref<Object> effectContainer;  // contains currentEffectTxt and nextEffectTxt
    Ref<BaseButtonUI> ascensionBtn;
    engine::Color enoughColor, poorColor;  // colours of costTxt when the player can pay the cost, and when not
    DESCRIBE(ModalAscension, heroNameTxt, currentLevelTxt, nextLevelTxt, currentEffectTxt, nextEffectTxt, singleEffectTxt, costTxt,
        _heroSpine, effectContainer, ascensionBtn, enoughColor, poorColor)

private:
    void OnClickAscension();
    int _heroType = 0;        // the hero's id
    bool _canAscend = false;  // whether the hero has reached a level that calls for an ascension, even if the player can't pay for it
    Player::HeroAscensionConfigCsv _nextData;
};

// Says where elder stones come from.
class ModalNotEnoughElderStone : public Modal {
public:
    Task<> Initialize(Args args) override;
    int32_t bundlePackId = 16;  // the shop's bundle with elder stones: buying it runs _callback
    Ref<BaseButtonUI> mineBtn, dailyQuestBtn;
    DESCRIBE(ModalNotEnoughElderStone, bundlePackId, mineBtn, dailyQuestBtn)

private:
    static void GoToMine();
    Action _callback;
};

// Says where experience shards come from, and gives some for an ad.
class ModalNotEnoughExpShard : public Modal {
public:
    Task<> Initialize(Args args) override;
    int32_t bundlePackId = 17;
    Ref<BaseButtonUI> towerBtn, questBtn, watchAdBtn;
    // The rows that say where shards can be won: in the tower or, while the tower is locked, by quests. Only one of the two is shown.
    Ref<Object> towerWay, questWay;
    Ref<Text> watchAdTxt;
    DESCRIBE(ModalNotEnoughExpShard, bundlePackId, towerBtn, questBtn, watchAdBtn, towerWay, questWay, watchAdTxt)

private:
    void OnClickWatchAd();
    Task<> GoToTower();
};

// The argument of ModalSwapHero, filled by the page that opens it.
struct ModalSwapHeroData {
    int heroSelected = 0;                   // the hero selected at first; below 1: none
    std::vector<int> poolHeroes;            // the ids of the heroes among whom the player chooses
    std::function<void(int)> callbackSwap;  // gets the id of the hero whom the player has chosen
    std::string modalLayer = UiConstant::Modals;
};

// Lets the player choose one of several heroes. Argument: a ModalSwapHeroData.
class ModalSwapHero : public Modal {
public:
    Task<> Initialize(Args args) override;
    void OnSelectAction(int heroId);  // shows this hero; swapBtn then chooses him

    Ref<HeroChangeHeroItem> heroItem;
    Ref<BaseButtonUI> swapBtn;
    Ref<engine::PuppetView> _heroSpine;
    Ref<Text> heroNameTxt;
    Ref<Image> rarityImg;
    DESCRIBE(ModalSwapHero, heroItem, swapBtn, _heroSpine, heroNameTxt, rarityImg)

private:
    Task<> Swap();  // closes the page and passes the chosen hero to callbackSwap
    int _selectingHero = -1;
    ReusedItems<HeroChangeHeroItem> _allItems;
    ModalSwapHeroData _data;
};
