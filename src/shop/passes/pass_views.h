#pragma once
// The pages of the battle pass and the flame pass. Both show their levels, tracks and packs with the same classes.
#include "shop/passes/battle_pass_service.h"
#include "shop/passes/flame_born_pass_service.h"
#include "uikit/buttons.h"
#include "uikit/progress.h"
#include "uikit/reused_items.h"
#include "uikit/rewards.h"

// The reward on one track at one level. When it can be claimed, a tap on it claims all rewards that can be.
class PassReward : public engine::Component {
public:
    std::string ahead, reached, taken;  // pictures for `field`, by the state of the reward
    float aheadAlpha = 0.5f;            // opacity of a reward that is still ahead, or taken
    Ref<Image> field;                   // the picture behind the reward
    Ref<ModuleUiItemReward> itemReward;
    Ref<Object> iconLock, iconClaimed;
    Ref<Button> claimableBtn;
    DESCRIBE(PassReward, ahead, reached, taken, aheadAlpha, field, itemReward, iconLock, iconClaimed, claimableBtn)
    void InitData(Pass& pass, PassTrack track, int level);
};

// One level on the page of a pass: its number, and its reward on each track.
class PassRewardElement : public engine::Component {
public:
    std::string reachedSprite;
    Ref<Image> levelHolder;  // the picture behind the level's number
    Ref<Text> levelTxt;
    std::vector<Ref<PassReward>> rewards;
    Ref<Object> lineActive;     // the line that leads to this level, shown once it is reached
    Ref<BaseButtonUI> swapBtn;  // lets the player choose another hero for the season; shown on the first level only
    DESCRIBE(PassRewardElement, reachedSprite, levelHolder, levelTxt, rewards, lineActive, (swapBtn, Optional))
    void InitData(Pass& pass, int level);

protected:
    void Created() override;

private:
    static void OnClickSwap();  // lets the player choose another hero for the season's pass
    std::string _usualSprite;   // the picture behind the level's number until the player reaches that level
};

class ModalPassMain : public Modal {
public:
    FeatureType pass = FeatureType::battle_pass;
    Ref<Text> levelTxt;
    Ref<ProcessUI> expProgress;
    Ref<RecycledList> rewardContent;
    Ref<BaseButtonUI> goToDailyQuestBtn;
    Ref<Button> cheatLevelBtn, cheatExpBtn;
    DESCRIBE(ModalPassMain, pass, levelTxt, expProgress, rewardContent, goToDailyQuestBtn, cheatLevelBtn, cheatExpBtn)
    Task<> Initialize(Args args) override;
    void DidPushEnter(Args args) override;
    void DidPopEnter(Args args) override { ShowAll(); }

protected:
    void Created() override;
    Pass& GetPass() const { return Pass::Of(pass); }
    virtual void ShowData() = 0;  // shows what only this pass has: its hero, its packs or its candle
    void ShowAll();               // shows the pass's level, its experience and its rewards, and calls ShowData()

private:
    Task<> ShowHeroOnce();  // opens the page of the pass's hero, unless the player has already seen it
};

class ModalBattlePassMain : public ModalPassMain {
public:
    Ref<Image> heroBanner;
    Ref<Text> heroName, offerTxt;  // offerTxt: what the paid track brings
    Ref<TimeRemainUI> timeEndSeason;
    Ref<BaseButtonUI> purchaseBtn;
    Ref<Object> purchasedObj;
    DESCRIBE(ModalBattlePassMain, heroBanner, heroName, offerTxt, timeEndSeason, purchaseBtn, purchasedObj)

protected:
    void Created() override;
    void ShowData() override;
};

// The page of the flame's pass, on which a candle burns down from level to level.
class ModalFlameBornPassMain : public ModalPassMain {
public:
    Ref<Object> candle;  // becomes shorter with each level of the pass
    Ref<BaseButtonUI> purchasePremiumBtn, purchasePremiumPlusBtn;
    Ref<BaseButtonUI> purchasePremiumPlusDiscountBtn;  // for players who have Premium
    Ref<Object> iconLockPremium, iconLockPremiumPlus;
    DESCRIBE(ModalFlameBornPassMain, candle, purchasePremiumBtn, purchasePremiumPlusBtn, purchasePremiumPlusDiscountBtn, iconLockPremium,
        iconLockPremiumPlus)

protected:
    void Created() override;
    void ShowData() override;
};

// ---------------------------------------------------------------- the packs that open the tracks

// The card of one pack, with the button that buys it.
class PassPackUI : public engine::Component {
public:
    Ref<Text> titleTxt, descriptionTxt;
    Ref<ModuleShowItemRewards> moduleShowItemRewards;
    Ref<BaseButtonUI> purchaseBtn;
    DESCRIBE(PassPackUI, titleTxt, descriptionTxt, moduleShowItemRewards, purchaseBtn)
    void SetData(Pass& pass, const PassPackCsv& pack);
};

// The page with the packs of one pass.
class ModalPassPacks : public Modal {
public:
    FeatureType pass = FeatureType::battle_pass;
    Ref<PassPackUI> pack;
    Ref<Text> until;  // says until when the purchase is valid
    DESCRIBE(ModalPassPacks, pass, pack, (until, Optional))
    Task<> Initialize(Args args) override;

protected:
    void Created() override;

private:
    void ShowPacks();
    Task<> Purchase(std::string gameProductId, std::string name);
    ReusedItems<PassPackUI> _packs;
};

// Writes the price of a pass into the Text of its own object.
class PassPrice : public engine::Component {
public:
    FeatureType pass = FeatureType::battle_pass;
    DESCRIBE(PassPrice, pass)

protected:
    void Enabled() override;
};

// ---------------------------------------------------------------- the list of passes, and its button

// A pass on the page that lists all of them; hidden while it cannot be entered.
class UIPassElement : public engine::Component {
public:
    FeatureType pass = FeatureType::battle_pass;
    Ref<engine::PuppetView> figure;
    Ref<Object> activeObj;  // a tick, shown once the pass has been bought
    Ref<Text> statusTxt, levelTxt;
    Ref<ProcessUI> expProgress;
    Ref<Button> enterBtn;
    Ref<TimeRemainUI> eventSeasonTime;
    DESCRIBE(UIPassElement, pass, (figure, Optional), activeObj, statusTxt, levelTxt, expProgress, enterBtn, (eventSeasonTime, Optional))
    void InitData();

protected:
    void Created() override;
};

// The page that lists all passes.
class ModalPass : public Modal {
public:
    std::vector<Ref<UIPassElement>> passElements;
    float height = 0, cardStep = 0;  // height of the page with all passes, and how much of it each pass takes
    DESCRIBE(ModalPass, passElements, height, cardStep)
    Task<> Initialize(Args args) override;
};

// The button beside the stage that opens the list of passes; hidden while no pass can be entered.
class PassButtonUI : public BaseButtonUI {
public:
    DESCRIBE(PassButtonUI)
    void BattlePassCheck();  // shows or hides the button; begins a new season if one is due
    void OnClickBtn() override;

protected:
    void Created() override;
};
