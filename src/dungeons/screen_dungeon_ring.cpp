#include "dungeons/screen_dungeon_ring.h"

#include "battle/gameplay_mode_controller.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "heroes/hero_service.h"
#include "uikit/ads_service.h"

extern const ModalType modal_dungeon_ring_creating_detail;

static DungeonService& Service() { return PlayerService::Of<DungeonService>(); }

static void ShowRarity(Text& text, RarityEnum rarity) {
    text.Set(Localized(EnumName(rarity)));
    text.color = RarityService::GetColor(rarity);
}

// ---------------------------------------------------------------- widgets

void DungeonRingProcessUI::UpdateStage(int stage, bool isClear) {
    _currentStageImage->Owner().SetActive(stage > 0);
    _currentStageImage->SetSprite(isClear ? onTheWaySprite : endedSprite);
    _fillImage->amount = 0;
    if (stage <= 0) return;
    const float width = Owner().Size().x;
    const float x = (width - 2 * padding) / (MAX_STAGE - 1) * static_cast<float>(stage - 1) + padding;
    _currentStageImage->Owner().JumpTo({x - width / 2, _currentStageImage->Owner().Position().y});
    _fillImage->amount = x / width;
}

void DungeonRingCardElement::InitData(
    const RingDungeonCardData& cardData, std::function<void(const RingDungeonCardData&, DungeonRingCardElement&)> onSelect) {
    const DungeonRingDifficultMode difficulty = DungeonService::RingConfig().GetRingDifficultMode(cardData.CardEffectRarity);
    const bool isForRing = cardData.CardType == RingDungeonEnhanceType::enhance_reward;
    _battleNameTxt->Set(Localized(fmt::format("ring_dungeon_mode_name_{}_{}", EnumName(difficulty), cardData.CardModeId)));
    _gameModeImage->SetSprite(LoadSpriteService::LoadRingDungeonModeImage(difficulty, cardData.CardModeId));
    _cardEffectTxt->Set(cardData.CardEffect.ToEffectData().GetDescription());
    _cardEffectTarget->Set(Localized(isForRing ? "ring_effects" : "dungeon_effects"));
    _cardEffectTarget->color = isForRing ? _enhanceHeroColor : _enhanceRingColor;
    _cardRarity->Set(std::string(EnumName(cardData.CardEffectRarity)));
    const float foes = DungeonService::RingConfig().RarityOf(cardData.CardEffectRarity).proportionValue;
    foesTxt->Set(LocalizeService::GetLocalizedString("ring_dungeon_foes", {foes}));
    _selectBtn->onClick = [this, cardData, onSelect = std::move(onSelect)] { onSelect(cardData, *this); };
    SetSelecting(false);
}

void RingEffectLines::Show(const std::vector<EffectDataSave>& won) {
    const std::vector<EffectDataSave> effects = EffectHelper::CombineEffects(won);
    line->Owner().SetActive(false);
    for (const auto& shown : _lines) shown->Owner().SetActive(false);
    for (size_t i = 0; i < effects.size(); ++i) {
        if (i == _lines.size()) _lines.push_back(GetGame().GetTemplates().Copy(line->Owner(), line->Owner().Parent())->Get<Text>());
        _lines[i]->Owner().SetActive(true);
        _lines[i]->Set(effects[i].ToEffectData().GetDescription());
    }
    if (emptyObj) emptyObj->SetActive(effects.empty());
}

// ---------------------------------------------------------------- the screen

void ScreenDungeonRing::Created() {
    enterBattleBtn->onClick = [this] { OnClickEnterBattle([this] { Service().IsSweepRingDungeon() ? OnWinBattle() : PlayGame(); }); };
    ringDetailBtn->onClick = [] { UIService::OpenModal(modal_dungeon_ring_creating_detail); };
    refreshCardBtn->onClick = [this] {
        PlayerService::Of<AdsService>().ShowAd(
            [self = Ref<ScreenDungeonRing>(this)](bool isWatched) {
                if (isWatched && self) self->RefreshCard();
            },
            AdPlacementType::ring_dungeon_refresh_card, {});
    };
    quitDungeonBtn->onClick = runAwayBtn->onClick = [this] { AskToQuit(); };
    cheatRefreshCardNotWatchAdBtn->onClick = [this] { RefreshCard(); };
    cheatWinBattle->onClick = [this] { OnClickEnterBattle([this] { OnWinBattle(); }); };
    cheatLoseBattle->onClick = [this] { OnClickEnterBattle([this] { OnLoseBattle(RingBattleResult::lose); }); };
    claimBtn->onClick = [] { Singleton::Of<GameplayModeController>().OpenGameplayMode(GameplayMode::campaign); };
    Sub(this, MessageId::dungeon_ring_win, [this](const Message&) { inGameTimeCount->Stop(); });
    ringCardSample->Owner().SetActive(false);
}

Task<> ScreenDungeonRing::Initialize(Args) {
    _managerModeDungeonRing = dynamic_cast<ManagerModeDungeonRing*>(ManagerModeBase::instance.Get());
    if (Service().IsDungeonRingIsFighting()) PlayGame();
    else ShowDoors();
    return {};
}

void ScreenDungeonRing::Show(Panel panel, int floor) {
    interactUI->SetActive(panel == Panel::Doors);
    gameplayUI->SetActive(panel == Panel::Fight);
    resultUI->SetActive(panel == Panel::Result);
    processUI->Owner().SetActive(panel != Panel::Result);
    processUI->UpdateStage(floor);
    levelTxt->Set(LocalizeService::GetLocalizedString("floor_x", {floor}));
}

