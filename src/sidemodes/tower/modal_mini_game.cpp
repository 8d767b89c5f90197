#include "sidemodes/tower/modal_mini_game.h"

#include "economy/chest_type.h"
#include "economy/money_service.h"
#include "engine/scoped_flag.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "foundation/sound/audio_utility.h"
#include "shop/membership/membership_service.h"
#include "uikit/progress.h"
#include "uikit/turns.h"

extern const ModalType modal_mini_game_instruction_2, modal_mini_game_instruction, modal_not_enough_torch, modal_mini_game_clear_floor,
    modal_membership, modal_mini_game_auto_rewards;

using engine::Unscaled, engine::Vec2, Sound::AudioClipName;

static MiniGameService& Tower() { return PlayerService::Of<MiniGameService>(); }

// ---------------------------------------------------------------- tools

void ToggleButtonUI::OnDragBegin(const engine::PointerEvent&) {
    _dragging = true;
    Set(true);
    Owner().blocksInput = false;  // touches go through the dragged toggle to what lies below
    _drawOrderBeforeDrag = std::exchange(Owner().order, _minSortOder);
    Pub(this, MessageId::mini_game_on_show_highlight, true);
}

void ToggleButtonUI::OnDrag(const engine::PointerEvent& e) { Owner().SetWorldPosition(e.position); }
void ToggleButtonUI::OnDragEnd(const engine::PointerEvent&) { OnCancelled(); }

void ToggleButtonUI::OnCancelled() {
    if (!std::exchange(_dragging, false)) return;
    Owner().JumpTo({0, 0});
    Owner().blocksInput = true;
    Owner().order = _drawOrderBeforeDrag;
    Pub(this, MessageId::mini_game_on_show_highlight, false);
}

void TowerTool::OnDrag(const engine::PointerEvent& e) {
    ToggleButtonUI::OnDrag(e);
    onCarry(e.position);
}

void TowerTool::OnDragEnd(const engine::PointerEvent& e) {
    ToggleButtonUI::OnDragEnd(e);
    onDrop(e.position);
}

// ---------------------------------------------------------------- the chest

void OpenChestUI::Created() {
    button->onClick = [this] { TurnKey().Forget(); };
}

void OpenChestUI::InitData(const std::deque<bool>& results, RarityEnum startGrade, Action onClickClaimReward) {
    _results = results;
    _grade = startGrade;
    _currentChestCellIndex = 0;
    _onClickClaimReward = std::move(onClickClaimReward);
    for (const auto& mark : chestCellResultImg) mark->SetSprite("tower/key_mark_none");
    textDetail->Set(Localized("tap_to_upgrade"));
    button->SetInteractable(true);
    Owner().SetActive(true);
    ShowGrade();
}

// The colour of the glow behind a chest of this grade.
static engine::Color ColorOf(RarityEnum grade) {
    static constexpr uint32_t colors[] = {0xb2806b, 0x86b06a, 0x708dd0, 0xae70ce, 0xcfcc70, 0xee6c6c, 0x6cf0ee};
    const auto place = static_cast<size_t>(grade);
    return place < std::size(colors) ? engine::Color::FromHex(colors[place]) : engine::Color();
}

void OpenChestUI::ShowGrade() {
    const auto kind = _grade >= RarityEnum::legendary ? MiniGameChestType::golden
                      : _grade >= RarityEnum::rare    ? MiniGameChestType::silver
                                                      : MiniGameChestType::wooden;
    chestIcon->SetSprite(LoadSpriteService::LoadTowerChestIcon(kind));
    glowImg->SetSprite(fmt::format("tower/chest_{}", EnumName(_grade)));
    textRarity->Set(Localized(EnumName(_grade)));
    textRarity->color = ColorOf(_grade);
}

