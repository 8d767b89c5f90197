#pragma once
#include "dungeons/dungeon_service.h"
#include "engine/camera.h"
#include "uikit/buttons.h"
#include "uikit/rewards.h"
#include "uikit/tutorial_hand.h"

// Shows the scenery and the boss of a dungeon in the given widgets. The Ring Maker's Tower has no boss: there the player's hero is shown.
void ShowDungeon(GameplayMode mode, engine::Backdrop& place, engine::PuppetView& boss);

// Base of the pages before a dungeon: the level, what it pays, and the button that starts the fight. Members may also sweep: they are paid
// for a level that they have won before, without a fight.
class ModalDungeonEntrance : public Modal {
public:
    Task<> ShowTutorialHand();
    void HideTutorialHand() { handTutorial->Hide(); }

    Ref<engine::Backdrop> backdrop;  // filled by ShowDungeon, as is `figure`
    Ref<engine::PuppetView> figure;
    Ref<Text> titleTxt, levelSelectingTxt;
    Ref<ModuleShowItemRewards> moduleShowRewards;
    Ref<BaseButtonUI> sweepBtn, battleBtn;
    Ref<Object> processObj;  // covers the page with a spinner while a sweep runs
    Ref<TutorialHand> handTutorial;
    DESCRIBE(ModalDungeonEntrance, backdrop, figure, titleTxt, levelSelectingTxt, moduleShowRewards, sweepBtn, battleBtn, processObj,
        handTutorial)

protected:
    void Created() override;
    void SetMode(GameplayMode mode);
    virtual bool CanSweep() = 0;
    virtual const char* SweepDescription() const = 0;
    virtual void Fight();
    virtual void Sweep();
    GameplayMode SelectingMode = GameplayMode::gem_dungeon;

private:
    void OnClickSweep();
    Task<> OnSweep(int quantity);
};

class ModalDungeonLevelSelect : public ModalDungeonEntrance {
public:
    Task<> Initialize(Args args) override;

    Ref<Object> knockdownStage;  // the sign with a tick that marks a level as won
    Ref<BaseButtonUI> previousBtn, nextBtn;
    DESCRIBE(ModalDungeonLevelSelect, knockdownStage, previousBtn, nextBtn)

protected:
    void Created() override;
    bool CanSweep() override { return _currentSelectingLevel < _maxLevel; }
    const char* SweepDescription() const override { return "sweep_dungeon_description"; }

    virtual void ShowData();

private:
    void Select(int level);
    int _maxLevel = 1, _currentSelectingLevel = 1;  // _maxLevel: the highest that the player can enter
};

// The page before the trait dungeon, where the hero fights the strongman. There is no level to choose, as that fight always begins at level 1.
class ModalDungeonTraitLevelSelect : public ModalDungeonEntrance {
public:
    Task<> Initialize(Args args) override;
    DESCRIBE(ModalDungeonTraitLevelSelect)

protected:
    void Created() override;
    bool CanSweep() override;
    const char* SweepDescription() const override { return "sweep_dungeon_trait_description"; }
};

// Opens when the player has no key left: he can buy some instead of waiting for tomorrow.
class ModalNotEnoughDungeonKey : public Modal {
public:
    Task<> Initialize(Args args) override;
    Ref<Image> icon;
    DESCRIBE(ModalNotEnoughDungeonKey, icon)

protected:
    void Created() override;
};

// Shows in large what a dungeon pays. Arguments: the MoneyType and the amount.
class ModalDungeonClearReward : public Modal {
public:
    Task<> Initialize(Args args) override;
    Ref<Image> _iconCurrency;
    Ref<Text> _rewardQuantityTxt;
    DESCRIBE(ModalDungeonClearReward, _iconCurrency, _rewardQuantityTxt)
};
