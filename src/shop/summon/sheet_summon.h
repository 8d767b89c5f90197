#pragma once
#include "shop/summon/gacha_service.h"
#include "shop/summon/summon_buttons.h"
#include "uikit/progress.h"
#include "uikit/tutorial_hand.h"

// One pool of summons on the page: its name and level, and the buttons that draw from it.
class GachaElementViewUI : public engine::Component {
public:
    ::GachaType _gachaType = ::GachaType::gear;
    Ref<Text> _gachaName, _levelTxt;
    Ref<ProcessUI> _processUI;  // the progress towards the pool's next level
    Ref<Button> _rateInfoBtn;
    Ref<GachaButtonUI> _normalGachaBtn, _premiumGachaBtn;  // for few and for many summons at once
    Ref<GachaButtonAdsUI> _adsGachaBtn;
    DESCRIBE(
        GachaElementViewUI, _gachaType, _gachaName, _levelTxt, _processUI, _rateInfoBtn, _normalGachaBtn, _premiumGachaBtn, _adsGachaBtn)

    void ReloadData();
    void SetIntutorial(bool value) { _inTutorial = value; }

protected:
    void Created() override;
    void Enabled() override { ReloadData(); }

private:
    void UpdateAdsButton();
    void OnClickedGacha(bool isPremium);  // summons things for gems. isPremium: the larger number at once
    void OnClickedAds();
    int _currentLevel = 1;     // the level that the player has reached in this pool
    bool _inTutorial = false;  // whether a lesson is running that goes on in the page with the summoned things
};

// The page with the pools of summons. Argument: a pool to point at, or -1 for any.
class SheetSummon : public Sheet {
public:
    Task<> WillEnter(Args args) override;
    Task<> ShowTutorialHand(int gachaType, bool autoHide, bool inTutorial);
    void HideTutorialHand() { handTutorial->Hide(); }

    Ref<TimeRemainUI> _timeRefesh;  // counts down to midnight, when more summons can be had for ads
    std::vector<Ref<GachaElementViewUI>> _gachaElements;
    Ref<TutorialHand> handTutorial;
    DESCRIBE(SheetSummon, _timeRefesh, _gachaElements, handTutorial)

protected:
    void Created() override;

private:
    void ReloadData();
    engine::Life _tutorialHandLife{this};  // ends the former call of ShowTutorialHand() when a new one begins
};

// Offers free pulls for watching an ad, and shows how many. Argument: the pool, a GachaType.
class ModalGachaAdConfirm : public Modal {
public:
    Task<> Initialize(Args args) override;
    Ref<Text> contentTxt, numberSummonTxt;
    Ref<Object> gearIcon, skillIcon, petIcon;
    Ref<AdsButtonUI> summonBtn;
    Ref<Button> cancelBtn;
    DESCRIBE(ModalGachaAdConfirm, contentTxt, numberSummonTxt, gearIcon, skillIcon, petIcon, summonBtn, cancelBtn)
};

// Shows the chance of one rarity.
class GachaRateRowUI : public engine::Component {
public:
    void SetData(const Gacha::RateRarityConfig& row);
    Ref<Image> _iconRarity;
    Ref<Text> _rarityName, _rateTxt;
    DESCRIBE(GachaRateRowUI, _iconRarity, _rarityName, _rateTxt)
};

// Shows the chance of each rarity at a summon level, and leads to the other levels. Argument: the level to show first.
class ModalGachaRateInfoUI : public Modal {
public:
    Task<> Initialize(Args args) override;
    Ref<Text> _levelText;
    Ref<Button> _backBtn, _nextBtn;
    std::vector<Ref<GachaRateRowUI>> _rows;
    DESCRIBE(ModalGachaRateInfoUI, _levelText, _backBtn, _nextBtn, _rows)

private:
    void Show(int levelIndex);
    std::vector<Gacha::GachaRateConfig> _rateConfigs;
    int _currentLevelIndex = 0;
};