Task<> OpenChestUI::TurnKey() {
    constexpr Unscaled kTurns{0.4}, kRests{0.3};
    button->SetInteractable(false);
    Sound::PlayUISound(AudioClipName::key_turn);
    engine::Shake(chestIcon->Owner(), {14, 4}, Unscaled{kTurns.seconds + kRests.seconds});
    co_await engine::Delay(kTurns, *this);
    if (_currentChestCellIndex < _results.size()) {
        const bool isBetter = _results[_currentChestCellIndex];
        if (_currentChestCellIndex < chestCellResultImg.size()) {
            Image& mark = *chestCellResultImg[_currentChestCellIndex];
            mark.SetSprite(isBetter ? "tower/key_mark_success" : "tower/key_mark_fail");
            engine::Punch(mark.Owner(), {0.3f, 0.3f}, kRests);
        }
        ++_currentChestCellIndex;
        if (isBetter) {
            _grade = static_cast<RarityEnum>(static_cast<int>(_grade) + 1);
            Sound::PlayUISound(AudioClipName::grade_up);
            ShowGrade();
            engine::Punch(glowImg->Owner(), {0.25f, 0.25f}, kRests);
        }
        co_await engine::Delay(kRests, *this);
        if (_currentChestCellIndex == _results.size()) textDetail->Set(Localized("tap_to_open"));
        button->SetInteractable(true);
        co_return;
    }
    const Action claim = _onClickClaimReward;
    Owner().SetActive(false);
    claim();
}

// ---------------------------------------------------------------- prizes for floors

void MiniGameProgressRewardMileStone::Created() {
    claimButton->onClick = [this] { OnClickClaim(); };
}

void MiniGameProgressRewardMileStone::InitData(const ProgressReward& milestone) {
    _milestone = milestone;
    const bool canClaim = Tower().CanClaimProgressReward(milestone.Floor);
    reward->InitData(milestone.Reward, !canClaim);
    floorText->Set(std::to_string(milestone.Floor));
    isClaimObj->SetActive(Tower().IsClaimedProgressReward(milestone.Floor));
    canClaimObj->SetActive(canClaim);
    bgImage->SetSprite(canClaim ? "tower/prize_ground_reached" : "tower/prize_ground");
}

void MiniGameProgressRewardMileStone::OnClickClaim() {
    if (!Tower().CanClaimProgressReward(_milestone.Floor)) return reward->OnClickedPreviewBtn();
    const auto rewards = Tower().ClaimProgressRewards(_milestone.Floor);
    InitData(_milestone);
    UIService::ShowRewards(rewards);
}

// How full the bar is at this floor. The first prize stands at a quarter of it, the second at three quarters.
static float BarShareAt(int floor, const std::pair<ProgressReward, ProgressReward>& around) {
    const auto first = static_cast<float>(around.first.Floor), next = static_cast<float>(around.second.Floor),
               now = static_cast<float>(floor);
    return now > first ? 0.25f + 0.5f * (now - first) / (next - first) : now / (4 * first);
}

void MiniGameProgressRewardController::ShowData() {
    _shownPrizes = Tower().GetMileStone();
    mileStones[0]->InitData(_shownPrizes.first);
    mileStones[1]->InitData(_shownPrizes.second);
    row->JumpTo({0, 0});
}

void MiniGameProgressRewardController::MoveSlider(float share, Unscaled time) {
    _sliderTween.Stop();
    _sliderTween = engine::Animate(Owner(), std::exchange(_barShare, share), share, time, [this](float now) { FillBar(*slider, now); });
}

void MiniGameProgressRewardController::UpdateProgress(bool isAutoMode) {
    constexpr Unscaled kClimb{0.25}, kMove{1.5};
    const auto around = Tower().GetMileStone();
    _rowTween.Stop();
    if (isAutoMode || _shownPrizes.first.Floor == 0 || around.first.Floor == _shownPrizes.first.Floor) {
        ShowData();
        return MoveSlider(BarShareAt(Tower().GetFloor(), _shownPrizes), isAutoMode ? Unscaled{0} : kClimb);
    }
    mileStones[1]->InitData(around.first);
    mileStones[2]->InitData(around.second);
    MoveSlider(BarShareAt(Tower().GetFloor(), around), kMove);
    row->JumpTo({0, 0});
    _rowTween = engine::MoveTo(*row, {-step, 0}, kMove, {.ease = engine::EaseType::CubicEaseInOut});
    _rowTween.Then([this] { ShowData(); });
}

// ---------------------------------------------------------------- the page

