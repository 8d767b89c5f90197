#pragma once
// While an offered ad cools down nobody does anything, and yet a red dot is to appear when it is ready: this pushes it every third
// second until then.
#include <functional>

#include "foundation/time_update_service.h"
#include "uikit/notification_service.h"

class AdCooldown : public IUpdateRealTime {
public:
    static constexpr float TIME_CHECK = 2;
    AdCooldown(NotificationType place, std::function<bool()> isCoolingDown) : _place(place), _isCoolingDown(std::move(isCoolingDown)) {}
    void Push();  // something has changed: an ad was watched, or a day has begun
    void UpdateRealTime(float dt) override;

private:
    NotificationType _place;
    std::function<bool()> _isCoolingDown;
    float _deltaTime = 0;
};
