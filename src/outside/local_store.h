#pragma once
// Stands in for the store on a machine that has none. It takes no money, and keeps its list of purchases in the folder Options::cloud. There
// prices.txt has the prices, and store.txt says how the store answers.
#include <filesystem>
#include <set>
#include <vector>

#include "engine/describe.h"
#include "engine/time.h"
#include "outside/local_settings.h"
#include "outside/store.h"

namespace outside {

// Sells the game's products on a machine without an app store, and takes no money for them.
class LocalStore final : public Store {
public:
    std::string Price(std::string_view product) override;
    std::string Notice() override;
    engine::Task<Outcome> Buy(Offer offer, engine::Life& life) override;
    void Listen(std::string player, Listener onPaid) override;
    bool IsPurchasePending(std::string_view product) override;
    // Notes when the player was given what he bought. `number`: the purchase's number.
    bool Acknowledge(const std::string& number, engine::DateTime given) override;

private:
    struct Entry {
        std::string number, product, player;  // player: the id of the player who has bought the product
        engine::DateTime due;                 // when the payment arrives; until then the purchase is pending
        bool isReportedAgain = false;         // whether the purchase is reported once more after Acknowledge(), as stores sometimes do
        engine::DateTime paid;                // when the player bought the product
        std::string device;                   // the device on which the purchase was made
        std::string chosen;
        engine::DateTime given;
        DESCRIBE(Entry, number, product, player, due, isReportedAgain, paid, device, chosen, given)
    };
    // All purchases that the store has on record.
    struct PurchaseBooks {
        std::vector<Entry> open, sold;  // purchases before and after Acknowledge()
        DESCRIBE(PurchaseBooks, open, sold)
    };
    // The purchases on record. Reads their file again if another running copy of the game has changed it.
    const PurchaseBooks& CurrentBooks();
    void Read();                                                     // reads the purchases if the file has changed; throws Unreadable
    bool Change(const std::function<void(PurchaseBooks&)>& change);  // false: nothing was changed
    bool BelongsToPlayer(const Entry& entry) const;
    bool MayGoodsBeGivenOut(const Entry& entry) const;  // whether the payment is through and this device may deliver now
    void ReportPurchases();                             // tells _onPaid of paid purchases
    engine::Task<> KeepReportingPurchases();            // runs ReportPurchases every second

    PurchaseBooks _books;
    CachedFile _cachedFile;  // looks, whenever _books are needed, whether another running copy of the game has changed the file
    std::filesystem::file_time_type _lastWriteTime{};
    std::set<std::string> _reported;   // numbers of the purchases of which the listener has been told in this run
    std::string _player;               // id of the player whose purchases are reported; empty: nobody has signed in
    engine::DateTime _listeningSince;  // when Listen() was called for this player
    Listener _onPaid;
    engine::Life _listenerLife{nullptr};  // ends the reports to the former listener when Listen() is called again
};

}  // namespace outside
