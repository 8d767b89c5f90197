#pragma once
// What was paid is known by its payment in every copy of the player: what two copies have of the same one is there once.
#include "engine/describe.h"
#include "foundation/time_service.h"

// Stands beside whatever was bought for a time or for a season.
struct Receipt {
    std::string Number;  // of the payment; older games noted none and know it by its moment
    DateTime At;         // since when the player has what he paid for
    bool operator==(const Receipt& other) const { return Number == other.Number && (!Number.empty() || At == other.At); }
    DESCRIBE(Receipt, (Number, Key("number")), (At, Key("at")))
};

// Whoever gives out goods hears with them how they were paid. Presents come with an empty one.
struct Payment : Receipt {
    engine::Value Chosen;    // what the player had chosen of their contents when he paid
    Receipt ToNote() const;  // a present gets a number of its own, and counts from now
};
