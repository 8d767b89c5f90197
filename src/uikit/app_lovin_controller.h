#pragma once
// Keeps one rewarded ad loaded, and stops the game while that ad is on the screen.
#include "engine/task.h"
#include "outside/rewarded_ads.h"

ENUM(ShowAdResult, Failed, Skipped, Finished)

class AppLovinController {
public:
    void Initialize(outside::RewardedAds::Settings settings, std::function<void()> onInitialized);
    bool IsHaveVideoRewarded();  // whether an ad is loaded and can be shown now
    bool IsShowing() const { return _isShowing; }
    // The callback is not called for an ad that is closed too early.
    void ShowRewardedAd(const std::string& placementId, std::function<void(ShowAdResult)> callback);

private:
    void LoadRewardedAd();
    engine::Task<> LoadAgain();  // tries once more to load an ad, after a pause that grows with each failure
    void OnAdClosed();           // the ad was closed, or could not be shown
    void ReportResult(ShowAdResult result);
    void OnRevenuePaid(outside::AdRevenue ad);

    std::function<void(ShowAdResult)> _callback;
    std::string _placementId;
    int _rewardedRetryAttempt = 0;  // failed attempts in a row to load an ad: each doubles the wait for the next
    bool _isShowing = false;
    engine::Life _waiting{nullptr};  // for the pause before the next try to load an ad
};
