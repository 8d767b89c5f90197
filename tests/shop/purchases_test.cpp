// Who buys something gets it, and gets it once, whatever happens in between.
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <fstream>
#include <thread>

#include "analytics/tracking_service.h"
#include "foundation/questions.h"
#include "foundation/ui/view.h"
#include "heroes/hero_service.h"
#include "outside/outside.h"
#include "outside/store.h"
#include "playerdata/accounts.h"
#include "shop/membership/membership_service.h"
#include "shop/packs/shop_service.h"
#include "shop/passes/battle_pass_service.h"
#include "shop/passes/flame_born_pass_service.h"
#include "shop/purchases/iap_service.h"
#include "support/expect_error.h"
#include "support/close_all_views.h"
#include "uikit/ads_service.h"
#include "uikit/unlock_feature_service.h"

namespace {

constexpr const char* kGems = "gem_gem_1";  // a product of 100 gems

int Gems() { return PlayerService::Of<MoneyService>().GetMoney(MoneyType::gem).GetValueInInteger(); }
outside::Store& Store() { return *outside::Outside::Get().store; }

// While an object of this class exists, the test can write nothing to the disk, as if it were full.
struct FullDisk {
    FullDisk() {
        std::signal(SIGXFSZ, SIG_IGN);
        LimitFileSize(0);
    }
    FullDisk(const FullDisk&) = delete;
    ~FullDisk() { LimitFileSize({}); }

private:
    static void LimitFileSize(std::optional<rlim_t> bytes) {
        rlimit limit{};
        getrlimit(RLIMIT_FSIZE, &limit);
        limit.rlim_cur = bytes.value_or(limit.rlim_max);
        setrlimit(RLIMIT_FSIZE, &limit);
    }
};

class Purchases : public testing::Test {
protected:
    Purchases() { Begin(); }
    void Begin() {
        const DateTime now = game ? game->Device().clock : DateTime::FromUnixSeconds(1'767'225'600);
        game.reset();
        game.emplace(GameTest::Options{.saves = folder / "saves", .cloud = folder / "cloud"});
        game->Device().clock = now;
        if (lacksZodiacPack)
            IAPConfirmService::SetGrant(IAPProductType::zodiac_pack, [](const std::string&, const Payment&) { return false; });
        game->Start();
        game->Play(3);
    }
    void SetStoreAnswer(const std::string& rules) { folder.Write("cloud/store.txt", rules); }
    void StartPurchase(const std::string& product = kGems) {
        auto& shop = PlayerService::Of<ShopService>();
        const ShopIAPCsv* bundle = shop.ShopData().Find(ShopGroup::bundle, product);
        Singleton::Of<IAPService>().PurchasePack(product, "a pack", bundle ? shop.GetChosenHero(*bundle) : engine::Value()).Forget();
        game->Play(0.5);
    }
    void Buy(const std::string& product = kGems) {
        StartPurchase(product);
        game->Tap("local_card/_yes");
    }
    bool lacksZodiacPack = false;  // true: the game acts like an older version that can't give out the zodiac's pack
    FreshFolder folder;
    std::optional<GameTest> game;
};

TEST_F(Purchases, AskOnceAndSayWhatItCosts) {
    const int gems = Gems();
    folder.Write("cloud/prices.txt", "gem_gem_2 = € 2.49\n");
    EXPECT_EQ(IAPHelper::GetPrice(kGems), "$0.99");
    EXPECT_EQ(IAPHelper::GetPrice("gem_gem_2"), "€ 2.49");
    EXPECT_EQ(IAPHelper::GetPrice("nothing"), "");
    StartPurchase();
    const std::string words = game->TextOf("local_card/_text");
    for (const std::string& word : {std::string("a pack"), std::string("$0.99"), Store().Notice()})
        EXPECT_NE(words.find(word), words.npos) << words;
    game->Tap("local_card/_no");
    game->Play(3);
    EXPECT_EQ(Gems(), gems);
    SetStoreAnswer("answer = refused");
    Buy();
    game->Play(3);
    EXPECT_EQ(Gems(), gems);
    EXPECT_FALSE(PlayerService::Of<ShopService>().IsFirstPurchase());
}

TEST_F(Purchases, SurviveAnEndAtAnyMoment) {
    const int gems = Gems();
    Buy();
    game->Step(1.0 / 60);
    game->Kill();
    Begin();
    EXPECT_EQ(Gems(), gems + 100);
    EXPECT_EQ(PlayerService::Of<TrackingService>().GetIAPCount(), 1);

    // The game has saved the goods, but the store doesn't know that they have come, so it reports the purchase again.
    SetStoreAnswer("after = 5");
    Buy("gem_gem_2");
    // Copies again if the store was writing its files meanwhile.
    for (std::error_code error = std::make_error_code(std::errc::io_error); error;) {
        fs::remove_all(folder / "books");
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        fs::copy(folder / "cloud/store", folder / "books", fs::copy_options::recursive, error);
    }
    game->Play(8);
    EXPECT_EQ(Gems(), gems + 300);
    game->Kill();
    game.reset();
    fs::remove_all(folder / "cloud/store");
    fs::copy(folder / "books", folder / "cloud/store", fs::copy_options::recursive);
    Begin();
    game->Device().clock = game->Device().clock + Duration::FromSeconds(60);
    game->Play(5);
    EXPECT_EQ(Gems(), gems + 300);
    EXPECT_EQ(PlayerService::Of<TrackingService>().GetIAPCount(), 2);
}

// The disk was full when the goods were given out, so the purchase is still open in the store. The store reports it again after a hundred
// other purchases.
TEST_F(Purchases, AreKnownUntilTheStoreHasLetGo) {
    const ExpectError expected("written");
    const int gems = Gems();
    SetStoreAnswer("after = 1");
    Buy();
    {
        const FullDisk disk;
        game->Play(3);
        EXPECT_EQ(Gems(), gems + 100);
    }
    SetStoreAnswer("after = 0");
    for (int i = 0; i < 101; ++i) {
        Singleton::Of<IAPService>().PurchasePack("gem_gem_2", "gems").Forget();
        game->Step(0.1);
        game->Find<engine::Button>("local_card/_yes")->Click();
        game->PlayUntil([&] { return Gems() == gems + 100 + (i + 1) * 200; }, 5);
    }
    game->Play(5);
    Begin();
    EXPECT_EQ(Gems(), gems + 100 + 101 * 200);
}

// The clock is a year ahead while the player pays, and is put right before the goods arrive.
TEST_F(Purchases, ArriveAlsoWhenTheClockWasAhead) {
    PlayerService::Of<BattlePassService>().ClaimAll();  // so that the end of the season pays no gems during the test
    const int gems = Gems();
    const DateTime now = game->Device().clock;
    game->Device().clock = now + Duration::FromDays(365);
    SetStoreAnswer("after = 90");
    Buy();
    game->Device().clock = now;
    game->Play(3);
    EXPECT_EQ(Gems(), gems + 100);
    EXPECT_FALSE(Singleton::Of<IAPService>().IsPurchasePending(kGems));
}

// The clock was a year ahead once. Now it falls back by five days, the player buys days without ads, and the clock is put right.
TEST_F(Purchases, OfDaysWithoutAdsLastIfTheClockIsAheadAndLaterBehind) {
    const auto playAfterDays = [this](int days) {
        game->Device().clock = game->Device().clock + Duration::FromDays(days);
        Begin();
    };
    playAfterDays(365);
    playAfterDays(-365);
    playAfterDays(-5);
    PlayerService::Of<AdsService>().OnAddNewRemoveAd(30);
    playAfterDays(5);
    EXPECT_NEAR(static_cast<double>(PlayerService::Of<AdsService>().GetRemoveAdRemainTime()) / 86'400, 30, 0.1);
}

// The game runs on two devices of one player: the goods come to the one that bought them, and to the other at its next start.
TEST_F(Accounts, GoodsComeToTheDeviceThatBoughtThem) {
    PlayOnFirstDevice();
    GameTest other(first);
    other.Start();
    IAPConfirmService::Listen();
    GameTest game(second);
    BindSecondDevice(game);
    Choose(game, "cloudData");
    IAPConfirmService::Listen();
    folder.Write("cloud/store.txt", "after = 90");
    Singleton::Of<IAPService>().PurchasePack(kGems, "a pack").Forget();
    TapWhenShown(game, "local_card/_yes");
    for (GameTest* one : {&other, &game}) {
        one->Game().MakeCurrent();
        one->Device().clock = game.Device().clock + Duration::FromSeconds(90);
        one->Play(3);
        EXPECT_EQ(Gems(), one == &game ? "600" : "500");
    }
}

TEST_F(Purchases, ComeLateOrAreReportedTwice) {
    const int gems = Gems();
    SetStoreAnswer("after = 90");
    Buy();
    game->Play(3);
    EXPECT_EQ(Gems(), gems);
    EXPECT_TRUE(Singleton::Of<IAPService>().IsPurchasePending(kGems));
    StartPurchase();
    EXPECT_FALSE(game->IsShown("local_card")) << "it is not sold a second time";
    game->Kill();
    Begin();
    EXPECT_EQ(Gems(), gems);
    game->Device().clock = game->Device().clock + Duration::FromSeconds(90);
    game->Play(3);
    EXPECT_EQ(Gems(), gems + 100);
    EXPECT_FALSE(Singleton::Of<IAPService>().IsPurchasePending(kGems));

    SetStoreAnswer("answer = twice");
    Buy("gem_gem_2");
    game->Play(5);
    Begin();
    EXPECT_EQ(Gems(), gems + 300);
}

// Two players of one machine. The second starts without a network, so he has no id yet.
TEST_F(Purchases, TwoGamesAtOneStoreKeepEachOthers) {
    SetStoreAnswer("after = 60");
    GameTest second({.saves = folder / "second", .cloud = folder / "cloud"});
    const int gems = Gems();
    for (GameTest* one : {&*game, &second}) {
        one->Game().MakeCurrent();
        if (one == &second) {
            one->Device().clock = game->Device().clock + Duration::FromSeconds(60);
            one->Device().network = false;
            one->Start();
            one->Play(3);
            one->Device().network = true;
            one->Play(70);
            EXPECT_EQ(Gems(), gems);
        }
        one->Play(3);
        Singleton::Of<IAPService>().PurchasePack(kGems, "a pack").Forget();
        one->Play(0.5);
        one->Tap("local_card/_yes");
        one->Play(1);
    }
    for (GameTest* one : {&*game, &second}) {
        one->Game().MakeCurrent();
        one->Device().clock = one->Device().clock + Duration::FromSeconds(60);
        one->Play(3);
        EXPECT_EQ(Gems(), gems + 100);
    }
}

// A guest puts yesterday's copy of his saves back. He is given each purchase made since then again, once: the days without ads still end on the
// same day, and the hero pack brings the hero that he had chosen when he bought it.
TEST_F(Purchases, AreInAnOlderCopyThatWasPutBack) {
    Buy("gem_gem_2");
    game->Play(20);
    game->Close();
    fs::copy(folder / "saves", folder / "yesterday", fs::copy_options::recursive);
    Begin();
    const int gems = Gems(), hero = PlayerService::Of<ShopService>().GetPoolHeroInHeroPack().back();
    const auto expectAll = [&](const char* where, long daysWithoutAds) {
        EXPECT_EQ(Gems(), gems + 100) << where;
        EXPECT_EQ(std::lround(static_cast<double>(PlayerService::Of<AdsService>().GetRemoveAdRemainTime()) / 86'400), daysWithoutAds)
            << where;
        EXPECT_TRUE(PlayerService::Of<HeroService>().IsHeroOwned(hero)) << where;
    };
    PlayerService::Of<ShopService>().SelectHeroInHeroPack(hero);
    for (const char* product : {kGems, "special_remove_ads", "bundle_hero_choice"}) {
        Buy(product);
        game->Play(5);
        CloseAllViews(*game);
    }
    expectAll("at once", 30);
    game->Device().clock = game->Device().clock + Duration::FromDays(10);
    for (int start = 0; start < 2; ++start) {
        Begin();
        expectAll("nothing comes twice", 20);
    }
    game->Close();
    fs::remove_all(folder / "saves");
    fs::rename(folder / "yesterday", folder / "saves");
    const fs::path book = folder / "cloud/store/purchases.json";
    const ExpectError unreadable("purchases.json");
    fs::rename(book, folder / "book");
    fs::create_directory(book);  // a folder in place of the file makes the store's list unreadable for a moment
    Begin();
    EXPECT_EQ(Gems(), gems);
    fs::remove(book);
    fs::rename(folder / "book", book);
    game->Play(5);
    expectAll("yesterday's", 20);
    Begin();
    expectAll("yesterday's, once", 20);

    // If only the list of purchases is lost, the player still has the goods, so they don't come again.
    const ExpectError expected("is damaged");
    game.reset();
    for (const char* copy : {"saves/player_shop.json", "saves/player_shop.json.bak"}) folder.Write(copy, "torn");
    Begin();
    EXPECT_EQ(Gems(), gems + 100);
}

// If the disk is full, the store refuses the purchase: it is not paid, and its goods never come.
TEST_F(Purchases, OnAFullDiskAreRefusedForGood) {
    const ExpectError expected("written");
    const int gems = Gems();
    StartPurchase();
    {
        const FullDisk disk;
        game->Tap("local_card/_yes");
        game->Play(1);
    }
    EXPECT_EQ(Gems(), gems);
    Buy("gem_gem_2");
    game->Play(3);
    Begin();
    EXPECT_EQ(Gems(), gems + 200);
}

// A player who is new on a full disk gets his id saved as soon as there is room, so that his purchases are still his after a restart.
TEST_F(Purchases, OfWhoFirstCameOnAFullDiskStayHis) {
    const ExpectError expected("written"), noCloud("cloud cannot be opened"), noSchedule("SERVER_ADMIN");
    game.reset();
    fs::remove_all(folder / "saves");
    for (const char* copy : {"saves.device", "saves.device.bak"}) fs::remove(folder / copy);
    fs::remove_all(folder / "cloud");
    {
        const FullDisk disk;
        Begin();
    }
    game->Play(4);
    const std::string player = PlayerSaveLoadService::CurrentPlayerId();
    const int gems = Gems();
    Buy();
    game->Play(3);
    Begin();
    EXPECT_EQ(PlayerSaveLoadService::CurrentPlayerId(), player);
    EXPECT_EQ(Gems(), gems + 100);
}

// The folder of the saves cannot be written, but that of the store can. The next start will not know a new player's id, nor what was paid under it.
TEST_F(Purchases, OfWhomTheNextStartWillNotKnowAreRefused) {
    const ExpectError expected("cannot be written");
    game.reset();
    fs::remove_all(folder / "saves");
    for (const char* copy : {"saves.device", "saves.device.bak"}) fs::remove(folder / copy);
    const fs::path obstacle = folder / "saves.device.new";
    fs::create_directories(obstacle / "in the way");
    Begin();
    const int gems = Gems();
    Buy();
    game->Play(5);
    EXPECT_EQ(Gems(), gems);
    EXPECT_FALSE(fs::exists(folder / "cloud/store/purchases.json")) << "it was paid";
    fs::remove_all(obstacle);
    game->Play(4);
    Buy();
    game->Play(3);
    Begin();
    EXPECT_EQ(Gems(), gems + 100);
}

// A product that this version doesn't know: the purchase waits for a version that does, and is counted only once.
TEST_F(Purchases, OfWhatThisVersionLacksWaitForTheNext) {
    lacksZodiacPack = true;
    Begin();
    Buy("special_zodiac");
    for (int start = 0; start < 2; ++start) {
        game->Play(3);
        EXPECT_EQ(PlayerService::Of<TrackingService>().GetIAPCount(), 1);
        Begin();
    }
    int given = 0;
    IAPConfirmService::SetGrant(IAPProductType::zodiac_pack, [&given](const std::string&, const Payment&) { return ++given > 0; });
    IAPConfirmService::Listen();
    game->Play(3);
    EXPECT_EQ(given, 1);
    EXPECT_EQ(PlayerService::Of<TrackingService>().GetIAPCount(), 1);
    IAPConfirmService::Listen();
    game->Play(3);
    EXPECT_EQ(given, 1);
}

TEST_F(Purchases, TheFirstBringsAPresent) {
    ShopService& shop = PlayerService::Of<ShopService>();
    Buy("bundle_starter");
    ASSERT_TRUE(game->PlayUntil([&] { return game->IsShown("modal_show_rewards"); }, 10));
    game->Play(1);
    game->Back();
    ASSERT_TRUE(game->PlayUntil([&] { return game->IsShown("activity_first_purchase"); }, 10));
    EXPECT_TRUE(shop.CanClaimFirstPurchase());
    game->Kill();
    Begin();  // the present is offered at each start until the player takes it
    ASSERT_TRUE(game->PlayUntil([&] { return game->IsShown("activity_first_purchase/paper/receiveBtn"); }, 10));
    game->Play(1);
    game->Back();
    game->Play(2);
    EXPECT_TRUE(PlayerService::Of<ShopService>().IsClaimedFirstPurchase());
    EXPECT_TRUE(PlayerService::Of<HeroService>().IsHeroOwned(104));
}

// The goods come while the game is closed. The next start shows them first, and then the present for the first purchase.
TEST_F(Purchases, TheThanksComeAfterTheGoods) {
    SetStoreAnswer("after = 90");
    Buy("bundle_starter");
    game->Close();
    game->Device().clock = game->Device().clock + Duration::FromSeconds(90);
    Begin();
    const auto isShown = [&](const char* view) { return [this, view] { return game->IsShown(view); }; };
    ASSERT_TRUE(game->PlayUntil(isShown("modal_show_rewards"), 10));
    EXPECT_FALSE(game->IsShown("activity_first_purchase"));
    game->Play(1);
    game->Back();
    EXPECT_TRUE(game->PlayUntil(isShown("activity_first_purchase"), 10));
}

// The open page shows a pack as sold out once it is bought, and as for sale when the week ends.
TEST_F(Purchases, ThePageFollowsThem) {
    Object* place = Object::Make("place", &game->Game().Interface());
    place->SetAnchors({0, 0}, {1, 1});
    auto* page = game->Game().GetTemplates().Make("sheet_shop_limited", place)->Get<Sheet>();
    page->WillEnter({}).Forget();
    game->Play(1);
    EXPECT_EQ(game->TextOf("sheet_shop_limited/daily/tins[0]/packNameTxt"), "A taste (0/1)");
    const std::string gems = "sheet_shop_limited/gems/heaps[1]";
    game->Tap(gems + "/purchaseBtn");
    game->Play(0.5);
    game->Tap("local_card/_yes");
    game->Play(2);
    EXPECT_TRUE(game->IsShown(gems + "/soldOutObj"));
    EXPECT_FALSE(game->IsShown(gems + "/purchaseBtn"));
    game->Device().clock = game->Device().clock + Duration::FromDays(7);
    game->Play(3);
    EXPECT_FALSE(game->IsShown(gems + "/soldOutObj"));
    EXPECT_TRUE(game->IsShown(gems + "/purchaseBtn"));
}

TEST_F(Purchases, ThePresentIsShownOnceToWhoHasBoughtNothing) {
    Asked().maxCampaignStage = [] { return 51001; };
    Singleton::Of<UnlockFeatureService>().ReloadData();
    for (const bool isShown : {true, false}) {
        Pub(nullptr, MessageId::unlock_feature_has_new_unlocked, std::vector{FeatureType::first_purchase});
        game->Play(3);
        EXPECT_EQ(game->IsShown("activity_first_purchase"), isShown);
        if (isShown) game->Tap("activity_first_purchase/paper/tapToCloseBtn");
        game->Play(2);
    }
    EXPECT_FALSE(PlayerService::Of<HeroService>().IsHeroOwned(104));
}

// A guest switches to the game of his account before the goods of a purchase have come. He gets them there, and keeps what he has bought
// for good.
TEST_F(Accounts, WhatAGuestHasPaidGoesWithHim) {
    PlayOnFirstDevice();
    GameTest game(second);
    game.Start();
    PlayerService::Of<AdsService>().OnAddNewRemoveAd(AdConstant::INFINITY_DURATION);
    IAPConfirmService::Listen();
    Singleton::Of<IAPService>().PurchasePack("gem_gem_2", "gems that stay with the guest's game").Forget();
    TapWhenShown(game, "local_card/_yes");
    EXPECT_NE(Gems(), "0");
    CloseAllViews(game);
    folder.Write("cloud/store.txt", "after = 90");
    Singleton::Of<IAPService>().PurchasePack(kGems, "a pack").Forget();
    TapWhenShown(game, "local_card/_yes");
    Bind(game, "marlo@example.org");
    TapWhenShown(game, "modal_pop_up_confirm/_buttonYes");  // yes: go on with the account's game
    ASSERT_TRUE(game.IsShown("activity_data_conflict_select"));
    game.Device().clock = game.Device().clock + Duration::FromSeconds(90);
    game.Play(3);  // the purchase waits until the player has chosen a copy
    Choose(game, "cloudData");
    game.Play(3);
    EXPECT_EQ(Gems(), "600");
    EXPECT_TRUE(PlayerService::Of<AdsService>().CanActiveRemoveAd());
    game.Close();
    GameTest again(second);
    again.Start();
    EXPECT_EQ(Gems(), "600");
    EXPECT_TRUE(PlayerService::Of<AdsService>().CanActiveRemoveAd());
}

// How much the player has of each thing that is sold for good or for a time. An open pass and a pack that is sold out for good count as 1.
std::map<std::string, int64_t> CountLastingPurchases() {
    std::map<std::string, int64_t> sold;
    for (const int hero : PlayerService::Of<HeroService>().GetAllHeroesOwned()) sold["hero " + std::to_string(hero)] = 1;
    ShopService& shop = PlayerService::Of<ShopService>();
    for (const PlayerShop* pack : shop.GetShopSpecialPacks())
        if (!shop.CanPurchaseShopSpecialPack(pack->PackData.gameProductId).IsSuccess()) sold[pack->PackData.gameProductId] = 1;
    const auto days = [](double seconds) { return std::lround(seconds / TimeConstant::SECONDS_OF_ONE_DAY); };
    sold["days without ads"] = days(PlayerService::Of<AdsService>().GetRemoveAdRemainTime());
    sold["days of membership"] = days(PlayerService::Of<MembershipService>().GetTimeRemain().TotalSeconds());
    sold["golden side"] = PlayerService::Of<BattlePassService>().IsUnlockPremium();
    auto& flame = PlayerService::Of<FlameBornPassService>();
    sold["the flame's plus"] = flame.IsUnlockPremiumPlus();
    sold["the flame's level"] = flame.GetLevel();
    sold["present of the first purchase"] = shop.IsFirstPurchase();
    return sold;
}

TEST_F(Accounts, WhatWasSoldForGoodIsInWhicheverGameHeChooses) {
    PlayOnFirstDevice();
    {
        GameTest guest(second);
        guest.Start();
        const auto nothing = CountLastingPurchases();
        for (const auto& [id, product] : Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<IAP::IAPProductsData>().products)
            if (id != "special_remove_all_ads") IAPConfirmService::OnPurchaseSuccessAction(product);
        const auto bought = CountLastingPurchases();
        for (const auto& [what, amount] : nothing)
            if (!what.starts_with("hero")) EXPECT_GT(bought.at(what), amount) << what;
        guest.Close();
    }
    GameTest game(second);
    game.Start();
    CloseAllViews(game);
    const auto bought = CountLastingPurchases();
    Bind(game, "marlo@example.org");
    TapWhenShown(game, "modal_pop_up_confirm/_buttonYes");  // yes: go on with the account's game
    Choose(game, "cloudData");
    EXPECT_EQ(Gems(), "500");
    EXPECT_EQ(CountLastingPurchases(), bought);
    game.Close();
    GameTest again(second);
    again.Start();
    EXPECT_EQ(CountLastingPurchases(), bought);
}

// The player has bought the same products on both devices before he signs in on the second one. Choosing between the device's save and
// the cloud's once more adds nothing.
TEST_F(Accounts, WhatWasBoughtForATimeInBothGamesAddsUp) {
    const auto buy = [] {
        const auto& catalogue = Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<IAP::IAPProductsData>();
        for (const char* id : {"special_remove_ads", "special_membership", "battle_pass_premium"})
            IAPConfirmService::OnPurchaseSuccessAction(*catalogue.TryGetProductData(id));
    };
    const auto days = [] {
        return std::pair(std::lround(PlayerService::Of<MembershipService>().GetTimeRemain().TotalSeconds() / 86400),
            std::lround(static_cast<double>(PlayerService::Of<AdsService>().GetRemoveAdRemainTime()) / 86400));
    };
    PlayOnFirstDevice();
    {
        GameTest game(first);
        game.Start();
        buy();
        game.Play(70);
    }
    GameTest game(second);
    game.Device().clock = game.Device().clock + Duration::FromDays(10);
    game.Start();
    buy();
    CloseAllViews(game);
    Bind(game, "marlo@example.org");
    TapWhenShown(game, "modal_pop_up_confirm/_buttonYes");  // yes: go on with the account's game
    Choose(game, "cloudData");
    EXPECT_EQ(days(), std::pair(50L, 50L));
    for (const bool isLocal : {true, false}) {
        Singleton::Of<PlayerSaveLoadService>().SelectSnapshotAndSave(isLocal, true);
        EXPECT_EQ(days(), std::pair(50L, 50L));
    }
    for (const bool isOpen : {true, true, false}) {  // the two payments open the premium track of this season and of the next
        PlayerService::Of<BattlePassService>().PrepareToEnter();
        EXPECT_EQ(PlayerService::Of<BattlePassService>().IsUnlockPremium(), isOpen);
        game.Device().clock = game.Device().clock + Duration::FromDays(31);
    }
}

// The player restores a backup that is older than his purchase of a month's membership, and the game adds that month again while offline. Once
// online, he has to choose between the device's save and the cloud's: with either one he is a member for one month, not two.
TEST_F(Accounts, AMonthStaysOneWhicheverCopyHeChooses) {
    const auto days = [] { return std::lround(PlayerService::Of<MembershipService>().GetTimeRemain().TotalSeconds() / 86400); };
    PlayOnFirstDevice();
    fs::copy(first.saves, folder / "older", fs::copy_options::recursive);
    {
        GameTest game(first);
        game.Start();
        IAPConfirmService::Listen();
        Singleton::Of<IAPService>().PurchasePack("special_membership", "the club").Forget();
        TapWhenShown(game, "local_card/_yes");
        game.Play(70);
        game.Close();
    }
    for (const char* side : {"localData", "cloudData"}) {
        fs::remove_all(first.saves);
        fs::copy(folder / "older", first.saves, fs::copy_options::recursive);
        GameTest game(first);
        game.Device().network = false;
        game.Start();
        game.Play(3);
        EXPECT_EQ(days(), 30);
        CloseAllViews(game);
        game.Device().network = true;
        ASSERT_TRUE(game.PlayUntil([&] { return game.IsShown("activity_data_conflict_select"); }, 90));
        Choose(game, side);
        game.Play(3);
        EXPECT_EQ(days(), 30) << side;
        game.Close();
    }
}

// The player's other computer has an older version of the game, which saves purchases without their numbers.
TEST_F(Purchases, CountOnceAlsoWhenAnOlderVersionHasSavedThem) {
    constexpr int64_t kMonth = 30 * TimeConstant::SECONDS_OF_ONE_DAY;
    PlayerMembershipCollection here, there;
    for (const char* number : {"first", "second"}) {
        here.Time().Add(kMonth, {{number, TimeService::CurrentTime()}});
        game->Play(1);
    }
    engine::LoadValue(there, engine::ToValue(here));
    for (TimePurchase& one : there.MembershipPurchases) one.Number.clear();
    there.Time().Add(kMonth);
    EXPECT_TRUE(here.Time().Join(there.Time()));
    EXPECT_FALSE(there.Time().Join(here.Time()));
    for (PlayerMembershipCollection* copy : {&here, &there}) EXPECT_NEAR(static_cast<double>(copy->Time().Left()), 3 * kMonth, 5);
}

// The clock was ahead during a hundred other purchases, so the purchase of this test looks older than all of them.
TEST_F(Purchases, CountOnceAlsoAfterAHundredOthers) {
    const DateTime later = TimeService::CurrentTime() + Duration::FromDays(40);
    for (int i = 0; i < 100; ++i) PlayerService::Of<ShopService>().KeepPurchase({{std::to_string(i), later}, true, true});
    Buy();
    game->Play(3);
    const int gems = Gems();
    Begin();
    EXPECT_EQ(Gems(), gems);
}

TEST_F(Purchases, TheSecondsOfPlayAreKept) {
    game->Play(20);
    game->Close();
    Begin();
    EXPECT_GT(PlayerService::Of<TrackingService>().GetOnlineTime(), 20);
    EXPECT_LT(PlayerService::Of<TrackingService>().GetOnlineTime(), 120);
}

TEST_F(Purchases, AClockThatWasAheadAtTheStartTakesNoSecondsOfPlay) {
    PlayerService::Of<PlayerAuthService>().OnLogin();
    game->Device().clock = game->Device().clock - Duration::FromSeconds(600);
    game->Play(2);
    const double before = PlayerService::Of<TrackingService>().GetOnlineTime();
    game->Play(20);
    EXPECT_NEAR(PlayerService::Of<TrackingService>().GetOnlineTime() - before, 20, 2);
}

// Buys until it is killed, and writes a letter to `out` for each step: "!" the game has started, "a" it is about to pay, "p" it has paid.
void BuyUntilKilled(const GameTest::Options& options, int out) {
    GameTest game(options);
    game.Start();
    game.Play(1);
    const auto tell = [out](char c) {
        if (write(out, &c, 1) != 1) _exit(1);
    };
    tell('!');
    for (;;) {
        const auto outcome = std::make_shared<std::optional<outside::Store::Outcome>>();
        [](auto to) -> Task<> { *to = co_await Store().Buy({kGems, "gems", "$1"}, engine::Game::Current().Forever()); }(outcome).Forget();
        game.Step(0.1);
        tell('a');
        game.Find<engine::Button>("local_card/_yes")->Click();
        while (!*outcome) game.Step(1.0 / 60);
        if (*outcome == outside::Store::Outcome::Paid) tell('p');
    }
}

// Two games at one store at once, real processes that are killed at any moment.
TEST(SlowCustomers, GetWhatTheyPaidOnceHoweverOftenTheyAreKilled) {
    if (!std::getenv("SLOW")) GTEST_SKIP();
    const FreshFolder folder;
    struct Customer {
        GameTest::Options options;
        int asked = 0, paid = 0, process = 0, out = 0;  // purchases begun, purchases paid, the process's id, the pipe from it
    } customers[] = {{{.saves = folder / "one", .cloud = folder / "cloud"}}, {{.saves = folder / "two", .cloud = folder / "cloud"}}};
    int before = 0;
    for (Customer& one : customers) {
        GameTest game(one.options);
        game.Start();
        before = Gems();
    }
    for (int round = 0; round < 60; ++round) {
        for (Customer& one : customers) {
            int ends[2];
            ASSERT_EQ(pipe(ends), 0);
            one.process = fork();
            if (one.process == 0) BuyUntilKilled(one.options, ends[1]);
            close(ends[1]);
            one.out = ends[0];
        }
        for (Customer& one : customers) {
            char sign = 0;
            ASSERT_EQ(read(one.out, &sign, 1), 1);
        }
        usleep(static_cast<useconds_t>(round * 7919 % 300'000));
        for (Customer& one : customers) {
            kill(one.process, SIGKILL);
            waitpid(one.process, nullptr, 0);
            for (char sign; read(one.out, &sign, 1) == 1;) ++(sign == 'p' ? one.paid : one.asked);
            close(one.out);
        }
    }
    for (Customer& one : customers) {
        GameTest game(one.options);
        game.Start();
        game.Play(5);
        const int got = (Gems() - before) / 100;
        std::printf("asked %d, was told %d, got %d\n", one.asked, one.paid, got);
        EXPECT_GE(got, one.paid);
        EXPECT_LE(got, one.asked);
        EXPECT_GT(got, 0);
        const auto shop = PlayerSaveLoadService::Slot<PlayerShopCollection>("player_shop").GetSnapshot();
        EXPECT_EQ(shop->Purchases.size(), static_cast<size_t>(got));
    }
}

}  // namespace
