#include "heroes/gear/gear_views.h"

#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "foundation/sound/audio_utility.h"
#include "foundation/ui/helpers.h"
#include "heroes/collectible/copies_message.h"

extern const ModalType modal_weapon_detail, modal_armor_detail;

using GearConstant::EQUIP_NONE;

namespace {

GearService& Gears() { return PlayerService::Of<GearService>(); }

template <class View>
void SubscribeToChanges(View* view, GearType type, Messenger::Callback reload) {
    using enum MessageId;
    const auto ids = type == GearType::weapon ? std::array{gear_weapon_equipped, gear_weapon_enhanced, gear_weapon_fused}
                                              : std::array{gear_armor_equipped, gear_armor_enhanced, gear_armor_fused};
    for (const MessageId id : ids) Sub(view, id, reload);
}

std::string TextOf(const Stats& stats) {
    const std::string text = stats.GetStatDetailInTextWithColor();
    return text.empty() ? "0" : text;
}

}  // namespace

// ---------------------------------------------------------------- names and pictures

std::string GearLooks::Name(GearType type, int id) {
    return LocalizeService::GetLocalizedString((type == GearType::weapon ? "weapon_name_" : "armor_name_") + std::to_string(id));
}

const engine::Sprite* GearLooks::Icon(GearType type, int id) {
    const bool isOwned = Gears().Ladder(type).IsOwned(id);
    if (type == GearType::weapon) return isOwned ? LoadSpriteService::LoadWeaponIcon(id) : LoadSpriteService::LoadWeaponOutline(id);
    return isOwned ? LoadSpriteService::LoadArmorIcon(id) : LoadSpriteService::LoadArmorOutline(id);
}

void GearLooks::ShowCard(CopiesCard& card, GearType type, int id) {
    const CollectibleState state = Gears().GetState(type, id);
    const bool isEquipped = Gears().GetEquipped(type) == id;
    card.Show(state, Icon(type, id), isEquipped);
    card.card->SetNoti(!isEquipped && Gears().GetBest(type) == id);
}

// ---------------------------------------------------------------- the page of one piece

void ModalGearDetailUI::Created() {
    ModalCollectibleDetail::Created();
    SubscribeToChanges(this, gearType, [this](const Message&) { ReloadData(); });
}

ModalCollectibleDetail::Content ModalGearDetailUI::GetContent(int id) {
    return {Gears().GetState(gearType, id), GearLooks::Name(gearType, id), GearLooks::Icon(gearType, id),
        Gears().GetOwnedEffectByStats(gearType, id), Gears().GetEquipped(gearType) == id};
}

void ModalGearDetailUI::ShowTypeSpecificDetails(const Content& content) {
    _equipedEffectText->Set(Gears().GetEquipEffectByStats(gearType, _id).GetStatDetailInTextWithColor());
    _equipText->Set(LocalizeService::GetLocalizedString(content.isEquipped ? "equipped" : "equip"));
    _equipText->Owner().SetActive(content.isEquipped);
}

void ModalGearDetailUI::OnClickEquip() {
    Gears().Equip(gearType, _id);
    Sound::PlayUISound(AudioClipName::equip);
    UIService::CloseModal(Owner());
}

void ModalGearDetailUI::EnhanceOne(int id) { Gears().EnhanceOne(gearType, id); }
ResultCodeWithReward ModalGearDetailUI::FuseCopies(int id) { return Gears().FuseCopies(gearType, id); }

// ---------------------------------------------------------------- the page of all weapons or all armour

void ModalGearUI::Created() {
    _allGears.SetTemplate(*gearItem);
    enhanceAllBtn->onClick = [this] {
        Sound::PlayUISound(AudioClipName::enhance_stat);
        Gears().EnhanceAll(gearType).ShowFusedItems();
    };
    quickEquipBtn->onClick = [this] {
        if (Gears().GetBest(gearType) == EQUIP_NONE) return;
        const bool isLed = handTutorial->Owner().IsActive();  // it may also point at the piece that the player wears now
        Gears().QuickEquip(gearType);
        Sound::PlayUISound(AudioClipName::equip);
        if (isLed) PointAtUpgradeButton();
    };
    SubscribeToChanges(this, gearType, [this](const Message&) { ReloadData(); });
    Sub(this, CopiesMessage::Earned, [this](const Message&) { ReloadData(); });
    handTutorial->Hide();
}

