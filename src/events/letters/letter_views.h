#pragma once
#include "events/letters/event_letter_service.h"
#include "uikit/buttons.h"
#include "uikit/countdown.h"
#include "uikit/reused_items.h"

// Shows a letter of the alphabet that the player collects, and how many of it he has.
class LetterUI : public engine::Component {
public:
    Ref<Image> icon;
    Ref<Text> quantityTxt;
    DESCRIBE(LetterUI, icon, quantityTxt)
    void SetData(int id, int quantity);
};

// The page of the player's letters, where he exchanges them for tickets.
class ModalEventLetterCollect : public Modal {
public:
    Ref<TimeRemainUI> timeRemainUI;
    Ref<LetterUI> letterSample;     // copied for each letter
    Ref<Object> dialogTicketOwned;  // shows the number of tickets; hidden while the player has none
    Ref<Text> ticketTxt;
    Ref<BaseButtonUI> shopBtn, gotoDungeonBtn, cheatBtn;  // shopBtn: opens the box of prizes, which takes the tickets
    Ref<SpentButtonUI> exchangeBtn;
    DESCRIBE(
        ModalEventLetterCollect, timeRemainUI, letterSample, dialogTicketOwned, ticketTxt, shopBtn, gotoDungeonBtn, cheatBtn, exchangeBtn)
    Task<> Initialize(Args args) override;

protected:
    void Created() override;

private:
    void LoadData();
    void ShowTicketCount();
    void OnClickedExchangeBtn();
    ReusedItems<LetterUI> _letters;
};

// A prize of the box, and how many of it are left.
class EventLetterItemGachaUI : public engine::Component {
public:
    engine::Color emptyColor = engine::Color::FromHex(0xff0000);  // the colour of poolTxt when none of the prize is left
    Ref<Image> icon;
    Ref<Text> quantityTxt, poolTxt;  // poolTxt: how many of the prize are left in the box
    Ref<Button> previewBtn;
    DESCRIBE(EventLetterItemGachaUI, emptyColor, icon, quantityTxt, poolTxt, previewBtn)
    void SetData(const ItemGachaConfig& config);

protected:
    void Created() override { _usualColor = poolTxt->color; }

private:
    engine::Color _usualColor;  // of poolTxt while the box still holds some of this prize
};

class ModalEventLetterGacha : public Modal {
public:
    Ref<EventLetterItemGachaUI> prizeSample;  // the cell that is copied for each prize
    Ref<Text> remainPrizesTxt;
    Ref<SpentButtonUI> gachaBtn;
    Ref<Object> box;
    DESCRIBE(ModalEventLetterGacha, prizeSample, remainPrizesTxt, gachaBtn, box)
    Task<> Initialize(Args args) override;

protected:
    void Created() override;

private:
    void LoadData();
    void OnClickedGachaBtn();
    ReusedItems<EventLetterItemGachaUI> _itemGachaUis;
};
