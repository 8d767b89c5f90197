#pragma once
// Remembers on which days this device has played, so that its clock can be put back without harm: what was stamped while it was ahead
// counts again as soon as as many days have passed since the last right one as were begun ahead. Turning it to and fro wins nothing but
// days that were missed, and whose clock was once a year ahead waits a day, not a year.
#include <vector>

#include "engine/time.h"

class BegunDays {
public:
    BegunDays();
    // The day from which on to count for what was stamped on this one: itself, unless it has yet to come.
    engine::DateTime CountFrom(engine::DateTime stamp);
    void Look();  // which day it is

private:
    std::vector<int64_t> _days;  // since 1970, in their order
    int64_t _paidOn = 0;         // by the end of this day all that was begun ahead has passed
};
