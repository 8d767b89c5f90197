#include "heroes/skills/skill_views.h"

#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "foundation/questions.h"

static SkillService& Skills() { return PlayerService::Of<SkillService>(); }
static void OpenDetail(int skillId) { UIService::OpenModal(ModalType::modal_skill_detail, {skillId}); }

static void ShowCard(CopiesCard& card, int skillId) {
    card.Show(Skills().GetState(skillId), LoadSpriteService::LoadSkillIconSquare(skillId), Skills().IsSkillEquipped(skillId));
}

// ---------------------------------------------------------------- one card

void SkillElement::Created() {
    card->card->SetOnClick([this](int) {
        if (_isPreviewItem) Asked().showPreview(ResourceType::skill, _skillId, false, false);
        else OpenDetail(_skillId);
    });
    if (card->quickEquipBtn) card->quickEquipBtn->onClick = [this] { OnClickedQuickEquip(); };
    if (card->quickUnEquipBtn) card->quickUnEquipBtn->onClick = [this] { Skills().UnEquipSkill(_skillId); };
}

void SkillElement::InitData(int skillId, bool isPreviewItem) {
    _skillId = skillId;
    _isPreviewItem = isPreviewItem;
    LoadData();
}

void SkillElement::LoadData() { ShowCard(*card, _skillId); }

void SkillElement::ShowReward(int skillId) {
    _skillId = skillId;
    card->ShowPicture(Skills().GetSkillRarity(skillId), LoadSpriteService::LoadSkillIconSquare(skillId));
}

// Into the first free socket; without one the player says who has to leave.
void SkillElement::OnClickedQuickEquip() {
    if (!Skills().TryQuickEquipSkill(_skillId).IsSuccess()) Pub(this, MessageId::skill_selecting, _skillId);
}

// ---------------------------------------------------------------- the desk

void SheetSkillUI::Created() {
    _allSkillElements.SetTemplate(*skillElement);
    enhanceAllBtn->onClick = [] { Skills().EnhanceAllSkills(); };
    equipButton->onClick = [] { Skills().QuickEquip(); };
    picker->SetUp({.selecting = MessageId::skill_selecting, .chosen = MessageId::skill_selecting_chosen, .cancel = MessageId::skill_selecting_cancel,
                   .inSlot = [](int slot) { return Skills().GetSkillInSlot(slot); },
                   .equip = [](int id, int slot) { return Skills().EquipSkill(id, slot); },
                   .unEquip = [](int id) { Skills().UnEquipSkill(id); },
                   .open = &OpenDetail,
                   .showSeated = [](SeatUI& seat, int id) { seat.icon->SetSprite(LoadSpriteService::LoadSkillIconCircle(id)); },
                   .showPicked = [](SocketBoard& board, int id) {
                       board.card->Owner().SetActive(true);
                       ShowCard(*board.card, id);
                   }});
    const auto reload = [this](const Message&) { if (IsActive()) ReloadData(); };
    for (const MessageId change : {MessageId::skill_equipped, MessageId::skill_enhanced, MessageId::skill_fused, MessageId::skill_new_owned}) Sub(this, change, reload);
    for (const MessageId picking : {MessageId::skill_selecting, MessageId::skill_selecting_cancel})
        Sub(this, picking, [this](const Message&) { if (_isInSkillTutorial) ShowTutorialHand(); });
    handTutorial->Hide();
}

Task<> SheetSkillUI::WillEnter(Args) {
    if (_allSkillElements.size() == 0)
        for (const int id : Skills().SkillConfigData().GetAllSkillId()) _allSkillElements.Next().InitData(id);
    ReloadData();
    return {};
}

void SheetSkillUI::ReloadData() {
    const std::string total = Skills().GetTotalOwnedEffectByStats().GetStatDetailInTextWithColor();
    totalOwnedEffectTxt->Set(total.empty() ? "0" : total);
    for (const auto& element : _allSkillElements) element->LoadData();
    picker->LoadData();
    enhanceAllBtn->SetInteractable(Skills().CanEnhanceAll());
}

void SheetSkillUI::ShowTutorialHand() {
    _isInSkillTutorial = true;
    _pointing.Restart();
    PointAtSkill().Forget();
}

void SheetSkillUI::HideTutorialHand() {
    _isInSkillTutorial = false;
    _pointing.End();
    handTutorial->Hide();
}

Task<> SheetSkillUI::PointAtSkill() {
    co_await engine::Frames(3, _pointing);
    if (picker->IsPicking()) {
        if (SocketUI* free = picker->GetFirstFree()) handTutorial->PointAt(free->Owner(), TutorialHandDirection::left_up);
        co_return;
    }
    const int first = Skills().Owned().GetFirstOwned();
    for (const auto& element : _allSkillElements) {
        if (element->SkillId() != first) continue;
        scroll->SetNormalized({0, 1});
        handTutorial->PointAt(element->Owner(), TutorialHandDirection::left_up);
    }
}

// ---------------------------------------------------------------- a skill's page

ModalCollectibleDetail::Content ModalSkillDetail::GetContent(int id) {
    return {.state = Skills().GetState(id),
            .name = LocalizeService::GetLocalizedString("skill_name_" + std::to_string(id)),
            .icon = LoadSpriteService::LoadSkillIconSquare(id),
            .ownedEffect = Skills().GetSingleSkillOwnedEffectByStats(id),
            .isEquipped = Skills().IsSkillEquipped(id),
            .canRemove = true};
}

void ModalSkillDetail::ShowMore(const Content&) {
    _descriptionTxt->Set(Skills().GetSkillDescription(_id));
    _countDownTxt->Set(LocalizeService::GetLocalizedString("skill_rest", {Skills().GetCooldownTime(_id)}));
}

void ModalSkillDetail::OnClickEquip() {
    const int id = _id;
    UIService::CloseModal(Owner(), false);
    Pub(this, MessageId::skill_selecting, id);
}

void ModalSkillDetail::OnClickRemove() {
    Skills().UnEquipSkill(_id);
    UIService::CloseModal(Owner(), true);
}

void ModalSkillDetail::EnhanceOne(int id) { Skills().EnhanceOneSkill(id); }
ResultCodeWithReward ModalSkillDetail::FuseOne(int id) { return Skills().FuseOneSkill(id); }
