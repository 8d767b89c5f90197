#pragma once
#include "heroes/collectible/modal_collectible_detail.h"
#include "heroes/gear/gear_service.h"

// The name and the pictures of weapons and armour. A piece that the player does not own is drawn as a chalk outline.
namespace GearLooks {
std::string Name(GearType type, int id);
const engine::Sprite* Icon(GearType type, int id);
void ShowCard(CopiesCard& card, GearType type, int id);
}  // namespace GearLooks

// The page of one weapon or one piece of armour: the template says of which kind.
class ModalGearDetailUI : public ModalCollectibleDetail {
public:
    GearType gearType = GearType::weapon;
    Ref<Text> _equipedEffectText, _equipText;  // _equipText: says that the hero wears the piece
    DESCRIBE(ModalGearDetailUI, gearType, _equipedEffectText, _equipText)

protected:
    void Created() override;
    Content GetContent(int id) override;
    void ShowTypeSpecificDetails(const Content& content) override;
    void OnClickEquip() override;
    void EnhanceOne(int id) override;
    ResultCodeWithReward FuseCopies(int id) override;
};

// The page of all weapons or of all armour, with the worn piece above them.
class ModalGearUI : public Modal {
public:
    Task<> Initialize(Args args) override;
    void DidPushEnter(Args args) override;
    void DidPopExit(Args args) override;
    void ShowTutorialHand();  // points at the strongest owned piece while the hero wears none
    void ShowEnhanceAllTutorialHand();
    void ShowCloseModal();  // points the tutorial's hand at the close button

    GearType gearType = GearType::weapon;
    float scrollSeconds = 0.5f;
    Ref<CopiesCard> gearItemUI, gearItem;  // gearItemUI: the card of the worn piece; gearItem: the card that is copied for each piece
    Ref<ProcessLevelDetailUI> gearLevelUI;
    Ref<Object> emptyObj;  // shown instead of gearItemUI while the hero wears nothing of this kind
    Ref<Text> gearName, rarityText, ownedEffectTxt, equippedEffectTxt,
        allOwnedEffectTxt;  // the effects of all owned pieces together
    Ref<BaseButtonUI> enhanceAllBtn, quickEquipBtn;
    Ref<ScrollView> scrollRect;
    Ref<Object> closeObj;  // the page's close button
    Ref<TutorialHand> handTutorial;
    DESCRIBE(ModalGearUI, gearType, scrollSeconds, gearItemUI, gearItem, gearLevelUI, emptyObj, gearName, rarityText, ownedEffectTxt,
        equippedEffectTxt, allOwnedEffectTxt, enhanceAllBtn, quickEquipBtn, scrollRect, closeObj, handTutorial)

protected:
    void Created() override;

private:
    void ReloadData();
    void ShowEquippedPiece();  // shows the weapon or armor that the hero wears, with its level and bonuses
    CopiesCard* FindCard(int id) const;
    void PointAtUpgradeButton();
    Task<> PointAt(bool isEnhanceAll);
    ReusedItems<CopiesCard> _allGears;
    bool _showCloseModal = false;  // whether the tutorial's hand has pointed at the close button
};
