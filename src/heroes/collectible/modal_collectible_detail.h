#pragma once
// The page of one weapon, piece of armour, skill or pet: its card, how far it is from the next level, what it gives, and what can be
// done about it. A kind derives from it, says what it is about, and shows what only it has:
//
//   class ModalPetDetail : public ModalCollectibleDetail { ... };       modal_pet_detail.xml: <use template="collectible_detail">
#include "economy/stats.h"
#include "heroes/collectible/copies_card.h"
#include "uikit/buttons.h"
#include "uikit/tutorial_hand.h"

class ModalCollectibleDetail : public Modal {
public:
    Task<> Initialize(Args args) override;  // the id
    void ReloadData();                      // after anything about it has changed
    void ShowTutorialHand();                // at the button that equips it, while there is one
    void HideTutorialHand();

    bool isPreview = false;  // only to be looked at
    Ref<Text> nameTxt, rarityTxt, ownedEffectTxt;
    Ref<CopiesCard> card;
    Ref<ProcessLevelDetailUI> processLevelDetail;
    Ref<Object> buttonContainer, notOwnedObj;
    Ref<BaseButtonUI> equipBtn, removeBtn, enhanceBtn, fuseBtn;
    Ref<TutorialHand> handTutorial;
    DESCRIBE(ModalCollectibleDetail, isPreview, nameTxt, rarityTxt, ownedEffectTxt, card, processLevelDetail, buttonContainer, notOwnedObj,
        equipBtn, removeBtn, enhanceBtn, fuseBtn, handTutorial)

protected:
    void Created() override;

    // What the page shows of this kind.
    struct Content {
        CollectibleState state;
        std::string name;
        const engine::Sprite* icon = nullptr;
        Stats ownedEffect;  // at its level; at the first while it is not owned
        bool isEquipped = false;
        bool canRemove = false;  // a weapon is only ever replaced
    };
    virtual Content GetContent(int id) = 0;
    virtual void ShowMore(const Content& content) {}  // what other kinds don't have

    // What the buttons do. The page reloads after EnhanceOne and closes after a successful FuseOne; the other two close it themselves.
    virtual void OnClickEquip() = 0;
    virtual void OnClickRemove() {}
    virtual void EnhanceOne(int id) = 0;
    virtual ResultCodeWithReward FuseOne(int id) = 0;

    int _id = CollectibleConstant::NONE;

private:
    void OnClickEnhance();
    void OnClickFuse();
    Task<> PointAtEquip();
    engine::Life _pointing{this};
};

// How rare it is, in words and in its colour.
void ShowRarityName(Text& text, RarityEnum rarity);
