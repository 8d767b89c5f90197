#pragma once
// The operator's pages in the web, each opened in the player's browser. An empty one is not offered.
#include <string>

#include "engine/describe.h"

namespace Setting {

struct WebPagesConfigData {
    std::string policy, support, store, feedback;
    DESCRIBE(WebPagesConfigData, policy, support, store, feedback)
};

}  // namespace Setting
