#pragma once
// What the calendars of the brass band and of the ghost train give, day by day.
#include "economy/resource_item.h"

struct EventLoginDailyCsv {
    int32_t day = 0, week = 0;  // the page on which it stands, from 1
    ResourceItemCsv2 reward;
    DESCRIBE(EventLoginDailyCsv, day, week, reward)
};

struct EventLoginCumulativeCsv {
    int32_t day = 0;  // after so many days
    ResourceItemCsv2 reward;
    DESCRIBE(EventLoginCumulativeCsv, day, reward)
};

struct LoginConfigData {
    std::vector<EventLoginDailyCsv> loginDaily;
    std::vector<EventLoginCumulativeCsv> loginCumulative;
    void Convert();  // by day
    DESCRIBE(LoginConfigData, loginDaily, loginCumulative)
};

namespace EventLogin {
struct EventLoginConfigData : LoginConfigData {
    DESCRIBE(EventLoginConfigData)
};
}  // namespace EventLogin
namespace EventHalloween {
struct EventHalloweenConfigData : LoginConfigData {
    DESCRIBE(EventHalloweenConfigData)
};
}  // namespace EventHalloween
