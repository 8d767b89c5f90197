#pragma once
// Remembers the days on which this device has played, so that a clock that was ahead and has been put right does little harm. Daily things
// that were taken on a date that is still to come are open again after as many days as were played ahead, counted from the last day played
// before: one evening with a clock that was a year ahead costs a day, not a year. Turning the clock to and fro wins nothing but days that
// were missed.
#include <vector>

#include "engine/time.h"

// The days on which this device has played.
class BegunDays {
public:
    BegunDays();
    // The day on which a daily thing counts as taken: that of its time stamp or, if the stamp lies in the future, `_dayForFutureStamps`.
    engine::DateTime GetDayThatTimestampCountsAs(engine::DateTime stamp);
    void NoteToday();  // adds today to the days that have been played

private:
    std::vector<int64_t> _days;       // the days that have been played, in ascending order, counted from 1970
    int64_t _dayForFutureStamps = 0;  // the day, counted from 1970, on which daily things with a future time stamp count as taken
};
