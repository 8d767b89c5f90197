#pragma once
#include "shop/summon/gacha_service.h"
#include "shop/summon/summon_buttons.h"
#include "uikit/reused_items.h"
#include "uikit/purse.h"
#include "uikit/rewards.h"
#include "uikit/tutorial_hand.h"

// A summoned thing, on a card that lies face down until it is turned.
class GachaRewardUI : public engine::Component {
public:
    Ref<Object> _container, _cover, _lightEffect, _foil, _newSign;  // _foil: a sheen on cards of the highest rarity
    Ref<ModuleUiItemReward> _reward;
    // How long the card takes to appear, to turn and to shake, and the light behind it to fade.
    float dealSeconds = 0.15f, turnSeconds = 0.2f, shakeSeconds = 0.5f, lightSeconds = 0.9f;
    DESCRIBE(
        GachaRewardUI, _container, _cover, _lightEffect, _foil, _newSign, _reward, dealSeconds, turnSeconds, shakeSeconds, lightSeconds)

    void InitData(const GachaResourceData& find);
    // Whether the player has never had the thing, and it is rarer than `rare`. The other cards wait while such a card turns.
    bool IsSpecial() const { return _isNew && _rarity > RarityEnum::rare; }
    // Whether the thing is special and at least mythic. The page darkens while such a card turns.
    bool IsGreat() const { return IsSpecial() && _rarity >= RarityEnum::mythic; }
    engine::Color Light() const;  // the colour of the find's rarity, in which the card's light shines
    void PlayAnim();              // turns the card over
    void PlayAnimRare();          // lets the card shake and shine before it turns over

private:
    void TurnCard();
    RarityEnum _rarity = RarityEnum::none;
    bool _isNew = false;  // the player had none of this thing before
};

// The crate that falls into the page and opens. Its light has the colour of the best rarity inside.
class SummonCrate : public engine::Component {
public:
    Ref<Object> _shut, _open, _lid, _burst;  // _burst: the light that shines out of the open crate
    Ref<Object> _slats;                      // the light between the slats of the crate
    float height = 900, fallSeconds = 0.55f, openSeconds = 0.3f;
    bool isHurried = false;  // the player has tapped: the rest happens at once
    DESCRIBE(SummonCrate, _shut, _open, _lid, _burst, _slats, height, fallSeconds, openSeconds)
    Task<> FallAndOpen(engine::Color light);  // ends when the crate is open

private:
    Task<> Pause(double seconds);
};

// Shows what a summons has brought, with buttons for the next one. A tap in between turns all cards at once. Arguments: a GachaDataReward;
// whether a lesson's hand shows the player how to close the page.
class ModalGachaShowReward : public Modal {
public:
    // Opens the page. Until it is open, no other summons can be made.
    static Task<> Open(GachaDataReward finds, bool inTutorial);

    Task<> Initialize(Args args) override;
    Task<> WillPopExit(Args args) override;
    void DidPopExit(Args args) override { Pub(this, MessageId::close_pop_up_gacha_show_reward); }

    float waveSeconds = 0.9f;  // in which 35 cards turn
    // Seconds for which a rare find is shown before the next card turns, and from the last card until a tap can close the page.
    float _delayShowRareItem = 1.15f, _delayShowFinish = 0.3f;
    Ref<SummonCrate> _crate;
    Ref<Object> _buttonGachaContainer, _buttonAutoConainer, _blockClick, _tapToCloseObj;
    Ref<Object> _hush, _flash;  // cover the page: dark while the card of a great find shakes, bright when it turns
    Ref<Button> _hurryBtn;      // a tap turns the remaining cards at once
    Ref<GachaButtonUI> _normalGachaBtn, _premiumGachaBtn;
    Ref<BaseButtonUI> _autoGachaBtn;
    Ref<Button> _stopAutoGacheBtn, _onCloseBtn;
    Ref<engine::Grid> _cards;
    Ref<GachaRewardUI> _itemViewUI;           // the card that is copied for each find
    int32_t few = 12, columnsOfFewCards = 4;  // up to `few` finds are shown larger
    float scaleOfFewCards = 1.55f;
    Ref<TutorialHand> handTutorial;
    Ref<MainCurrencyUI> _currencyUI;
    DESCRIBE(ModalGachaShowReward, waveSeconds, _delayShowRareItem, _delayShowFinish, _crate, _buttonGachaContainer, _buttonAutoConainer,
        _blockClick, _tapToCloseObj, _hush, _flash, _hurryBtn, _normalGachaBtn, _premiumGachaBtn, _autoGachaBtn, _stopAutoGacheBtn,
        _onCloseBtn, _cards, _itemViewUI, few, columnsOfFewCards, scaleOfFewCards, handTutorial, _currencyUI)

protected:
    void Created() override;

private:
    void ShowButtons();
    void OnClickedGacha(bool isPremium);
    void OnClickedAuto();  // starts summoning again and again, if the player can pay for a summons
    Task<> ShowRewards(std::vector<GachaResourceData> finds, bool isFirst);
    Task<> AutoGacha();                         // summons again and again, until the gems are gone or the player stops it
    Task<> TurnGreatCard(GachaRewardUI& card);  // turns over a card for which GachaRewardUI::IsGreat() is true, with more show than others
    Task<> Pause(double seconds);

    ReusedItems<GachaRewardUI> _itemViews;
    GachaType _gachaType = GachaType::gear;
    int32_t _usualColumns = 0;  // columns of cards, unless there are only a few cards
    // _autoGacha: AutoGacha() goes on with another summons. _isAutoDone: it has ended, and can be started.
    bool _autoGacha = false, _isAutoDone = true, _showHandTutorial = false, _isHurried = false;
};
