#pragma once
#include "campaign/hud/boss_widgets.h"
#include "dungeons/dungeon_service.h"
#include "dungeons/manager_mode_dungeon_ring.h"
#include "engine/templates.h"
#include "uikit/buttons.h"

ENUM(RingBattleResult, clear, lose, give_up)

// A bar of fifteen steps with a mark at the present one. During a climb of the tower it shows the floor that the player
// has reached. Before the climb he chooses heroes as spectators, and it shows the sum of their points.
class DungeonRingProcessUI : public engine::Component {
public:
    static constexpr int MAX_STAGE = DungeonConstant::RING_DUNGEON_MAX_FLOOR;
    void UpdateStage(int stage, bool isClear = true);  // stage 0: no mark is shown; isClear false: the climb has failed
    float padding = 17.5f;                             // from each end of the bar to the mark of the first or last step
    Ref<Image> _fillImage, _currentStageImage;
    std::string onTheWaySprite, endedSprite;  // pictures of the mark at the present step; endedSprite: after a failed climb
    DESCRIBE(DungeonRingProcessUI, padding, _fillImage, _currentStageImage, onTheWaySprite, endedSprite)
};

// One of the three doors among which the player chooses his next fight.
class DungeonRingCardElement : public engine::Component {
public:
    void InitData(const RingDungeonCardData& cardData, std::function<void(const RingDungeonCardData&, DungeonRingCardElement&)> onSelect);
    void SetSelecting(bool selecting) { _selectedObj->SetActive(selecting); }

    // The colours of _cardEffectTarget, each named after the other kind of card: _enhanceHeroColor is for bonuses of the ring, _enhanceRingColor
    // for those of the hero.
    engine::Color _enhanceHeroColor, _enhanceRingColor;
    // foesTxt: how many times as strong as usual the foes behind the door are.
    Ref<Text> _battleNameTxt, _cardEffectTarget, _cardEffectTxt, _cardRarity, foesTxt;
    Ref<Image> _gameModeImage;
    Ref<Object> _selectedObj;
    Ref<Button> _selectBtn;
    DESCRIBE(DungeonRingCardElement, _enhanceHeroColor, _enhanceRingColor, _battleNameTxt, _cardEffectTarget, _cardEffectTxt, _cardRarity,
        foesTxt, _gameModeImage, _selectedObj, _selectBtn)
};

// A list of effects, of the ring or of the hero. `line` is a hidden sample: each effect gets a copy of it.
class RingEffectLines : public engine::Component {
public:
    void Show(const std::vector<EffectDataSave>& won);  // effects that change the same thing are added up to one line
    Ref<Text> line;
    Ref<Object> emptyObj;
    DESCRIBE(RingEffectLines, line, (emptyObj, Optional))

private:
    std::vector<Ref<Text>> _lines;
};

// The screen of the Ring Maker's Tower below the stage. It shows one of three panels: the choice of a door, the fight behind it or, at the end,
// the ring.
class ScreenDungeonRing : public Screen {
public:
    Task<> Initialize(Args args) override;
    void OnWinBattle();
    // Ends a climb that was lost or given up, and opens the panel with the result.
    void OnLoseBattle(RingBattleResult battleResult);
    void ChooseDoor(size_t door) { _ringCards.at(door)->_selectBtn->Click(); }

    // The panels with the doors, the fight and the result, and on the last one the card that shows the ring.
    Ref<Object> interactUI, gameplayUI, resultUI, resultRing;
    // Show the floor that the player has reached: while he climbs the tower, and on the panel with the result.
    Ref<DungeonRingProcessUI> processUI, resultProcess;
    // ---- the panel with the doors
    Ref<DungeonRingCardElement> ringCardSample;  // copied for each door
    Ref<Object> ringSoFar;                       // the picture of the ring, which gets larger from floor to floor
    Ref<Text> ringLevelBonusTxt, ringRarityTxt;
    // cheatRefreshCardNotWatchAdBtn: brings new cards without an ad.
    Ref<Button> ringDetailBtn, refreshCardBtn, enterBattleBtn, quitDungeonBtn, cheatRefreshCardNotWatchAdBtn, cheatWinBattle,
        cheatLoseBattle;
    // ---- the panel during a fight
    Ref<Text> levelTxt;
    Ref<UIInGameTimeCount> inGameTimeCount;
    Ref<DungeonRingCardElement> chosenCard;
    Ref<Button> runAwayBtn;
    // ---- the panel with the result
    Ref<Object> clearObj, loseObj;  // shown behind the ring after a climb that was won, or not
    Ref<Text> resultTitleTxt, resultRarityTxt;
    Ref<Image> ringIcon;
    Ref<RingEffectLines> ringLines;
    Ref<Button> claimBtn;
    engine::Color clearColor, loseColor, giveUpColor;  // colours of resultTitleTxt after a victory, a defeat, and a climb that was given up
    DESCRIBE(ScreenDungeonRing, interactUI, gameplayUI, resultUI, resultRing, processUI, resultProcess, ringCardSample, ringSoFar,
        ringLevelBonusTxt, ringRarityTxt, ringDetailBtn, refreshCardBtn, enterBattleBtn, quitDungeonBtn, cheatRefreshCardNotWatchAdBtn,
        cheatWinBattle, cheatLoseBattle, levelTxt, inGameTimeCount, chosenCard, runAwayBtn, clearObj, loseObj, resultTitleTxt,
        resultRarityTxt, ringIcon, ringLines, claimBtn, clearColor, loseColor, giveUpColor)

protected:
    void Created() override;

private:
    enum class Panel { Doors, Fight, Result };
    void Show(Panel panel, int floor);
    void ShowDoors();  // shows the doors, each with a fight behind it, from which the player chooses the next one
    void PlayGame();
    void RefreshCard();  // replaces the doors from which the player can choose by new ones
    // Settles the choice of the tapped card, then calls `then`, which starts the fight or skips it.
    void OnClickEnterBattle(std::function<void()> then);
    void AskToQuit();
    void OpenBattleResult(RingBattleResult battleResult, const RingDungeonEndBattleLogicCode& end);
    Ref<ManagerModeDungeonRing> _managerModeDungeonRing;
    std::vector<Ref<DungeonRingCardElement>> _ringCards;
    std::optional<RingDungeonCardData> _selectingCardData;  // the card that the player has tapped, before he enters its battle
};

// Shows the unfinished ring, and the hero's bonuses that last until the climb is over.
class ModalDungeonRingCreating : public Modal {
public:
    Task<> Initialize(Args args) override;
    Ref<Text> ringLevelBonusTxt, ringRarityTxt;
    Ref<engine::PuppetView> figure;
    Ref<RingEffectLines> ringLines, heroLines;  // the texts of the ring's effects, and of the hero's bonuses
    DESCRIBE(ModalDungeonRingCreating, ringLevelBonusTxt, ringRarityTxt, figure, ringLines, heroLines)
};
