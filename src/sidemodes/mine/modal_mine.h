#pragma once
#include "sidemodes/mine/mine_market.h"
#include "uikit/progress.h"
#include "uikit/tutorial_hand.h"

// The button that claims the crystals in the mine cart. Its picture says whether the claim is free or for an ad.
class MineClaimButton : public SpentButtonUI {
public:
    std::string normalSprite, adSprite;
    DESCRIBE(MineClaimButton, normalSprite, adSprite)
    void SetQuantity(int quantity) { _quantity->Set(std::to_string(quantity)); }
    // Shows whether the cart's next crystals are free or cost an ad. The button is grey when no claim is left today.
    void SetStageButton(PlayMineType playMineType);
};

// The page of the mine: the cart, from which crystals can be taken a few times a day, and the pages on which they are spent.
// Args: the MineSheetType to show first.
class ModalMine : public Modal {
public:
    Ref<ProcessLevelDetailUI> processLevelDetailUI;  // the mine's level, and the progress towards the next one
    Ref<Text> claimsTxt;                             // how many more times crystals can be claimed today
    Ref<Image> cart;
    Ref<MineClaimButton> claimBtn;
    Ref<Object> adSign;                                      // shown when the player has to watch an ad for the cart's next crystals
    Ref<Button> infoBtn, closeBtn, cheatCrystals, cheatRun;  // cheatRun: for developers, ends the cart's current run
    Ref<ModalMinerMarket> modalMinerMarket;
    Ref<TutorialHand> handTutorial;
    float rollsFrom = 420;  // how far to the left of its place the cart begins to roll in
    DESCRIBE(ModalMine, rollsFrom, processLevelDetailUI, claimsTxt, cart, claimBtn, adSign, infoBtn, closeBtn, cheatCrystals, cheatRun,
        modalMinerMarket, handTutorial)

    Task<> Initialize(Args args) override;
    void ShowTutorialClaim() { handTutorial->PointAt(claimBtn->Owner(), TutorialHandDirection::right_down); }
    void ShowTutorialUseCrystal() {
        handTutorial->PointAt(modalMinerMarket->heroRecruit->recruitBtn->Owner(), TutorialHandDirection::right_up);
    }
    void HideTutorialHand() { handTutorial->Hide(); }

private:
    void ReloadData();
    void UpdateLevelAndClaimButton();
    void OnClickClaim();
    void RollCartIn();
    engine::Vec2 _cartPlace;  // where the cart stands after it has rolled in
};
