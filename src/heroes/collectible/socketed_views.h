#pragma once
// Base classes of the views of skills and pets: a card, the page with all cards, the sockets and the total bonuses, and the page of one
// thing. The derived classes say how a kind looks:
//
//   class SheetPetUI : public SocketedSheet { ... const SocketedLook& Look() const override { return PetLook(); } };
#include "heroes/collectible/modal_collectible_detail.h"
#include "heroes/collectible/socket_picker.h"
#include "heroes/collectible/socketed_collection.h"
#include "uikit/rewards.h"

// What the pages of one kind of things, such as pets, show, and the messages by which they learn of changes.
struct SocketedLook {
    SocketedCollection& (*things)();
    const engine::Sprite* (*icon)(int id);
    const char* nameKey;  // the key of a name without the id, such as "pet_name_"
    ResourceType type;
    ModalType detail;
    MessageId selecting, chosen, cancel;  // messages of the SocketPicker
    std::vector<MessageId> changes;       // messages after which the page reloads its cards
};

// The behaviour of a card; the same object has a CopiesCard. A tap opens the page of the thing, the small buttons put it into a socket or
// take it out.
class SocketedElement : public engine::Component, public RewardCard {
public:
    void InitData(int id, bool isPreviewItem = false);
    void LoadData();
    void ShowReward(int id) override;  // shows only picture and rarity, without the player's level
    int Id() const { return _id; }

    Ref<CopiesCard> card;
    DESCRIBE(SocketedElement, card)

protected:
    void Created() override;
    virtual const SocketedLook& Look() const = 0;

private:
    void OnClickSelect();
    void OnClickedQuickEquip();  // equips the thing in a free socket, or lets the player choose a socket
    int _id = CollectibleConstant::NONE;
    bool _isPreviewItem = false;  // a tap shows a preview of the thing instead of opening its page
};

// The page with all things of a kind and their sockets. Argument: any int, if the player was sent here because something is unused; the
// hand then points at the button that uses it.
class SocketedSheet : public Sheet {
public:
    Task<> WillEnter(Args args) override;
    void ShowTutorialHand();  // points at the first owned card, or at an empty socket while the player picks one
    void HideTutorialHand();

    Ref<BaseButtonUI> enhanceAllBtn, quickEquipBtn;
    Ref<Text> totalOwnedEffectTxt;
    Ref<SocketedElement> element;  // the card that is copied for each thing
    Ref<ScrollView> scroll;
    Ref<SocketPicker> picker;
    Ref<TutorialHand> handTutorial;
    DESCRIBE(SocketedSheet, enhanceAllBtn, quickEquipBtn, totalOwnedEffectTxt, element, scroll, picker, handTutorial)

protected:
    void Created() override;
    virtual const SocketedLook& Look() const = 0;
    virtual void ShowInSeat(SeatUI& seat, int id) = 0;
    virtual void ShowOnBoard(SocketBoard& board, int id) = 0;

private:
    void ReloadData();
    void ShowUpgradeHint();
    void ShowHowToFillSocket();  // points at quickEquipBtn or, if the best are equipped, says where the player gets more
    Task<> PointAt(const BaseButtonUI& button);
    // Points the tutorial's hand at the first owned thing or, while the player chooses a socket for one, at a free socket.
    Task<> PointAtCardOrSocket();
    ReusedItems<SocketedElement> _elements;
    engine::Life _tutorialHandLife{this};
    bool _isInTutorial = false;
};

// The page of one skill or pet. Its equip button lets the player choose a socket.
class ModalSocketedDetail : public ModalCollectibleDetail {
public:
    DESCRIBE(ModalSocketedDetail)

protected:
    virtual const SocketedLook& Look() const = 0;
    Content GetContent(int id) override;
    void OnClickEquip() override;  // begins the picking of a socket on the sheet behind this modal
    void OnClickRemove() override;
    void EnhanceOne(int id) override { Look().things().EnhanceOne(id); }
    ResultCodeWithReward FuseCopies(int id) override { return Look().things().FuseCopies(id); }
};
