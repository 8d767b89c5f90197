#include "dungeons/dungeon_service.h"

#include "battle/gameplay_mode_controller.h"
#include "dungeons/sheet_dungeon_select_ui.h"
#include "economy/money_service.h"
#include "foundation/questions.h"
#include "foundation/singleton.h"
#include "shop/membership/membership_service.h"
#include "support/game_test.h"
#include "support/record_events.h"
#include "uikit/direction_service.h"

using enum GameplayMode;

namespace {

struct Dungeons : testing::Test {
    GameTest game;
    DungeonService& service = PlayerService::Of<DungeonService>();
    MoneyService& money = PlayerService::Of<MoneyService>();

    int Keys(GameplayMode mode) { return service.CountKeys(mode); }
    void SetKeys(GameplayMode mode, int keys) { money.SetMoney(DungeonService::GetDungeonKey(mode), BigNumber(UnitType::normal, keys)); }
    double AmountOf(MoneyType type) { return money.GetMoney(type).GetValueInDouble(); }
    std::vector<ResourceItem> Sweep(GameplayMode mode, int quantity) {
        std::vector<ResourceItem> rewards;
        bool done = false;
        [](DungeonService& s, GameplayMode m, int n, auto& out, bool& end)
            -> engine::Task<> { out = co_await s.OnDungeonSweep(m, n), end = true; }(service, mode, quantity, rewards, done).Forget();
        EXPECT_TRUE(game.PlayUntil([&done] { return done; }, 5));
        return rewards;
    }
};

}  // namespace

TEST_F(Dungeons, KeysComeBackOnceADayAndSavedOnesStay) {
    EXPECT_EQ(Keys(gem_dungeon), 2);
    EXPECT_EQ(Keys(ring_dungeon), 1);
    SetKeys(gem_dungeon, 5);
    SetKeys(gold_dungeon, 0);
    service.OnDungeonWatchAdSuccess(relic_dungeon);
    EXPECT_EQ(Keys(relic_dungeon), 3);
    EXPECT_EQ(service.GetNumberWatchAdRemain(relic_dungeon), 1);
    Pub(this, MessageId::new_day);
    EXPECT_EQ(Keys(gold_dungeon), 0) << "it is still today";

    game.Device().clock = game.Device().clock + engine::Duration::FromSeconds(TimeConstant::SECONDS_OF_ONE_DAY);
    Pub(this, MessageId::new_day);
    EXPECT_EQ(Keys(gem_dungeon), 5);
    EXPECT_EQ(Keys(gold_dungeon), 2);
    EXPECT_EQ(service.GetNumberWatchAdRemain(relic_dungeon), 2);
}

TEST_F(Dungeons, AWinAtTheHighestLevelOpensTheNext) {
    const double gems = AmountOf(MoneyType::gem);
    service.OnDungeonWin(gem_dungeon);
    EXPECT_EQ(Keys(gem_dungeon), 1);
    EXPECT_EQ(AmountOf(MoneyType::gem), gems + service.GetDungeonClearReward(gem_dungeon, 1)[0].ResourceBigNumber.GetValueInDouble());
    EXPECT_EQ(service.GetCurrentDungeonLevel(gem_dungeon), 2);
    EXPECT_EQ(service.GetSelectedDungeonLevel(gem_dungeon), 2) << "he goes on with the new one";

    service.SetSelectedDungeonLevel(gem_dungeon, 1);
    service.OnDungeonWin(gem_dungeon);
    EXPECT_EQ(service.GetCurrentDungeonLevel(gem_dungeon), 2);
    EXPECT_EQ(service.GetSelectedDungeonLevel(gem_dungeon), 1);
    service.SetSelectedDungeonLevel(gem_dungeon, 12);
    EXPECT_EQ(service.GetSelectedDungeonLevel(gem_dungeon), 2) << "none that is not open";
}

TEST_F(Dungeons, TheStrongmansBestLevelStaysAndTheReachedOnePays) {
    std::vector<ResourceItem> rewards;
    for (const auto& [reached, best] : {std::pair{50, 50}, {37, 50}, {63, 63}}) {
        service.OnDungeonTraitFinish(reached, rewards);
        EXPECT_EQ(service.GetCurrentDungeonLevel(trait_dungeon), best);
        EXPECT_EQ(rewards, service.GetDungeonClearReward(trait_dungeon, reached));
    }
    EXPECT_EQ(service.GetDungeonClearReward(gem_dungeon, 150), service.GetDungeonClearReward(gem_dungeon, 100));
    EXPECT_TRUE(service.GetDungeonClearReward(ring_dungeon, 3).empty());
}

