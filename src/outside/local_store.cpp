#include "outside/local_store.h"

#include <algorithm>

#include "engine/files.h"
#include "engine/game.h"
#include "engine/log.h"
#include "outside/local_card.h"
#include "outside/local_settings.h"
#include "outside/outside.h"

namespace outside {

using namespace engine;

static constexpr const char* kPurchasesKey = "purchases";
static constexpr std::ptrdiff_t kMaxKeptPurchases = 50;  // finished purchases kept for each player
static DateTime Now() { return Game::Current().GetDevice().UtcNow(); }
static std::string DeviceId() { return Outside::Get().signIn->DeviceId(); }
static std::filesystem::path File() { return Folder() / "store" / (std::string(kPurchasesKey) + ".json"); }

const LocalStore::PurchaseBooks& LocalStore::CurrentBooks() {
    _cachedFile.Renew([this] { Read(); });
    return _books;
}

void LocalStore::Read() {
    std::error_code error;
    if (std::filesystem::exists(Folder() / "store/journal", error))
        SaveStore finishes(Folder() / "store");  // completes a write during which an older version of the game was killed
    const auto written = std::filesystem::last_write_time(File(), error);
    if (written == _lastWriteTime) return;
    Value books;
    if (ReadFileWithBackup(File(), books) == ReadStatus::Failed) LogError("the local store cannot read its books");
    _lastWriteTime = written;
    _books = {};
    LoadValue(_books, books[kPurchasesKey]);
}

bool LocalStore::Change(const std::function<void(PurchaseBooks&)>& change) {
    const FolderLock lock;
    _lastWriteTime = {};
    try {
        Read();
    } catch (const Unreadable& e) {  // writes nothing: a new file would lack the purchases of the unreadable one
        LogError("{}", e.what());
        return false;
    }
    PurchaseBooks books = _books;
    change(books);
    if (!WriteFileWithBackup(File(), Value::Map{{kPurchasesKey, ToValue(books)}})) return false;
    _books = std::move(books);
    return true;
}

// Whether a purchase belongs to the present player. What he bought as a guest stays his after he has signed in to an account.
bool LocalStore::BelongsToPlayer(const Entry& entry) const {
    return !_player.empty() && (entry.player == _player || FindAccountOfGuest(entry.player) == _player);
}

// Whether the goods of a purchase may be given out now. The player's other devices get them only at their next start: were they given out in
// two open games, he would have to choose later between his goods and his progress. A payment that lies in the future was made with a wrong
// clock, and counts at once.
bool LocalStore::MayGoodsBeGivenOut(const Entry& entry) const {
    return entry.device == DeviceId() ? entry.due <= Now() || Now() < entry.paid : entry.due <= _listeningSince;
}

std::string LocalStore::Price(std::string_view product) {
    const Settings prices = ReadSettings("prices.txt");
    const auto price = prices.find(product);
    return price == prices.end() ? std::string() : price->second;
}

std::string LocalStore::Notice() { return LocalizedText("local_store_text"); }

Task<Store::Outcome> LocalStore::Buy(Offer offer, Life& life) {
    if (!AreLocalServicesReachable()) co_return Outcome::Refused;
    const std::string price = Price(offer.product);
    const auto answer =
        co_await LocalCard::Ask(LocalizedText("local_store"), offer.name + "\n" + (price.empty() ? offer.price : price) + "\n" + Notice(),
            LocalizedText("local_buy"), LocalizedText("local_cancel"), 0, false, life);
    if (!answer.yes) co_return Outcome::Cancelled;
    Settings rules = ReadSettings("store.txt");
    if (_player.empty() || !IsSignInSaved() || rules["answer"] == "refused") co_return Outcome::Refused;
    const double after = std::strtod(rules["after"].c_str(), nullptr);
    const std::string number = MakeUnguessableText(20, "ABCDEFGHJKLMNPQRSTUVWXYZ23456789");
    const DateTime now = Now();
    const Entry entry{number, offer.product, _player, now + Duration::FromSeconds(after), rules["answer"] == "twice", now, DeviceId(),
        std::move(offer.chosen), {}};
    if (!Change([&entry](PurchaseBooks& books) { books.open.push_back(entry); }))
        co_return Outcome::Refused;  // what is not in the books was not paid
    ReportPurchases();
    co_return after > 0 ? Outcome::Pending : Outcome::Paid;
}

void LocalStore::Listen(std::string player, Listener onPaid) {
    _player = std::move(player);
    _onPaid = std::move(onPaid);
    _listeningSince = Now();
    _reported.clear();
    KeepReportingPurchases().Forget();
}

Task<> LocalStore::KeepReportingPurchases() {
    _listenerLife.Restart();
    for (;;) {
        co_await NextFrame(_listenerLife);
        ReportPurchases();
        co_await Delay(Unscaled{1}, _listenerLife);
    }
}

// Tells the listener of each purchase once in this run. Those whose goods the player has got already are told without a network, too.
void LocalStore::ReportPurchases() {
    std::vector<Purchase> due;
    const auto add = [&](const Entry& e, DateTime given) {
        if (_reported.insert(e.number).second) due.push_back({e.number, e.product, e.chosen, given});
    };
    std::vector<const Entry*> had;
    for (const Entry& e : CurrentBooks().sold)
        if (BelongsToPlayer(e) && e.device == DeviceId()) had.push_back(&e);
    if (std::ssize(had) > kMaxKeptPurchases)
        had.erase(had.begin(), had.end() - kMaxKeptPurchases);  // guest and account together may have more
    for (const Entry* e : had) add(*e, e->given.IsSet() ? e->given : e->paid);
    if (AreLocalServicesReachable())
        for (const Entry& e : _books.open)
            if (BelongsToPlayer(e) && MayGoodsBeGivenOut(e)) add(e, {});
    for (const Purchase& purchase : due)
        if (!_onPaid(purchase)) _reported.erase(purchase.number);
}

bool LocalStore::IsPurchasePending(std::string_view product) {
    return std::ranges::any_of(
        CurrentBooks().open, [&](const Entry& e) { return BelongsToPlayer(e) && e.product == product && !_reported.contains(e.number); });
}

bool LocalStore::Acknowledge(const std::string& number, DateTime given) {
    return Change([&](PurchaseBooks& books) {
        const auto known = std::ranges::find(books.sold, number, &Entry::number);
        if (known != books.sold.end()) known->given = given;
        const auto entry = std::ranges::find(books.open, number, &Entry::number);
        if (entry == books.open.end()) return;
        if (std::exchange(entry->isReportedAgain, false)) return void(_reported.erase(number));
        const std::string player = entry->player;
        entry->given = given;
        books.sold.push_back(std::move(*entry));
        books.open.erase(entry);
        if (std::ranges::count(books.sold, player, &Entry::player) > kMaxKeptPurchases)
            books.sold.erase(std::ranges::find(books.sold, player, &Entry::player));
    });
}

}  // namespace outside
