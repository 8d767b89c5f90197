#pragma once
// The store that takes money for the game. It keeps each paid purchase and reports it until the game says that its goods are safe:
// whatever happens between paying and saving, nobody pays for nothing.
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/task.h"
#include "engine/time.h"

namespace outside {

// One payment in the store. `number` identifies it: the store may report the same payment more than once.
struct Purchase {
    std::string number, product;
    std::string chosen;      // which contents the player has chosen: the text from Offer::chosen
    engine::DateTime given;  // since when the player has the goods; unset: he has yet to get them
};

// The app store, in which the player buys the game's products for real money.
class Store {
public:
    struct Offer {
        std::string product, name, price;  // the price as the game lists it: the store may have one of its own
        // Which contents of the product the player has chosen. The store does not read this text, and returns it in Purchase::chosen.
        std::string chosen = {};
    };
    // Pending: the payment may still arrive. Refused: nothing was paid, as the store did not accept the purchase or could not be reached.
    enum class Outcome { Paid, Pending, Cancelled, Refused };
    using Listener = std::function<bool(const Purchase&)>;  // returns false if the store has to report the purchase again later

    virtual ~Store() = default;
    virtual std::string Price(std::string_view product) = 0;  // "€ 4.99"; empty when it has none
    virtual std::string Notice() { return {}; }  // a note of the store that the shop page shows, such as that nothing is charged
    virtual engine::Task<Outcome> Buy(Offer offer, engine::Life& life) = 0;
    // From now on the listener is told of everything that this player pays. First it is also told once more of his latest purchases on this
    // device for which he has the goods already: his saved game may be an older copy that lacks them.
    virtual void Listen(std::string player, Listener onPaid) = 0;
    virtual bool IsPurchasePending(std::string_view product) = 0;                     // bought by this player, and not reported yet
    virtual bool Acknowledge(const std::string& number, engine::DateTime given) = 0;  // false: the store could not note it
};

}  // namespace outside
