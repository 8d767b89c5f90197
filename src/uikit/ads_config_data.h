#pragma once
#include <vector>

#include "engine/describe.h"

namespace Ads {

// The faster game speed that the player gets for an ad.
struct AdsX2SpeedCsv {
    float timeScale = 1;
    float duration = 0;  // seconds of double speed that an ad brings
    DESCRIBE(AdsX2SpeedCsv, timeScale, duration)
};

// The bubble that drifts across the screen and offers gems or gold for an ad.
struct AdsMovableCsv {
    int32_t gemCondition = 0;          // a player with fewer gems is offered gems
    float timeCoolDown = 0;            // seconds between two ad bubbles
    float duration = 0;                // seconds that the ad bubble takes for each of its three ways across the screen
    int32_t maxNumberWatchAd = 0;      // how many ads a day the player can watch by tapping the bubble
    int32_t maxRemoveAdsWatchAds = 0;  // how many rewards a day the bubble brings to players who have bought "no ads"
    int32_t gemQuantity = 0;
    float goldIdleRewardTime = 0;  // the gold is what the hero earns in so many seconds
    float timeHeroDie = 0;         // for so many seconds after a defeat the player is offered gold
    DESCRIBE(AdsMovableCsv, gemCondition, timeCoolDown, duration, maxNumberWatchAd, maxRemoveAdsWatchAds, gemQuantity, goldIdleRewardTime,
        timeHeroDie)
};

// The hero that a player gets as a gift after watching so many ads.
struct FirstAdBonusCsv {
    int32_t numberWatchAdRequire = 0;
    int32_t heroId = 0;
    DESCRIBE(FirstAdBonusCsv, numberWatchAdRequire, heroId)
};

struct AdsConfigData {
    AdsX2SpeedCsv adsX2SpeedConfig;
    AdsMovableCsv adsMovableCsv;  // the bubble that drifts across the screen and offers an ad
    FirstAdBonusCsv firstAdBonusCsv;

    void Convert() {
        if (!x2Speed.empty()) adsX2SpeedConfig = x2Speed.back();
        if (!movable.empty()) adsMovableCsv = movable.back();
        if (!firstAdBonus.empty()) firstAdBonusCsv = firstAdBonus.back();
    }

private:
    std::vector<AdsX2SpeedCsv> x2Speed;
    std::vector<AdsMovableCsv> movable;  // only the last row is used, here and in the two other lists
    std::vector<FirstAdBonusCsv> firstAdBonus;

public:
    DESCRIBE(AdsConfigData, x2Speed, movable, firstAdBonus)
};

}  // namespace Ads
