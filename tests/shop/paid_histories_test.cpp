// In the end a player has all that he has paid for, and has it once, whatever happens to the store's answers, his devices, their clocks, the network
// and older copies of his game. Random histories of a guest, and of an account on two devices.
#include <set>

#include "economy/money_service.h"
#include "economy/resource_service.h"
#include "engine/log.h"
#include "engine/templates.h"
#include "foundation/questions.h"
#include "heroes/hero_service.h"
#include "outside/outside.h"
#include "playerdata/accounts.h"
#include "shop/membership/membership_service.h"
#include "shop/offers/segment_service.h"
#include "shop/packs/shop_pack_element.h"
#include "shop/passes/pass.h"
#include "shop/purchases/iap_service.h"
#include "uikit/ads_service.h"

namespace {

// A product that the player buys, with those of its rewards that he gets nowhere else, so that they can be counted in the end. Candy stands
// for gems, which are sold in the same way. Each paid season gives ore when it ends, so the ore tells how many seasons were paid.
struct Product {
    std::string id;
    int candy = 0, ore = 0, daysOfMembership = 0, daysWithoutAds = 0;
    bool hasHero = false, isPermanent = false;  // isPermanent: bought once and for good, so that it is no longer for sale
};
constexpr int kSeasonOre = 75, kChoicePackOre = 350;  // the ore that a paid season gives at its end, and that combo_choice_sale contains
const std::vector<Product> kProducts = {{"limited_candy", 200}, {"battle_pass_premium", 0, kSeasonOre},
    {"battle_pass_premium_gems", 0, kSeasonOre}, {"combo_company_sale", 0, kSeasonOre, 0, 0, true},
    {"bundle_hero_choice", 0, 0, 0, 0, true}, {"combo_choice_sale", 0, kChoicePackOre}, {"special_membership", 0, 0, 30},
    {"special_remove_ads", 0, 0, 0, 30}, {"special_auto_booster", 0, 0, 0, 0, false, true}, {"special_mine", 0, 0, 0, 0, false, true},
    {"flame_born_pass_premium"}, {"flame_born_pass_premium_plus"}};

ShopService& Packs() { return PlayerService::Of<ShopService>(); }
Pass& Season() { return Pass::Of(FeatureType::battle_pass); }
double AmountOf(MoneyType money) { return PlayerService::Of<MoneyService>().GetMoney(money).GetValueInInteger(); }
double Days(Duration time) { return time.TotalSeconds() / TimeConstant::SECONDS_OF_ONE_DAY; }

// Plays a random history of purchases and mishaps, and checks what the player owns at its end.
class History {
public:
    History(uint64_t seed, const std::set<int>& without) : _hasAccount(seed % 2) {
        const engine::LogSink before =
            engine::SetLogSink([](engine::LogLevel, std::string_view) {});  // keeps the expected errors out of the log
        engine::Random chance(seed);
        // The products that this player buys, some of them several times.
        const Product wanted[] = {chance.Pick(kProducts), chance.Pick(kProducts), chance.Pick(kProducts)};
        steps = chance.Range(5, 15);
        for (int i = 0; i < steps; ++i) {
            const int what = chance.Range(0, 17), device = chance.Range(0, 2), wish = chance.Range(0, 3);
            _randomBits = chance.Range(0, 1 << 20);
            if (!without.contains(i)) DoStep(what, _devices[_hasAccount ? device : 0], wanted[wish]);
        }
        End();
        engine::SetLogSink(before);
    }
    int steps;                  // how many random events the history has
    std::string story, errors;  // what happened, and what went wrong: empty if nothing did

private:
    struct Device {
        const char* name;
        std::unique_ptr<GameTest> game{};
        int copies = 0;                                   // copies of the device's save folder: one for each time the game was closed
        bool hasNetwork = true, hasToChooseCopy = false;  // hasToChooseCopy: the game asks whether the device's save or the cloud's counts
        double ahead = 0;                                 // days by which the device's clock is ahead; negative: behind
        DateTime turned{};                                // when the device's clock was last changed
    };
    struct Payment {
        Product product;
        std::string number;
        int hero;
        DateTime came{};  // when a device first had the goods
    };

