#pragma once
// Addresses of the operator's web pages, which open in the player's browser. The button of an empty address is hidden.
#include <string>

#include "engine/describe.h"

namespace Setting {

struct WebPagesConfigData {
    std::string policy, support, store, feedback;
    DESCRIBE(WebPagesConfigData, policy, support, store, feedback)
};

}  // namespace Setting
