// Who buys something gets it, and gets it once, whatever happens in between.
#include <fstream>
#include <thread>

#include "analytics/tracking_service.h"
#include "economy/money_service.h"
#include "engine/templates.h"
#include "foundation/questions.h"
#include "foundation/ui/view.h"
#include "heroes/hero_service.h"
#include "outside/outside.h"
#include "outside/store.h"
#include "playerdata/player_auth_service.h"
#include "shop/packs/shop_service.h"
#include "shop/purchases/iap_service.h"
#include "support/game_test.h"
#include "uikit/unlock_feature_service.h"

namespace fs = std::filesystem;

namespace {

constexpr const char* kGems = "gem_gem_1";  // a hundred of them

int Gems() { return PlayerService::Of<MoneyService>().GetMoney(MoneyType::gem).GetValueInInteger(); }
outside::Store& Store() { return *outside::Outside::Get().store; }

class Purchases : public testing::Test {
protected:
    Purchases() { Begin(); }
    void Begin() {
        const DateTime now = game ? game->Device().clock : DateTime::FromUnixSeconds(1'767'225'600);
        game.reset();
        game.emplace(GameTest::Options{.saves = folder / "saves", .cloud = folder / "cloud"});
        game->Device().clock = now;
        if (lacksStars) IAPConfirmService::SetGrant(IAPProductType::zodiac_pack, [](const std::string&) { return false; });
        game->Start();
        game->Play(3);
    }
    void Tell(const std::string& rules) { folder.Write("cloud/store.txt", rules); }
    void Ask(const std::string& product = kGems) {
        Singleton::Of<IAPService>().PurchasePack(product, "a pack").Forget();
        game->Play(0.5);
    }
    void Buy(const std::string& product = kGems) {
        Ask(product);
        game->Tap("local_card/_yes");
    }
    bool lacksStars = false;  // as a version from before the zodiac
    FreshFolder folder;
    std::optional<GameTest> game;
};

TEST_F(Purchases, AskOnceAndSayWhatItCosts) {
    const int gems = Gems();
    folder.Write("cloud/prices.txt", "gem_gem_2 = € 2.49\n");
    EXPECT_EQ(IAPHelper::GetPrice(kGems), "$0.99");
    EXPECT_EQ(IAPHelper::GetPrice("gem_gem_2"), "€ 2.49");
    EXPECT_EQ(IAPHelper::GetPrice("nothing"), "");
    Ask();
    const std::string words = game->TextOf("local_card/_text");
    for (const std::string& word : {std::string("a pack"), std::string("$0.99"), Store().Notice()})
        EXPECT_NE(words.find(word), words.npos) << words;
    game->Tap("local_card/_no");
    game->Play(3);
    EXPECT_EQ(Gems(), gems);
    Tell("answer = refused");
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

    // The goods are saved, and the store never heard of it: it reports them again.
    Tell("after = 5");
    Buy("gem_gem_2");
    for (std::error_code error = std::make_error_code(std::errc::io_error); error;) {  // the store writes beside the game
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

TEST_F(Purchases, ComeLateOrAreReportedTwice) {
    const int gems = Gems();
    Tell("after = 90");
    Buy();
    game->Play(3);
    EXPECT_EQ(Gems(), gems);
    EXPECT_TRUE(Singleton::Of<IAPService>().IsOnItsWay(kGems));
    Ask();
    EXPECT_FALSE(game->IsShown("local_card")) << "it is not sold a second time";
    game->Kill();
    Begin();
    EXPECT_EQ(Gems(), gems);
    game->Device().clock = game->Device().clock + Duration::FromSeconds(90);
    game->Play(3);
    EXPECT_EQ(Gems(), gems + 100);
    EXPECT_FALSE(Singleton::Of<IAPService>().IsOnItsWay(kGems));

    Tell("answer = twice");
    Buy("gem_gem_2");
    game->Play(5);
    Begin();
    EXPECT_EQ(Gems(), gems + 300);
}

// Nobody knows this product yet: the money is not lost, and not counted at each start.
TEST_F(Purchases, OfWhatThisVersionLacksWaitForTheNext) {
    lacksStars = true;
    Begin();
    Buy("special_zodiac");
    for (int start = 0; start < 2; ++start) {
        game->Play(3);
        EXPECT_EQ(PlayerService::Of<TrackingService>().GetIAPCount(), 1);
        Begin();
    }
    int given = 0;
    IAPConfirmService::SetGrant(IAPProductType::zodiac_pack, [&given](const std::string&) { return ++given > 0; });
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
    Begin();  // it comes again until it was taken
    ASSERT_TRUE(game->PlayUntil([&] { return game->IsShown("activity_first_purchase/paper/receiveBtn"); }, 10));
    game->Play(1);
    game->Back();
    game->Play(2);
    EXPECT_TRUE(PlayerService::Of<ShopService>().IsClaimedFirstPurchase());
    EXPECT_TRUE(PlayerService::Of<HeroService>().IsHeroOwned(104));
}

// A heap is taken, and a week ends while the page is open.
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

TEST_F(Purchases, TheSecondsOfPlayAreKept) {
    game->Play(20);
    game->Close();
    Begin();
    EXPECT_GT(PlayerService::Of<TrackingService>().GetOnlineTime(), 20);
    EXPECT_LT(PlayerService::Of<TrackingService>().GetOnlineTime(), 120);
}

}  // namespace
