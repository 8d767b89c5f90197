#pragma once
#include "sidemodes/mine/miner_service.h"
#include "uikit/day_stall.h"
#include "uikit/reused_items.h"

ENUM(MineSheetType, HERO_RECRUIT = 1, MARKET_ITEM)

// Shows the heroes who can be recruited, one at a time.
class MinerHeroRecruitUI : public engine::Component {
public:
    Ref<engine::PuppetView> heroSpine;
    Ref<Text> heroNameTxt, progressTxt, descriptionTxt;
    Ref<Image> heroRarityImg, currentProgressFill, nextProgressFill;  // nextProgressFill: the progress after the cart's present run
    Ref<Button> nextBtn, backBtn;                                     // show the next hero, and the one before
    Ref<SpentButtonUI> recruitBtn;
    Ref<BaseButtonUI> claimBtn;
    // Shown in place of the buttons: the countdown while the hero is being recruited, and the note that he has joined.
    Ref<Object> recruitingBtn, claimedBtn;
    Ref<TimeRemainUI> recruitingTimeRemainUI;
    DESCRIBE(MinerHeroRecruitUI, heroSpine, heroNameTxt, progressTxt, descriptionTxt, heroRarityImg, currentProgressFill, nextProgressFill,
        nextBtn, backBtn, recruitBtn, claimBtn, recruitingBtn, claimedBtn, recruitingTimeRemainUI)
    void InitData();  // shows the hero who is being recruited or, if there is none, the first of the list
    void ReloadData();

protected:
    void Created() override;

private:
    void Select(int index);
    void LoadButtons(const MinerHeroRecruitCsv& row, const PlayerMinerHeroRecruit& recruit);
    // Shows how far the recruiting of the hero has come.
    void LoadProgress(const MinerHeroRecruitCsv& row, const PlayerMinerHeroRecruit& recruit);
    void ShowResult(ResultCode code);
    int HeroId() const;
    int _heroSelectingIndex = 0;  // the hero who is shown: a place in MinerConfigData::heroRecruits
};

// An offer of the market.
class UIMarketItemElement : public DayStallElement {
public:
    DESCRIBE(UIMarketItemElement)
    void InitData(const PlayerMinerMarketItem& item, std::function<void(const PlayerMinerMarketItem&)> onBuy);
};

class MinerMarketItemUI : public engine::Component {
public:
    Ref<UIMarketItemElement> itemSample;  // copied for each thing on offer
    Ref<TimeRemainUI> timeRemainUI;
    Ref<BaseButtonUI> refreshBtn;
    Ref<Object> lockRefreshIcon;  // shown until the player has bought the pack that allows refreshes
    DESCRIBE(MinerMarketItemUI, itemSample, timeRemainUI, refreshBtn, lockRefreshIcon)
    void InitData();

protected:
    void Created() override;

private:
    void Buy(const PlayerMinerMarketItem& item);
    ReusedItems<UIMarketItemElement> _allElements;
};

// The two pages on which crystals are spent: heroes and goods.
class ModalMinerMarket : public engine::Component {
public:
    float anchoredSwitchBtn = 120;  // how far buttonSlider is from the middle, in design units
    Ref<MinerHeroRecruitUI> heroRecruit;
    Ref<MinerMarketItemUI> marketItem;          // the page with the market's goods
    Ref<Button> heroRecruitBtn, marketItemBtn;  // each opens one of the two pages
    Ref<Object> buttonSlider;                   // the highlight behind the button of the chosen page
    DESCRIBE(ModalMinerMarket, anchoredSwitchBtn, heroRecruit, marketItem, heroRecruitBtn, marketItemBtn, buttonSlider)
    void Initialize(MineSheetType sheet);
    void ReloadData();

protected:
    void Created() override;
};
