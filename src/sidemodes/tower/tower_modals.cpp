#include "sidemodes/tower/tower_modals.h"

#include "economy/resource_service.h"
#include "foundation/localize_service.h"

static MiniGameService& Tower() { return PlayerService::Of<MiniGameService>(); }

// ---------------------------------------------------------------- no torch is left

Task<> ModalNotEnoughTorch::Initialize(Args) {
    const auto offerAd = [this] {
        watchAdBtn->SetInteractable(!Tower().IsEnoughMoney(MoneyType::mini_game_torch) && Tower().CanWatchAd());
    };
    offerAd();
    Sub(this, MessageId::money_change, [offerAd](const Message& m) {
        if (m.As<MoneyType>() == MoneyType::mini_game_torch) offerAd();
    });
    watchAdsTxt->Set(Localized("instruction_watch_ad_torch", {Tower().GetTorchAdReward()}));
    watchAdBtn->onClick = [self = Ref<ModalNotEnoughTorch>(this)] {
        Tower().HandleOnWatchAds([self](bool isWatched) {
            if (isWatched && self) UIService::CloseModal(self->Owner());
        });
    };
    return {};
}

// ---------------------------------------------------------------- the instructions

Task<> ModalMiniGameInstruction::Initialize(Args) {
    nextBtn->onClick = [this] { Show(_currentIndex + 1); };
    closeBtn->onClick = [this] { UIService::CloseModal(Owner()); };
    _rows.SetTemplate(*sample);
    const auto& prizes = Tower().Config().progressRewards;
    for (size_t i = 0; i < prizes.size(); ++i) {
        const ProgressReward prize = Tower().Config().GetMilestone(static_cast<int>(i));
        const MiniGameProgressRewardUI& row = _rows.Next();
        row.floorText->Set(Localized("floor_x", {prize.Floor}));
        row.reward->InitData(prize.Reward, true);
        row.claimedObj->SetActive(Tower().IsClaimedProgressReward(prize.Floor));
    }
    Show(0);
    return {};
}

void ModalMiniGameInstruction::Show(size_t tab) {
    _currentIndex = std::min(tab, tabs.size() - 1);
    for (size_t i = 0; i < tabs.size(); ++i) tabs[i]->SetActive(i == _currentIndex);
    nextBtn->Owner().SetActive(_currentIndex + 1 < tabs.size());
    closeBtn->Owner().SetActive(_currentIndex + 1 == tabs.size());
    title->Set(Localized(_currentIndex == 0 ? "instruction" : "progress_reward_instruction_title"));
}

void MiniGameFloorRateView::Created() {
    previousButton->onClick = [this] { Show(_currentIndex - 1); };
    nextButton->onClick = [this] { Show(_currentIndex + 1); };
    _rows.SetTemplate(*sample);
    Show(0);
}

void MiniGameFloorRateView::Show(int index) {
    const auto& rates = Tower().Config().roomRates;
    if (rates.empty()) return;
    const int last = static_cast<int>(rates.size()) - 1;
    _currentIndex = std::clamp(index, 0, last);
    previousButton->Owner().SetActive(_currentIndex > 0);
    nextButton->Owner().SetActive(_currentIndex < last);
    const MiniGameRoomUnlockRateCsv& floors = rates[static_cast<size_t>(_currentIndex)];
    floorTxt->Set(
        fmt::format("{} - {}", floors.level, floors.maxLevel == MiniGameConstant::INFINITY_LEVEL ? "∞" : std::to_string(floors.maxLevel)));
    _rows.Clear();
    for (const MiniGameRoomRate& room : floors.floors) {
        const MiniGameFloorRateRowUI& row = _rows.Next();
        row.floorType->SetSprite(MiniGameHelper::GetBlockSprite(room.roomType));
        row.floorNameTxt->Set(MiniGameHelper::GetName(room.roomType));
        row.floorRateTxt->Set(fmt::format("{:.0f}%", room.rate * 100));
        row.floorNameTxt->color = row.floorRateTxt->color = MiniGameHelper::GetTitleColor(room.roomType);
    }
}

// ---------------------------------------------------------------- the rewards of a floor or an automatic run

Task<> ModalMinigameClearFloor::Initialize(Args args) {
    const auto data = args.Or(0, AutoRewardData());
    std::vector<ResourceItem> others = ResourceService::CombineResources(data.rewards);
    const auto show = [&others](Text& text, MoneyType tool) {
        const auto found = std::ranges::find(others, ResourceItem(tool, {}));
        text.Set(found == others.end() ? "0" : std::to_string(found->ResourceBigNumber.GetValueInInteger()));
        if (found != others.end()) others.erase(found);
    };
    show(*_torchEarn, MoneyType::mini_game_torch);
    show(*_lightSphereEarn, MoneyType::mini_game_light_sphere);
    show(*_magicWandEarn, MoneyType::mini_game_magic_wand);
    _itemRewards->InitData(others, true);
    if (oldFloorTxt) oldFloorTxt->Set(std::to_string(data.oldFloor));
    if (currentFloorTxt) currentFloorTxt->Set(std::to_string(data.currentFloor));
    _onClose = data.onClose;
    _nextStageBtn->onClick = [this] { UIService::CloseModal(Owner()); };
    return {};
}

void ModalMinigameClearFloor::DidPopExit(Args) {
    if (_onClose) _onClose();
    else Pub(this, MessageId::mini_game_on_next_stage);
}