Task<> ModalGearUI::Initialize(Args) {
    const auto open = [this](
                          int id) { UIService::OpenModal(gearType == GearType::weapon ? modal_weapon_detail : modal_armor_detail, {id}); };
    for (const int id : Gears().Ladder(gearType).GetAll()) {
        const CopiesCard& card = _allGears.Next();
        card.card->SetId(id);
        card.card->SetOnClick(open);
    }
    ReloadData();
    if (TutorialHand::PointedWidget()) PointAtUpgradeButton();  // the player has followed a hand to this page: it points at the next step
    return {};
}

void ModalGearUI::ReloadData() {
    for (const auto& card : _allGears) GearLooks::ShowCard(*card, gearType, card->card->Id());
    ShowEquippedPiece();
    allOwnedEffectTxt->Set(TextOf(Gears().GetTotalOwnedEffectByStats(gearType)));
    const bool canEnhance = Gears().Ladder(gearType).CanEnhanceAll();
    enhanceAllBtn->SetInteractable(canEnhance);
    enhanceAllBtn->SetNoti(canEnhance);
    quickEquipBtn->SetSprite(Gears().CanEquipBetter(gearType));
}

void ModalGearUI::ShowEquippedPiece() {
    const int id = Gears().GetEquipped(gearType);
    const bool isWorn = id != EQUIP_NONE;
    const CollectibleState state = Gears().GetState(gearType, id);
    gearItemUI->Owner().SetActive(isWorn);
    emptyObj->SetActive(!isWorn);
    gearName->Owner().SetActive(isWorn);
    ShowRarityName(*rarityText, state.rarity);
    ownedEffectTxt->Set(TextOf(Gears().GetOwnedEffectByStats(gearType, id)));
    equippedEffectTxt->Set(TextOf(Gears().GetEquipEffectByStats(gearType, id)));
    if (!isWorn) {
        gearLevelUI->SetData(0, 0, 1, false);
        return gearLevelUI->_processLevel->_process->Set("0/0");
    }
    gearItemUI->ShowPicture(state.rarity, GearLooks::Icon(gearType, id));
    gearName->Set(GearLooks::Name(gearType, id));
    ShowLevel(*gearLevelUI, state);
}

CopiesCard* ModalGearUI::FindCard(int id) const {
    for (const auto& card : _allGears)
        if (card->card->Id() == id) return card.Get();
    return nullptr;
}

void ModalGearUI::DidPushEnter(Args) {
    if (const CopiesCard* worn = FindCard(Gears().GetEquipped(gearType)))
        ScrollRectService::BringIntoView(*scrollRect, worn->Owner(), scrollSeconds);
}

// ---------------------------------------------------------------- the pointing hand

void ModalGearUI::PointAtUpgradeButton() {
    if (!Gears().CanShowNoti(gearType)) return handTutorial->Hide();
    const auto& button = Gears().CanEquipBetter(gearType) ? quickEquipBtn : enhanceAllBtn;
    handTutorial->PointAt(button->Owner(), TutorialHandDirection::left_up);
}

void ModalGearUI::ShowTutorialHand() { PointAt(false).Forget(); }
void ModalGearUI::ShowEnhanceAllTutorialHand() { PointAt(true).Forget(); }

// Points the hand at the button that enhances all, or at the strongest piece. Waits three frames first, as the cards of a page that was
// just opened have no positions yet.
Task<> ModalGearUI::PointAt(bool isEnhanceAll) {
    co_await engine::Frames(3, WhileShown());
    const CopiesCard* best = FindCard(Gears().GetBest(gearType));
    if (isEnhanceAll) co_return handTutorial->PointAt(enhanceAllBtn->Owner(), TutorialHandDirection::left_up);
    if (!best || Gears().GetEquipped(gearType) != EQUIP_NONE) co_return;  // the player has equipped a piece meanwhile
    ScrollRectService::BringIntoView(*scrollRect, best->Owner(), 0);
    handTutorial->PointAt(best->Owner(), TutorialHandDirection::left_up);
}

void ModalGearUI::ShowCloseModal() {
    _showCloseModal = true;
    handTutorial->PointAt(*closeObj, TutorialHandDirection::left_down);
}

void ModalGearUI::DidPopExit(Args) {
    if (_showCloseModal && gearType == GearType::armor) Pub(this, TutorialMessageId::show_close_sheet, SheetType::sheet_hero);
}
