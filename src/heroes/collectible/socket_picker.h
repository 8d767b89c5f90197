#pragma once
// The sockets of a page as the player sees them, and the board that asks him for one. Picking begins with a message that names who is
// to sit down; the open sockets light up, and a tap on one of them seats him there, whoever sat there before. What sits in a socket
// (an icon, a living puppet) is drawn by the page:
//
//   picker->SetUp({.selecting = MessageId::pet_selecting, .chosen = MessageId::pet_selecting_chosen, .cancel = MessageId::pet_selecting_cancel,
//                  .inSlot = [](int slot) { return Pets().GetPetInSlot(slot); },
//                  .equip = [](int id, int slot) { return Pets().EquipPet(id, slot); },
//                  .showSeated = [](SeatUI& seat, int id) { seat.figure->SetPuppet(...); }, ...});
#include "foundation/result_code.h"
#include "heroes/collectible/collectible_ladder.h"
#include "heroes/collectible/copies_card.h"
#include "uikit/lock_overlay.h"

// Who sits in a socket, as an icon or as a living figure: what the page doesn't fill stays empty.
class SeatUI : public engine::Component {
public:
    Ref<Image> icon;
    Ref<engine::PuppetView> figure;
    DESCRIBE(SeatUI, icon, figure)
};

// Asks for a socket, and shows who is to sit down there.
class SocketBoard : public engine::Component {
public:
    Ref<CopiesCard> card;  // switched off until a page shows it
    Ref<engine::PuppetView> figure;
    Ref<Button> endSelectingBtn;
    DESCRIBE(SocketBoard, card, figure, endSelectingBtn)
};

// One socket. Which one it is, and what opens it, stands in the page's template.
class SocketUI : public engine::Component {
public:
    int32_t slot = 0;  // 1 is the first
    Ref<SeatUI> seat;
    Ref<Object> iconPlus, selectingObj;  // shown while it is free; while it can be picked
    Ref<Button> selectBtn, quickUnEquipBtn;
    Ref<UIUnlockFeature> lock;
    DESCRIBE(SocketUI, slot, seat, iconPlus, selectingObj, selectBtn, (quickUnEquipBtn, Optional), lock)

    int Id() const { return _id; }  // -1: free
    bool IsFree() const { return _id == CollectibleConstant::NONE; }

private:
    friend class SocketPicker;
    int _id = CollectibleConstant::NONE;
};

class SocketPicker : public engine::Component {
public:
    struct Page {
        MessageId selecting{}, chosen{}, cancel{};             // begin, complete and cancel picking; they carry an id, a slot, nothing
        std::function<int(int slot)> inSlot;                   // -1: nobody
        std::function<ResultCode(int id, int slot)> equip;     // a refusal is shown as a toast
        std::function<void(int id)> unEquip;                   // of the small button on a socket, where it has one
        std::function<void(int id)> open;                      // opens the page of what sits in a socket
        std::function<void()> fill;                            // shows how a free socket is filled
        std::function<void(SeatUI& seat, int id)> showSeated;  // not called for a free socket, whose seat is hidden
        std::function<void(SocketBoard& board, int id)> showPicked;
    };
    void SetUp(Page page);
    void LoadData();          // all sockets
    void LoadData(int slot);  // after it has changed
    bool IsPicking() const { return _picked != CollectibleConstant::NONE; }
    SocketUI* GetFirstFree() const;  // where a pointing hand may point to

    std::vector<Ref<SocketUI>> sockets;
    Ref<SocketBoard> board;
    Ref<Object> awayWhilePicking;  // buttons of the page that are hidden while a socket is picked
    DESCRIBE(SocketPicker, sockets, board, (awayWhilePicking, Optional))

protected:
    void Disabled() override {
        if (IsPicking()) End();
    }  // leaving the page cancels the picking

private:
    void Begin(int id);
    void Choose(int slot);
    void End();
    void OnClick(SocketUI& socket);

    Page _page;
    int _picked = CollectibleConstant::NONE;
};

// Rocks its object from side to side while it is visible. The thing for which a socket is picked shows this way that it waits for one.
class Trembling : public engine::Component {
public:
    float degrees = 6, seconds = 0.5f;  // how far it turns to each side, and how long a swing there and back takes
    DESCRIBE(Trembling, degrees, seconds)

protected:
    void Enabled() override { _time = 0; }
    void Frame(float seconds) override;

private:
    float _time = 0;
};
