#pragma once
// Where the time server is. The secret that signs its requests is not in the assets: see ReadSecret in time_service.cpp.
#include <string>

#include "engine/describe.h"

namespace TimeManager {

// The address of the time server.
struct ApiUtilsConfig {
    std::string apiHost;
    int32_t apiPort = 80;
    int32_t apiVersion = 1;
    DESCRIBE(ApiUtilsConfig, apiHost, apiPort, apiVersion)
};

}  // namespace TimeManager
