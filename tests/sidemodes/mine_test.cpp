#include "analytics/tool_tracking_service.h"
#include "campaign/campaign_service.h"
#include "economy/money_service.h"
#include "economy/resource_service.h"
#include "foundation/load_resource_service.h"
#include "heroes/hero_service.h"
#include "shop/packs/shop_service.h"
#include "shop/purchases/iap_service.h"
#include "sidemodes/mine/modal_mine.h"
#include "support/game_test.h"
#include "uikit/ads_service.h"
#include "uikit/direction_service.h"
#include "uikit/menu_messages.h"

extern const ModalType modal_mine, modal_not_enough_elder_stone;

using enum MinerHeroRecruitState;

namespace {

constexpr int kHeroCadenza = 113, kOtherHero = 103;

struct Mine : testing::Test {
    FreshFolder folder;
    std::optional<GameTest> game;
    Mine() { StartOrRestartGame(); }
    // Starts the game, or restarts it with the same saves and the same time.
    void StartOrRestartGame(bool killsGameFirst = false) {
        const DateTime now = game ? game->Device().clock : DateTime::FromUnixSeconds(1'780'000'000);
        if (game && killsGameFirst) game->Kill();
        game.reset();
        game.emplace(GameTest::Options{.saves = folder / "saves", .cloud = folder / "cloud"});
        game->Device().clock = now;
        game->Start();
        game->Play(3);
    }
    void Wait(double hours) { game->Device().clock = game->Device().clock + Duration::FromSeconds(3600 * hours); }
    void Open(int sheet = 1) {
        PlayerService::Of<CampaignService>().CheatState(20801);
        UIService::OpenModal(modal_mine, {sheet});
        game->Play(1);
    }

    static MinerService& Service() { return PlayerService::Of<MinerService>(); }
    static int Crystals() { return PlayerService::Of<MoneyService>().GetMoney(MoneyType::crystal).GetValueInInteger(); }
    static void SetCrystals(int crystals) {
        PlayerService::Of<MoneyService>().SetMoney(MoneyType::crystal, BigNumber(UnitType::normal, crystals));
    }
    static void BuyPack() { Singleton::Of<IAPService>().GiftCodeIAPPack(Service().Config().shopSpecialGameProductId); }
    static auto State(int hero) { return Service().GetPlayerHeroRecruit(hero).HeroRecruitState; }
    static Miner::Model::MinerConfigData& Table() { return const_cast<Miner::Model::MinerConfigData&>(Service().Config()); }
    void Run(int hero) {
        EXPECT_TRUE(Service().OnRecruitHero(hero).IsSuccess());
        Wait(8);
    }
    bool Claim() {
        bool isClaimed = false;
        Service().ClaimIdleReward([&](bool is) { isClaimed = is; });
        return isClaimed;
    }
};

}  // namespace

TEST_F(Mine, FiveClaimsADayLeadDeeperAndPayMore) {
    PlayerService::Of<AdsService>().OnAddNewRemoveAd(-1);  // no ads for ever: what they pay comes at once
    int level = Service().MineLevel();
    for (const PlayMineType type : {PlayMineType::Free, PlayMineType::Free, PlayMineType::Ad, PlayMineType::Ad, PlayMineType::Ad}) {
        EXPECT_EQ(Service().GetPlayMineType(), type);
        const int before = Crystals(), pays = Service().GetMineIdleReward(Service().MineLevel());
        EXPECT_TRUE(Claim());
        EXPECT_EQ(Crystals(), before + pays);
        EXPECT_GT(pays, 0);
    }
    EXPECT_GT(Service().MineLevel(), std::exchange(level, Service().MineLevel()));
    EXPECT_FALSE(Claim());
    EXPECT_EQ(Service().GetNotification(), ShowNotificationType::none);
    BuyPack();
    EXPECT_EQ(Service().GetPlayMineType(), PlayMineType::Free) << "one claim more, at once";
    EXPECT_TRUE(Claim());
    EXPECT_FALSE(Claim());
    Wait(24);
    game->Play(2);
    EXPECT_EQ(Service().GetPlayMineType(), PlayMineType::Free);
    EXPECT_GE(Service().MineLevel(), level);
}

// Claimed rewards are saved at once and not only with the next regular save.
TEST_F(Mine, AClaimIsOnTheDiskInTheNextMoment) {
    for (int claims = 1; claims <= 2; ++claims) {
        ASSERT_TRUE(Claim());
        const int after = Crystals();
        game->Play(0.25);
        StartOrRestartGame(true);
        EXPECT_EQ(Crystals(), after);
        EXPECT_EQ(Service().GetUsedFreeClaims(), claims);
    }
}

TEST_F(Mine, AClaimSurvivesAKillWithItsCrystalsAlsoAtTheLastLevel) {
    for (const bool isAtEnd : {false, true}) {
        for (const double played : {0.0, 4.0, 15.0}) {
            if (isAtEnd) Table().maxMineIdleLevel = 1;
            const int before = Crystals(), claims = Service().GetUsedFreeClaims();
            if (!Claim()) break;
            const int after = Crystals();
            game->Play(played);
            StartOrRestartGame(true);
            EXPECT_EQ(Service().GetUsedFreeClaims(), Crystals() == after ? claims + 1 : claims) << "killed after " << played << " s";
            if (played > 10) EXPECT_EQ(Crystals(), after);
            else EXPECT_TRUE(Crystals() == after || Crystals() == before);
        }
        Wait(24);
        game->Play(2);
    }
}

TEST_F(Mine, AHeroJoinsAfterHisLastRunAndOnlyOneIsOnARun) {
    const int runs = Service().Config().heroRecruitMap.Find(kHeroCadenza)->recruitRequire;
    SetCrystals(150 * runs);
    EXPECT_EQ(Service().OnRecruitHero(999), LogicCode::MINER_HERO_RECRUIT_NOT_HAVE_DATA);
    for (int run = 1; run <= runs; ++run) {
        EXPECT_EQ(State(kHeroCadenza), available_to_recruit);
        EXPECT_TRUE(Service().OnRecruitHero(kHeroCadenza).IsSuccess());
        EXPECT_EQ(Service().OnRecruitHero(kOtherHero), LogicCode::MINER_HAVE_HERO_RECRUITING);
        EXPECT_EQ(Service().OnClaimRecruitHero(kHeroCadenza), LogicCode::MINER_HERO_CAN_NOT_CLAIM_YET);
        Wait(7.9);
        EXPECT_EQ(State(kHeroCadenza), recruiting);
        game->Play(12);
        if (run == 3) StartOrRestartGame();  // the run goes on while the game is closed
        Wait(0.2);
        EXPECT_EQ(Service().GetPlayerHeroRecruit(kHeroCadenza).HeroRecruitNumber, run);
    }
    EXPECT_EQ(Crystals(), 0);
    EXPECT_EQ(State(kHeroCadenza), done_not_claim);
    EXPECT_TRUE(Service().OnClaimRecruitHero(kHeroCadenza).IsSuccess());
    EXPECT_TRUE(PlayerService::Of<HeroService>().IsHeroOwned(kHeroCadenza));
    EXPECT_EQ(Crystals(), 0) << "his runs are not paid back";
    EXPECT_FALSE(Service().OnClaimRecruitHero(kHeroCadenza).IsSuccess());
    SetCrystals(1000);
    EXPECT_EQ(Service().OnRecruitHero(kHeroCadenza), LogicCode::MINER_HERO_CAN_NOT_RECRUIT);
}

TEST_F(Mine, WhoJoinsAnotherWayGetsHisFareBack) {
    SetCrystals(1000);
    Run(kOtherHero);
    EXPECT_TRUE(Service().OnRecruitHero(kOtherHero).IsSuccess());
    ResourceService::Add({ResourceType::hero, kOtherHero, 1}, EarnSource::support, "");
    EXPECT_EQ(Crystals(), 1000);
    EXPECT_EQ(State(kOtherHero), done);
    EXPECT_EQ(Service().OnRecruitHero(kOtherHero), LogicCode::MINER_HERO_CAN_NOT_RECRUIT);
    EXPECT_TRUE(Service().OnRecruitHero(kHeroCadenza).IsSuccess()) << "the cart is free again";
}

TEST_F(Mine, ThePackEndsTheRunsOfAllWhoHaveHadEnough) {
    MinerHeroRecruitCsv row;
    const struct {
        int asked;       // runs of the cart that recruiting a hero takes without the pack
        float share;     // the factor by which the pack changes the number of runs
        int runsNeeded;  // runs that recruiting a hero takes with the pack
    } cases[] = {{5, 0.5f, 2}, {3, 0.5f, 2}, {7, 0.5f, 4}, {1, 0.1f, 1}};
    for (const auto& c : cases) {
        row.recruitRequire = c.asked;
        EXPECT_EQ(Service().RecruitRequire(row), c.asked);
    }
    SetCrystals(5000);
    for (int run = 0; run < 3; ++run) Run(kHeroCadenza), Run(kOtherHero);
    EXPECT_TRUE(Service().OnRecruitHero(kHeroCadenza).IsSuccess());
    BuyPack();
    EXPECT_EQ(State(kHeroCadenza), done_not_claim) << "while on a run";
    EXPECT_EQ(State(kOtherHero), done_not_claim) << "while waiting";
    for (const auto& c : cases) {
        Table().reduceHeroRecruitingSpeed = c.share;
        row.recruitRequire = c.asked;
        EXPECT_EQ(Service().RecruitRequire(row), c.runsNeeded);
    }
}

TEST_F(Mine, TheMarketSellsWhatItShowsAndOnce) {
    SetCrystals(10000);
    const auto shown = Service().GetMarketItems();
    ASSERT_EQ(shown.size(), 6u);
    EXPECT_EQ(shown[0].ItemSelling, ResourceItem(MoneyType::elder_stone, {}));
    const double stones = PlayerService::Of<MoneyService>().GetMoney(MoneyType::elder_stone).GetValueInDouble();
    EXPECT_TRUE(Service().OnMarketItemPurchase(shown[0]).IsSuccess());
    EXPECT_EQ(PlayerService::Of<MoneyService>().GetMoney(MoneyType::elder_stone).GetValueInDouble(), stones + 2);
    game->Play(15);
    StartOrRestartGame(true);
    EXPECT_EQ(Service().OnMarketItemPurchase(shown[0]), LogicCode::MINER_MARKET_ITEM_ALREADY_SOLD);
    EXPECT_EQ(Service().OnMarketItemRefresh(), LogicCode::MINER_MARKET_ITEM_PACK_IS_NOT_PURCHASED_YET);
    PlayerMinerMarketItem other = shown[1];
    other.Cost = 1;
    EXPECT_EQ(Service().OnMarketItemPurchase(other), LogicCode::MINER_MARKET_ITEM_NOT_HAVE) << "another price";

    BuyPack();
    for (int draw = 0; draw < Service().Config().numberRefresh; ++draw) EXPECT_TRUE(Service().OnMarketItemRefresh().IsSuccess());
    EXPECT_EQ(Service().OnMarketItemRefresh(), LogicCode::MINER_MARKET_ITEM_REFRESH_IS_MAX_NUMBER);
    EXPECT_FALSE(Service().GetMarketItems()[0].IsSold);

    // A chest from the market is opened at once: the player gets what lies in it.
    Table().marketItemList = {{MinerMarketItemType::stable, 0, 10, {ResourceType::gacha_chest, 0, 1}}};
    Wait(24);
    game->Play(2);
    int64_t things = 0;
    Sub(&*game, MessageId::gear_new_owned, [&](const Message&) { ++things; });
    Sub(&*game, MessageId::skill_new_owned, [&](const Message&) { ++things; });
    Sub(&*game, MessageId::pet_new_owned, [&](const Message&) { ++things; });
    EXPECT_TRUE(Service().OnMarketItemPurchase(Service().GetMarketItems()[0]).IsSuccess());
    EXPECT_GT(things, 0);
}

TEST_F(Mine, ThePageFollowsMidnightAndTheEndOfARun) {
    SetCrystals(1000);
    game->Device().clock = game->Device().clock.Midnight() + Duration::FromHours(23);
    game->Play(2);
    Open(static_cast<int>(MineSheetType::MARKET_ITEM));
    game->Tap("modal_mine/offers[0]/buyBtn");
    game->Play(1);
    EXPECT_TRUE(game->IsShown("modal_mine/offers[0]/boughtBanner"));
    Wait(1.01);
    game->Play(2);
    EXPECT_FALSE(game->IsShown("modal_mine/offers[0]/boughtBanner"));

    game->Tap("modal_mine/heroRecruitBtn");
    game->Play(0.5);
    game->Tap("modal_mine/heroRecruit/recruitBtn");
    game->Play(0.5);
    EXPECT_TRUE(game->IsShown("modal_mine/recruitingTimeRemainUI"));
    Wait(8);
    game->Play(2);
    EXPECT_FALSE(game->IsShown("modal_mine/recruitingTimeRemainUI"));
    EXPECT_EQ(game->TextOf("modal_mine/progressTxt"), "16.67%");

    const auto left = [&] { return game->TextOf("modal_mine/heroRecruit/descriptionTxt"); };
    const auto say = [](int runs) { return LocalizeService::GetLocalizedString("miner_recruit_require_x", {8, runs}); };
    EXPECT_EQ(left(), say(5));
    ResourceService::Add({ResourceType::hero, Table().heroRecruits[0].heroId, 1}, EarnSource::support, "");
    for (game->Play(2); game->IsShown("activity_preview_hero"); game->Play(1)) game->Back();
    game->Tap("modal_mine/heroRecruit/nextBtn");
    game->Tap("modal_mine/heroRecruit/backBtn");
    EXPECT_EQ(left(), "This hero stays for good.");
}

TEST_F(Mine, ItsPackChangesEverythingAtOnce) {
    Open();
    while (Service().GetPlayMineType() == PlayMineType::Free) {
        game->Tap("modal_mine/claimBtn");
        game->Play(1);
    }
    EXPECT_TRUE(game->IsShown("modal_mine/adSign"));
    for (int i = 0; i < 3; ++i) Service().SetTimePlay(PlayMineType::Ad, true);
    game->Tap("modal_mine/claimBtn");
    game->Play(1);
    ASSERT_TRUE(game->IsShown("modal_mine_special_pack/packs[0]/purchaseBtn"));
    const std::string claim = std::to_string(Service().GetMineIdleReward(Service().MineLevel()));
    game->Tap("modal_mine_special_pack/packs[0]/purchaseBtn");
    game->Play(0.5);
    game->Tap("local_card/_yes");
    game->Play(2);
    EXPECT_TRUE(Service().IsPurchasesSpecialPack());
    EXPECT_FALSE(PlayerService::Of<ShopService>().CanPurchaseShopSpecialPack("special_mine").IsSuccess());
    EXPECT_TRUE(PlayerService::Of<ShopService>().CanPurchaseShopLimitedPack("limited_crystals").IsSuccess()) << "crystals are sold on";
    UIService::CloseAllModals();
    game->Play(1);
    Open();
    EXPECT_NE(game->TextOf("modal_mine/claimBtn/_quantity"), claim);
    EXPECT_EQ(Service().GetPlayMineType(), PlayMineType::Free);
}

TEST_F(Mine, HeroesAndElderStonesAreFoundOnTheirPage) {
    PlayerService::Of<CampaignService>().CheatState(20801);
    Singleton::Of<DirectionService>().GotoFeature(DirectionType::mine_market, 0);
    game->Play(1);
    EXPECT_EQ(game->TextOf("modal_mine/heroNameTxt"), "Cadenza");
    game->Tap("modal_mine/backBtn");
    game->Tap("modal_mine/nextBtn");
    EXPECT_EQ(game->TextOf("modal_mine/heroNameTxt"), "Cadenza");
    game->Tap("modal_mine/closeBtn");
    game->Play(1);
    if (game->IsShown("activity_rate_us")) game->Tap("activity_rate_us/_closeBtn");  // at this stage the game asks for a rating
    game->Play(1);
    UIService::OpenModal(modal_not_enough_elder_stone);
    game->Play(1);
    game->Tap("modal_not_enough_elder_stone/mine");
    game->Play(2);
    EXPECT_TRUE(game->IsShown("modal_mine/offers[0]/buyBtn"));
    EXPECT_FALSE(game->IsShown("modal_mine/heroNameTxt"));
}

TEST_F(Mine, ItsDoorLeadsToTheMarketOnceNobodyIsLeftToWin) {
    PlayerService::Of<CampaignService>().CheatState(20801);
    const auto enter = [this] {
        Pub(this, MessageId::go_to_main_menu_sheet, GotoMainMenuSheet{SheetType::sheet_expedition});
        game->Play(1);
        game->Tap("sheet_expedition/mine/enterBtn");
        game->Play(1);
    };
    enter();
    EXPECT_TRUE(game->IsShown("modal_mine/heroNameTxt"));
    game->Tap("modal_mine/closeBtn");
    game->Play(1);
    for (const auto& row : Service().Config().heroRecruits) PlayerService::Of<HeroService>().OnEarnNewHero(row.heroId);
    for (game->Play(1); game->IsShown("activity_preview_hero"); game->Play(1)) game->Back();  // closes the page that presents each new hero
    enter();
    EXPECT_TRUE(game->IsShown("modal_mine/offers[0]/buyBtn"));
}

// A damaged record: a hero who is on a run but no longer in the tables, negative numbers, and times from a clock that was far ahead.
TEST_F(Mine, ADamagedRecordDoesNotCloseIt) {
    SetCrystals(1000);
    PlayerMinerCollection& record = Service().RecordForPlayField();
    record.HeroRecruits[999] = {
        .HeroType = 999, .HeroRecruitTimeFinish = TimeService::CurrentTime() + Duration::FromHours(1), .HeroRecruitState = recruiting};
    record.HeroRecruits[kOtherHero] = {.HeroType = kOtherHero,
        .HeroRecruitTimeFinish = TimeService::CurrentTime() + Duration::FromDays(4000),
        .HeroRecruitState = recruiting};
    record.HeroRecruits[kHeroCadenza] = {.HeroType = kHeroCadenza, .HeroRecruitNumber = -50};
    record.TimePlayFree = -100;
    record.MineLevel = record.MineLevelExp = INT32_MAX;
    record.MarketItems[0].Cost = -5000;
    Service().SavePlayerCollection();
    game->Close();
    StartOrRestartGame();
    EXPECT_EQ(Service().GetUsedFreeClaims(), 0);
    EXPECT_TRUE(Claim()) << "there is no such level, but it pays like the last";
    EXPECT_EQ(Service().GetPlayerHeroRecruit(kHeroCadenza).HeroRecruitNumber, 0);
    EXPECT_GT(Service().GetMarketItems()[0].Cost, 0);
    EXPECT_EQ(Service().OnRecruitHero(kHeroCadenza), LogicCode::MINER_HAVE_HERO_RECRUITING);
    Wait(8.1);
    EXPECT_TRUE(Service().OnRecruitHero(kHeroCadenza).IsSuccess());
}
