#pragma once
#include "economy/player_stats_service.h"
#include "foundation/ui/view.h"
#include "uikit/buttons.h"

// A row of the home screen's list: one line of a stat with its value, and the button that buys its next levels. While the
// button is held it goes on buying, after a while several levels at once.
class UiStatRowElement : public engine::Component {
public:
    Task<> Initialize(StatRowModel* model);
    ::EnhanceStatType EnhanceStatType() const { return _model ? _model->EnhanceStatType : ::EnhanceStatType::NONE; }
    const Object& TutorialPlace() const { return *tutorialPos; }  // where the tutorial's hand points

    Ref<Image> targetGraphic;                 // the picture of upgradeBtn
    std::string normalSprite, disableSprite;  // pictures of upgradeBtn while the next level can be paid, and while not
    Ref<Image> statIconImg;
    Ref<Text> levelTxt, statNameTxt, statValueTxt, upgradeCostTxt;
    Ref<ButtonHold> upgradeBtn;
    Ref<Object> highLightObj, maxBtn, lockObj;  // maxBtn: shown at the last level
    Ref<Text> unlockRequireTxt, maxLevelTxt;
    Ref<Object> tutorialPos;
    engine::Color poorColor;  // of a price that cannot be paid
    DESCRIBE(UiStatRowElement, targetGraphic, normalSprite, disableSprite, statIconImg, levelTxt, statNameTxt, statValueTxt, upgradeCostTxt,
        upgradeBtn, highLightObj, maxBtn, lockObj, unlockRequireTxt, maxLevelTxt, tutorialPos, poorColor)

protected:
    void Created() override;

private:
    void LoadUnChangeInfo();      // shows icon, name and highest level
    void LoadChangeInfo();        // shows value, level and price
    void LoadNotUpgradeBtn();     // shows whether the player can pay the next level
    void CheckMaxLevel();         // shows maxBtn at the last level, and hides it before
    void CheckUnlockStat();       // while the row is locked, shows what unlocks it
    void RegisterEnhanceEvent();  // while the row is locked, waits for the upgrade that unlocks it
    void OnStatEnhanceSuccess(const PlayerStatEnhanceMessage& message);
    void OnClickUpgrade();
    void OnEndHold();
    void ShowHoldButtonHint() const;  // tells a player who keeps tapping for single levels that the button can be held
    void Pulse(Object& what);         // lets the object swell for a moment, once

    BigNumber _currentCost;  // the price of the next level
    const Player::HeroUpgradeStatsCsv* _configData = nullptr;
    int _numberUpgrade = 0, _levelAdd = 1;      // levels bought while the button is held, and how many are bought at once
    StatType _parentStatType = StatType::none;  // the stat whose value the row shows
    PlayerStatsService* _service = nullptr;
    StatRowModel* _model = nullptr;
    ISubscription _unlockSubscription;
    engine::Color _costColor;  // of a cost that the player can pay
};