    // Does what the random number `what` stands for: buys the product, closes the game, puts an old save back, turns the clock and so on.
    void DoStep(int what, Device& device, const Product& product) {
        if (what == 0) return BuyAsSomebodyElse();
        if (what == 1) device.hasNetwork = !device.hasNetwork;
        OpenGame(device);
        switch (what) {
            case 1: return NoteAndPlay(device, device.hasNetwork ? "has a network" : "has no network");
            case 2: return Close(device, true);
            case 3: return Close(device, false);
            case 4:
            case 5: return RestoreCopy(device);
            case 6:
            case 7:
                return TurnClock(
                    device, device.ahead != 0 ? 0 : std::array{-365., -40., -5., -0.02, 0.02, 5., 40., 365.}[_randomBits / 64 % 8]);
            case 8: return Wait(device, _randomBits / 64 % 8);
            case 9: return Wait(device, 31);
            default: return Buy(device, product);
        }
    }

    // ---------------------------------------------------------------- playing

    void Note(const Device& device, const std::string& what) {
        story += fmt::format("  day {:.1f}, {}: {}\n", Days(_now - kBegin), device.name, what);
    }

    void SetClockAndNetwork(Device& device) {
        // A game that has seen no later day than its clock shows can't know that the clock is behind.
        if (device.ahead < -1 && Days(_now - device.turned) + device.ahead > -2) device.ahead = 0, Note(device, "its clock is put right");
        const auto [low, high] = std::minmax(_devices[0].ahead, _devices[1].ahead);
        if (low < -1 && std::abs(high) > 1) _wereBothClocksWrong = true;
        device.game->Device().clock = _now + Duration::FromSeconds(device.ahead * TimeConstant::SECONDS_OF_ONE_DAY);
        device.game->Device().network = device.hasNetwork;
    }

    // Adds to the story what has happened to the device, and plays on it for a moment.
    void NoteAndPlay(Device& device, const std::string& what) {
        Note(device, what);
        SetClockAndNetwork(device);
        Play(device);
    }

    void OpenGame(Device& device) {
        for (Device& other : _devices)  // closes the game on the other device, or sometimes leaves it open
            if (&other != &device && !(_randomBits & 8)) Close(other, false);
        const bool isOpen = device.game != nullptr;
        if (!isOpen)
            device.game = std::make_unique<GameTest>(GameTest::Options{.saves = _folder / device.name, .cloud = _folder / "cloud"});
        device.game->Game().MakeCurrent();
        SetClockAndNetwork(device);
        if (isOpen) return;
        Asked().maxCampaignStage = [] { return 51001; };
        Asked().chooseCopy = [&device] { device.hasToChooseCopy = true; };
        BeginGame(device.game->Game());
        const auto isAsked = [&] { return device.game->IsShown("activity_data_conflict_select"); };
        device.game->PlayUntil([&] { return Singleton::Of<PlayerSaveLoadService>().IsStart || isAsked(); }, 60);
        if (isAsked()) Choose(device);
        Play(device);
    }

    // Plays for a moment, signs in or chooses a copy if that is due, and does some quests of the season.
    void Play(Device& device) {
        device.game->Play(3);
        if (_hasAccount && _randomBits & 16 && device.hasNetwork && !PlayerAuthService::IsAccountConnectedToAnyProvider()) SignIn(device);
        if (device.hasToChooseCopy && _randomBits & 1) Choose(device);
        Season().PrepareToEnter();
        while (Season().GetLevel() < 3) ResourceService::Add({ResourceType::battle_pass_exp, 0, 1}, EarnSource::daily_quest, "");
        device.game->Play(1);
        NotePaymentArrivals(device);
    }
    void NotePaymentArrivals(Device& device) {
        _now = std::max(_now, device.game->Device().clock - Duration::FromSeconds(device.ahead * TimeConstant::SECONDS_OF_ONE_DAY));
        for (Payment& one : _payments)
            if (!one.came.IsSet() && Packs().FindPurchase(one.number)) one.came = _now;
    }

    void Close(Device& device, bool isKilled) {
        if (!device.game) return;
        device.game->Game().MakeCurrent();
        if (isKilled) Note(device, "is killed"), device.game->Kill();
        device.game.reset();
        fs::copy(_folder / device.name, _folder / fmt::format("{} {}", device.name, ++device.copies), fs::copy_options::recursive);
    }

