#pragma once
// Whether there is a network: what the device says, and a real look outside.
#include "engine/task.h"

struct CheckInternet {
    static constexpr const char* URL = "https://probe.lampfolk.local/";
    static engine::Task<bool> CheckHaveInternet();  // within two seconds of game time; never throws
};
