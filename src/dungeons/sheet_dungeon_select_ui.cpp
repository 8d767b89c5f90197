#include "dungeons/sheet_dungeon_select_ui.h"

#include "battle/gameplay_mode_controller.h"
#include "dungeons/dungeon_modals.h"
#include "engine/templates.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "foundation/ui/helpers.h"
#include "social/quests/quest_service.h"
#include "uikit/ads_service.h"
#include "uikit/feature_gate.h"

extern const ModalType modal_not_enough_dungeon_key, modal_dungeon_clear_reward;

static DungeonService& Service() { return PlayerService::Of<DungeonService>(); }

// ---------------------------------------------------------------- a dungeon's card

void DungeonSelectElement::Created() {
    enterBtn->onClick = [this] { OnClickEnter(); };
    enterByAdBtn->onClick = [this] { OnClickEnterByAd(); };
    keyBtn->onClick = enterEndKeyBtn->onClick = [this] { OnClickedEnterNotEnoughKey(); };
    rewardBtn->onClick = [this] { OnClickReward(); };
    Sub(this, MessageId::money_change, [this](const Message& m) {
        if (m.As<MoneyType>() == DungeonService::GetDungeonKey(_mode)) LoadChangeDetail();
    });
    Sub(this, MessageId::dungeon_clear, [this](const Message& m) {
        if (m.As<::GameplayMode>() == _mode) LoadChangeDetail();
    });
}

void DungeonSelectElement::InitData(::GameplayMode gameplayMode) {
    _mode = gameplayMode;
    const DungeonFacts& facts = DungeonFactsOf(_mode);
    titleTxt->Set(LocalizeService::GetLocalizedString(std::string(EnumName(_mode))));
    holderMoneyIcon->SetActive(facts.pays != MoneyType::none);
    rewardBtn->Owner().SetActive(facts.pays != MoneyType::none);  // without its icon the button would be unseen but take taps
    if (facts.pays != MoneyType::none) moneyIcon->SetSprite(LoadSpriteService::LoadCurrencyIcon(facts.pays));
    holderKeyIcon->SetActive(facts.key != MoneyType::none);
    uiUnlockFeature->onUnlock = [this] { LoadLockUI(); };
    uiUnlockFeature->ChangeFeatureType(facts.feature);
    ReloadData();
}

void DungeonSelectElement::ReloadData() {
    LoadChangeDetail();
    LoadLockUI();
}

// Whether the dungeon is the tower and has an unfinished climb. Going on with it costs no key, as it has taken one already.
static bool HasUnfinishedClimb(GameplayMode mode) { return mode == GameplayMode::ring_dungeon && Service().IsInRingDungeonNotFinish(); }

void DungeonSelectElement::LoadChangeDetail() {
    const int keys = Service().CountKeys(_mode), ads = Service().GetNumberWatchAdRemain(_mode);
    const bool canEnter = keys > 0 || HasUnfinishedClimb(_mode);
    enterBtn->Owner().SetActive(canEnter);
    enterByAdBtn->Owner().SetActive(!canEnter && ads > 0);
    enterEndKeyBtn->Owner().SetActive(!canEnter && ads <= 0);
    const MoneyType key = DungeonFactsOf(_mode).key;
    if (keys <= 0 && ads > 0) keyIcon->SetSprite("ui/ad");  // the text beside it counts ads then
    else if (key != MoneyType::none) keyIcon->SetSprite(LoadSpriteService::LoadCurrencyIcon(key));
    keyRemainTxt->Set(keys > 0 ? fmt::format("{}/{}", keys, DungeonService::GetDungeonRegenMaxKey(_mode))
                               : fmt::format("{}/{}", ads, DungeonService::GetDungeonRegenWatchAdMaxNumber(_mode)));
}

void DungeonSelectElement::LoadLockUI() {
    const bool isLocked = !FeatureGate::IsOpen(DungeonFactsOf(_mode).feature);
    background->SetSprite(LoadSpriteService::LoadDungeonBackground(isLocked ? ::GameplayMode::coming_soon : _mode));
    curtain->SetActive(isLocked);
    ways->SetActive(!isLocked);
    backdrop->Owner().SetActive(!isLocked);
    figure->Owner().SetActive(!isLocked);
    if (!isLocked) ShowDungeon(_mode, *backdrop, *figure);
}

