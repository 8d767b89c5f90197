#pragma once
// Base of the pages of one weapon, piece of armour, skill or pet: its card, its progress to the next level, its bonuses and its buttons.
// The derived class provides the content:
//
//   class ModalPetDetail : public ModalCollectibleDetail { ... };       modal_pet_detail.xml: <use template="collectible_detail">
#include "economy/stats.h"
#include "heroes/collectible/copies_card.h"
#include "uikit/buttons.h"
#include "uikit/tutorial_hand.h"

// The page of one skill, pet or piece of gear, with the buttons that equip it and raise its level.
class ModalCollectibleDetail : public Modal {
public:
    Task<> Initialize(Args args) override;  // args: the thing's id
    void ReloadData();                      // shows the thing as it is now: run after its level, copies or socket have changed
    void ShowTutorialHand();                // points at the equip button while that is shown
    void HideTutorialHand();

    bool isPreview = false;  // without buttons: the thing can only be looked at
    Ref<Text> nameTxt, rarityTxt, ownedEffectTxt;
    Ref<CopiesCard> card;
    Ref<ProcessLevelDetailUI> processLevelDetail;  // the thing's level, and the progress towards the next one
    Ref<Object> buttonContainer, notOwnedObj;
    Ref<BaseButtonUI> equipBtn, removeBtn, enhanceBtn, fuseBtn;  // removeBtn: unequips the thing
    Ref<TutorialHand> handTutorial;
    DESCRIBE(ModalCollectibleDetail, isPreview, nameTxt, rarityTxt, ownedEffectTxt, card, processLevelDetail, buttonContainer, notOwnedObj,
        equipBtn, removeBtn, enhanceBtn, fuseBtn, handTutorial)

protected:
    void Created() override;

    // What the page shows of the weapon, piece of armour, skill or pet.
    struct Content {
        CollectibleState state;
        std::string name;
        const engine::Sprite* icon = nullptr;
        Stats ownedEffect;  // the bonus at the thing's level; at level 1 while it is not owned
        bool isEquipped = false;
        bool canRemove = false;  // false for gear, which can only be replaced
    };
    virtual Content GetContent(int id) = 0;
    virtual void ShowTypeSpecificDetails(const Content& content) {}  // shows what only this kind has, such as a skill's cooldown

    // What the page's buttons do. This class reloads the page after EnhanceOne and closes it after a successful FuseCopies. OnClickEquip and
    // OnClickRemove have to close it themselves.
    virtual void OnClickEquip() = 0;
    virtual void OnClickRemove() {}  // takes the thing out of its socket
    virtual void EnhanceOne(int id) = 0;
    virtual ResultCodeWithReward FuseCopies(int id) = 0;

    int _id = CollectibleConstant::NONE;

private:
    void OnClickEnhance();
    void OnClickFuse();
    Task<> PointAtEquipButton();
    engine::Life _tutorialHandLife{this};
};

// Writes the name of the rarity in the rarity's colour.
void ShowRarityName(Text& text, RarityEnum rarity);
