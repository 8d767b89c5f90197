#include "growth/traits/trait_views.h"

#include <algorithm>

#include "economy/money_service.h"
#include "engine/format.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "foundation/sound/audio_utility.h"
#include "uikit/progress.h"

extern const ModalType modal_trait_synergy, modal_trait_info;

static TraitService& Traits() { return PlayerService::Of<TraitService>(); }

// ---------------------------------------------------------------- a stand

void TraitRowUI::Created() {
    BaseButtonUI::Created();
    onClick = [this] { OnClicked(); };
}

void TraitRowUI::Initialize(int slotId, const PlayerTrait* trait, bool canLockTrait) {
    _slotId = slotId;
    _trait = trait ? std::optional(*trait) : std::nullopt;
    _canLockTrait = canLockTrait;
    _isSlotOpen = Traits().HasOpenTraitSlot(slotId);
    const bool isSeen = _isSlotOpen && _trait;
    _closedObj->SetActive(!_isSlotOpen);
    _emptyObj->SetActive(_isSlotOpen && !_trait);
    _traitObj->SetActive(isSeen);
    _newObj->SetActive(isSeen && _trait->IsNew);
    _lockIcon->Owner().SetActive(isSeen && !_trait->IsNew);
    _closedTxt->Set(Localized("unlock_at_trait_lv_x", {slotId}));
    SetLockUI(isSeen && _trait->TraitLocked);
    if (!isSeen) return;
    if (_trait->IsNew) _card->SetSprite(newCard);
    _mask->SetSprite(LoadSpriteService::LoadSprite(EnumName(_trait->TraitSynergy), "masks"));
    _rarityIcon->SetSprite(LoadSpriteService::LoadTraitRarityIcon(_trait->TraitRarity));
    _descriptionTxt->Set(engine::Format(
        "{0} ({1:0.##}%)", {Traits().GetTraitEffectData(*_trait).GetDescription(), Traits().GetValuePercent(*_trait) * 100}));
}

void TraitRowUI::SetLockUI(bool isLocked) {
    _card->SetSprite(isLocked ? lockedCard : normalCard);
    _lockIcon->color = isLocked ? engine::Color() : openLock;
}

void TraitRowUI::OnClicked() {
    if (!_isSlotOpen) return UIService::ShowToastNotification(_closedTxt->Get());
    if (!_trait) return UIService::ShowToastNotification(Localized("change_to_unlock_trait"));
    if (_trait->IsNew || !_canLockTrait) return;
    if (!_trait->TraitLocked && !Traits().CanLockTrait()) return UIService::ShowToastNotification(Localized("at_least_one_trait_unlock"));
    Traits().ChangeLockTraitStatus(_slotId);
    _trait->TraitLocked = !_trait->TraitLocked;
    SetLockUI(_trait->TraitLocked);
}

void ItemViewIconUI::Started() {
    _imageIcon->SetSprite(LoadSpriteService::LoadTraitSynergyIcon(traitSynergy));
    btnShowSynergyDetail->onClick = [] { UIService::OpenModal(modal_trait_synergy); };
}

void ItemViewIconUI::SetData(int quantity) {
    _quantity->Set(std::to_string(quantity));
    _quantity->color = quantity > 0 ? activeColor : disableColor;
    _quantity->color.a = _imageIcon->color.a = quantity > 0 ? 1 : disableAlpha;
}

void SynergyBuffUIController::ShowSynergy() {
    const auto counts = Traits().GetActiveTraitSynergy();
    for (const auto& race : races) {
        const auto count = counts.find(engine::EnumValue<TraitSynergy>(race->traitSynergy).value_or(TraitSynergy::Dwarf));
        race->SetData(count == counts.end() ? 0 : count->second);
    }
}

// ---------------------------------------------------------------- the table

