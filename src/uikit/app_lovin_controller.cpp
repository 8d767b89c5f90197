#include "uikit/app_lovin_controller.h"

#include <algorithm>

#include "analytics/attribution.h"
#include "foundation/game_speed.h"
#include "foundation/log_helper.h"
#include "foundation/singleton.h"
#include "outside/outside.h"
#include "playerdata/setting_service.h"

static outside::RewardedAds& AdNetwork() { return *outside::Outside::Get().ads; }

void AppLovinController::Initialize(outside::RewardedAds::Settings settings, std::function<void()> onInitialized) {
    AdNetwork().Start(std::move(settings), {
                                               .initialized =
                                                   [this, onInitialized = std::move(onInitialized)] {
                                                       LogHelper::Log("MAX SDK Initialized");
                                                       LoadRewardedAd();
                                                       if (onInitialized) onInitialized();
                                                   },
                                               .loaded =
                                                   [this] {
                                                       LogHelper::Log("Rewarded ad loaded");
                                                       _rewardedRetryAttempt = 0;
                                                   },
                                               .displayed = [] { LogHelper::Log("Rewarded ad displayed"); },
                                               .clicked = [] { LogHelper::Log("Rewarded ad clicked"); },
                                               .rewarded =
                                                   [this] {
                                                       LogHelper::Log("Rewarded ad received reward");
                                                       ReportResult(ShowAdResult::Finished);
                                                   },
                                               .hidden =
                                                   [this] {
                                                       LogHelper::Log("Rewarded ad dismissed");
                                                       OnAdClosed();
                                                   },
                                               .loadFailed =
                                                   [this](const std::string& why) {
                                                       ++_rewardedRetryAttempt;
                                                       LogHelper::Log("Rewarded ad failed to load with error code: " + why);
                                                       LoadAgain().Forget();
                                                   },
                                               .displayFailed =
                                                   [this](const std::string& why) {
                                                       LogHelper::Log("Rewarded ad failed to display with error code: " + why);
                                                       OnAdClosed();
                                                       ReportResult(ShowAdResult::Failed);
                                                   },
                                               .revenuePaid = [this](const outside::AdRevenue& ad) { OnRevenuePaid(ad); },
                                           });
}

bool AppLovinController::IsHaveVideoRewarded() { return !_isShowing && AdNetwork().IsReady(); }

void AppLovinController::ShowRewardedAd(const std::string& placementId, std::function<void(ShowAdResult)> callback) {
    if (!IsHaveVideoRewarded()) return callback(ShowAdResult::Failed);
    _isShowing = true;
    _placementId = placementId;
    _callback = std::move(callback);
    GameSpeed::Set(SpeedSource::Ad, 0);
    SettingService::SwitchMusic(false);  // the ad has a sound of its own
    AdNetwork().Show(placementId);
}

void AppLovinController::LoadRewardedAd() { AdNetwork().Load(); }

// Tries again to load an ad: after 2, 4, 8 … seconds, at most 64.
engine::Task<> AppLovinController::LoadAgain() {
    co_await engine::Delay(engine::Scaled{static_cast<double>(1 << std::min(6, _rewardedRetryAttempt))}, _waiting);
    LoadRewardedAd();
}

void AppLovinController::OnAdClosed() {
    _isShowing = false;
    LoadRewardedAd();
    GameSpeed::Clear(SpeedSource::Ad);
    PlayerService::Of<SettingService>().ApplySound();
}

void AppLovinController::ReportResult(ShowAdResult result) {
    const auto callback = std::exchange(_callback, nullptr);
    if (!callback) return;
    try {
        callback(result);
    } catch (...) {  // an error in the callback must not keep the game from going on when the ad is closed
        engine::ReportTaskError(std::current_exception());
    }
}

void AppLovinController::OnRevenuePaid(outside::AdRevenue ad) {
    LogHelper::Log("Rewarded ad revenue paid");
    FirebaseAdsTracker::LogAdsImpression(ad);
    ad.placement = _placementId;
    Singleton::Of<AppsFlyerService>().LogEventAdComplete(ad);
}