    // Replaces the device's files by an earlier copy of them, as a player does with a backup, and opens the game again.
    void RestoreCopy(Device& device) {
        if (device.ahead < 0) TurnClock(device, 0);  // a copy that has seen no later day can't tell that the clock is behind
        Close(device, false);
        const int copy = 1 + _randomBits / 64 % device.copies;
        Note(device, fmt::format("copy {} of {} is put back", copy, device.copies));
        fs::remove_all(_folder / device.name);
        fs::copy(_folder / fmt::format("{} {}", device.name, copy), _folder / device.name, fs::copy_options::recursive);
        const fs::path store = _folder / "cloud/store", aside = _folder / "books";
        const bool isHidden = _randomBits & 2 && fs::exists(store);
        if (isHidden) {
            Note(device, "the store's books cannot be read at first");
            fs::rename(store, aside);
            for (const char* file : {"purchases.json", "purchases.json.bak"}) fs::create_directories(store / file);
        }
        OpenGame(device);
        if (isHidden) fs::remove_all(store), fs::rename(aside, store);
        Play(device);
    }

    // Sets the device's clock ahead by so many days, or back if negative, and plays on.
    void TurnClock(Device& device, double ahead) {
        _wasClockWrong = true;
        device.ahead = ahead;
        device.turned = _now;
        NoteAndPlay(device, fmt::format("its clock is {} days ahead", ahead));
    }

    void Wait(Device& device, int days) {
        _now = _now + Duration::FromDays(days);
        NoteAndPlay(device, fmt::format("{} days have passed", days));
    }

    // ---------------------------------------------------------------- his account

    template <class T>
    static T Await(Device& device, engine::Task<T> task) {
        const auto answer = std::make_shared<std::optional<T>>();
        [](engine::Task<T> awaited, auto to) -> engine::Task<> { *to = co_await std::move(awaited); }(std::move(task), answer).Forget();
        device.game->PlayUntil([&] { return answer->has_value(); }, 60);
        return answer->value_or(T());
    }

    void SignIn(Device& device) {
        auto& accounts = *outside::Outside::Get().signIn;
        engine::Life& life = device.game->Game().Forever();
        const outside::SignIn::Identity marlo{outside::Provider::google, "google:marlo", "marlo@example.org", "Marlo"};
        const PlayerSaveLoadService::BindingToAccount hold;
        if (!accounts.Current()) return;
        Note(device, "signs in");
        if (Await(device, accounts.Bind(marlo, life)).error == 10) Await(device, accounts.SignInWith(marlo, life));
        device.hasToChooseCopy = Await(device, Singleton::Of<PlayerSaveLoadService>().LoadDataAfterBinding()) == LogicCode::DATA_CONFLICTED;
        Pub(nullptr, MessageId::on_binding_success);
        if (device.hasToChooseCopy) Choose(device);
    }

    // Chooses one of two copies of the game, and notes the purchases whose goods only the other copy has: they may be lost with it.
    void Choose(Device& device) {
        const bool isLocal = _randomBits & 4;
        Note(device, isLocal ? "chooses its own game" : "chooses the cloud's game");
        const auto has = [](bool local, const Payment& payment) {
            const auto shop = PlayerSaveLoadService::Slot<PlayerShopCollection>("player_shop").SnapshotFrom(local);
            return shop && std::ranges::find(shop->Purchases, payment.number, &PaidPurchase::Number) != shop->Purchases.end();
        };
        const auto oreIn = [](bool local) {
            const auto money = PlayerSaveLoadService::Slot<PlayerMoneyCollection>("player_moneys").SnapshotFrom(local);
            return money ? money->GetMoney(MoneyType::ore).GetValueInInteger() : 0;
        };
        auto oreGivenUp = oreIn(!isLocal) - oreIn(isLocal);
        for (const Payment& one : _payments) {
            const bool isSeason = one.product.ore == kSeasonOre, isSeasonOn = isSeason && !_wasClockWrong && Days(_now - one.came) < 0.5;
            // Both copies may know of a paid season that has given its ore only in the other one.
            const bool isOreGivenUp = isSeason && oreGivenUp >= kSeasonOre;
            if (!has(!isLocal, one) || (has(isLocal, one) && !isOreGivenUp) || isSeasonOn) continue;
            oreGivenUp -= one.product.ore;
            _givenUpPurchases.insert(one.number);
            Note(device, "- without " + one.product.id);
        }
        device.hasToChooseCopy = false;
        Singleton::Of<PlayerSaveLoadService>().SelectSnapshotAndSave(isLocal, true);
        device.game->Play(3);
    }

    // ---------------------------------------------------------------- buying

    void BuyAsSomebodyElse() {
        GameTest game({.saves = _folder / "neighbour", .cloud = _folder / "cloud"});
        game.Device().clock = _now;
        game.Start();
        game.Play(3);
        Singleton::Of<IAPService>().PurchasePack("limited_crystals", "crystals").Forget();
        PayInStore(game, "limited_crystals", "after = 100000");
        story += "  a neighbour buys crystals\n";
    }

