#pragma once
// Small helpers that many views share.
#include <string>

struct UtilityGame {
    static bool CheckInternetConnection();             // what the device says; sends nothing
    static std::string GetValueInPercent(float value);  // 0.125 is "12.5%"
};