void DungeonSelectElement::OnClickEnter() {
    if (HasUnfinishedClimb(_mode)) {
        Singleton::Of<GameplayModeController>().OpenGameplayMode(_mode);
        return;
    }
    const ModalType levels = DungeonFactsOf(_mode).levelSelectModal;
    if (FeatureGate::CheckView(EnumName(levels))) UIService::OpenModal(levels, {_mode});
}

void DungeonSelectElement::OnClickEnterByAd() {
    const auto watched = [self = Ref<DungeonSelectElement>(this), mode = _mode](bool isWatched) {
        if (!isWatched) return;
        Service().OnDungeonWatchAdSuccess(mode);
        if (self) self->OnClickEnter();
    };
    PlayerService::Of<AdsService>().ShowAd(watched, AdPlacementType::dungeon_get_key, {});
}

void DungeonSelectElement::OnClickedEnterNotEnoughKey() {
    UIService::OpenModal(modal_not_enough_dungeon_key, {static_cast<int>(DungeonService::GetDungeonKey(_mode))});
}

void DungeonSelectElement::OnClickReward() {
    const std::vector<ResourceItem> rewards = Service().GetDungeonClearReward(_mode, Service().GetSelectedDungeonLevel(_mode));
    if (!rewards.empty()) UIService::OpenModal(modal_dungeon_clear_reward, {rewards.front().ResourceId, rewards.front().ResourceBigNumber});
}

// ---------------------------------------------------------------- the page

void SheetDungeonSelectUI::Created() {
    Sub(this, MessageId::new_day, [this](const Message&) { ReloadData(); });
    Sub(this, MessageId::on_reload_sheet_dungeon, [this](const Message&) { ReloadData(); });
}

// Starts the countdown again after a fight: it stops when the sheet is hidden.
void SheetDungeonSelectUI::Enabled() {
    if (!_allDungeonElements.empty()) ReloadData();
}

Task<> SheetDungeonSelectUI::WillEnter(Args args) {
    if (_allDungeonElements.empty()) {
        element->Owner().SetActive(false);
        for (const DungeonFacts& dungeon : DungeonConstant::DUNGEONS) {
            if (!FeatureGate::HasView(EnumName(dungeon.levelSelectModal))) continue;  // a dungeon whose page is not in the game yet
            Object* made = GetGame().GetTemplates().Copy(element->Owner(), element->Owner().Parent());
            made->SetName(std::string(EnumName(dungeon.mode)));
            _allDungeonElements.push_back(made->Get<DungeonSelectElement>());
            _allDungeonElements.back()->InitData(dungeon.mode);
        }
    }
    Service().CheckNewDay();
    ReloadData();
    if (const int* dungeon = args.Get<int>(0)) ShowTutorialHand(static_cast<GameplayMode>(*dungeon), true).Forget();
    else if (PlayerService::Of<QuestService>().IsAskingFor(QuestType::try_any_mode, QuestTarget::dungeon_ring))
        ShowTutorialHand(GameplayMode::ring_dungeon, true).Forget();
    return {};
}

void SheetDungeonSelectUI::ReloadData() {
    for (const auto& card : _allDungeonElements) card->ReloadData();
    _timeRemainUI->SetData(Service().GetRemainTimeToRefreshTime());
}

Task<> SheetDungeonSelectUI::ShowTutorialHand(GameplayMode gameplayMode, bool autoHide) {
    co_await engine::Frames(3, *this);
    for (const auto& card : _allDungeonElements) {
        if (card->GameplayMode() != gameplayMode) continue;
        ScrollRectService::BringIntoView(*scrollRect, card->Owner(), 0);
        co_await engine::Frames(2, *this);
        handTutorial->PointAt(card->EnterBtnTransform(), TutorialHandDirection::left_up);
        break;
    }
    if (!autoHide) co_return;
    co_await engine::Delay(engine::Unscaled{3}, *this);
    HideTutorialHand();
}
