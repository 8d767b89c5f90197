// What the shop has to offer, and when.
#include "foundation/localize_service.h"
#include "foundation/questions.h"
#include "heroes/hero_service.h"
#include "playerdata/player_auth_service.h"
#include "playerdata/schedule/server_admin_load_service.h"
#include "shop/membership/membership_service.h"
#include "shop/packs/shop_service.h"
#include "shop/purchases/iap_service.h"
#include "support/game_test.h"
#include "uikit/unlock_feature_service.h"

namespace {

HeroService& Heroes() { return PlayerService::Of<HeroService>(); }
int AmountOf(MoneyType money) { return PlayerService::Of<MoneyService>().GetMoney(money).GetValueInInteger(); }
DateTime Day(int year, int month, int day) {
    static constexpr int before[] = {0, 31, 59, 90, 120, 151, 181, 212, 243, 273, 304, 334};
    const int years = year - 1970, leaps = (year - 1969) / 4 + (year % 4 == 0 && month > 2 ? 1 : 0);
    return DateTime::FromUnixSeconds(int64_t{years * 365 + leaps + before[month - 1] + day - 1} * 86400);
}

// A player who has come far enough to use every feature.
class ShopTest : public testing::Test {
protected:
    ShopTest() {
        Asked().maxCampaignStage = [] { return 51001; };
        Asked().currentMainQuestId = [] { return 500; };
        PlayerSaveLoadService::AuthCollection().SaveData(PlayerAuthHelper::CreateNewPlayerAuth());
    }
    ShopService& Shop() { return PlayerService::Of<ShopService>(); }
    bool IsForSale(ShopGroup group, int id) { return Shop().IsForSale(group, *Shop().FindPack(group, id)); }
    void SetClock(DateTime time) {
        game.Device().clock = time;
        Pub(nullptr, MessageId::new_day);
    }
    GameTest game;
};

TEST_F(ShopTest, PacksRunOutUntilMidnight) {
    SetClock(Day(2026, 6, 2));
    const ShopIAPCsv pack = Shop().FindPack(ShopGroup::limited, 2)->PackData;
    const std::string product = pack.gameProductId;
    for (int left = pack.limitNumber; left > 0; --left) {
        EXPECT_TRUE(Shop().CanPurchaseShopLimitedPack(product).IsSuccess());
        EXPECT_TRUE(Shop().OnPurchaseShopLimitedPack(product));
    }
    EXPECT_EQ(Shop().CanPurchaseShopLimitedPack(product), LogicCode::SHOP_PACK_BUY_REACH_LIMITED_NUMBER);
    EXPECT_EQ(Shop().CanPurchaseShopLimitedPack("nothing"), LogicCode::SHOP_NOT_HAVE_PACK_DATA);
    EXPECT_EQ(AmountOf(MoneyType::dungeon_gem_key), pack.limitNumber * pack.rewards[0].resourceValue);
    SetClock(Day(2026, 6, 2) + Duration::FromSeconds(86399));
    EXPECT_FALSE(Shop().CanPurchaseShopLimitedPack(product).IsSuccess());
    SetClock(Day(2026, 6, 3));
    EXPECT_TRUE(Shop().CanPurchaseShopLimitedPack(product).IsSuccess());
}

TEST_F(ShopTest, SeasonsComeBackEveryYear) {
    Singleton::Of<ServerAdminLoadService>().OnOnlineLoadData(true).Forget();
    game.Play(1);
    const struct {
        DateTime day;
        int pack;
        bool isForSale;
    } cases[] = {
        {Day(2026, 10, 31), 38, true},
        {Day(2026, 12, 24), 40, true},
        {Day(2026, 12, 24), 38, false},
        {Day(2027, 7, 20), 40, false},
        {Day(2028, 2, 14), 31, true},
        {Day(2030, 12, 24), 40, true},
    };
    for (const auto& c : cases) {
        SetClock(c.day);
        EXPECT_EQ(IsForSale(ShopGroup::bundle, c.pack), c.isForSale) << c.pack << " on " << engine::Format("{0:yyyyMMdd}", {c.day});
    }
    SetClock(Day(2031, 3, 1));
    game.Device().clock = Day(2030, 12, 24);
    Shop().UpdateRealTime(1);
    EXPECT_TRUE(IsForSale(ShopGroup::bundle, 40)) << "the clock was only ahead";
}

TEST_F(ShopTest, NobodyPaysForAHeroWhomHeHas) {
    const std::string choice = Shop().FindPack(ShopGroup::bundle, 17)->PackData.gameProductId;
    Shop().SelectHeroInHeroPack(103);
    Shop().InitPacks();
    EXPECT_EQ(Shop().GetSelectedHeroInHeroPack(), 105) << "an update took him out of the pack";
    Shop().SelectHeroInHeroPack(105);
    Shop().OnPurchaseShopBundles(choice);
    EXPECT_TRUE(Heroes().IsHeroOwned(105));
    EXPECT_EQ(Shop().GetSelectedHeroInHeroPack(), 109);  // the next hero of the pool
    for (const int hero : {108, 109}) Heroes().OnEarnNewHero(hero);
    EXPECT_FALSE(IsForSale(ShopGroup::bundle, 17));
    EXPECT_FALSE(IsForSale(ShopGroup::bundle, 1));
    // A second purchase was on its way when the pack was sold out
    const int gems = AmountOf(MoneyType::gem);
    Shop().OnPurchaseShopBundles(choice);
    EXPECT_EQ(AmountOf(MoneyType::gem), gems + 5000);
}

// A pack that is sold out shows when it can be bought again. A pack that was bought for a month shows how much of the month is left.
TEST_F(ShopTest, PacksTellTheirTime) {
    LocalizeService::Initialize().Forget();
    SetClock(Day(2026, 6, 2));
    Object* place = Object::Make("place", &game.Game().Interface());
    place->SetAnchors({0, 0}, {1, 1});
    const struct {
        const char *page, *product, *name, *says;  // says: what the pack's card must say about its time
    } packs[] = {{"sheet_shop_bundles", "bundle_pet", "Two in a basket", "New in"},
        {"sheet_shop_special", "special_remove_ads", "A month without ads", "Left:"},
        {"sheet_shop_special", "special_membership", "A month in the club", "Left:"}};
    for (const auto& pack : packs) {
        auto* page = game.Game().GetTemplates().Make(pack.page, place)->Get<Sheet>();
        page->WillEnter({}).Forget();
        game.Play(0.5);
        std::string card;
        for (int i = 1; card.empty() && i < 12; ++i)
            if (const std::string one = fmt::format("{}/_content[{}]", pack.page, i);
                game.Find(one + "/packNameTxt") && game.TextOf(one + "/packNameTxt").starts_with(pack.name))
                card = one;
        ASSERT_NE(card, "") << pack.name;
        EXPECT_FALSE(game.IsShown(card + "/remainUi")) << pack.name;
        Singleton::Of<IAPService>().GiftCodeIAPPack(pack.product);
        game.Play(0.5);
        EXPECT_NE(game.TextOf(card + "/remainUi/_timeRemain").find(pack.says), std::string::npos)
            << game.TextOf(card + "/remainUi/_timeRemain");
        page->Owner().Destroy();
        game.Play(0.1);
    }
}

TEST_F(ShopTest, SurprisesFollowTheTimeOfPlay) {
    auto& player = PlayerService::Of<PlayerAuthService>();
    int ends = 0;
    Sub(this, MessageId::end_surprise_gift, [&ends](const Message&) { ++ends; });
    const auto play = [this](int seconds) {
        while (seconds--) Shop().UpdateRealTime(1);
    };
    player.SetPlayerOnlineTime(7199);
    play(11);
    EXPECT_FALSE(IsForSale(ShopGroup::bundle, 21));
    player.SetPlayerOnlineTime(1);
    play(10);
    EXPECT_TRUE(IsForSale(ShopGroup::bundle, 21));
    play(7300);
    EXPECT_FALSE(IsForSale(ShopGroup::bundle, 21));
    EXPECT_EQ(ends, 1);
    player.SetPlayerOnlineTime(12000);
    play(10);
    EXPECT_TRUE(IsForSale(ShopGroup::bundle, 22));
    Shop().OnPurchaseShopBundles("bundle_surprise_2");
    EXPECT_FALSE(IsForSale(ShopGroup::bundle, 22));
}

TEST_F(ShopTest, MembershipsAddTheirDays) {
    auto& members = PlayerService::Of<MembershipService>();
    EXPECT_EQ(members.OnClaimDailyBonus(), LogicCode::MEMBERSHIP_IS_NOT_ACTIVED);
    game.Device().clock = Day(2026, 3, 10) + Duration::FromHours(12);
    for (int i = 0; i < 2; ++i) members.OnPurchaseMembershipPack(UiConstant::Modals);
    EXPECT_EQ(members.GetTimeRemain().Days(), 60);
    const int gems = AmountOf(MoneyType::gem);
    EXPECT_TRUE(members.OnClaimDailyBonus().IsSuccess());
    EXPECT_EQ(members.OnClaimDailyBonus(), LogicCode::MEMBERSHIP_DAILY_BONUS_RECEIVED);
    EXPECT_EQ(AmountOf(MoneyType::gem), gems + 50);
    game.Device().clock = Day(2026, 3, 11);
    EXPECT_TRUE(members.CanClaimDailyBonus());
    const DateTime evening = Day(2026, 3, 12) - Duration::FromSeconds(2);
    game.Device().clock = Day(2026, 3, 12);
    for (const DateTime offeredAt : {evening, Day(2026, 3, 12)}) {  // a player who closes the card after midnight loses no day
        EXPECT_TRUE(members.OnClaimDailyBonus(offeredAt).IsSuccess());
        EXPECT_EQ(members.OnClaimDailyBonus(offeredAt), LogicCode::MEMBERSHIP_DAILY_BONUS_RECEIVED);
    }
    EXPECT_EQ(AmountOf(MoneyType::gem), gems + 150);
    game.Device().clock = Day(2026, 6, 11);
    EXPECT_FALSE(members.CanClaimDailyBonus());
    members.OnPurchaseMembershipPack(UiConstant::Modals);
    EXPECT_EQ(members.GetTimeRemain().Days(), 30);
    game.Device().clock = Day(2026, 8, 11);  // the clock is ahead, so the paid time seems to be over
    members.OnPurchaseMembershipPack(UiConstant::Modals);
    game.Device().clock = Day(2026, 6, 16);
    EXPECT_EQ(members.GetTimeRemain().Days(), 55);
    for (int day = 0; day < 60; ++day) {
        game.Device().clock = game.Device().clock + Duration::FromDays(1);
        members.GetTimeRemain();
    }
    EXPECT_EQ(members.GetTimeRemain().Days(), 0) << "and does not begin anew when the clock gets there again";
}

TEST_F(ShopTest, TodaysBonusComesHoweverTheThanksAreClosed) {
    Shop().SetShowFirstPurchase(true);  // so that the offer for the first purchase doesn't open by itself
    game.Start();
    game.Play(3);
    PlayerService::Of<MembershipService>().OnPurchaseMembershipPack(UiConstant::Modals);
    game.Play(2);
    ASSERT_TRUE(game.IsShown("modal_pop_up_confirm"));
    game.Back();
    game.Play(2);
    EXPECT_TRUE(game.IsShown("modal_membership_daily_bonus"));
}

}  // namespace
