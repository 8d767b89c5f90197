#pragma once
// A time that was paid for, such as thirty days without ads. It is compared with the clock and never written down as over, so a clock
// that was wrong takes none of it away.
#include <vector>

#include "engine/describe.h"
#include "foundation/time_service.h"

// What a wrong clock leaves to remember.
struct ClockDoubt {
    DateTime BoughtBehind;      // when some was bought the clock may have been behind: it had shown this time before
    int64_t SecondsBehind = 0;  // of what was bought then, without those that have been seen to pass
    DateTime LastSeen;          // until about then
    DateTime FoundAhead;        // since when the beginning lies in days to come
    DESCRIBE(ClockDoubt, (BoughtBehind, Key("bought_behind")), (SecondsBehind, Key("seconds_behind")), (LastSeen, Key("last_seen")),
        (FoundAhead, Key("found_ahead")))
};

// One purchase of it, known by its moment.
struct TimeBought {
    DateTime At;
    int64_t Seconds = 0;
    bool operator==(const TimeBought&) const = default;
    DESCRIBE(TimeBought, (At, Key("at")), (Seconds, Key("seconds")))
};

// The fields of whoever keeps it.
struct BoughtTime {
    DateTime& begin;
    int64_t& seconds;
    ClockDoubt& doubt;
    std::vector<TimeBought>& purchases;  // that are in it

    // Seconds from now on. What begins in days to come counts from the moment at which that was found.
    int64_t Left() const;
    void Add(int64_t more);  // to what is left
    // What was left in another copy of the player: what both know counts once, what each has bought apart adds up. False: nothing new.
    bool Join(const BoughtTime& other);
    // What was bought while the clock was behind is still there when that is put right. Looks whether anything has to be noted.
    bool Look();
};
