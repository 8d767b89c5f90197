#pragma once
// Ads that the player watches for a reward. The service reports with Events what happens to an ad, never before the call that causes the event
// has returned.
#include <functional>
#include <string>

namespace outside {

// An ad that was shown, and what it paid.
struct AdRevenue {
    std::string network, adUnit, format, placement, country;
    double revenue = 0;  // in US dollars
};

class RewardedAds {
public:
    struct Settings {
        std::string sdkKey, adUnitId;
        bool hasConsent = false, doNotSellData = false;  // doNotSellData: the service may not sell personal data
    };
    struct Events {
        std::function<void()> initialized, loaded, displayed, clicked;
        std::function<void()> rewarded;  // the player has seen the ad to its end; comes before `hidden` as a rule
        std::function<void()> hidden;
        std::function<void(const std::string& why)> loadFailed, displayFailed;
        std::function<void(const AdRevenue& ad)> revenuePaid;
    };
    virtual ~RewardedAds() = default;
    virtual void Start(Settings settings, Events events) = 0;  // to be called once
    virtual void Load() = 0;
    virtual bool IsReady() = 0;
    virtual void Show(std::string placement) = 0;
};

}  // namespace outside