void ScreenDungeonRing::ShowDoors() {
    const int floor = Service().GetRingDungeonCurrentFloor();
    Show(Panel::Doors, floor);
    ringSoFar->SetScale(engine::Lerp(0.6f, 1.1f, static_cast<float>(floor) / DungeonRingProcessUI::MAX_STAGE));
    _selectingCardData.reset();
    enterBattleBtn->Owner().SetActive(false);
    refreshCardBtn->Owner().SetActive(Service().IsRingDungeonCanWatchAdRefreshCard());
    const auto select = [this](const RingDungeonCardData& card, DungeonRingCardElement& tapped) {
        _selectingCardData = card;
        enterBattleBtn->Owner().SetActive(true);
        for (const auto& element : _ringCards) element->SetSelecting(element.Get() == &tapped);
    };
    const auto cards = Service().GetRingDungeonCardOptions();
    for (size_t i = 0; i < cards.size(); ++i) {
        if (i == _ringCards.size())
            _ringCards.push_back(
                GetGame().GetTemplates().Copy(ringCardSample->Owner(), ringCardSample->Owner().Parent())->Get<DungeonRingCardElement>());
        _ringCards[i]->InitData(cards[i], select);
    }
    if (const PlayerRing* ring = Service().GetRingCreating()) {
        ShowRarity(*ringRarityTxt, ring->Rarity);
        ringLevelBonusTxt->Set(LocalizeService::GetLocalizedString("ring_level_bonus", {Service().GetRingLevelBonus(*ring)}));
    }
}

void ScreenDungeonRing::PlayGame() {
    if (!_managerModeDungeonRing) return;
    Show(Panel::Fight, Service().GetRingDungeonCurrentFloor());
    if (const RingDungeonCardData* card = Service().GetRingDungeonCardSelecting())
        chosenCard->InitData(*card, [](const RingDungeonCardData&, DungeonRingCardElement&) {});
    inGameTimeCount->InitData(
        Service().GetDungeonTime(GameplayMode::ring_dungeon), [] { Pub(nullptr, MessageId::dungeon_ring_run_out_of_time, true); });
    _managerModeDungeonRing->InitData(*this);
}

void ScreenDungeonRing::RefreshCard() {
    if (Service().OnRingDungeonRefreshCard().IsSuccess()) ShowDoors();
}

void ScreenDungeonRing::OnClickEnterBattle(std::function<void()> then) {
    if (!_selectingCardData) return UIService::ShowLogicCodePopup(static_cast<int>(LogicCode::DUNGEON_RING_CARD_NOT_SELECTED_YET));
    if (Service().OnSelectRingDungeonCard(*_selectingCardData).IsSuccess()) then();
}

void ScreenDungeonRing::AskToQuit() {
    if (!Service().IsInRingDungeonNotFinish()) return Singleton::Of<GameplayModeController>().OpenGameplayMode(GameplayMode::campaign);
    UIService::OpenModalPopupWarning(
        [self = Ref<ScreenDungeonRing>(this)] {
            if (self) self->OnLoseBattle(RingBattleResult::give_up);
        },
        Localized("ring_dungeon_quit"))
        .Forget();
}

void ScreenDungeonRing::OnWinBattle() {
    const auto end = Service().OnWinRingDungeonFloor();
    if (end.IsSuccess()) ShowDoors();
    else if (end.LogicCode == static_cast<int>(LogicCode::RING_DUNGEON_FINISH)) OpenBattleResult(RingBattleResult::clear, end);
}

void ScreenDungeonRing::OnLoseBattle(RingBattleResult battleResult) {
    const auto end = Service().OnGetOutOfRingDungeon();
    if (end.LogicCode == static_cast<int>(LogicCode::RING_DUNGEON_FINISH)) OpenBattleResult(battleResult, end);
}

void ScreenDungeonRing::OpenBattleResult(RingBattleResult battleResult, const RingDungeonEndBattleLogicCode& end) {
    if (_managerModeDungeonRing) _managerModeDungeonRing->StopBattle();
    inGameTimeCount->Stop();
    Show(Panel::Result, end.floor);
    resultProcess->UpdateStage(end.floor, battleResult == RingBattleResult::clear);
    clearObj->SetActive(battleResult == RingBattleResult::clear);
    loseObj->SetActive(battleResult != RingBattleResult::clear);
    resultTitleTxt->Set(Localized(fmt::format("ring_dungeon_{}", EnumName(battleResult))));
    resultTitleTxt->color = battleResult == RingBattleResult::clear  ? clearColor
                            : battleResult == RingBattleResult::lose ? loseColor
                                                                     : giveUpColor;
    ShowRarity(*resultRarityTxt, end.ringReward.Rarity);
    ringIcon->SetSprite(LoadSpriteService::LoadRingIcon(end.ringReward.RingSkillId));
    ringLines->Show(end.ringReward.RingEffects);
}

// ---------------------------------------------------------------- details of the unfinished ring

Task<> ModalDungeonRingCreating::Initialize(Args) {
    const PlayerRing* ring = Service().GetRingCreating();
    if (!ring) {
        UIService::CloseModal(Owner(), false);
        return {};
    }
    ShowRarity(*ringRarityTxt, ring->Rarity);
    ringLevelBonusTxt->Set(LocalizeService::GetLocalizedString("ring_level_bonus", {Service().GetRingLevelBonus(*ring)}));
    figure->SetPuppet(fmt::format("character_spine_{}", PlayerService::Of<HeroService>().GetHeroUsing()));
    ringLines->Show(ring->RingEffects);
    heroLines->Show(Service().GetDungeonRingTempBuff());
    return {};
}
