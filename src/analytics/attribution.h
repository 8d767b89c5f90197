#pragma once
// How far those players get whom an advertisement brought, told to whoever placed it.
#include <string>
#include <string_view>

#include "outside/rewarded_ads.h"

using outside::AdRevenue;

class AppsFlyerService {
public:
    void Initialize();                    // once, when the ads are ready
    bool IsInitialize() const { return _isInitialized; }
    void CallFirstOpenAfterInit() { _callFirstOpen = true; }

    void LogEventFirstOpen();             // a new player
    void LogEventCompleteFirstTutorial();
    void LogEventCompleteCampaign(int number);  // 1 to 5, the first stages
    void LogEventAdComplete(const AdRevenue& ad);

private:
    bool _isInitialized = false, _callFirstOpen = false;
};

struct FirebaseAdsTracker {
    static void LogAdsClick();
    static void LogAdsImpression(const AdRevenue& ad);
};
