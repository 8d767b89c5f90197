#pragma once
#include <vector>

#include "engine/describe.h"

namespace SleepMode {

struct SleepModeConstantData {
    int32_t timeSleep = 0;  // seconds without a touch until the sleep mode starts
    DESCRIBE(SleepModeConstantData, timeSleep)
};

struct SleepModeConfigData {
    std::vector<SleepModeConstantData> _constantData;  // only the first row is used
    int32_t TimeSleep = 0;                             // seconds without a touch until the sleep mode starts
    void Convert() { TimeSleep = _constantData.empty() ? 0 : _constantData.front().timeSleep; }
    DESCRIBE(SleepModeConfigData, (_constantData, Columns("constant_data")), (TimeSleep, NoColumn))
};

}  // namespace SleepMode
