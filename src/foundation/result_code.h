#pragma once
// How something that the player does has ended: services return it instead of throwing. 0 is success, the other codes are in logic_code.h.
#include "foundation/logic_code.h"

struct ResultCode {
    int32_t LogicCode = 0;

    ResultCode() = default;
    ResultCode(enum ::LogicCode code) : LogicCode(static_cast<int32_t>(code)) {}
    explicit ResultCode(int32_t code) : LogicCode(code) {}
    ResultCode& WithLogicCode(int32_t code) { return LogicCode = code, *this; }
    bool IsSuccess() const { return LogicCode == 0; }
    bool operator==(const ResultCode&) const = default;
};