// An older game's level 90 was as hard as today's 75, and paid about as much.
TEST_F(Dungeons, WhoComesFromAnOlderGameGoesOnAtAPiggyBankOfHisStrength) {
    auto record = std::make_shared<PlayerDungeonCollection>();
    for (const GameplayMode mode : {gold_dungeon, gem_dungeon}) record->DungeonModes[mode] = {mode, 90, 0};
    PlayerSaveLoadService::Slot<PlayerDungeonCollection>("player_dungeons").SaveData(record);
    for (int start = 0; start < 2; ++start) {
        service.UpdatePlayerCollection();
        EXPECT_EQ(service.GetCurrentDungeonLevel(gold_dungeon), 75);
        EXPECT_EQ(service.GetCurrentDungeonLevel(gem_dungeon), 90);
    }
}

TEST_F(Dungeons, ASweepTakesAKeyForEachRunAndEndsWithThem) {
    int cleared = 0;
    Sub(this, MessageId::dungeon_clear, [&cleared](const Message&) { ++cleared; });
    service.OnDungeonWatchAdSuccess(gold_dungeon);
    service.OnDungeonWatchAdSuccess(gold_dungeon);  // today's ads are used up
    SetKeys(gold_dungeon, 2);
    const auto rewards = Sweep(gold_dungeon, 3);
    EXPECT_EQ(cleared, 2);
    EXPECT_EQ(Keys(gold_dungeon), 0);
    ASSERT_EQ(rewards.size(), 1u) << "the same twice is one line";
    EXPECT_EQ(AmountOf(MoneyType::gold), rewards[0].ResourceBigNumber.GetValueInDouble());

    SetKeys(gem_dungeon, 1);
    Sweep(gem_dungeon, 3);
    EXPECT_EQ(cleared, 5) << "an ad counts as a key";
    EXPECT_EQ(service.GetNumberWatchAdRemain(gem_dungeon), 0);
}

TEST_F(Dungeons, NoFightBesideASweepAndNoSweepBesideAFight) {
    auto sweep = service.OnDungeonSweep(gem_dungeon, 2);
    EXPECT_FALSE(service.CanEnterDungeon(gold_dungeon));
    EXPECT_TRUE(Sweep(gold_dungeon, 1).empty());
    game.Play(1);
    EXPECT_TRUE(sweep.IsDone());
    EXPECT_TRUE(service.CanEnterDungeon(gold_dungeon));
}

TEST_F(Dungeons, PastItsLastRowATableGrowsOn) {
    Gameplay::Dungeon::DungeonConfigData table;
    table.numberUp = 3;
    table.isNumberUpAdded = true;
    table.numberUpHealth = 1.5f;
    table.numberUpAttack = 2;
    table.rewards = {{60, {ResourceType::money, 1, 0, {Unit::Normal(100)}}, {}}};
    table.spawns = {{60, {{EnemyType::e1, 1, {Unit::Normal(10)}, {Unit::Normal(80)}}}}};
    table.Convert();
    EXPECT_EQ(table.GetReward(70)[0].ResourceBigNumber.GetValueInDouble(), 130);
    BigNumber health, attack;
    table.GetSpawnStat(62, health, attack);
    EXPECT_NEAR(health.GetValueInDouble(), 180, 0.01);
    EXPECT_NEAR(attack.GetValueInDouble(), 40, 0.01);
    table.isNumberUpAdded = false;
    EXPECT_NEAR(table.GetReward(62)[0].ResourceBigNumber.GetValueInDouble(), 900, 0.1);
}

