#pragma once
// The rewards of the login calendars, day by day.
#include "economy/resource_item.h"

struct EventLoginDailyCsv {
    int32_t day = 0, week = 0;  // week: the page that shows the day, from 1
    ResourceItemCsv2 reward;
    DESCRIBE(EventLoginDailyCsv, day, week, reward)
};

// A reward for logging in on some number of days in all.
struct EventLoginCumulativeCsv {
    int32_t day = 0;  // the number of login days that the reward takes
    ResourceItemCsv2 reward;
    DESCRIBE(EventLoginCumulativeCsv, day, reward)
};

struct LoginConfigData {
    std::vector<EventLoginDailyCsv> loginDaily;
    std::vector<EventLoginCumulativeCsv> loginCumulative;
    void Convert();  // called after loading: sorts the rows by day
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
