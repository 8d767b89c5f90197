#include "uikit/ad_cooldown.h"

#include "foundation/singleton.h"

void AdCooldown::Push() {
    Singleton::Of<NotificationService>().PushNotification(_notificationType);
    auto& time = SingleBehaviour::Of<TimeUpdateService>();
    if (_isCoolingDown()) time.RegisterUpdateRealTime(this);
    else time.RemoveUpdateRealTime(this);
}

void AdCooldown::UpdateRealTime(float dt) {
    if (_deltaTime < TIME_CHECK) {
        _deltaTime += dt;
        return;
    }
    _deltaTime = 0;
    Push();
}
