#pragma once
// Remembers the days on which this device has played, for a clock that was ahead and has been put back. What was taken on a day that is
// still to come can be taken again after as many days as were played ahead, counted from the last right one. So turning the clock to and
// fro wins nothing but days that were missed, and whoever played one evening with a clock that was a year ahead waits a day, not a year.
#include <vector>

#include "engine/time.h"

class BegunDays {
public:
    BegunDays();
    // The day on which something with this time counts as taken: its own or, if that is still to come, `_paidOn`.
    engine::DateTime CountFrom(engine::DateTime stamp);
    void Look();  // notes which day it is

private:
    std::vector<int64_t> _days;  // since 1970, in their order
    int64_t _paidOn = 0;         // the day, counted likewise, on which everything counts as taken that was taken ahead
};
