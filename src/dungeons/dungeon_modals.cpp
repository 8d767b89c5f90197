#include "dungeons/dungeon_modals.h"

#include "economy/money_service.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "heroes/hero_service.h"
#include "shop/membership/membership_service.h"
#include "uikit/ads_service.h"
#include "uikit/feature_gate.h"

extern const ModalType modal_membership;

static DungeonService& Service() { return PlayerService::Of<DungeonService>(); }

// ---------------------------------------------------------------- shared by the pages of all dungeons

void ShowDungeon(GameplayMode mode, engine::Backdrop& place, engine::PuppetView& boss) {
    place.Show(fmt::format("bg_{}", EnumName(mode)));
    if (mode == GameplayMode::ring_dungeon)
        boss.SetPuppet(fmt::format("character_spine_{}", PlayerService::Of<HeroService>().GetHeroUsing()));  // the tower has no boss
    else boss.SetPuppet(fmt::format("character_spine_e_{}", EnumName(mode)));
}

void ModalDungeonEntrance::Created() {
    battleBtn->onClick = [this] { Fight(); };
    sweepBtn->onClick = [this] { OnClickSweep(); };
    processObj->SetActive(false);
}

void ModalDungeonEntrance::SetMode(GameplayMode mode) {
    SelectingMode = mode;
    titleTxt->Set(Localized(EnumName(mode)));
    ShowDungeon(mode, *backdrop, *figure);
    sweepBtn->Owner().SetActive(FeatureGate::IsOpen(FeatureType::membership));
}

void ModalDungeonEntrance::Fight() {
    const ResultCode result = Service().EnterDungeon(SelectingMode);
    if (!result.IsSuccess()) UIService::ShowLogicCodePopup(result.LogicCode);
}

void ModalDungeonEntrance::OnClickSweep() {
    if (!PlayerService::Of<MembershipService>().IsInActiveTime()) return UIService::OpenModal(modal_membership);
    if (!CanSweep()) return UIService::ShowLogicCodePopup(static_cast<int>(LogicCode::MEMBERSHIP_SWEEP_DUNGEON_IS_NOT_CLEARED_YET));
    Sweep();
}

void ModalDungeonEntrance::Sweep() {
    const MoneyType key = DungeonService::GetDungeonKey(SelectingMode);
    const int ads = PlayerService::Of<AdsService>().CanActiveRemoveAd() ? Service().GetNumberWatchAdRemain(SelectingMode) : 0;
    if (Service().CountKeys(SelectingMode) + ads <= 0) return UIService::ShowToastNotification(Localized("dungeon_no_keys"));
    UIService::OpenModalSweepConfirm(
        [self = Ref<ModalDungeonEntrance>(this)](int quantity) {
            if (self) self->OnSweep(quantity).Forget();
        },
        {key, PlayerService::Of<MoneyService>().GetMoney(key)}, ads, Localized("sweep"), Localized(SweepDescription()), Localized("sweep"))
        .Forget();
}

Task<> ModalDungeonEntrance::OnSweep(int quantity) {
    const Ref<ModalDungeonEntrance> self = this;
    processObj->SetActive(true);
    const std::vector<ResourceItem> rewards = co_await Service().OnDungeonSweep(SelectingMode, quantity);
    if (self) self->processObj->SetActive(false);
    UIService::ShowRewards(rewards);
}

Task<> ModalDungeonEntrance::ShowTutorialHand() {
    co_await engine::Frames(3, *this);
    handTutorial->PointAt(battleBtn->Owner(), TutorialHandDirection::left_up);
}

// ---------------------------------------------------------------- gems, gold, relics

void ModalDungeonLevelSelect::Created() {
    ModalDungeonEntrance::Created();
    previousBtn->onClick = [this] { Select(std::max(1, _currentSelectingLevel - 1)); };
    nextBtn->onClick = [this] { Select(std::min(_currentSelectingLevel + 1, _maxLevel)); };
}

Task<> ModalDungeonLevelSelect::Initialize(Args args) {
    SetMode(args.Or(0, GameplayMode::gem_dungeon));
    _maxLevel = Service().GetCurrentDungeonLevel(SelectingMode);
    _currentSelectingLevel = Service().GetSelectedDungeonLevel(SelectingMode);
    ShowData();
    if (_maxLevel == 1) ShowTutorialHand().Forget();  // the player has not won this dungeon yet
    else if (Service().TakeLowerLevelAdvice(SelectingMode)) handTutorial->PointAt(previousBtn->Owner(), TutorialHandDirection::left_up);
    return {};
}

void ModalDungeonLevelSelect::Select(int level) {
    HideTutorialHand();
    _currentSelectingLevel = level;
    Service().SetSelectedDungeonLevel(SelectingMode, level);
    ShowData();
}

void ModalDungeonLevelSelect::ShowData() {
    levelSelectingTxt->Set(std::to_string(_currentSelectingLevel));
    moduleShowRewards->InitData(Service().GetDungeonClearReward(SelectingMode, _currentSelectingLevel), true, false);
    knockdownStage->SetActive(_currentSelectingLevel < _maxLevel);
    const auto lead = [](BaseButtonUI& arrow, bool isSomewhere) {
        arrow.SetInteractable(isSomewhere);
        arrow.Owner().greyed = !isSomewhere;  // SetInteractable only changes the button's card, not the arrow on it
    };
    lead(*previousBtn, _currentSelectingLevel > 1);
    lead(*nextBtn, _currentSelectingLevel < _maxLevel);
}

// ---------------------------------------------------------------- the strongman

void ModalDungeonTraitLevelSelect::Created() {
    ModalDungeonEntrance::Created();
    Sub(this, TutorialMessageId::trait_dungeon_click_battle,
        [this](const Message&) { handTutorial->PointAt(battleBtn->Owner(), TutorialHandDirection::left_up); });
}

Task<> ModalDungeonTraitLevelSelect::Initialize(Args) {
    SetMode(GameplayMode::trait_dungeon);
    const int level = Service().GetCurrentDungeonLevel(SelectingMode);
    levelSelectingTxt->Set(std::to_string(level));
    moduleShowRewards->InitData(Service().GetDungeonClearReward(SelectingMode, level), true, false);
    if (level == 1) ShowTutorialHand().Forget();  // the player has not been past level 1 yet
    return {};
}

bool ModalDungeonTraitLevelSelect::CanSweep() { return Service().IsPlayedTraitDungeon(); }

// ---------------------------------------------------------------- no key left

void ModalNotEnoughDungeonKey::Created() {
    Sub(this, MessageId::shop_limited_purchase_success, [this](const Message&) { Pub(this, MessageId::on_reload_sheet_dungeon); });
}

Task<> ModalNotEnoughDungeonKey::Initialize(Args args) {
    icon->SetSprite(LoadSpriteService::LoadCurrencyIcon(static_cast<MoneyType>(args.Or(0, static_cast<int>(MoneyType::dungeon_gem_key)))));
    return {};
}

// ---------------------------------------------------------------- the reward in large

Task<> ModalDungeonClearReward::Initialize(Args args) {
    _iconCurrency->SetSprite(LoadSpriteService::LoadCurrencyIcon(static_cast<MoneyType>(args.Or(0, 0))));
    _rewardQuantityTxt->Set(args.Or(1, BigNumber()).GetValueTextInNormal());
    return {};
}
