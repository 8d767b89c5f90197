#pragma once
// A time that was paid for, such as thirty days without ads: the sum of its purchases, each of which begins when the one before it is over.
// They are compared with the clock and never written down as over, so a clock that was wrong takes none of them away.
#include <vector>

#include "playerdata/payment.h"

// The purchase of some time, such as thirty days without ads.
struct TimePurchase : Receipt {
    int64_t Seconds = 0;
    // The latest time that the clock had shown before it went back, if `At` may be too early because of that. Unset as soon as the
    // clock shows nearly that time again.
    DateTime Behind;
    // Whether a leap of the clock by more than a week has counted as its correction and moved the time of the purchase (`At`) forward. Later
    // leaps of this kind do not move it: the player may just have been away.
    bool WasMovedByClockLeap = false;
    // Older versions of the game save a purchase without its payment's number. Then its time and its length identify it.
    bool operator==(const TimePurchase& other) const {
        return Number.empty() || other.Number.empty() ? At == other.At && Seconds == other.Seconds : Number == other.Number;
    }
    DESCRIBE(TimePurchase, (Seconds, Key("seconds")), (Behind, Key("behind")), (WasMovedByClockLeap, Key("has_leapt")))
};

// Saved while the clock may have been wrong at a purchase: the times from which BoughtTime::CheckClock finds out that the clock has been
// corrected.
struct ClockDoubt {
    DateTime LastSeen;      // when the clock was last looked at; unset when no purchase is in doubt
    DateTime FoundAhead;    // when it was noticed that a purchase lies more than a day in the future
    DateTime FoundBehind;   // the latest time that the clock had shown before FoundAhead, if it may have been behind then; otherwise unset
    DateTime BoughtBehind;  // only in older saves, which keep the last purchase's TimePurchase::Behind here
    DESCRIBE(ClockDoubt, (LastSeen, Key("last_seen")), (FoundAhead, Key("found_ahead")), (FoundBehind, Key("found_behind")),
        (BoughtBehind, Key("bought_behind")))
};

// Adds to a paid time and tells how much of it is left. Refers to the fields of the record in which that time is saved.
struct BoughtTime {
    // Begin and length of the last stretch of purchases without a gap. Older versions of the game know only these two.
    DateTime& begin;
    int64_t& seconds;
    ClockDoubt& doubt;  // tells whether the clock may have been wrong at a purchase
    std::vector<TimePurchase>& purchases;

    int64_t Left();  // how many seconds of the paid time are left
    void Add(int64_t more, const Payment& payment = {});
    bool Join(BoughtTime other);  // adds the purchases that only `other` has; false if there are none
    // Finds out whether the clock has been corrected since the last call, and moves the purchases that this concerns. True: the record has
    // changed and must be saved.
    bool CheckClock();

private:
    void SortPurchases();  // puts the purchases into the order of their times, and sets `begin` and `seconds` accordingly
    void ReadOlderSave();  // takes over the time that an older version of the game has saved
};
