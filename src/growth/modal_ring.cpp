#include "growth/modal_ring.h"

#include "economy/money_service.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"

extern const ModalType modal_ring_confirm_dismental;

static RingService& Rings() { return PlayerService::Of<RingService>(); }

// ---------------------------------------------------------------- a ring

void RingItemElement::Created() {
    selectBtn->onClick = [this] { Pub(this, MessageId::ring_item_select, RingId); };
    Sub(this, MessageId::ring_item_select, [this](const Message& m) { selectedObj->SetActive(m.As<int64_t>() == RingId); });
}

void RingItemElement::InitData(int64_t ringId) {
    RingId = ringId;
    selectedObj->SetActive(false);
    ReloadData();
}

void RingItemElement::ReloadData() {
    const PlayerRing* ring = Rings().GetRing(RingId);
    Owner().SetActive(ring != nullptr);
    if (ring) ShowRing(*ring);
}

void RingItemElement::ShowRing(const PlayerRing& ring) {
    holderRarity->SetSprite(LoadSpriteService::LoadHolderRaritySprite(ring.Rarity));
    icon->SetSprite(LoadSpriteService::LoadRingIcon(ring.RingSkillId));
    starTxt->Set("+" + std::to_string(ring.Star));
    levelTxt->Set(LocalizeService::GetLocalizedString("ring_level", {ring.Level}));
    equippedObj->SetActive(Rings().IsEquipping(ring.Id));
}

void RingOptionElement::InitData(const EffectData& effect, const PlayerRing* own) {
    effectTxt->Set(effect.GetDescription());
    ownImg->Owner().SetActive(own);
    doorImg->Owner().SetActive(!own);
    if (own) ownImg->SetSprite(LoadSpriteService::LoadRingIcon(own->RingSkillId));
}

// ---------------------------------------------------------------- the drawer

void ModalRing::Created() {
    dismantleBtn->onClick = [this] { OnClickDismantle(); };
    enhanceBtn->onClick = [this] { ShowResult(Rings().EnhanceRing(_selectedRingId), AudioClipName::enhance_stat); };
    equipBtn->onClick = [this] { ShowResult(Rings().EquipRing(_selectedRingId), AudioClipName::equip); };
    unEquipBtn->onClick = [this] { ShowResult(Rings().UnEquipRing(), AudioClipName::equip); };
    cheatRingBtn->onClick = [this] { CheatRing(); };
    Sub(this, MessageId::ring_item_select, [this](const Message& m) { ShowData(m.As<int64_t>()); });
    _fullTrayHeight = tray->Size().y;
    _fullPageHeight = Get<NoHigher>()->height;
}

// Makes the drawer as high as its rows: two, and one more whenever all places are taken.
void ModalRing::FitDrawer() {
    const auto rows = hollows->Children();
    const int most = static_cast<int>(rows.size()), columns = RingService::RING_NUMBER_MAX / most;
    const int needed = std::clamp(Rings().GetRingOwnedNumber() / columns + 1, 2, most);
    for (int i = 0; i < most; ++i) rows[static_cast<size_t>(i)]->SetActive(i < needed);
    const float row = _fullTrayHeight / static_cast<float>(most), less = row * static_cast<float>(most - needed);
    tray->SetSize({tray->Size().x, _fullTrayHeight - less});
    Get<NoHigher>()->height = _fullPageHeight - less;
}

Task<> ModalRing::Initialize(Args) {
    LoadAllRings();
    Pub(this, MessageId::ring_item_select, Rings().GetEquippingRingId());
    return {};
}

template <class T>
static T& AddCopy(const Ref<T>& sample, std::vector<Ref<T>>& all) {
    all.push_back(sample->GetGame().GetTemplates().Copy(sample->Owner(), sample->Owner().Parent())->template Get<T>());
    return *all.back();
}

void ModalRing::LoadAllRings() {
    sample->Owner().SetActive(false);
    optionSample->Owner().SetActive(false);
    for (const int64_t id : Rings().GetAllRingsId()) AddCopy(sample, _rings).InitData(id);
}

