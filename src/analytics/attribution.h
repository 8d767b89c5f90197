#pragma once
// Tells the attribution service how far the players get whom an advertisement brought.
#include <string>
#include <string_view>

#include "engine/object.h"
#include "outside/outside.h"
#include "outside/rewarded_ads.h"

using outside::AdRevenue;

// Gets from the attribution service which advertisement brought the player, and only logs the answer. Stands in the start scene.
class AppsFlyerListener : public engine::Component, public outside::AttributionListener {
public:
    void onConversionDataSuccess(const std::string& conversionData) override;
    void onConversionDataFail(const std::string& error) override;
    void onAppOpenAttribution(const std::string& attributionData) override;
    void onAppOpenAttributionFailure(const std::string& error) override;
    DESCRIBE(AppsFlyerListener)
};

// Sends events of new players, and the income from ads, to the attribution service.
class AppsFlyerService {
public:
    // Called once, when the ads service is ready.
    void Initialize(const outside::Attribution::Settings& settings, AppsFlyerListener* listener);
    bool IsInitialize() const { return _isInitialized; }
    void CallFirstOpenAfterInit() { _callFirstOpen = true; }  // lets Initialize call LogEventFirstOpen

    void LogEventFirstOpen();  // called once, when a new player starts the game
    void LogEventCompleteFirstTutorial();
    void LogEventCompleteCampaign(int number);  // `number`: the campaign's stage, 1 to 5; later stages are not reported
    void LogEventAdComplete(const AdRevenue& ad);

private:
    bool _isInitialized = false, _callFirstOpen = false;  // _callFirstOpen: Initialize has to call LogEventFirstOpen
};

// Reports to analytics that an ad was asked for or shown.
struct FirebaseAdsTracker {
    static void LogAdsClick();  // the player has pressed a button that shows an ad
    static void LogAdsImpression(const AdRevenue& ad);
};
