#pragma once
// Shows the sockets of a page, and lets the player pick one of them for a thing. Picking begins with a message that carries the thing's id.
// The open sockets light up, and a tap on one puts the thing there, in place of what it held. The page draws the content of a socket, as an
// icon or as an animated puppet:
//
//   picker->SetUp({.selecting = MessageId::pet_selecting, .chosen = MessageId::pet_selecting_chosen, .cancel = MessageId::pet_selecting_cancel,
//                  .getIdInSlot = [](int slot) { return Pets().GetPetInSlot(slot); },
//                  .equip = [](int id, int slot) { return Pets().Equip(id, slot); },
//                  .showInSeat = [](SeatUI& seat, int id) { seat.figure->SetPuppet(...); }, ...});
#include "foundation/result_code.h"
#include "heroes/collectible/collectible_ladder.h"
#include "heroes/collectible/copies_card.h"
#include "uikit/lock_overlay.h"

// Shows the thing in a socket, as an icon or as an animated figure. A part that the page does not fill stays empty.
class SeatUI : public engine::Component {
public:
    Ref<Image> icon;
    Ref<engine::PuppetView> figure;
    DESCRIBE(SeatUI, icon, figure)
};

// Asks the player for a socket, and shows the thing that will be put there.
class SocketBoard : public engine::Component {
public:
    Ref<CopiesCard> card;  // the skill that the player puts into a socket; pets are shown as `figure` instead
    Ref<engine::PuppetView> figure;
    Ref<Button> endSelectingBtn;
    DESCRIBE(SocketBoard, card, figure, endSelectingBtn)
};

// One socket. Its number and the feature that opens it are set in the page's template.
class SocketUI : public engine::Component {
public:
    int32_t slot = 0;                    // 1 is the first
    Ref<SeatUI> seat;                    // shows the thing that is in the socket
    Ref<Object> iconPlus, selectingObj;  // iconPlus: shown while the socket is empty; selectingObj: while the player can pick it
    Ref<Button> selectBtn, quickUnEquipBtn;
    Ref<UIUnlockFeature> lock;
    DESCRIBE(SocketUI, slot, seat, iconPlus, selectingObj, selectBtn, (quickUnEquipBtn, Optional), lock)

    int Id() const { return _id; }  // the id of the thing in the socket; -1 when it is empty
    bool IsFree() const { return _id == CollectibleConstant::NONE; }

private:
    friend class SocketPicker;
    int _id = CollectibleConstant::NONE;
};

class SocketPicker : public engine::Component {
public:
    struct PageSettings {
        // `selecting` begins the picking of a socket and carries the thing's id. `chosen` completes it and carries the socket's number. `cancel`
        // ends it without a choice and carries no data.
        MessageId selecting{}, chosen{}, cancel{};
        std::function<int(int slot)> getIdInSlot;              // returns the id of the thing in a socket; -1 when it is empty
        std::function<ResultCode(int id, int slot)> equip;     // puts the thing into the socket; a refusal is shown as a toast
        std::function<void(int id)> unEquip;                   // run by the small remove button of a socket, where the template has one
        std::function<void(int id)> open;                      // opens the page of the thing in a socket
        std::function<void()> fill;                            // run by a tap on an empty socket: shows how it can be filled
        std::function<void(SeatUI& seat, int id)> showInSeat;  // draws the thing in a socket; not called for an empty one
        std::function<void(SocketBoard& board, int id)> showOnBoard;
    };
    void SetUp(PageSettings page);
    void LoadData();          // shows all sockets anew
    void LoadData(int slot);  // shows one socket anew
    bool IsPicking() const { return _idToEquip != CollectibleConstant::NONE; }
    SocketUI* GetFirstFree() const;  // the first open, empty socket; null if there is none

    std::vector<Ref<SocketUI>> sockets;
    Ref<SocketBoard> board;
    Ref<Object> awayWhilePicking;  // buttons of the page that are hidden while a socket is picked
    DESCRIBE(SocketPicker, sockets, board, (awayWhilePicking, Optional))

protected:
    // Ends the picking of a socket when the player leaves the page.
    void Disabled() override {
        if (IsPicking()) End();
    }

private:
    void BeginPickingSocket(int id);  // id: the thing that is to be put into the socket that the player picks
    void Choose(int slot);            // puts the thing into this socket, and ends the choice
    void End();
    void OnClick(SocketUI& socket);

    PageSettings _page;
    int _idToEquip = CollectibleConstant::NONE;
};

// Rocks its object from side to side while it is visible. Marks the thing for which the player picks a socket.
class Trembling : public engine::Component {
public:
    float degrees = 6, seconds = 0.5f;  // how far the object turns to each side, and how long a swing to both sides takes
    DESCRIBE(Trembling, degrees, seconds)

protected:
    void Enabled() override { _time = 0; }
    void Frame(float seconds) override;

private:
    float _time = 0;
};