void ModalRing::ShowData(int64_t ringId) {
    _selectedRingId = ringId;
    FitDrawer();
    const PlayerRing* ring = Rings().GetRing(ringId);
    ownedCountTxt->Set(fmt::format("{}/{}", Rings().GetRingOwnedNumber(), RingService::RING_NUMBER_MAX));
    ringObj->SetActive(ring != nullptr);
    noRingSelected->Owner().SetActive(!ring);
    noRingSelected->Set(Localized(Rings().GetRingOwnedNumber() > 0 ? "ring_none_selected" : "ring_none_owned"));
    for (const auto& option : _options) option->Owner().SetActive(false);
    LoadDustAndButton(ring);
    if (!ring) return;
    detail->ShowRing(*ring);
    ringNameTxt->Set(Localized("ring_name_" + std::to_string(ring->RingSkillId)));
    ringRarityTxt->Set(Localized(EnumName(ring->Rarity)));
    ringRarityTxt->color = RarityService::GetColor(ring->Rarity);
    const auto percent = [ring](StatType stat) {
        return BigNumber(UnitType::normal, Rings().RingConfigData().GetEquippedStat(stat, ring->GetTotalLevel())).GetValueTextInPercent();
    };
    attackTxt->Set("+" + percent(StatType::attack));
    healthTxt->Set("+" + percent(StatType::health));
    // Shown in reverse, as the ring's own effect is the last one but has to come first.
    const std::vector<EffectDataSave> effects = EffectHelper::CombineEffects(ring->RingEffects);
    for (size_t i = 0; i < effects.size(); ++i) {
        RingOptionElement& option = i < _options.size() ? *_options[i] : AddCopy(optionSample, _options);
        const EffectDataSave& effect = effects[effects.size() - 1 - i];
        option.Owner().SetActive(true);
        option.InitData(effect.ToEffectData(), effect.GetKey() == ring->RingEffects.back().GetKey() ? ring : nullptr);
    }
}

void ModalRing::LoadDustAndButton(const PlayerRing* ring) {
    const bool isWorn = ring && Rings().IsEquipping(ring->Id);
    dismantleBtn->Owner().SetActive(ring && !isWorn);
    equipBtn->Owner().SetActive(ring && !isWorn);
    unEquipBtn->Owner().SetActive(isWorn);
    enhanceBtn->Owner().SetActive(ring != nullptr);
    if (!ring) return;
    const auto& config = Rings().RingConfigData();
    const BigNumber cost = config.GetRingEnhanceCost(ring->Star + 1);
    const bool isEnough = PlayerService::Of<MoneyService>().IsHaveEnoughMoney(MoneyType::ring_dust, cost);
    dismantleBtn->SetData("+" + config.GetRingDismantleReturn(ring->Star).GetValueTextInNormal(), true, false);
    enhanceBtn->SetData("-" + cost.GetValueTextInNormal(), isEnough, !isEnough);
}

void ModalRing::ShowResult(ResultCode result, AudioClipName sound) {
    if (!result.IsSuccess()) return UIService::ShowLogicCodePopup(result.LogicCode);
    Sound::PlayUISound(sound);
    for (const auto& ring : _rings) ring->ReloadData();
    ShowData(Rings().GetRing(_selectedRingId) ? _selectedRingId : -1);
}

void ModalRing::CheatRing() {
    if (Rings().IsRingReachedMaxNumber()) return UIService::ShowLogicCodePopup(static_cast<int>(LogicCode::RING_OVER_MAX_NUMBER));
    engine::Random& chance = engine::Game::Current().GetRandom();
    const int rarities = static_cast<int>(RarityEnum::exotic) + 1;
    const PlayerRing ring = Rings().OnEarnRing(
        {.Id = Rings().NewRingId(), .Rarity = static_cast<RarityEnum>(chance.Range(0, rarities)), .Level = chance.Range(1, 31)});
    AddCopy(sample, _rings).InitData(ring.Id);
    Pub(this, MessageId::ring_item_select, ring.Id);
}

void ModalRing::OnClickDismantle() {
    const PlayerRing* ring = Rings().GetRing(_selectedRingId);
    if (!ring) return;
    ModalConfirmData question;
    question.title = Localized("warning");
    question.content = Localized("warning_dismantle_ring");
    question.textYes = Localized("confirm");
    question.textNo = Localized("cancel");
    question.onYesClick = [self = Ref<ModalRing>(this), id = ring->Id] {
        if (self) self->ShowResult(Rings().DismantleRing(id), AudioClipName::fog_away);
    };
    UIService::OpenModal(
        modal_ring_confirm_dismental, {question, Rings().RingConfigData().GetRingDismantleReturn(ring->Star).GetValueTextInNormal()});
}

Task<> RingModalConfirmDismental::Initialize(Args args) {
    amountTxt->Set("+" + args.Or(1, std::string()));
    return ModalPopUpConfirm::Initialize(args);
}
