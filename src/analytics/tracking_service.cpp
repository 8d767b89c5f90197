#include "analytics/tracking_service.h"

#include "playerdata/player_auth_service.h"

namespace {
// Points to the tracking service once it has started; null before that.
struct Started {
    TrackingService* service = nullptr;
};
}  // namespace

TrackingService::TrackingService() : PlayerServiceOf("player_tracking") {}

void TrackingService::Initialize() {
    CreateOrLoadPlayerCollection();
    SingleBehaviour::Of<TimeUpdateService>().RegisterUpdateRealTime(this);
    Singleton::Of<Started>().service = this;
}

void TrackingService::UpdateRealTime(float) {
    const DateTime now = TimeService::CurrentTime();
    const DateTime since =
        _onlineTimeCountedUntil.IsSet() ? _onlineTimeCountedUntil : PlayerService::Of<PlayerAuthService>().GetLoginTime();
    GetRecord().OnlineTime += (now - since).TotalSeconds();
    _onlineTimeCountedUntil = now;
}

void TrackingService::IncreaseIAP() {
    ++GetRecord().IAPCount;
    SavePlayerCollection();
}

void TrackingService::SavePlayTime() {
    if (TrackingService* service = Singleton::Of<Started>().service) service->SavePlayerCollection();
}
