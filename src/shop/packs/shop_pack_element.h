#pragma once
#include "engine/clip_player.h"
#include "shop/packs/shop_service.h"
#include "uikit/buttons.h"
#include "uikit/rewards.h"

// A reward on a pack: heroes with their name, lasting advantages with their duration.
class ShopItemRewardUI : public ModuleUiItemReward {
public:
    Ref<Text> benefitTxt;  // says what a lasting advantage does; empty for other rewards
    DESCRIBE(ShopItemRewardUI, benefitTxt)

protected:
    void LoadValue() override;  // shows the amount or the hero's name, and what a lasting advantage does
};

// A pack, wherever it is sold. Parts that a template leaves out are not shown. With SetOnDisable a window outside the shop is told when the
// pack is over.
class ShopPackElement : public engine::Component {
public:
    ShopGroup group = ShopGroup::bundle;
    int32_t packId = 0;                 // the pack's id. If a template sets it, the element hides while this pack is not for sale
    MoneyType holds = MoneyType::none;  // instead of packId: shows the first pack with this money in it that is renewed as `resets` says
    ShopResetType resets = ShopResetType::none;  // how often the pack that is found by `holds` is renewed
    std::string coverOf, titleOf;  // names of the cover and of the title's picture; {0} is the pack's backgroundPath, {1} its id
    float wideRewards = 0;         // width of the list of rewards when it has five or more; 0: unchanged
    float besideFigure = 0;        // how far the contents move aside for the figure of a hero, who is then not in the list
    Ref<Image> cover, titleHolder;
    // profitTxt: how many times its price the pack is worth. amountTxt: how much the pack holds of its first reward.
    Ref<Text> packNameTxt, profitTxt, amountTxt;
    // holderProfit: the badge with profitTxt. contents: moves aside by besideFigure when the pack shows a hero.
    Ref<Object> holderProfit, soldOutObj, contents;
    Ref<ModuleShowItemRewards> moduleShowRewards;
    Ref<BaseButtonUI> purchaseBtn, freeBtn, swapBtn;  // freeBtn: gives the pack for an ad; swapBtn: changes the hero in it
    Ref<TimeRemainUI> remainUi;
    Ref<engine::PuppetView> figure;
    Ref<Text> heroName;
    Ref<Button> heroBtn;
    DESCRIBE(ShopPackElement, group, packId, holds, resets, coverOf, titleOf, wideRewards, besideFigure, cover, (titleHolder, Optional),
        (packNameTxt, Optional), (profitTxt, Optional), (amountTxt, Optional), (holderProfit, Optional), (soldOutObj, Optional),
        (contents, Optional), (moduleShowRewards, Optional), purchaseBtn, (freeBtn, Optional), (swapBtn, Optional), (remainUi, Optional),
        (figure, Optional), (heroName, Optional), (heroBtn, Optional))

    void InitData(const PlayerShop& pack);
    void ReloadData();
    void SetOnDisable(Action whenOver) { _onSaleOver = std::move(whenOver); }
    int PackId() const { return packId; }

protected:
    void Created() override;
    void Enabled() override;

private:
    const PlayerShop* Pack() const { return PlayerService::Of<ShopService>().FindPack(group, packId); }
    int FindPackThatGivesMoney() const;  // the id of the first pack with the money `holds` in it that is renewed as `resets` says; -1: none
    void LoadPackName(const PlayerShop& pack);
    void LoadProfit(const ShopIAPCsv& row);  // shows the badge that says how many times its price the pack is worth
    void LoadRewards(const ShopIAPCsv& row);
    void ShowHero(int heroId);
    void LoadPurchaseButton(const PlayerShop& pack);
    void LoadRemainTime(const PlayerShop& pack);  // shows how long the pack is for sale, or how long a bought one lasts
    void End();
    void OnClickPurchase();
    Task<> Purchase(ShopIAPCsv pack);
    void OnClickFree();
    void OnClickSwap();

    bool _isShown = false;
    Action _onSaleOver;
    engine::Vec2 _contentsPlace, _rewardsSize;  // _contentsPlace: the position of `contents` while no hero stands beside it
};

// The shop's counter. The shopkeeper nods at a purchase, and looks up when the player taps the bell. A sign shows the store's notice, if there
// is one.
class ShopCounter : public engine::Component {
public:
    Ref<engine::PuppetView> keeper;
    Ref<Button> bell;  // a tap makes the shopkeeper look up
    Ref<Object> sign;  // shows the store's notice; hidden when there is none
    Ref<Text> notice;  // the store's notice, written on the sign
    DESCRIBE(ShopCounter, keeper, bell, sign, notice)

protected:
    void Created() override;
    void Enabled() override;

private:
    void PlayClip(const char* clip);  // plays this animation of the shopkeeper once
};
