#pragma once
// The pages of what sits in sockets: the cards of all there are, the page that shows them with the sockets and what the owned ones
// give together, and the page of one. A kind derives from them and says how it looks:
//
//   class SheetPetUI : public SocketedSheet { ... const SocketedLook& Look() const override { return PetLook(); } };
#include "heroes/collectible/modal_collectible_detail.h"
#include "heroes/collectible/socket_picker.h"
#include "heroes/collectible/socketed_collection.h"
#include "uikit/rewards.h"

struct SocketedLook {
    SocketedCollection& (*things)();
    const engine::Sprite* (*icon)(int id);
    const char* nameKey;  // "pet_name_"
    ResourceType type;
    ModalType detail;
    MessageId selecting, chosen, cancel;  // messages of the SocketPicker
    std::vector<MessageId> changes;       // after which the page shows them anew
};

// Stands beside a CopiesCard. A tap opens the page of the thing, the small buttons put it into a socket or take it out.
class SocketedElement : public engine::Component, public RewardCard {
public:
    void InitData(int id, bool isPreviewItem = false);
    void LoadData();
    void ShowReward(int id) override;  // only what it looks like
    int Id() const { return _id; }

    Ref<CopiesCard> card;
    DESCRIBE(SocketedElement, card)

protected:
    void Created() override;
    virtual const SocketedLook& Look() const = 0;

private:
    void OnClickSelect();
    void OnClickedQuickEquip();
    int _id = CollectibleConstant::NONE;
    bool _isPreviewItem = false;
};

// The page with all things of a kind and their sockets. Argument: any int, if the player was sent here because something is unused; the
// hand then points at the button that uses it.
class SocketedSheet : public Sheet {
public:
    Task<> WillEnter(Args args) override;
    void ShowTutorialHand();  // at the first that is owned, or at a free socket while one is asked for
    void HideTutorialHand();

    Ref<BaseButtonUI> enhanceAllBtn, quickEquipBtn;
    Ref<Text> totalOwnedEffectTxt;
    Ref<SocketedElement> element;  // the card that all others are made from
    Ref<ScrollView> scroll;
    Ref<SocketPicker> picker;
    Ref<TutorialHand> handTutorial;
    DESCRIBE(SocketedSheet, enhanceAllBtn, quickEquipBtn, totalOwnedEffectTxt, element, scroll, picker, handTutorial)

protected:
    void Created() override;
    virtual const SocketedLook& Look() const = 0;
    virtual void ShowSeated(SeatUI& seat, int id) = 0;
    virtual void ShowPicked(SocketBoard& board, int id) = 0;

private:
    void ReloadData();
    void ShowWhatIsUnused();
    void ShowWhatFits();
    Task<> PointAt(const BaseButtonUI& button);
    Task<> PointAtOne();
    ReusedItems<SocketedElement> _elements;
    engine::Life _pointing{this};
    bool _isInTutorial = false;
};

class ModalSocketedDetail : public ModalCollectibleDetail {
public:
    DESCRIBE(ModalSocketedDetail)

protected:
    virtual const SocketedLook& Look() const = 0;
    Content GetContent(int id) override;
    void OnClickEquip() override;  // the sheet behind it asks for a socket
    void OnClickRemove() override;
    void EnhanceOne(int id) override { Look().things().EnhanceOne(id); }
    ResultCodeWithReward FuseOne(int id) override { return Look().things().FuseOne(id); }
};
