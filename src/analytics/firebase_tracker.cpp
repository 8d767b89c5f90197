#include "analytics/firebase_tracker.h"

#include "foundation/log_helper.h"
#include "outside/outside.h"
#include "playerdata/player_service.h"

void FirebaseTracker::LogLoadingScreen(std::string_view eventName) {
    if (PlayerService::IsCheating()) return;
    try {
        outside::Outside::Get().events->Log(eventName, {});
    } catch (const std::exception& error) {
        LogHelper::LogException(error);
    }
}