Task<> ModalMiniGame::Initialize(Args) {
    Tower().CheckNewDay();
    Tower().CheckRegenKey();
    GameplayMinigameUI& board = *_gameplayMinigame;
    board.tool = [this] { return ChosenTool() ? ChosenTool()->tool : MoneyType::none; };
    board.onTap = [this](Array2DIndex index) { OnTap(index); };
    for (const auto& tool : tools) {
        tool->onCarry = [&board, held = tool->tool](Vec2 finger) { board.HoldTool(held, finger); };
        tool->onDrop = [this, &board, held = tool->tool](Vec2 finger) {
            if (const auto index = board.IndexAt(finger)) UseTool(held, *index);
        };
    }
    _autoBtn->onClick = [this] { OnClickedAutoBtn(); };
    closeAutoMode->onClick = [] { Tower().StopAutoMode(); };
    closeMiniGame->onClick = [this] { UIService::CloseModal(Owner()); };
    help->onClick = [] { UIService::OpenModal(modal_mini_game_instruction_2); };
    cheatTorches->onClick = [] { PlayerService::Of<MoneyService>().AddMoney(MoneyType::mini_game_torch, 30); };
    cheatFloor->onClick = [this] {
        Tower().SetLevelMiniGame(Tower().GetFloor() + 10);
        ShowAll();
    };
    Sub(this, MessageId::money_change, [this](const Message& m) {
        if (std::ranges::find(MiniGameService::TOOLS, m.As<MoneyType>()) != std::end(MiniGameService::TOOLS)) LoadTools();
    });
    Sub(this, MessageId::effect_passive_changed, [this](const Message&) {
        LoadTools();
        if (!_isBusy) _gameplayMinigame->ShowFloor();
    });
    Sub(this, MessageId::new_day, [](const Message&) { Tower().CheckNewDay(); });
    Sub(this, MessageId::select_snapshot_finish, [this](const Message&) { ShowAll(); });
    _blockClick->SetActive(false);
    autoModeButton->SetActive(false);
    tools.front()->Set(true);
    ShowAll();
    return {};
}

void ModalMiniGame::DidPushEnter(Args) {
    if (Tower().IsShowTutorial()) return;
    Tower().SetShowTutorial();
    UIService::OpenModal(modal_mini_game_instruction);
}

void ModalMiniGame::ShowAll() {
    _openChestUI->Owner().SetActive(false);
    _gameplayMinigame->ShowFloor();
    LoadFloor();
    LoadTools();
}

TowerTool* ModalMiniGame::ChosenTool() {
    for (const auto& tool : tools)
        if (tool->IsOn()) return tool.Get();
    return nullptr;
}

void ModalMiniGame::LoadFloor() {
    const MiniGameRoomType room = Tower().GetCurrentRoomType();
    title->SetSprite(MiniGameHelper::GetTitle(room));
    banner->SetSprite(MiniGameHelper::GetBanner(room));
    _floorLevelTxt->Set(LocalizeService::GetLocalizedString("floor_x", {Tower().GetFloor()}));
    progressRewardController->UpdateProgress(autoModeButton->ActiveSelf());
}

void ModalMiniGame::LoadTools() {
    for (const auto& tool : tools) {
        const int number = PlayerService::Of<MoneyService>().GetMoney(tool->tool).GetValueInInteger();
        tool->count->Set(
            tool->tool == MoneyType::mini_game_torch ? fmt::format("{}/{}", number, Tower().GetMaxKey()) : std::to_string(number));
    }
    const bool isRegen = Tower().IsRegenKey();
    _maxObj->SetActive(!isRegen);
    _timeRemainUI->Owner().SetActive(isRegen);
    // If the next torch is due already, a countdown of one second runs all the same: its end adds the torch.
    if (isRegen)
        _timeRemainUI->SetData(std::max(Tower().GetRemainTimeToRegenKey(), Duration::FromSeconds(1)), [this] {
            Tower().CheckRegenKey();
            LoadTools();
        });
}

// ---------------------------------------------------------------- clearing

void ModalMiniGame::OnTap(Array2DIndex index) {
    if (_isBusy) return;
    const auto& chest = Tower().GetIndexesOwnChest();
    if (Tower().IsUnLockChest() && std::ranges::find(chest, index) != chest.end())
        return Tower().IsClaimedRewardChest() ? OnClickGate().Forget() : OpenChest();
    if (const PlayerMiniGameWeb* web = Tower().GetWeb(index); web && web->CanClaim()) return TakeRewards();
    if (const TowerTool* tool = ChosenTool()) UseTool(tool->tool, index);
}

