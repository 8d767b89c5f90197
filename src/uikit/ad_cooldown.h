#pragma once
#include <functional>

#include "foundation/time_update_service.h"
#include "uikit/notification_service.h"

// Makes a red dot appear when an offered ad is ready again. As nothing else happens at that moment, the dot is updated every third second
// until then.
class AdCooldown : public IUpdateRealTime {
public:
    static constexpr float TIME_CHECK = 2;  // seconds to wait before the red dot is updated again
    AdCooldown(NotificationType place, std::function<bool()> isCoolingDown)
        : _notificationType(place), _isCoolingDown(std::move(isCoolingDown)) {}
    void Push();  // updates the red dot at once: to be called when an ad was watched, or when a day has begun
    void UpdateRealTime(float dt) override;

private:
    NotificationType _notificationType;
    std::function<bool()> _isCoolingDown;
    float _deltaTime = 0;  // seconds since UpdateRealTime last updated the red dot
};