TEST_F(Dungeons, MembersClimbHigherAndChooseAgain) {
    auto& members = PlayerService::Of<MembershipService>();
    service.OnEnterRingDungeon(0, false);
    EXPECT_EQ(service.GetDungeonRingCurrentSelectedLevel(), 1);
    service.OnGetOutOfRingDungeon();

    members.OnPurchaseMembershipPack({});
    ASSERT_TRUE(members.IsInActiveTime());
    SetKeys(ring_dungeon, 1);
    service.OnEnterRingDungeon(0, false);
    EXPECT_EQ(service.GetDungeonRingCurrentSelectedLevel(), 1 + members.GetRingDungeonRingLevelBonus());
    EXPECT_EQ(service.GetRingLevelBonus(*service.GetRingCreating()), members.GetRingDungeonRingLevelBonus());
    int refreshes = 0;
    while (service.IsRingDungeonCanWatchAdRefreshCard() && refreshes < 9) refreshes += service.OnRingDungeonRefreshCard().IsSuccess();
    EXPECT_EQ(refreshes, 1 + members.GetRingDungeonWatchAdBonus());
}

TEST(DungeonWall, WhoIsSentThereSeesTheHandAtTheRightTicket) {
    GameTest game;
    Asked().maxCampaignStage = [] { return 999'999; };
    game.Start();
    // Each dungeon's entry on the page looks like a ticket. The first dungeon's must be scrolled into sight. The
    // second dungeon is asked for while the page is open.
    for (const GameplayMode mode : {trait_dungeon, gold_dungeon}) {
        Singleton::Of<DirectionService>().GotoFeature(DirectionType::dungeon, static_cast<int>(mode));
        game.Play(1.5);
        ASSERT_TRUE(game.IsShown("sheet_dungeon/handTutorial"));
        const engine::Vec2 hand = game.Find("sheet_dungeon/handTutorial")->WorldPosition();
        EXPECT_TRUE(game.Find("sheet_dungeon/scrollRect")->WorldRect().Contains(hand));
        std::vector<DungeonSelectElement*> tickets;
        game.Find("sheet_dungeon")->GetAllBelow(tickets, false);
        for (const DungeonSelectElement* ticket : tickets)
            EXPECT_EQ(ticket->Owner().WorldRect().Contains(hand), ticket->GameplayMode() == mode);
    }
}

TEST(DungeonWall, WithoutAKeyTheHandPointsAtTheWayInByAd) {
    GameTest game;
    Asked().maxCampaignStage = [] { return 999'999; };
    game.Start();
    PlayerService::Of<DungeonService>().CheckNewDay();
    PlayerService::Of<MoneyService>().SetMoney(DungeonService::GetDungeonKey(trait_dungeon), {});
    Singleton::Of<DirectionService>().GotoFeature(DirectionType::dungeon, static_cast<int>(trait_dungeon));
    game.Play(1.5);
    ASSERT_TRUE(TutorialHand::PointedWidget());
    EXPECT_EQ(TutorialHand::PointedWidget(), game.Find("sheet_dungeon/trait_dungeon/enterByAdBtn"));
}

TEST(DungeonWall, TheTimeToTheNextKeysGoesOnAfterAFight) {
    GameTest game;
    Asked().maxCampaignStage = [] { return 999'999; };
    game.Start();
    Singleton::Of<DirectionService>().GotoFeature(DirectionType::dungeon, static_cast<int>(gold_dungeon));
    game.Play(1.5);
    Object* menu = game.Find("screen_main_menu");  // a fight's screen hides it
    menu->SetActive(false);
    game.Play(1);
    menu->SetActive(true);
    const auto& left = *game.Find("sheet_dungeon")->Get<SheetDungeonSelectUI>()->_timeRemainUI;
    const Duration before = left.RemainTime();
    game.Play(2.5);
    EXPECT_LT(left.RemainTime(), before);
}

TEST(DungeonWall, AClimbThatWasBrokenOffNeedsNoSecondKey) {
    GameTest game;
    Asked().maxCampaignStage = [] { return 999'999; };
    game.Start();
    auto& service = PlayerService::Of<DungeonService>();
    service.CheckNewDay();
    ASSERT_TRUE(service.OnEnterRingDungeon(0, false).IsSuccess());
    ASSERT_EQ(service.CountKeys(ring_dungeon), 0);
    Singleton::Of<DirectionService>().GotoFeature(DirectionType::dungeon, static_cast<int>(ring_dungeon));
    game.Play(1.5);
    std::vector<DungeonSelectElement*> tickets;
    game.Find("sheet_dungeon")->GetAllBelow(tickets, false);
    for (const DungeonSelectElement* ticket : tickets) EXPECT_TRUE(ticket->enterBtn->IsActive());
}
