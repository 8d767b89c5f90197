#include "analytics/analytics.h"

#include "foundation/log_helper.h"
#include "playerdata/player_service.h"

void Analytics::Log(std::string_view event, const Parameters& parameters) {
    if (PlayerService::IsCheating()) return;
    try {
        outside::Outside::Get().events->Log(event, parameters);
    } catch (const std::exception& error) {
        LogHelper::LogException(error);
    }
}
