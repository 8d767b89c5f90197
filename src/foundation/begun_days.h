#pragma once
// Remembers the days on which this device has played, so that a clock that was ahead and has been put right does little harm. Daily things
// that were taken on a date that is still to come are open again after as many days as were played ahead, counted from the last day played
// before: one evening with a clock that was a year ahead costs a day, not a year. Turning the clock to and fro wins nothing but days that
// were missed.
#include <vector>

#include "engine/time.h"

class BegunDays {
public:
    BegunDays();
    // The day on which something with this time counts as taken: its own or, if that is still to come, `_aheadCountsOn`.
    engine::DateTime CountedAsTakenOn(engine::DateTime stamp);
    void NoteToday();  // adds today to the days that have been played

private:
    std::vector<int64_t> _days;  // the days that have been played, in ascending order, counted from 1970
    int64_t _aheadCountsOn = 0;  // the day, counted likewise, on which everything with a date still to come counts as taken
};
