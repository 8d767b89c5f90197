#pragma once
#include "battle/manager_mode_base.h"
#include "sidemodes/mine/miner_service.h"
#include "uikit/reused_items.h"
#include "uikit/small_widgets.h"

// The mine as a mode of play. The message on_play_miner tells the play field which area to begin.
class ManagerModeMine : public ManagerModeBase {
public:
    DESCRIBE(ManagerModeMine)
    void OnOpenMode() override { OnOpenModeAsync().Forget(); }
    Task<> OnOpenModeAsync() override;
};

// The button of a supply that can be used up, with how many of it the player has.
class ItemConsumableUI : public engine::Component {
public:
    Ref<Image> icon;
    Ref<Button> useBtn;
    Ref<Text> quantityTxt;
    DESCRIBE(ItemConsumableUI, icon, useBtn, quantityTxt)
    void Initialize(ItemConsumableType type);
    void HandleItemUpdate(ItemConsumableType type);

private:
    ItemConsumableType _type = ItemConsumableType::dynamite;
};

// For developers: shows a tool's level, with buttons whose presses are published for the play field.
class ItemNonConsumableElementUI : public engine::Component {
public:
    Ref<Text> levelTxt;
    Ref<Button> addBtn, subBtn;  // plus and minus beside the tool's level
    DESCRIBE(ItemNonConsumableElementUI, levelTxt, addBtn, subBtn)
    void Initialize(ItemNonConsumableType type);
};

// A label for what the hook has brought up. It rises, stays a moment and fades.
class MineItemGetUI : public engine::Component {
public:
    float timeShow = 1, timeFadeIn = 0.25f, timeFadeOut = 1, endValueY = 300;  // times in seconds; endValueY: how far the label rises
    engine::Color addColor, lossColor;                                         // of the label for a gain and for a loss
    Ref<Text> content;
    Ref<Image> icon;
    DESCRIBE(MineItemGetUI, timeShow, timeFadeIn, timeFadeOut, endValueY, addColor, lossColor, content, icon)
    void InitData(int quantity, const engine::Sprite* picture);

private:
    Task<> RiseAndFade();
};

struct ObjectHookData {  // what the hook has brought up
    int id = 0;          // an ItemConsumableType; unused for money
    int quantity = 0;    // how much money, or how many items
    bool isMoney = false;
};

// The screen above the play field: the time that is left, the score, and the supplies to use.
class MinerGameplayUIManager : public Screen {
public:
    engine::Color passColor, usualColor;                   // of the score: once it has reached the target, and before
    Ref<ItemConsumableUI> itemConsumableSample;            // copied for each kind of supply that can be used up
    Ref<ItemNonConsumableElementUI> toolSample;            // copied for each kind of tool
    Ref<MineItemGetUI> gainSample;                         // the label that is copied for each thing which the hook brings up
    Ref<TimeRemainUiGameTime> timeRemainUi, timePoisonUI;  // the time left in the level, and until the poison wears off
    Ref<Spinner> clockHand;
    Ref<Text> levelTxt, scoreTxt, targetScoreTxt;
    Ref<Button> quitBtn, cheatBtn;
    DESCRIBE(MinerGameplayUIManager, passColor, usualColor, itemConsumableSample, toolSample, gainSample, timeRemainUi, timePoisonUI,
        clockHand, levelTxt, scoreTxt, targetScoreTxt, quitBtn, cheatBtn)
    Task<> Initialize(Args args) override;
    void OnGetObject(const ObjectHookData& data);  // shows what the hook has brought up

private:
    void LoadLevel(const MineSpawnMessage& level);  // shows the level's number, time and target, and the items to use
    void StartCountDown();
    Task<> UpdateGold();              // shows the new score after half a second
    void ShowScore();                 // shows the level's gold, in another colour once the target is reached
    void StartPoison(float seconds);  // shows how long the poison still lasts, and publishes its end
    void OnClickQuit();
    ReusedItems<ItemConsumableUI> _itemConsumableUis;
    ReusedItems<ItemNonConsumableElementUI> _tools;
    MineSpawnMessage _level;
};