void SheetTraitUI::Created() {
    changeTraitBtn->onClick = [this] { OnClickedChangeTrait(); };
    updateTraitBtn->onClick = [this] { OnClickedUpdateTrait(); };
    showOriginalBtn->onClick = [this] { UpdateRows(!_isShowingNew); };
    infoBtn->onClick = [] { UIService::OpenModal(modal_trait_info); };
    cheatLevelBtn->onClick = [this] {
        Traits().CheatTraitLevel(std::min(Traits().CurrentTraitLevel() + 1, Traits().LevelMax())), ShowAllUI();
    };
    cheatProgressBtn->onClick = [] { Traits().CheatTraitProgress(50); };
    Sub(this, MessageId::money_change, [this](const Message& m) {
        if (m.As<MoneyType>() == TraitConstant::TRAIT_MONEY_TYPE || m.As<MoneyType>() == MoneyType::trait_orb) UpdateTraitCost();
    });
    Sub(this, MessageId::lock_unlock_trait, [this](const Message&) { UpdateTraitCost(); });
    Sub(this, MessageId::trait_update_progress, [this](const Message&) { UpdateProgress(IsActive()); });
    Sub(this, MessageId::select_snapshot_finish, [this](const Message&) { ShowAllUI(); });
}

Task<> SheetTraitUI::WillEnter(Args) {
    ShowAllUI();
    return {};
}

void SheetTraitUI::ShowAllUI() {
    synergyBuffs->ShowSynergy();
    UpdateTraitCost();
    UpdateProgress(false);
    UpdateRows(Traits().HasNewTraits());
    UpdateShowButton();
}

void SheetTraitUI::UpdateRows(bool isNew) {
    _isShowingNew = isNew;
    const auto traits = Traits().GetShowTraits(isNew);
    for (size_t i = 0; i < traitRows.size(); ++i) {
        const int slot = static_cast<int>(i) + 1;
        const auto trait = traits.find(slot);
        traitRows[i]->Initialize(slot, trait == traits.end() ? nullptr : &trait->second, !isNew);
    }
    showOriginalBtn->SetButtonName(Localized(isNew ? "original_stat" : "new_stat"));
}

void SheetTraitUI::UpdateTraitCost() {
    auto& money = PlayerService::Of<MoneyService>();
    const bool canChange = Traits().CanChangeTrait();
    const int orbs = Traits().TraitOrbRequire();
    changeTraitBtn->ShowMoneys(true, orbs > 0);
    changeTraitBtn->SetSecondMoneyAndCost(money.GetMoney(MoneyType::trait_orb), BigNumber(UnitType::normal, orbs), canChange);
    changeTraitBtn->SetMoneyAndCost(
        money.GetMoney(TraitConstant::TRAIT_MONEY_TYPE), BigNumber(UnitType::normal, Traits().TraitPointRequire()), canChange);
    changeTraitBtn->SetNoti(canChange);
}

void SheetTraitUI::UpdateProgress(bool showAnim) {
    const int now = Traits().CurrentTraitProgress(), needed = Traits().CurrentTraitRarityRate().traitPointRequire;
    const float share =
        Traits().IsTraitLvMax() ? 1 : std::clamp(static_cast<float>(now) / static_cast<float>(std::max(1, needed)), 0.f, 1.f);
    const auto fill = [this](float value) { FillBar(*progressFill, _shownProgress = value); };
    levelTxt->Set(Localized("trait_lv_x", {Traits().CurrentTraitLevel()}));
    progressTxt->Set(Traits().IsTraitLvMax() ? Localized("max")
                                             : engine::Format("<color={0}>{1}</color>/{2}",
                                                   {RarityService::GetColorHexCode(RarityEnum::uncommon), now, needed}));
    _progress.Stop();
    if (showAnim) _progress = engine::Animate(Owner(), _shownProgress, share, engine::Unscaled{0.3}, fill);
    else fill(share);
}

void SheetTraitUI::UpdateShowButton() {
    const bool isWaiting = Traits().HasNewTraits();
    updateTraitBtn->Owner().SetActive(isWaiting);
    showOriginalBtn->Owner().SetActive(isWaiting);
    hint->SetActive(!isWaiting);
}

void SheetTraitUI::OnClickedChangeTrait() {
    if (GetGame().UnscaledNow() - _rolledAt < rollPauseTime) return;
    if (!Traits().HasTraitTierSUnlocked() || !Traits().CanChangeTrait()) return ChangeTrait();
    UIService::OpenModalPopupWarning(
        [self = Ref<SheetTraitUI>(this)] {
            if (self) self->ChangeTrait();
        },
        Localized("have_trait_higher_rank_sure_to_reset"))
        .Forget();
}