    // Pays in the store's dialog and returns the purchase's number in the store; empty if the product was not for sale.
    std::string PayInStore(GameTest& game, const std::string& product, const std::string& answer) {
        _folder.Write("cloud/store.txt", answer);
        game.Play(0.5);
        if (!game.IsShown("local_card/_yes")) return {};
        game.Tap("local_card/_yes");
        game.Play(0.1);
        engine::Value books;
        engine::ReadFileWithBackup(_folder / "cloud/store/purchases.json", books);
        for (const char* page : {"open", "sold"})
            for (const engine::Value& entry : books["purchases"][page].AsList())
                if (entry["product"].AsText() == product &&
                    std::ranges::find(_payments, entry["number"].AsText(), &Payment::number) == _payments.end())
                    return entry["number"].AsText();
        return {};
    }

    void Buy(Device& device, const Product& product) {
        const std::string answer =
            std::array{"after = 0", "after = 0", "after = 90", "after = 100000", "answer = twice"}[_randomBits / 64 % 5];
        const std::vector<int> heroes = Packs().GetPoolHeroInHeroPack();
        // Not the first hero, whom the pack contains if the player chooses none.
        const int hero = product.hasHero && !heroes.empty() ? heroes.back() : 0;
        StartPurchase(device, product.id, hero);
        const std::string number = PayInStore(*device.game, product.id, answer);
        if (number.empty()) return NotePaymentArrivals(device);  // an earlier payment may have arrived meanwhile
        Note(device, fmt::format("buys {} ({})", product.id, answer));
        _payments.push_back({product, number, hero});
        NotePaymentArrivals(device);
        _randomBits & 32 ? Close(device, true) : Play(device);
    }

    // Starts a purchase in the way a player does, if the product is for sale to him now.
    static void StartPurchase(Device& device, const std::string& id, int hero) {
        if (id.find("pass") != id.npos) {
            Pass& pass = id.starts_with("flame") ? Pass::Of(FeatureType::flame_born_pass) : Season();
            if (pass.PrepareToEnter().IsSuccess() && pass.IsOffered(id) && !pass.IsSold(id) && !pass.IsPurchaseOnItsWay())
                Singleton::Of<IAPService>().PurchasePack(id, id).Forget();
        } else if (id.starts_with("combo")) {
            auto& combos = PlayerService::Of<SegmentService>();
            const ComboSegmentPackCsv& combo =
                *Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<SegmentConfigData>().FindBySaleProductId(id);
            if (!combos.IsOffered(combo)) return;
            combos.InitRewards();
            combos.ReplaceReward(combo.productId, SegmentChildPackType::HeroPack, 0, {ResourceType::hero, hero, 1});
            combos.ReplaceReward(
                combo.productId, SegmentChildPackType::Customized, 0, {MoneyType::ore, BigNumber(UnitType::normal, kChoicePackOre)});
            combos.Buy(combo, id).Forget();
        } else {
            const ShopGroup group = id.starts_with("special") ? ShopGroup::special : hero ? ShopGroup::bundle : ShopGroup::limited;
            auto& game = device.game->Game();
            for (const PlayerShop* pack : Packs().GetPacks(group)) {
                if (pack->PackData.gameProductId != id || !Packs().CanBuy(group, *pack)) continue;
                if (hero) Packs().SelectHeroInHeroPack(hero);
                auto* card = game.GetTemplates().Make("pack_card", &game.Interface())->Get<ShopPackElement>();
                card->group = group;
                card->InitData(*pack);
                card->purchaseBtn->Click();
            }
        }
    }

    // ---------------------------------------------------------------- the end

