#pragma once
// Remembers the days on which this device has played. If the clock was ahead and has been put right, daily rewards that were claimed meanwhile
// have a date in the future. They stay closed only for as many days as were played with the wrong clock, counted from the last day that was
// played with the right one: an evening with a clock that was a year ahead costs the player a day, not a year. By turning the clock back and
// forth, players can at most make up for days that they have missed.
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