void ModalMiniGame::UseTool(MoneyType tool, Array2DIndex index) {
    if (_isBusy || _blockClick->ActiveSelf()) return;
    handTutorial->Hide();
    std::vector<Array2DIndex> cleared;
    const ResultCode result = Tower().Clear(tool, index, cleared);
    _gameplayMinigame->OpenIndexes(cleared);
    // After the last tool of its kind the torch is chosen again.
    if (!cleared.empty() && !Tower().IsEnoughMoney(tool)) tools.front()->Set(true);
    if (result == LogicCode::MINI_GAME_NOT_ENOUGH_TORCH) UIService::OpenModal(modal_not_enough_torch);
    else if (!result.IsSuccess() && result != LogicCode::MINI_GAME_WEB_ALREADY_OPENED) UIService::ShowLogicCodePopup(result.LogicCode);
}

void ModalMiniGame::TakeRewards() {
    const auto found = Tower().ClaimAllRewardsOpened();
    _gameplayMinigame->ShowFloor();
    UIService::ShowMiniGameRewards(found);
    SelectFoundTool(found);
}

// On the scripted first floors a tool that was just found is selected, and the hand points at the patch where it helps.
void ModalMiniGame::SelectFoundTool(const std::vector<ResourceItem>& found) {
    if (!Tower().IsOnScriptedFloor()) return;
    for (const ResourceItem& reward : found)
        if (reward == ResourceItem(MoneyType::mini_game_magic_wand, {}) || reward == ResourceItem(MoneyType::mini_game_light_sphere, {}))
            ShowTutorialTool(static_cast<MoneyType>(reward.ResourceId));
}

void ModalMiniGame::ShowTutorialTool(MoneyType wanted) {
    for (const auto& tool : tools) {
        if (tool->tool != wanted) continue;
        tool->Set(true);
        handTutorial->PointAt(_gameplayMinigame->Owner(), TutorialHandDirection::right_up);
    }
}

void ModalMiniGame::OpenChest() {
    _openChestUI->InitData(Tower().GenerateRandomBool(), Tower().GetChestStartGrade(), [this] {
        const auto rewards = Tower().ClaimChestReward();
        _gameplayMinigame->ShowFloor();
        UIService::ShowMiniGameRewards(rewards);
    });
}

// ---------------------------------------------------------------- climbing

Task<> ModalMiniGame::OnClickGate() {
    const bool isOnScriptedFloor = Tower().IsOnScriptedFloor();
    const auto taken = Tower().ClaimAllRewardsOpened();
    AutoRewardData floor{.rewards = Tower().ClaimedRewards()};
    if (!Tower().UnlockNewRoom()) co_return;
    _gameplayMinigame->OpenGate();
    co_await Climb();
    if (isOnScriptedFloor) UIService::OpenModal(modal_mini_game_clear_floor, {floor});
    else UIService::ShowMiniGameRewards(taken);
    SelectFoundTool(taken);
}

Task<> ModalMiniGame::Climb() {
    const engine::ScopedFlag busy(_isBusy);
    Sound::PlayUISound(AudioClipName::gate);
    LoadFloor();
    co_await _gameplayMinigame->Climb();
}

void ModalMiniGame::OnClickedAutoBtn() {
    auto& members = PlayerService::Of<MembershipService>();
    if (!members.IsInActiveTime()) return UIService::OpenModal(modal_membership);
    if (!members.IsUnlockInMiniGame(Tower().GetFloor()))
        return UIService::ShowToastNotification(LocalizeService::GetLocalizedString("logic_code_132", {members.GetMiniGameUnlockFloor()}));
    if (!Tower().IsEnoughMoney(MoneyType::mini_game_torch))
        return UIService::ShowLogicCodePopup(static_cast<int>(LogicCode::NOT_ENOUGH_RESOURCES));
    if (!_isBusy) RunAutoMode().Forget();
}

Task<> ModalMiniGame::RunAutoMode() {
    const auto show = [this](bool isRunning) {
        _blockClick->SetActive(isRunning);
        autoModeButton->SetActive(isRunning);
        _autoBtn->Owner().SetActive(!isRunning);
    };
    show(true);
    const AutoRewardData run = co_await Tower().AutoOpen(
        WhileShown(), [this](const auto& cleared) { _gameplayMinigame->OpenIndexes(cleared); }, [this] { Climb().Forget(); });
    show(false);
    _gameplayMinigame->ShowFloor();
    if (IsTransitioning()) co_return;  // the player is closing the page
    if (run.currentFloor > run.oldFloor) Turns::Wait(ViewQueueTurn::Reward, modal_mini_game_auto_rewards, {run});
    else UIService::ShowMiniGameRewards(run.rewards);
}