    // Puts clocks and network right, lets the store deliver all, and checks that everything paid for is there once.
    void End() {
        for (Device& device : _devices) Close(device, false), device.ahead = 0, device.hasNetwork = true;
        _now = _now + Duration::FromDays(2);
        _randomBits = (_randomBits | 1 | 16) & ~8;
        for (Device& device : _devices)
            if (_hasAccount) OpenGame(device), device.game->Play(70);
        OpenGame(_devices[0]);
        std::ranges::sort(_payments, {}, &Payment::came);
        for (const Payment& one : _payments) {
            const std::string& id = one.product.id;
            ExpectBetween(id + " has come", 1, 1, one.came.IsSet());
            if (one.hero) ExpectBetween(fmt::format("hero {}", one.hero), 1, 1, PlayerService::Of<HeroService>().IsHeroOwned(one.hero));
            if (id.starts_with("flame")) ExpectBetween(id, 1, 1, Pass::Of(FeatureType::flame_born_pass).IsSold(id));
            if (one.product.isPermanent) ExpectBetween(id + " is for sale", 0, 0, Packs().CanPurchaseShopSpecialPack(id).IsSuccess());
        }
        ExpectDays("days of the club", &Product::daysOfMembership, Days(PlayerService::Of<MembershipService>().GetTimeRemain()));
        const auto withoutAds = static_cast<double>(PlayerService::Of<AdsService>().GetRemoveAdRemainTime());
        ExpectDays("days without ads", &Product::daysWithoutAds, Days(Duration::FromSeconds(withoutAds)));
        ExpectSum("candy", &Product::candy, AmountOf(MoneyType::candy));
        ExpectBetween("somebody else's crystals", 0, 0, AmountOf(MoneyType::crystal));
        const auto golden = std::ranges::count(_payments, kSeasonOre, [](const Payment& one) { return one.product.ore; });
        for (int i = 0; i < golden + 2; ++i) Wait(_devices[0], 31);  // each new season uses up one of the paid passes that are left
        ExpectSum("ore", &Product::ore, AmountOf(MoneyType::ore));
    }

    void ExpectBetween(const std::string& what, double least, double most, double is) {
        if (is < least || is > most) errors += fmt::format("  WRONG: {}: {} to {} expected, {} came\n", what, least, most, is);
    }

    // Checks that the player has as much of a good, such as candy, as he has paid for. Purchases that he gave up with a copy of the game may
    // count or not, since an older copy can bring them back.
    void ExpectSum(const std::string& what, int Product::*good, double is) {
        int least = 0, most = 0;
        for (const Payment& one : _payments)
            most += one.product.*good, least += _givenUpPurchases.contains(one.number) ? 0 : one.product.*good;
        ExpectBetween(what, least, most, is);
    }

    // Checks how many paid days are left of a product that runs for a time. If a clock was wrong, one day may be missing, or used days may
    // have come back. If both clocks were wrong at once, the game can't know which of the days that it has seen are over.
    void ExpectDays(const std::string& what, int Product::*days, double is) {
        constexpr double kHour = 1. / 24;
        double left = 0, all = 0;
        DateTime since = kBegin;
        const auto pass = [&](DateTime to) { left = std::max(0., left - Days(to - std::exchange(since, to))); };
        for (const Payment& one : _payments)
            if (one.product.*days) pass(std::max(since, one.came)), left += one.product.*days, all += one.product.*days;
        pass(_now);
        const double least = _wereBothClocksWrong ? 0 : left - (_wasClockWrong ? 1 : kHour);
        ExpectBetween(what, least, _wasClockWrong ? all : left + kHour, is);
    }

    static constexpr DateTime kBegin = DateTime::FromUnixSeconds(1'767'225'600);
    const FreshFolder _folder;
    const bool _hasAccount;
    Device _devices[2]{{"home"}, {"away"}};
    DateTime _now = kBegin;
    std::vector<Payment> _payments;
    std::set<std::string> _givenUpPurchases;  // numbers of the purchases that were only in the copy that was not chosen: see Choose()
    int _randomBits = 0;                      // random bits that decide how the present step is done
    bool _wasClockWrong = false;
    bool _wereBothClocksWrong = false;  // at the same time and by more than a day, and at least one of them was behind
};

}  // namespace

// Plays a hundred random histories and checks that the player gets all he has paid for, and gets it once. SLOW=460 begins with seed 460. If a
// history fails, the test prints only those of its steps without which it would not fail.
TEST(SlowPaid, IsHisInTheEndAndOnce) {
    const char* slow = std::getenv("SLOW");
    if (!slow) GTEST_SKIP();
    const uint64_t first = std::strtoull(slow, nullptr, 10);
    for (uint64_t seed = first; seed < first + 100; ++seed) {
        const History history(seed, {});
        if (history.errors.empty()) continue;
        std::string story = history.story + history.errors;
        std::set<int> without;
        for (int i = history.steps; i-- > 0;) {
            without.insert(i);
            const History shorter(seed, without);
            if (shorter.errors.starts_with(history.errors.substr(0, 15))) story = shorter.story + shorter.errors;
            else without.erase(i);
        }
        ADD_FAILURE() << "seed " << seed << "\n" << story;
    }
}
