#include "battle/character/character_stats_bridge.h"
#include "battle/gameplay_mode_controller.h"
#include "campaign/campaign_service.h"
#include "economy/resource_service.h"
#include "events/event_helpers.h"
#include "events/giant/event_angry_giant_service.h"
#include "foundation/load_resource_service.h"
#include "heroes/hero_service.h"
#include "shop/packs/shop_service.h"
#include "shop/purchases/iap_service.h"
#include "support/record_events.h"
#include "uikit/direction_service.h"
#include "uikit/feature_gate.h"

extern const ModalType modal_events;

using namespace EventAngryGiant;
using Rank = EventAngryGiantRankType;

namespace {

struct League : testing::Test, EventHelpers {
    static constexpr const char* kPack = "special_ultimate_guardian";
    FreshFolder folder;
    std::optional<GameTest> game;
    League() {
        Begin();
        Service();  // made here, so that it gets the messages about new days
    }
    // Makes a new game with the same saves. The one before, if any, is closed or, with `isKilled`, killed.
    void Begin(bool isKilled = false) {
        const DateTime now = game ? game->Device().clock : DateTime::FromUnixSeconds(1'780'272'000);  // a Monday
        if (game && isKilled) game->Kill();
        game.reset();
        game.emplace(GameTest::Options{.saves = folder / "saves", .cloud = folder / "cloud"});
        game->Device().clock = now;
    }
    // Starts the game on the stage that opens the giant's event.
    void Play() {
        game->Start();
        PlayerService::Of<CampaignService>().CheatState(21006);
        Pub(nullptr, MessageId::campaign_reach_new_max_stage);
        CloseAllViews(*game);
    }
    void Wait(double days) { SkipDays(*game, days); }
    static EventAngryGiantService& Service() { return PlayerService::Of<EventAngryGiantService>(); }
    static EventAngryGiantConfigData& Table() { return const_cast<EventAngryGiantConfigData&>(Service().Data()); }
    static int AmountOf(MoneyType money) { return PlayerService::Of<MoneyService>().GetMoney(money).GetValueInInteger(); }
    static void Give(MoneyType money, int amount) {
        PlayerService::Of<MoneyService>().SetMoney(money, BigNumber(UnitType::normal, amount));
    }
    static int GetPlayerRankNumber() {
        for (const PlayerEventAngryGiantBot& entry : Service().GetRankingPlayers())
            if (entry.IsPlayer) return entry.RankNumber;
        return 0;
    }
};

}  // namespace

TEST_F(League, ASeasonEndsWithAResultAndARankLessForEachThatWasMissed) {
    const struct {
        Rank from;
        int trophies, seasons;  // seasons: how many end before the player opens the league again
        Rank to;
    } cases[] = {{Rank::silver, 1'000'000, 1, Rank::gold}, {Rank::silver, 1'000'000, 2, Rank::silver},
        {Rank::silver, 1'000'000, 3, Rank::bronze}, {Rank::bronze, 0, 5, Rank::tin}, {Rank::diamond, 1'000'000, 1, Rank::diamond},
        {Rank::tin, 0, 1, Rank::tin}, {Rank::gold, 0, 1, Rank::silver}};
    Schedule(event_angry_giant, 7, 0, 7);
    EXPECT_TRUE(Service().OnEnterEventCalculate().IsSuccess()) << "the first time there is no result";
    EXPECT_EQ(Service().GetRankingPlayers().size(), 10u);
    EXPECT_EQ(Service().GetShopItems().size(), 8u);
    for (const auto& c : cases) {
        SCOPED_TRACE(engine::EnumName(c.from));
        Service().CheatSetRankAndLevel(c.from, 9);
        Service().CheatSetTrophy(c.trophies);
        const int gems = AmountOf(MoneyType::gem);
        Wait(7 * c.seasons);
        ASSERT_EQ(Service().OnEnterEventCalculate(), LogicCode::EVENT_ANGRY_GIANT_SEASON_ENDED);
        EXPECT_EQ(Service().SeasonResult()->rankNumber, c.trophies ? 1 : 10);
        EXPECT_EQ(AmountOf(MoneyType::gem) > gems, c.trophies > 0);
        EXPECT_EQ(Service().GetRank(), c.to);
        EXPECT_EQ(Service().GetBattleLevel(), 1);
        EXPECT_EQ(Service().GetPlayerTrophy(), 0);
        EXPECT_TRUE(Service().OnEnterEventCalculate().IsSuccess()) << "once";
    }
}

TEST_F(League, RivalsShowWhatTheyHaveDayByDay) {
    PlayerEventAngryGiantBot bot{.BotName = "Otto", .TotalTrophy = 1000};
    const struct {
        float day;
        int length, shown;  // the days of the season, and the trophies that the rival shows
    } cases[] = {{0.5f, 7, 92}, {4.9f, 7, 464}, {5.5f, 7, 714}, {6.02f, 7, 857}, {6.05f, 7, 1000}, {3, 28, 0}, {27.9f, 28, 1000}};
    for (const auto& c : cases) {
        bot.LoadCurrentTrophy(c.day, c.length);
        EXPECT_NEAR(bot.CurrentTrophy, c.shown, 1) << "day " << c.day << " of " << c.length;
    }
    Schedule(event_angry_giant, 7, 0, 7);
    Service().OnEnterEventCalculate();
    Service().CheatSetTrophy(Service().GetRankingPlayers().front().CurrentTrophy);
    EXPECT_EQ(GetPlayerRankNumber(),
        1 + std::ranges::count(Service().GetRankingPlayers(), Service().GetPlayerTrophy(), &PlayerEventAngryGiantBot::CurrentTrophy) - 1)
        << "behind whom he equals";
    const int before = GetPlayerRankNumber();
    Wait(6.5);
    EXPECT_GT(GetPlayerRankNumber(), before);
    std::set<std::string> names;
    for (const auto& entry : Service().GetRankingPlayers()) names.insert(entry.BotName);
    EXPECT_EQ(names.size(), 10u);
}

TEST_F(League, AMissingLevelOrPlaceFallsBackAndADefeatPaysTheLevelBelow) {
    auto& tin = Table().battleRewardMap[Rank::tin];
    EXPECT_EQ(Table().GetBotTotalTrophyOfRank(Rank::tin, 0, 3), 3 * tin[0].trophyReward);
    EXPECT_EQ(Table().GetBotTotalTrophyOfRank(Rank::tin, 5, 2),
        tin[1].trophyReward + tin[2].trophyReward + tin[3].trophyReward + 3 * tin[4].trophyReward + tin[5].trophyReward);
    EXPECT_EQ(Table().GetBattleRewardLevelData(Rank::tin, 99).level, 60);
    tin.erase(3);
    EXPECT_EQ(Table().GetBattleRewardLevelData(Rank::tin, 3).level, 0);
    EXPECT_EQ(Table().GetRankPositionData(Rank::tin, 99).rankPosition, 10);
    EXPECT_EQ(Service().GetFightReward(false).trophies, tin[0].trophyReward);
}

TEST_F(League, ARecordFromAClockAheadCountsAsThisSeasons) {
    Schedule(event_angry_giant, 7, 0, 7);
    game->Device().clock = game->Device().clock + Duration::FromDays(70);
    Service().OnEnterEventCalculate();
    Service().CheatSetTrophy(50);
    game->Device().clock = game->Device().clock - Duration::FromDays(70);
    EXPECT_TRUE(Service().OnEnterEventCalculate().IsSuccess());
    EXPECT_EQ(Service().GetPlayerTrophy(), 50);
    Wait(7);
    EXPECT_EQ(Service().OnEnterEventCalculate(), LogicCode::EVENT_ANGRY_GIANT_SEASON_ENDED);
}

// The player opens the event's page while his clock is ahead: afterwards the season goes on, and the player gets the reward for
// his place in it only once.
TEST_F(League, AClockThatWasAheadTakesNoRank) {
    Schedule(event_angry_giant, 7, 0, 7);
    Service().OnEnterEventCalculate();
    Service().CheatSetRankAndLevel(Rank::diamond, 9);
    Service().CheatSetTrophy(1'000'000);
    for (const int days : {40, 365}) {
        game->Device().clock = game->Device().clock + Duration::FromDays(days);
        Service().OnEnterEventCalculate();
        game->Device().clock = game->Device().clock - Duration::FromDays(days);
        EXPECT_TRUE(Service().OnEnterEventCalculate().IsSuccess());
        EXPECT_EQ(Service().GetRank(), Rank::diamond);
        EXPECT_EQ(Service().GetBattleLevel(), 9);
    }
    const int gems = AmountOf(MoneyType::gem);
    Wait(7);
    EXPECT_EQ(Service().OnEnterEventCalculate(), LogicCode::EVENT_ANGRY_GIANT_SEASON_ENDED);
    EXPECT_EQ(Service().GetRank(), Rank::diamond);
    EXPECT_EQ(AmountOf(MoneyType::gem), gems);
}

TEST_F(League, KeysComeBackAndAdsBringSome) {
    Give(MoneyType::event_angry_giant_key, 2);
    Wait(1);
    EXPECT_EQ(AmountOf(MoneyType::event_angry_giant_key), 5);
    Give(MoneyType::event_angry_giant_key, 7);
    Wait(1);
    EXPECT_EQ(AmountOf(MoneyType::event_angry_giant_key), 7);
    game->Device().network = false;
    EXPECT_TRUE(Service().OnWatchAdToGetKey().IsSuccess()) << "it was seen";
    EXPECT_TRUE(Service().OnWatchAdToGetKey().IsSuccess());
    EXPECT_EQ(Service().OnWatchAdToGetKey(), LogicCode::EVENT_ANGRY_GIANT_WATCH_AD_ALREADY_MAX);
    EXPECT_EQ(AmountOf(MoneyType::event_angry_giant_key), 9);
    game->Device().network = true;
    Give(MoneyType::gem, 1000);
    for (int i = 0; i < 4; ++i) EXPECT_TRUE(Service().OnUseGemToGetKey().IsSuccess());
    EXPECT_EQ(AmountOf(MoneyType::gem), 0) << "100, 200, 300, 400";
    EXPECT_EQ(Service().OnUseGemToGetKey(), LogicCode::NOT_ENOUGH_RESOURCES);
}

TEST_F(League, TheSweetShopTakesOnlyWhatItGivesSomethingFor) {
    Wait(1);
    const auto offer = [](int slot) { return Service().GetShopItems()[static_cast<size_t>(slot)]; };
    Give(MoneyType::candy, offer(0).CandyCost);
    EXPECT_TRUE(Service().OnShopDailyItemPurchase(0).IsSuccess());
    EXPECT_EQ(AmountOf(MoneyType::candy), 0);
    EXPECT_EQ(Service().OnShopDailyItemPurchase(0), LogicCode::EVENT_ANGRY_GIANT_SHOP_ITEM_DAILY_ALREADY_SOLD);
    EXPECT_EQ(Service().OnShopDailyItemPurchase(1), LogicCode::NOT_ENOUGH_RESOURCES);
    EXPECT_EQ(Service().OnShopDailyItemPurchase(8), LogicCode::EVENT_ANGRY_GIANT_SHOP_ITEM_DAILY_NOT_HAVE);
    const int merrin = Service().GetShopHeroCsv().heroId;
    EXPECT_EQ(Service().OnBuyHero(), LogicCode::NOT_ENOUGH_RESOURCES);
    Give(MoneyType::candy, 20'000);
    EXPECT_TRUE(Service().OnBuyHero().IsSuccess());
    EXPECT_TRUE(PlayerService::Of<HeroService>().IsHeroOwned(merrin));
    const int left = AmountOf(MoneyType::candy);
    EXPECT_FALSE(Service().OnBuyHero().IsSuccess());
    EXPECT_EQ(AmountOf(MoneyType::candy), left) << "he is there already";

    for (AngryGiantShopRewardCsv& row : Table().shopDailyRewards) row.reward = {ResourceType::gacha_chest, 0, 1};
    Service().ShopRefreshDailyItems(RefreshShopType::Free);
    EXPECT_TRUE(Service().OnShopDailyItemPurchase(3).IsSuccess()) << "a chest is opened first";
    EXPECT_EQ(Service().GetRefreshShopType(), RefreshShopType::Ad);
    Singleton::Of<IAPService>().GiftCodeIAPPack(kPack);
    EXPECT_EQ(Service().GetRefreshShopType(), RefreshShopType::Free) << "at once";
    Service().ShopRefreshDailyItems(RefreshShopType::Free);
    for (int i = 0; i < 2; ++i) Service().ShopRefreshDailyItems(Service().GetRefreshShopType());
    ResultCode code;
    Service().OnShopRefreshDailyItems([&code](ResultCode answer) { code = answer; });
    EXPECT_EQ(code, LogicCode::EVENT_ANGRY_GIANT_MAX_TIME_REFRESH_SHOP);
}

TEST_F(League, TheSpecialPackIsSoldOnceAndStays) {
    const int keys = AmountOf(MoneyType::event_angry_giant_key);
    const double candy = Service().GetFightReward(true).rewards.front().ResourceBigNumber.GetValueInDouble();
    Singleton::Of<IAPService>().GiftCodeIAPPack(kPack);
    EXPECT_EQ(AmountOf(MoneyType::event_angry_giant_key), keys + 1);
    EXPECT_EQ(Service().GetFightReward(true).rewards.front().ResourceBigNumber.GetValueInDouble(), candy * 1.5);
    EXPECT_FALSE(PlayerService::Of<ShopService>().CanPurchaseShopSpecialPack(kPack).IsSuccess());
    Give(MoneyType::event_angry_giant_key, 0);
    Wait(1);
    EXPECT_EQ(AmountOf(MoneyType::event_angry_giant_key), 6);
}

TEST_F(League, ADamagedRecordIsPlayedOn) {
    Schedule(event_angry_giant, 7, 0, 7);
    auto record = std::make_shared<PlayerEventAngryGiantCollection>();
    record->Rank = static_cast<Rank>(9);
    record->Level = -3;
    record->Trophy = INT32_MIN;
    record->WatchAdNumber = -100;
    record->BotPlayers.resize(2);
    record->ShopDailyItems = {{.ItemSlot = 0, .IsSold = false},
        {.ItemSlot = 1, .ItemSelling = {MoneyType::gem, BigNumber::One()}, .IsSold = false, .CandyCost = -5}};
    PlayerSaveLoadService::Slot<PlayerEventAngryGiantCollection>("player_event_angry_giant").SaveData(record);
    Service().UpdatePlayerCollection();
    EXPECT_EQ(Service().GetRank(), Rank::diamond);
    EXPECT_EQ(Service().GetBattleLevel(), 1);
    EXPECT_EQ(Service().GetPlayerTrophy(), 0);
    for (const int slot : {0, 1})
        EXPECT_EQ(Service().OnShopDailyItemPurchase(slot), LogicCode::EVENT_ANGRY_GIANT_SHOP_ITEM_DAILY_NOT_HAVE) << "for nothing";
    for (int i = 0; i < 3; ++i) Service().OnWatchAdToGetKey();
    EXPECT_EQ(AmountOf(MoneyType::event_angry_giant_key), 7) << "two a day";
    Wait(7);
    EXPECT_EQ(Service().OnEnterEventCalculate(), LogicCode::EVENT_ANGRY_GIANT_SEASON_ENDED);
}

namespace {

// Begins on the giant's page. Fight() starts the half minute against him.
struct GiantFight : League {
    const std::vector<std::string>* log = nullptr;
    GiantFight() {
        Begin();
        Play();
        log = &RecordEvents([](std::string_view event, const outside::EventLog::Parameters& parameters) {
            if (event != "battle_end") return std::string();
            std::string type, info;
            for (const auto& [name, value] : parameters) {
                if (name == "battle_type") type = value.AsText();
                if (name == "battle_info") info = value.AsText();
            }
            return type == "CAMPAIGN" ? std::string() : type + info;
        });
        Service().Enter();
        game->Play(1);
    }
    static ManagerModeBase& Stage() { return *ManagerModeBase::instance; }
    static void Kill(CharacterBridge& who) { who.CharacterStatsBridge->ChangeHealth(false, BigNumber(UnitType::Z, 1), false); }
    void Fight() {
        game->Tap("modal_event_angry_giant/enterBattleBtn");
        ASSERT_TRUE(
            game->PlayUntil([] { return Stage().gameplayMode == GameplayMode::event_angry_giant && !Stage().aliveEnemies.empty(); }, 5));
        EXPECT_FALSE(game->IsShown("modal_event_angry_giant"));
    }
    void KillGiant() {
        const auto giant = Stage().aliveEnemies.begin()->second;
        Kill(*giant);
    }
};

}  // namespace

TEST_F(GiantFight, AWinTakesAKeyAndPaysAndThePageIsBack) {
    Fight();
    EXPECT_EQ(game->TextOf("screen_event_angry_giant/levelTxt"), "Level 1");
    KillGiant();
    Kill(*Stage().Player);  // the hero dies when the fight is won already
    game->Play(1);
    EXPECT_EQ(AmountOf(MoneyType::event_angry_giant_key), 5);
    game->Play(3);
    EXPECT_EQ(AmountOf(MoneyType::event_angry_giant_key), 4);
    EXPECT_EQ(Service().GetBattleLevel(), 2);
    EXPECT_EQ(AmountOf(MoneyType::candy), 12);
    EXPECT_TRUE(game->IsShown("modal_event_angry_giant_reward"));
    EXPECT_EQ(game->TextOf("modal_event_angry_giant_reward/trophyRewardValueTxt"), "+15");
    EXPECT_EQ(Stage().gameplayMode, GameplayMode::campaign);
    game->Tap("modal_event_angry_giant_reward/closeBtn");
    game->Play(1);
    EXPECT_TRUE(game->IsShown("modal_event_angry_giant"));
    EXPECT_EQ(*log, std::vector<std::string>{"ANGRY EVENT{\"player_rank\":\"tin\"}"});
}

TEST_F(GiantFight, ADefeatPaysLessAndRunningAwayNothing) {
    Fight();
    game->Tap("screen_event_angry_giant/runAwayBtn");
    game->Play(2);
    EXPECT_EQ(AmountOf(MoneyType::event_angry_giant_key), 5);
    EXPECT_EQ(Service().GetPlayerTrophy(), 0);
    ASSERT_TRUE(game->IsShown("modal_event_angry_giant"));

    Fight();
    Pub(this, MessageId::event_angry_giant_battle_run_out_of_time, true);
    KillGiant();
    game->Play(4);
    EXPECT_EQ(AmountOf(MoneyType::event_angry_giant_key), 4);
    EXPECT_EQ(Service().GetPlayerTrophy(), 10);
    EXPECT_EQ(Service().GetBattleLevel(), 1);
}

// Key, trophies and level of a fight are saved together, when it is settled.
TEST_F(GiantFight, KilledBeforeItIsSettledNothingHasHappened) {
    game->Play(40);  // all is saved
    Fight();
    KillGiant();
    game->Play(1);
    Begin(true);
    game->Start();
    EXPECT_EQ(AmountOf(MoneyType::event_angry_giant_key), 5);
    EXPECT_EQ(Service().GetPlayerTrophy(), 0);
    EXPECT_EQ(Service().GetBattleLevel(), 1);
}

TEST_F(GiantFight, AFightBegunInTimeCountsAndThenComesTheResult) {
    const Duration left = Service().GetRemainTimeToEndSeason();
    game->Device().clock = game->Device().clock + left - Duration::FromSeconds(20);
    Pub(nullptr, MessageId::new_day);
    Fight();
    game->Device().clock = game->Device().clock + Duration::FromSeconds(25);
    Service().CheatSetTrophy(1'000'000 - 15);
    KillGiant();
    game->Play(4);
    game->Tap("modal_event_angry_giant_reward/closeBtn");
    game->Play(1);
    ASSERT_TRUE(game->IsShown("modal_event_angry_end_season"));
    EXPECT_EQ(game->TextOf("modal_event_angry_end_season/newRankTxt"), "Bronze");
    game->Tap("modal_event_angry_end_season/closeBtn");
    game->Play(1);
    EXPECT_TRUE(game->IsShown("modal_event_angry_giant"));
    EXPECT_EQ(Service().GetPlayerTrophy(), 0);
}

TEST_F(GiantFight, TheSignpostToTheShopShowsTheResultFirst) {
    UIService::CloseAllModals();
    game->Play(1);
    Wait(7);
    CloseAllViews(*game);
    Singleton::Of<DirectionService>().GotoFeature(DirectionType::guardian_shop, -1);
    game->Play(1);
    EXPECT_TRUE(game->IsShown("modal_event_angry_end_season"));
    game->Tap("modal_event_angry_end_season/closeBtn");
    game->Play(1);
    game->Tap("modal_event_angry_giant/closeBtn");
    game->Play(1);
    Singleton::Of<DirectionService>().GotoFeature(DirectionType::guardian_shop, -1);
    game->Play(1);
    EXPECT_TRUE(game->IsShown("modal_event_angry_giant_shop"));
}

TEST_F(GiantFight, WithoutAKeyThereIsAnAdAndThenPacks) {
    Give(MoneyType::event_angry_giant_key, 0);
    EXPECT_FALSE(game->IsShown("modal_event_angry_giant/enterBattleBtn"));
    EXPECT_TRUE(game->IsShown("modal_event_angry_giant/enterBattleByAdBtn"));
    for (int i = 0; i < 2; ++i) Service().OnWatchAdToGetKey();
    Give(MoneyType::event_angry_giant_key, 0);
    game->Tap("modal_event_angry_giant/enterBattleBtn");
    game->Play(1);
    EXPECT_TRUE(game->IsShown("modal_not_enough_candy/packs"));
}

TEST_F(GiantFight, KilledAtAnyMomentItIsSettledWholeOrNotAtAll) {
    int settled = 0;
    for (const double after : {2.0, 2.2, 2.5, 3.0, 4.0, 8.0}) {
        SCOPED_TRACE(after);
        Service().CheatSetRankAndLevel(Rank::tin, 1);
        Service().CheatSetTrophy(0);
        Give(MoneyType::event_angry_giant_key, 5);
        Give(MoneyType::candy, 0);
        game->Play(40);  // all is saved
        Fight();
        KillGiant();
        game->Play(after);
        Begin(true);
        Play();
        const bool isSettled = AmountOf(MoneyType::event_angry_giant_key) == 4;
        settled += isSettled;
        EXPECT_EQ(AmountOf(MoneyType::event_angry_giant_key), isSettled ? 4 : 5);
        EXPECT_EQ(AmountOf(MoneyType::candy), isSettled ? 12 : 0);
        EXPECT_EQ(Service().GetPlayerTrophy(), isSettled ? 15 : 0);
        EXPECT_EQ(Service().GetBattleLevel(), isSettled ? 2 : 1);
        Service().Enter();
        game->Play(1);
    }
    EXPECT_GT(settled, 0);
}

TEST_F(GiantFight, TwoTapsAreOneFight) {
    game->Tap("modal_event_angry_giant/enterBattleBtn");
    if (game->IsShown("modal_event_angry_giant/enterBattleBtn")) game->Tap("modal_event_angry_giant/enterBattleBtn");
    ASSERT_TRUE(
        game->PlayUntil([] { return Stage().gameplayMode == GameplayMode::event_angry_giant && !Stage().aliveEnemies.empty(); }, 5));
    game->Play(1);
    KillGiant();
    game->Play(5);
    EXPECT_EQ(AmountOf(MoneyType::event_angry_giant_key), 4);
    EXPECT_EQ(Service().GetPlayerTrophy(), 15);
    EXPECT_EQ(Stage().gameplayMode, GameplayMode::campaign);
}

TEST_F(GiantFight, ASeasonThatClosesDuringTheFightWaitsForIt) {
    game->Device().clock = game->Device().clock + Service().GetRemainTimeToEndSeason() - Duration::FromSeconds(10);
    Pub(nullptr, MessageId::new_day);
    Fight();
    game->Device().clock = game->Device().clock + Duration::FromSeconds(12);
    Service().CheatSetTrophy(1'000'000);
    Singleton::Of<DirectionService>().GotoFeature(DirectionType::guardian_shop, -1);
    game->Play(1);
    EXPECT_EQ(Service().GetPlayerTrophy(), 1'000'000);
    KillGiant();
    game->Play(4);
    EXPECT_EQ(Service().GetRank(), Rank::bronze);
    EXPECT_EQ(Service().GetPlayerTrophy(), 0);
}

TEST_F(League, AClockThatWasAheadStopsNoKeys) {
    const DateTime now = game->Device().clock;
    game->Device().clock = now + Duration::FromDays(70);
    Service().CheckNewDay();
    Give(MoneyType::event_angry_giant_key, 0);
    for (int i = 0; i < 2; ++i) Service().OnWatchAdToGetKey();
    Give(MoneyType::event_angry_giant_key, 0);
    game->Device().clock = now;
    Wait(0);
    Wait(1);
    EXPECT_EQ(AmountOf(MoneyType::event_angry_giant_key), 0) << "this day's keys came while it was ahead";
    Wait(1);
    EXPECT_EQ(AmountOf(MoneyType::event_angry_giant_key), 5);
    EXPECT_TRUE(Service().CanWatchAdToGetKey());
}

TEST_F(GiantFight, KilledAsASeasonClosesItsPrizeIsPaidOnce) {
    for (const double after : {0.0, 0.05, 0.5, 3.0}) {
        SCOPED_TRACE(after);
        Service().CheatSetRankAndLevel(Rank::tin, 7);
        Service().CheatSetTrophy(1'000'000);
        Give(MoneyType::gem, 0);
        UIService::CloseAllModals();
        game->Play(40);
        Wait(7);
        Service().Enter();
        const int prize = AmountOf(MoneyType::gem);
        EXPECT_GT(prize, 0);
        if (after > 0) game->Play(after);
        Begin(true);
        Play();
        EXPECT_EQ(AmountOf(MoneyType::gem) == prize, Service().GetPlayerTrophy() == 0);
        Service().Enter();
        game->Play(1);
        EXPECT_EQ(AmountOf(MoneyType::gem), prize);
        EXPECT_EQ(Service().GetRank(), Rank::bronze);
    }
}

TEST_F(GiantFight, WhoRunsAwayBeforeAWinIsPaidHasNeitherPaidNorWon) {
    Fight();
    KillGiant();
    game->Play(0.5);
    game->Tap("screen_event_angry_giant/runAwayBtn");
    game->Play(5);
    EXPECT_EQ(AmountOf(MoneyType::event_angry_giant_key), 5);
    EXPECT_EQ(Service().GetPlayerTrophy(), 0);
    EXPECT_TRUE(game->IsShown("modal_event_angry_giant"));
}

TEST_F(GiantFight, ThePageOutlivesMidnightAndTheEndOfTheSeason) {
    Give(MoneyType::event_angry_giant_key, 1);
    game->Device().clock = game->Device().clock + Service().GetRemainTimeToRefreshDay() - Duration::FromSeconds(2);
    game->Play(5);
    EXPECT_EQ(AmountOf(MoneyType::event_angry_giant_key), 5);
    game->Device().clock = game->Device().clock + Service().GetRemainTimeToEndSeason() - Duration::FromSeconds(2);
    game->Play(5);
    Service().Enter();
    game->Play(1);
    EXPECT_TRUE(game->IsShown("modal_event_angry_end_season"));
}

// The page closes when the week ends: the nine rivals on it are last week's.
TEST_F(GiantFight, ThePageGoesWithItsSeason) {
    const std::string entrance = "event_angry_giant/enterBtn";
    const auto& told = RecordEvents([](std::string_view event, const outside::EventLog::Parameters& parameters) {
        return event == "button_click" ? parameters.back().second.AsText() : std::string();
    });
    game->Device().clock = game->Device().clock + Service().GetRemainTimeToEndSeason() - Duration::FromSeconds(3);
    game->Play(2);
    ASSERT_TRUE(game->IsShown("modal_event_angry_giant"));
    game->Play(4);
    EXPECT_FALSE(game->IsShown("modal_event_angry_giant"));
    CloseAllViews(*game);
    UIService::OpenModal(modal_events);
    game->Play(1);
    game->Tap(entrance);
    game->Play(1);
    EXPECT_TRUE(game->IsShown("modal_event_angry_end_season"));
    EXPECT_EQ(std::ranges::count(told, "event_angry_giant"), 0) << "nobody has entered yet";
}

// A season that a wrong clock had moved is put right. That has to be saved by itself, for the game is killed before anything else is saved.
TEST_F(League, ASeasonThatWasPutRightStaysRight) {
    Play();
    Schedule(event_angry_giant, 7, 0, 7);
    const DateTime monday = game->Device().clock;
    game->Device().clock = monday + Duration::FromDays(40);
    Service().OnEnterEventCalculate();
    game->Play(8);
    game->Device().clock = monday + Duration::FromDays(1);
    Service().OnEnterEventCalculate();
    game->Play(8);
    Begin(true);
    game->Device().clock = monday + Duration::FromDays(8);
    Play();
    Schedule(event_angry_giant, 7, 8, 7);
    EXPECT_EQ(Service().OnEnterEventCalculate(), LogicCode::EVENT_ANGRY_GIANT_SEASON_ENDED);
}

TEST_F(GiantFight, AnAdThatOutlivesTheSeasonAndItsPagePaysItsKey) {
    Give(MoneyType::event_angry_giant_key, 0);
    Service().CheatSetTrophy(1'000'000);
    game->Tap("modal_event_angry_giant/enterBattleByAdBtn");
    game->Play(1);
    game->Device().clock = game->Device().clock + Service().GetRemainTimeToEndSeason();
    game->Play(20);
    game->Tap("local_ad/_take");
    game->Play(2);
    EXPECT_EQ(AmountOf(MoneyType::event_angry_giant_key), 6) << "five of the new day, and that of the ad";
    Service().Enter();
    game->Play(1);
    EXPECT_TRUE(game->IsShown("modal_event_angry_end_season"));
}
