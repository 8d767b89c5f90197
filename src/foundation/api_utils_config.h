#pragma once
// Where the time server is. Its secret is not in the assets: see TimeSyncService.
#include <string>

#include "engine/describe.h"

namespace TimeManager {

struct ApiUtilsConfig {
    std::string apiHost;
    int32_t apiPort = 80;
    int32_t apiVersion = 1;
    DESCRIBE(ApiUtilsConfig, apiHost, apiPort, apiVersion)
};

}  // namespace TimeManager
