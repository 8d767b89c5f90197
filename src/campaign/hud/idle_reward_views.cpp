#include "campaign/hud/idle_reward_views.h"

#include <algorithm>

#include "foundation/localize_service.h"
#include "foundation/singleton.h"
#include "uikit/ads_service.h"

extern const ModalType modal_idle_rewards_extra;

// "15m", "9h 30m", "10h"
static std::string FormatTimeAway(double seconds) {
    const int minutes = static_cast<int>(seconds) / 60, hours = minutes / 60;
    const std::string rest = LocalizeService::GetLocalizedString("x_m", {minutes % 60});
    if (hours == 0) return rest;
    return LocalizeService::GetLocalizedString("x_h", {hours}) + (minutes % 60 ? " " + rest : "");
}

void IdleRewardsView::ShowRewards(std::vector<ResourceItem> rewards) {
    const auto gold = std::ranges::find_if(rewards, [](const ResourceItem& item) {
        return item.ResourceType == ResourceType::money && item.ResourceId == static_cast<int>(MoneyType::gold);
    });
    goldObj->SetActive(gold != rewards.end());
    if (gold != rewards.end()) {
        _gold.Show(*goldRewardValueTxt, {});
        _gold.RunTo(*goldRewardValueTxt, gold->ResourceBigNumber, engine::Unscaled{seconds});
        rewards.erase(gold);
    }
    moduleShowItemRewards->InitData(rewards, true, false);
    if (emptyObj) emptyObj->SetActive(rewards.empty());
}

void ModalIdleRewards::Created() {
    okBtn->onClick = [this] { UIService::CloseModal(Owner()); };
    showExtraRewardBtn->onClick = [this] { UIService::OpenModal(modal_idle_rewards_extra, {_claimResult.rewardExtra}); };
}

Task<> ModalIdleRewards::Initialize(Args) {
    auto& service = PlayerService::Of<IdleRewardService>();
    idleTimeTxt->Set(FormatTimeAway(service.GetCurrentIdleTime()));
    _claimResult = service.OnClickClaimReward();
    showExtraRewardBtn->Owner().SetActive(_claimResult.LogicCode == static_cast<int>(LogicCode::IDLE_REWARD_SUCCESS_WITH_EXTRA_REWARDS));
    _moneyHiddenFromCounters = std::make_unique<MoneyHiddenFromCounters>(_claimResult.rewards);
    ShowRewards(_claimResult.rewards);
    return {};
}

Task<> ModalIdleRewards::WillPopExit(Args args) {
    for (const ResourceItem& reward : _claimResult.rewards)
        if (reward.ResourceType == ResourceType::money && reward.ResourceId == static_cast<int>(MoneyType::gold))
            MoneyFlight::FlyFrom(*goldObj, reward);
    MoneyFlight::FlyFrom(moduleShowItemRewards->Items());
    _moneyHiddenFromCounters.reset();
    return IdleRewardsView::WillPopExit(std::move(args));
}

// Closes at once if the claim was refused: there is nothing to show.
void ModalIdleRewards::DidPushEnter(Args args) {
    IdleRewardsView::DidPushEnter(args);
    const auto code = static_cast<LogicCode>(_claimResult.LogicCode);
    if (code != LogicCode::SUCCESS && code != LogicCode::IDLE_REWARD_SUCCESS_WITH_EXTRA_REWARDS) UIService::CloseModal(Owner());
}

void ModalIdleRewardExtraRewards::Created() {
    watchAdBtn->onClick = [] { PlayerService::Of<AdsService>().ShowAd(&OnWatchAdCallBack, AdPlacementType::idle_reward, ""); };
}

Task<> ModalIdleRewardExtraRewards::Initialize(Args args) {
    ShowRewards(args.Or(0, std::vector<ResourceItem>()));
    return {};
}

// Static, as the view may have been closed while the ad was shown.
void ModalIdleRewardExtraRewards::OnWatchAdCallBack(bool success) {
    if (!success) return;
    const IdleRewardResultCode result = PlayerService::Of<IdleRewardService>().OnWatchAdSuccessClaimExtraReward();
    if (result.LogicCode != static_cast<int>(LogicCode::SUCCESS)) return UIService::ShowLogicCodePopup(result.LogicCode);
    UIService::CloseAllModals();
    UIService::ShowRewards(result.rewardExtra);
}
