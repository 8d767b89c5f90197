#pragma once
#include "sidemodes/tower/gameplay_minigame_ui.h"
#include "uikit/buttons.h"

// Opens when no torch is left: says where torches come from, and offers some for an ad.
class ModalNotEnoughTorch : public Modal {
public:
    Ref<BaseButtonUI> watchAdBtn;
    Ref<Text> watchAdsTxt;
    DESCRIBE(ModalNotEnoughTorch, watchAdBtn, watchAdsTxt)
    Task<> Initialize(Args args) override;
};

// A floor and the prize for reaching it.
class MiniGameProgressRewardUI : public engine::Component {
public:
    Ref<Text> floorText;
    Ref<ModuleUiItemReward> reward;
    Ref<Object> claimedObj;
    DESCRIBE(MiniGameProgressRewardUI, floorText, reward, claimedObj)
};

// Explains the tower on its first tab, and the prizes for floors on the next.
class ModalMiniGameInstruction : public Modal {
public:
    std::vector<Ref<Object>> tabs;
    Ref<Button> nextBtn, closeBtn;
    Ref<Text> title;
    Ref<MiniGameProgressRewardUI> sample;  // the row that is copied for each line of the list
    DESCRIBE(ModalMiniGameInstruction, tabs, nextBtn, closeBtn, title, sample)
    Task<> Initialize(Args args) override;

private:
    void Show(size_t tab);
    size_t _currentIndex = 0;
    ReusedItems<MiniGameProgressRewardUI> _rows;
};

// Shows a kind of room and its chance.
class MiniGameFloorRateRowUI : public engine::Component {
public:
    Ref<Image> floorType;
    Ref<Text> floorNameTxt, floorRateTxt;
    DESCRIBE(MiniGameFloorRateRowUI, floorType, floorNameTxt, floorRateTxt)
};

// Shows the chances of the rooms, for one range of floors at a time.
class MiniGameFloorRateView : public engine::Component {
public:
    Ref<Button> previousButton, nextButton;
    Ref<Text> floorTxt;
    Ref<MiniGameFloorRateRowUI> sample;
    DESCRIBE(MiniGameFloorRateView, previousButton, nextButton, floorTxt, sample)

protected:
    void Created() override;

private:
    void Show(int index);
    int _currentIndex = 0;
    ReusedItems<MiniGameFloorRateRowUI> _rows;
};

// Shows the rewards of a floor or of an automatic run: tools as numbers, all else in a list.
class ModalMinigameClearFloor : public Modal {
public:
    Ref<Text> _torchEarn, _lightSphereEarn, _magicWandEarn, oldFloorTxt, currentFloorTxt;
    Ref<ModuleShowItemRewards> _itemRewards;
    Ref<Button> _nextStageBtn;
    DESCRIBE(ModalMinigameClearFloor, _torchEarn, _lightSphereEarn, _magicWandEarn, (oldFloorTxt, Optional), (currentFloorTxt, Optional),
        _itemRewards, _nextStageBtn)
    Task<> Initialize(Args args) override;
    void DidPopExit(Args args) override;

private:
    Action _onClose;
};
