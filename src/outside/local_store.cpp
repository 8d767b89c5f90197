#include "outside/local_store.h"

#include <algorithm>

#include "engine/game.h"
#include "engine/log.h"
#include "outside/local_card.h"
#include "outside/local_settings.h"
#include "outside/outside.h"

namespace outside {

using namespace engine;

static constexpr const char* kBooks = "purchases";

LocalStore::Books& LocalStore::Open() {
    if (_files) return _books;
    _files = std::make_unique<SaveStore>(Game::Current().GetOptions().cloud / "store");
    Value books;
    if (_files->Read(kBooks, books) == ReadStatus::Failed) LogError("the local store cannot read its books");
    LoadValue(_books, books);
    return _books;
}

bool LocalStore::Write() {
    _files->Put(kBooks, SaveValue(_books));
    return _files->Flush();
}

std::string LocalStore::Price(std::string_view product) {
    const Settings prices = ReadSettings("prices.txt");
    const auto price = prices.find(product);
    return price == prices.end() ? std::string() : price->second;
}

std::string LocalStore::Notice() { return Told("local_store_text"); }

Task<Store::Outcome> LocalStore::Buy(Offer offer, Life& life) {
    if (!IsReachable()) co_return Outcome::Refused;
    const std::string price = Price(offer.product);
    const auto answer =
        co_await LocalCard::Ask(Told("local_store"), offer.name + "\n" + (price.empty() ? offer.price : price) + "\n" + Notice(),
            Told("local_buy"), Told("local_cancel"), 0, false, life);
    if (!answer.yes) co_return Outcome::Cancelled;
    Settings rules = ReadSettings("store.txt");
    if (_player.empty() || rules["answer"] == "refused") co_return Outcome::Refused;
    const double after = std::strtod(rules["after"].c_str(), nullptr);
    const std::string number = SecretText(20, "ABCDEFGHJKLMNPQRSTUVWXYZ23456789");
    Open().open.push_back(
        {number, offer.product, _player, Game::Current().GetDevice().UtcNow() + Duration::FromSeconds(after), rules["answer"] == "twice"});
    if (!Write()) {  // what is not in the books was not paid
        _books.open.pop_back();
        co_return Outcome::Refused;
    }
    Report();
    co_return after > 0 ? Outcome::OnItsWay : Outcome::Paid;
}

void LocalStore::Listen(std::string player, Listener onPaid) {
    _player = std::move(player);
    _onPaid = std::move(onPaid);
    _reported.clear();
    Reporting().Forget();
}

Task<> LocalStore::Reporting() {
    _listening.Restart();
    for (;;) {
        co_await NextFrame(_listening);
        Report();
        co_await Delay(Unscaled{1}, _listening);
    }
}

void LocalStore::Report() {
    if (!IsReachable()) return;
    const DateTime now = Game::Current().GetDevice().UtcNow();
    std::vector<Purchase> due;
    for (const Entry& e : Open().open)
        if (e.player == _player && e.due <= now && _reported.insert(e.number).second) due.push_back({e.number, e.product});
    for (const Purchase& purchase : due) _onPaid(purchase);
}

bool LocalStore::IsOnItsWay(std::string_view product) {
    return std::ranges::any_of(
        Open().open, [&](const Entry& e) { return e.player == _player && e.product == product && !_reported.contains(e.number); });
}

void LocalStore::Done(const std::string& number) {
    const auto entry = std::ranges::find(Open().open, number, &Entry::number);
    if (entry == _books.open.end()) return;
    if (std::exchange(entry->isReportedAgain, false)) _reported.erase(number);
    else _books.open.erase(entry);
    Write();
}

}  // namespace outside
