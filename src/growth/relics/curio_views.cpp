#include "growth/relics/curio_views.h"

#include "foundation/localize_service.h"
#include "foundation/sound/audio_utility.h"
#include "heroes/skills/skill_service.h"

static std::string LevelText(int level) { return LocalizeService::GetLocalizedString("lv_x", {level}); }

void ShowSkillDescription(ClickableText& text, const CurioCollection& things, int id) {
    text.InitData(things.GetSkillDescription(id), [&things](int thing, int linkId) { things.ShowPopupDescriptionDetail(thing, linkId); });
}

// ---------------------------------------------------------------- a place

void CurioPlaceUI::Created() {
    selectBtn->onClick = [this] { Select(); };
    Sub(this, MessageId::money_change, [this](const Message& m) {
        if (m.As<MoneyType>() == Things().GetIdentity().money) ShowDot();
    });
}

void CurioPlaceUI::Initialize() {
    const CurioCollection& things = Things();
    const int worn = things.GetEquippedId(Kind());
    holder->SetSprite(things.GetIdentity().icon(Kind(), CurioCollection::NONE));
    icon->SetSprite(worn == CurioCollection::NONE ? nullptr : things.GetIcon(worn));
    levelObj->SetActive(worn != CurioCollection::NONE);
    levelTxt->Set(LevelText(things.GetLevel(worn)));
    cover->SetActive(!IsOpen());
    if (opened) opened->SetActive(IsOpen());
    holder->Owner().greyed = !IsOpen();
    ShowDot();
}

// ---------------------------------------------------------------- the page of a kind

void CurioItemUI::SetData(const CurioCollection& things, int id, std::function<void(int id)> callback) {
    _collection = &things;
    _id = id;
    selectBtn->onClick = [id, callback = std::move(callback)] { callback(id); };
    icon->SetSprite(things.GetIcon(id));
    Refresh();
}

void CurioItemUI::Refresh() {
    const bool isOwned = _collection->IsOwned(_id);
    coverObj->SetActive(!isOwned);
    icon->Owner().greyed = !isOwned;
    equipObj->SetActive(_collection->IsEquipped(_id));
    dot->SetActive(showsWhatCanRise && _collection->CanEnhance(_id));
}

void ModalCurioDetail::Created() {
    _items.SetTemplate(*item);
    equipBtn->onClick = [this] {
        const ResultCode result = Things().Equip(_selected);
        if (result.IsSuccess()) Sound::PlayUISound(Sound::AudioClipName::equip);
        else UIService::ShowLogicCodePopup(result.LogicCode);
        ShowButtons();
        RefreshItems();
    };
    enhanceBtn->onClick = [this] { Enhance(); };
    cheatBtn->onClick = [this] {
        Things().CheatLevel(_selected, std::min(Things().GetLevel(_selected) + 10, CurioCollection::MAX_LEVEL));
        ShowSelectedCurio();
        RefreshItems();
    };
    handTutorial->Hide();
}

void ModalCurioDetail::ShowKind(int kind, const std::string& name) {
    const CurioCollection& things = Things();
    typeTxt->Set(name);
    holder->SetSprite(things.GetIdentity().icon(kind, CurioCollection::NONE));
    const std::vector<int> ids = things.Config().GetAllIdByType(kind);
    for (const int id : ids) _items.Next().SetData(things, id, [this](int selected) { OnSelected(selected); });
    const int worn = things.GetEquippedId(kind);
    OnSelected(worn != CurioCollection::NONE || ids.empty() ? worn : ids.front());
}

void ModalCurioDetail::OnSelected(int id) {
    _selected = id;
    for (const auto& one : _items) one->SetSelected(id);
    ShowSelectedCurio();
}

void ModalCurioDetail::RefreshItems() {
    for (const auto& one : _items) one->Refresh();
}

void ModalCurioDetail::ShowSelectedCurio() {
    const CurioCollection& things = Things();
    icon->SetSprite(things.GetIcon(_selected));
    nameTxt->Set(things.GetName(_selected));
    levelTxt->Set(LevelText(things.GetLevel(_selected)));
    ownedEffectTxt->Set(things.GetSingleOwnedEffectByStats(_selected).GetStatDetailInTextWithColor());
    ShowSkillDescription(*descriptionTxt, things, _selected);
    ShowButtons();
}

