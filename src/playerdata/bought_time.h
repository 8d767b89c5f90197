#pragma once
// A time that was paid for, such as thirty days without ads: the sum of its purchases, each of which begins when the one before it is over.
// They are compared with the clock and never written down as over, so a clock that was wrong takes none of them away.
#include <vector>

#include "playerdata/payment.h"

struct TimeBought : Receipt {
    int64_t Seconds = 0;
    DateTime Behind;  // the clock may have been behind when it was bought: it had shown this time before
    DESCRIBE(TimeBought, (Seconds, Key("seconds")), (Behind, Key("behind")))
};

// What a wrong clock leaves to remember.
struct ClockDoubt {
    DateTime LastSeen;      // as long as there is any doubt
    DateTime FoundAhead;    // since when a purchase lies in days to come
    DateTime BoughtBehind;  // an older game's TimeBought::Behind of the last purchase
    DESCRIBE(ClockDoubt, (LastSeen, Key("last_seen")), (FoundAhead, Key("found_ahead")), (BoughtBehind, Key("bought_behind")))
};

// The fields of whoever keeps it.
struct BoughtTime {
    DateTime& begin;  // of the present stretch, and how long it is
    int64_t& seconds;
    ClockDoubt& doubt;
    std::vector<TimeBought>& purchases;

    int64_t Left();  // seconds from now on
    void Add(int64_t more, const Payment& payment = {});
    bool Join(BoughtTime other);  // what only another copy of the player has bought. False: nothing
    // Whether the clock has been put right since the last look, and what that changes. True: something has to be noted.
    bool Look();

private:
    void Sort();
    void ReadOlder();
};
