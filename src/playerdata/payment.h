#pragma once
// Identifies a purchase by its payment, so that it counts only once when two copies of a saved game are joined.
#include "engine/describe.h"
#include "foundation/time_service.h"

// The number and time of a payment. Saved with everything that was bought for a time or for a season.
struct Receipt {
    std::string Number;  // of the payment; older saves have none, and `At` identifies it
    DateTime At;         // since when the player has what he paid for
    bool operator==(const Receipt& other) const { return Number == other.Number && (!Number.empty() || At == other.At); }
    DESCRIBE(Receipt, (Number, Key("number")), (At, Key("at")))
};

// Goes along when goods are given out, and says how they were paid. Empty for presents.
struct Payment : Receipt {
    engine::Value Chosen;       // which contents of the pack the player had chosen when he paid
    Receipt ToReceipt() const;  // the receipt to save; a present, which has none, gets a random number and the current time
};