void SheetTraitUI::ChangeTrait() {
    if (!Traits().TryRollNewTraits()) return UIService::ShowLogicCodePopup(static_cast<int>(LogicCode::NOT_ENOUGH_RESOURCES));
    _rolledAt = GetGame().UnscaledNow();
    UpdateRows(true);
    UpdateShowButton();
}

void SheetTraitUI::OnClickedUpdateTrait() {
    if (!Traits().WouldLoseValuableTrait()) return AcceptTraits();
    UIService::OpenModalPopupWarning(
        [self = Ref<SheetTraitUI>(this)] {
            if (self) self->AcceptTraits();
        },
        Localized("trait_sure_to_replace"))
        .Forget();
}

void SheetTraitUI::AcceptTraits() {
    if (!Traits().HasNewTraits()) return;
    Traits().UpdateTraits();
    Sound::PlayUISound(AudioClipName::mask_down);
    ShowAllUI();
}

// ---------------------------------------------------------------- chances and sets

void ItemViewTraitTypeRowUI::ShowData(const TraitRateItem& item) {
    rarityIcon->SetSprite(LoadSpriteService::LoadTraitRarityIcon(item.rarity));
    rarityTxt->Set(Localized("x_trait_rarity", {EnumName(item.rarity)}));
    rateTxt->Set(engine::Format("{0:0.00}%", {item.rate * 100}));
}

Task<> ModalTraitInfoUI::Initialize(Args) {
    nextBtn->onClick = [this] { ShowData(_currentLevel + 1); };
    previousBtn->onClick = [this] { ShowData(_currentLevel - 1); };
    ShowData(Traits().CurrentTraitLevel());
    return {};
}

void ModalTraitInfoUI::ShowData(int level) {
    _currentLevel = std::clamp(level, 1, std::max(1, Traits().LevelMax()));
    levelTxt->Set(Localized("lv_x", {_currentLevel}));
    previousBtn->Owner().SetActive(_currentLevel > 1);
    nextBtn->Owner().SetActive(_currentLevel < Traits().LevelMax());
    const auto rates = Traits().TraitConfig().GetRarityRate(_currentLevel).GetRates();
    if (rows.size() != rates.size()) return engine::LogError("Invalid trait row count");
    for (size_t i = 0; i < rates.size(); ++i) rows[i]->ShowData(rates[i]);
}

void ItemViewSetSynergyUI::ShowData(const TraitSynergyBuffCsv& row, int count) {
    std::string key = engine::Format("trait_{0}_name", {EnumName(row.traitSynergy)});
    std::ranges::transform(key, key.begin(), [](char c) { return static_cast<char>(std::tolower(static_cast<unsigned char>(c))); });
    nameTxt->Set(Localized(key));
    const int active = row.IndexOfActiveSet(count);
    holder->SetSprite(holderSprites[active < 0 ? 1 : 0]);
    synergyIcon->SetSprite(LoadSpriteService::LoadTraitSynergyIcon(row.traitSynergy));
    levelTxt->Set(Localized("lv_x", {active < 0 ? 0 : row.buffRequired[static_cast<size_t>(active)].setRequired}));
    for (size_t i = 0; i < descriptions.size(); ++i) {
        descriptions[i]->Owner().SetActive(i < row.buffRequired.size());
        if (i >= row.buffRequired.size()) continue;
        std::string effects;
        for (const EffectData& effect : row.buffRequired[i].GetEffectData())
            effects += (effects.empty() ? "" : ", ") + effect.GetDescription();
        descriptions[i]->Set(engine::Format("({0}) {1}", {row.buffRequired[i].setRequired, effects}));
        descriptions[i]->color = static_cast<int>(i) == active ? highlightColor : normalColor;
    }
}

Task<> ModalTraitSynergyUI::Initialize(Args) {
    const auto& rows = Traits().TraitConfig().synergyBuffs;
    const auto counts = Traits().GetActiveTraitSynergy();
    for (size_t i = 0; i < sets.size(); ++i) {
        sets[i]->Owner().SetActive(i < rows.size());
        if (i >= rows.size()) continue;
        const auto count = counts.find(rows[i].traitSynergy);
        sets[i]->ShowData(rows[i], count == counts.end() ? 0 : count->second);
    }
    return {};
}
