#pragma once
#include "sidemodes/tower/gameplay_minigame_ui.h"
#include "uikit/buttons.h"
#include "uikit/tutorial_hand.h"

// A toggle that can be dragged, and returns to its place afterwards. Meanwhile it is drawn over all others.
class ToggleButtonUI : public engine::Toggle {
public:
    int32_t _minSortOder = 2001;  // draw order while the toggle is dragged
    DESCRIBE(ToggleButtonUI, _minSortOder)
    bool WantsDrag() const override { return true; }
    void OnDragBegin(const engine::PointerEvent& e) override;
    void OnDrag(const engine::PointerEvent& e) override;
    void OnDragEnd(const engine::PointerEvent& e) override;
    void OnCancelled() override;

private:
    int _drawOrderBeforeDrag = 0;
    bool _dragging = false;
};

// A tool in its place below the wall. It is chosen by a tap, or carried to the fog.
class TowerTool : public ToggleButtonUI {
public:
    MoneyType tool = MoneyType::mini_game_torch;
    Ref<Text> count;
    DESCRIBE(TowerTool, tool, count)
    std::function<void(engine::Vec2)> onCarry, onDrop;
    void OnDrag(const engine::PointerEvent& e) override;
    void OnDragEnd(const engine::PointerEvent& e) override;
};

// Opens the chest: four turns of the key, each of which may make the chest better, then its reward.
class OpenChestUI : public engine::Component {
public:
    Ref<Button> button;
    std::vector<Ref<Image>> chestCellResultImg;  // for each turn of the key, a mark that shows whether the chest got better
    Ref<Image> glowImg, chestIcon;
    Ref<Text> textDetail, textRarity;  // textDetail: what the next tap does
    DESCRIBE(OpenChestUI, button, chestCellResultImg, glowImg, chestIcon, textDetail, textRarity)
    void InitData(const std::deque<bool>& results, RarityEnum startGrade, Action onClickClaimReward);

protected:
    void Created() override;

private:
    void ShowGrade();  // shows the chest's picture and the name of its rarity, for the present _grade
    Task<> TurnKey();
    std::deque<bool> _results;               // whether each turn of the key makes the chest better
    size_t _currentChestCellIndex = 0;       // turns of the key so far
    RarityEnum _grade = RarityEnum::common;  // the chest's rarity after the turns so far
    Action _onClickClaimReward;
};

// A prize for reaching a floor.
class MiniGameProgressRewardMileStone : public engine::Component {
public:
    Ref<ModuleUiItemReward> reward;
    Ref<Text> floorText;
    Ref<Button> claimButton;
    Ref<Object> isClaimObj, canClaimObj;  // shown once the reward was claimed, and while it can be
    Ref<Image> bgImage;
    DESCRIBE(MiniGameProgressRewardMileStone, reward, floorText, claimButton, isClaimObj, canClaimObj, bgImage)
    void InitData(const ProgressReward& milestone);

protected:
    void Created() override;

private:
    void OnClickClaim();
    ProgressReward _milestone;
};

// The last prize that was reached and the next, with the progress between them. When the next is reached, the one after it moves in.
class MiniGameProgressRewardController : public engine::Component {
public:
    float step = 0;  // distance between two prizes on the screen, in design units
    Ref<Image> slider;
    Ref<Object> row;
    std::vector<Ref<MiniGameProgressRewardMileStone>> mileStones;  // the two visible ones, and one outside that moves in
    DESCRIBE(MiniGameProgressRewardController, step, slider, row, mileStones)
    void UpdateProgress(bool isAutoMode);

private:
    void ShowData();
    void MoveSlider(float share, engine::Unscaled time);
    std::pair<ProgressReward, ProgressReward> _shownPrizes;  // the last that was reached, and the next
    float _barShare = 0;                                     // how full the bar is, 0 to 1
    engine::Tween _sliderTween, _rowTween;                   // fill the bar, and move the row of prizes on
};

// The page of the Fly Tower, where the player clears fog with tools to find rewards and the way to the next floor.
class ModalMiniGame : public Modal {
public:
    Ref<Image> title, banner;
    Ref<Text> _floorLevelTxt;
    Ref<TimeRemainUI> _timeRemainUI;
    Ref<Object> _maxObj, _blockClick, autoModeButton;  // shown while torches are full; the other two during an automatic run
    std::vector<Ref<TowerTool>> tools;
    Ref<BaseButtonUI> _autoBtn;                                                // starts an automatic run
    Ref<Button> closeAutoMode, closeMiniGame, help, cheatTorches, cheatFloor;  // cheatFloor: for developers, goes up ten floors
    Ref<GameplayMinigameUI> _gameplayMinigame;
    Ref<OpenChestUI> _openChestUI;
    Ref<MiniGameProgressRewardController> progressRewardController;
    Ref<TutorialHand> handTutorial;
    DESCRIBE(ModalMiniGame, title, banner, _floorLevelTxt, _timeRemainUI, _maxObj, _blockClick, autoModeButton, tools, _autoBtn,
        closeAutoMode, closeMiniGame, help, cheatTorches, cheatFloor, _gameplayMinigame, _openChestUI, progressRewardController,
        handTutorial)

    Task<> Initialize(Args args) override;
    void DidPushEnter(Args args) override;
    void ShowTutorialTool(MoneyType tool);  // chooses the tool, and points at the fog that it clears

private:
    TowerTool* ChosenTool();
    void ShowAll();
    void LoadFloor();  // shows the floor's title, banner and number, and the progress towards the next prizes
    void LoadTools();  // shows how many of each tool the player has, and the time until the next torch
    void OnTap(Array2DIndex index);
    void UseTool(MoneyType tool, Array2DIndex index);
    void TakeRewards();  // claims all rewards that lie under cleared patches
    void OpenChest();    // lets the player open the floor's chest, and gives out what is in it
    Task<> OnClickGate();
    Task<> Climb();
    void OnClickedAutoBtn();  // starts an automatic run, or tells the player what is missing for it
    Task<> RunAutoMode();     // uses torches and climbs without the player, and then shows all rewards together
    // For the lesson on the first floors: chooses a new tool as soon as it is found.
    void SelectFoundTool(const std::vector<ResourceItem>& found);
    bool _isBusy = false;  // the next floor is being opened: taps do nothing
};