void ModalCurioDetail::ShowButtons() {
    const CurioCollection& things = Things();
    const bool isOwned = things.IsOwned(_selected), canPay = things.CanEnhance(_selected);
    BigNumber cost;
    const bool canRise = things.GetEnhanceCost(_selected, cost);
    ShowMissing(!isOwned);
    enhanceBtn->Owner().SetActive(isOwned && canRise);
    enhanceBtn->SetData(cost.GetValueTextInNormal(), canPay);
    enhanceDot->SetActive(canPay);
    enhanceMaxObj->SetActive(isOwned && !canRise);
    equipBtn->Owner().SetActive(isOwned);
    const bool isWorn = things.IsEquipped(_selected);
    equipBtn->SetData(LocalizeService::GetLocalizedString(isWorn ? "equipped" : "equip"), !isWorn);
}

void ModalCurioDetail::Enhance() {
    const ResultCode result = Things().Enhance(_selected);
    if (!result.IsSuccess()) {
        enhanceBtn->StopHolding();  // else the held button would repeat the refusal
        return UIService::ShowLogicCodePopup(result.LogicCode);
    }
    Sound::PlayUISound(Sound::AudioClipName::enhance_stat);
    handTutorial->Hide();
    ShowSelectedCurio();
    RefreshItems();
}

// ---------------------------------------------------------------- the collection

void CurioCollectionItemUI::Initialize(const CurioCollection& things, int id) {
    icon->SetSprite(things.GetIcon(id));
    nameTxt->Set(things.GetName(id));
    ShowSkillDescription(*descriptionTxt, things, id);
    const bool isOwned = things.IsOwned(id), isEquipped = things.IsEquipped(id);
    icon->Owner().greyed = !isOwned;
    equipObj->SetActive(isEquipped);
    equipBackgroundObj->SetActive(isEquipped);
    unEquipBackgroundObj->SetActive(isOwned && !isEquipped);
    unownedBackgroundObj->SetActive(!isOwned);
}

void CurioCollectionUI::Initialize(
    const CurioCollection& things, int kind, const std::string& name, bool isUnfolded, std::function<void(bool isUnfolded)> onFold) {
    _items.SetTemplate(*item);
    typeTxt->Set(name);
    for (const int id : things.Config().GetAllIdByType(kind)) _items.Next().Initialize(things, id);
    _isUnfolded = isUnfolded;
    contentContainer->SetActive(isUnfolded);
    expandButtonUI->Initialize(isUnfolded, [this, onFold = std::move(onFold)] {
        _isUnfolded = !_isUnfolded;
        contentContainer->SetActive(_isUnfolded);
        expandButtonUI->SetIconExpand(_isUnfolded);
        if (onFold) onFold(_isUnfolded);
    });
}

void ModalCurioCollection::Created() {
    _sections.SetTemplate(*section);
    scrollRect->scrolls = false;
    scrollRect->SetNormalized({0, 1});
}

void ModalCurioCollection::DidPushEnter(Args args) {
    scrollRect->scrolls = true;
    Modal::DidPushEnter(args);
}

Task<> ModalCurioDescriptionDetail::Initialize(Args args) {
    _skills.SetTemplate(*skillSample);
    _pets.SetTemplate(*petSample);
    const auto kind = args.Or(0, CurioTargetKind::none);
    _showsSkills = kind == CurioTargetKind::skill_id || kind == CurioTargetKind::skill_type;
    _ids = args.Or(1, std::vector<int>());
    for (const int id : _ids) {
        if (_showsSkills) _skills.Next().InitData(id, true);
        else _pets.Next().InitData(id, true);
    }
    titleTxt->Set(args.Or(2, std::string()));
    ShowPetOrSkillInAction();
    return {};
}

void ModalCurioDescriptionDetail::ShowPetOrSkillInAction() {
    _secondsLeft = seconds;
    if (_ids.empty()) return;
    const int id = _ids[_shownIndex % _ids.size()];
    const std::string skill = fmt::format("skill_{}", id);
    for (Object* work : works->Children()) work->SetActive(false);
    if (Object* work = _showsSkills ? works->Child(skill) : nullptr) work->SetActive(true);  // restarts the skill's animation
    if (figure->Owner().SetActive(!_showsSkills); !_showsSkills) {
        figure->SetPuppet(fmt::format("spine_pet_{}", id));
        figure->Player().Play(0, "idle", true);
        figure->Player().Play(1, "attack", false);
    }
    nameTxt->Set(LocalizeService::GetLocalizedString(fmt::format("{}_name_{}", _showsSkills ? "skill" : "pet", id)));
    sentenceTxt->Set(
        _showsSkills ? PlayerService::Of<SkillService>().GetSkillDescription(id) : LocalizeService::GetLocalizedString("pet_at_work"));
}

void ModalCurioDescriptionDetail::Frame(float passed) {
    if ((_secondsLeft -= passed) > 0) return;
    ++_shownIndex;
    ShowPetOrSkillInAction();
}
