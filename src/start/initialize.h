#pragma once
#include "analytics/attribution.h"

// The first component of the game. Stands in the start scene as long as the game runs, and saves when the player leaves.
class Initialize : public engine::Component {
public:
    static constexpr float TIME_SCALE_DEFAULT = 1;
    void SetTimeScale(float timeScale);  // the game's speed, 1 is normal; a question or an ad still stops the game
    void InitializeThirdParty();         // once, when the loading screen has appeared
    void InitializeAppFlyer();           // starts the attribution service; called when the ads service is ready

    // Settings for the phone builds, from the start scene. The three flags allow the ads and analytics services to use data about the player.
    // maxSdkKey is the key for MAX, the SDK that brings the ads.
    std::string googleWebClientId, appsFlyerDevKey, maxSdkKey, rewardedAdUnitId;
    bool collectsDeviceId = false, allowsAdTracking = false, hasConsent = false;
    engine::Ref<AppsFlyerListener> appsFlyerListener;
    DESCRIBE(Initialize, googleWebClientId, appsFlyerDevKey, maxSdkKey, rewardedAdUnitId, collectsDeviceId, allowsAdTracking, hasConsent,
        appsFlyerListener)

protected:
    void Created() override;
    void Started() override;
    void Paused(bool paused) override;

private:
    engine::Task<> InitializeFacebook();
    void OnFacebookInitComplete();
};
