#include "economy/money_service.h"
#include "economy/player_stats_service.h"
#include "foundation/questions.h"
#include "foundation/time_sync_service.h"
#include "growth/talents/alchemy_service.h"
#include "growth/talents/mastery_service.h"
#include "heroes/hero_service.h"
#include "outside/outside.h"
#include "support/game_test.h"
#include "uikit/ads_service.h"

namespace {

double Attack() { return PlayerService::Of<PlayerStatsService>().GetPlayerStat(StatType::attack).GetValueInDouble(); }
void SetMoney(MoneyType type, int amount) { PlayerService::Of<MoneyService>().SetMoney(type, BigNumber(UnitType::normal, amount)); }
int AmountOf(MoneyType type) { return PlayerService::Of<MoneyService>().GetMoney(type).GetValueInInteger(); }

}  // namespace

// ---------------------------------------------------------------- mastery

struct MasteryBoard : testing::Test {
    GameTest game;
    HeroService& heroes = PlayerService::Of<HeroService>();
};

TEST_F(MasteryBoard, FindsAllThatHeroesHaveEarnedBeforeThereWasABoard) {
    heroes.CheatLevelHero(101, 137);
    auto& trees = PlayerService::Of<MasteryService>();
    EXPECT_EQ(trees.Mastery().Points(), 100);
    EXPECT_EQ(trees.Ascension().Points(), 37);
}

TEST_F(MasteryBoard, ALevelCostsItsPointAndCountsAtOnce) {
    auto& tree = PlayerService::Of<MasteryService>().Mastery();
    const TalentNode &first = tree.Nodes()[0], &second = tree.Nodes()[1];
    tree.Points() = first.levelMax + 1;
    const double before = Attack();
    EXPECT_FALSE(tree.Learn(second.id).IsSuccess());
    for (int level = 1; level <= first.levelMax; ++level) {
        EXPECT_FALSE(tree.IsUnlocked(second.id));
        ASSERT_TRUE(tree.Learn(first.id).IsSuccess());
    }
    EXPECT_NEAR(Attack() / before, 1 + first.effectValue * static_cast<float>(first.levelMax), 1e-3);
    EXPECT_FALSE(tree.Learn(first.id).IsSuccess()) << "it is full";
    EXPECT_TRUE(tree.Learn(second.id).IsSuccess());
    EXPECT_FALSE(tree.Learn(second.id).IsSuccess()) << "nothing is left";
    EXPECT_EQ(tree.Points(), 0);
    EXPECT_FALSE(tree.Learn(4711).IsSuccess());
    tree.Earn(-5);
    EXPECT_FALSE(tree.CanLearnAny());
}

TEST_F(MasteryBoard, AResetTakesFiftyGemsAndLeavesTheOtherTreeAlone) {
    heroes.CheatLevelHero(101, 120);
    auto& trees = PlayerService::Of<MasteryService>();
    const double bare = Attack();
    SetMoney(MoneyType::gem, 99);
    EXPECT_FALSE(trees.Mastery().Reset().IsSuccess()) << "nothing has been learned";
    for (TalentTree* tree : {static_cast<TalentTree*>(&trees.Mastery()), static_cast<TalentTree*>(&trees.Ascension())})
        ASSERT_TRUE(tree->Learn(tree->GetFirstNodeToLearn()).IsSuccess());
    EXPECT_TRUE(trees.Mastery().Reset().IsSuccess());
    EXPECT_EQ(AmountOf(MoneyType::gem), 49);
    EXPECT_EQ(trees.Mastery().Points(), 100);
    EXPECT_EQ(trees.Ascension().Points(), 19);
    EXPECT_GT(Attack(), bare);
    EXPECT_FALSE(trees.Ascension().Reset().IsSuccess()) << "49 gems";
    EXPECT_EQ(trees.Ascension().GetLevel(trees.Ascension().Nodes()[0].id), 1);
}

TEST_F(MasteryBoard, TheBoardOpensAtWhatCanBeLearnedAndAtTheEndlessOneLast) {
    auto& tree = PlayerService::Of<MasteryService>().Mastery();
    tree.Points() = 10'000;
    size_t endless = 0;
    while (tree.CanLearnAny()) {
        const TalentNode& node = *tree.Find(tree.GetFirstNodeToLearn());
        ASSERT_TRUE(tree.Learn(node.id).IsSuccess());
        if (node.IsEndless() && ++endless == 3) break;
        EXPECT_TRUE(node.IsEndless() || endless == 0);
    }
    for (const TalentNode& node : tree.Nodes()) EXPECT_TRUE(node.IsEndless() || tree.IsMaxLevel(node.id)) << node.id;
}

// ---------------------------------------------------------------- research

struct Laboratory : testing::Test {
    GameTest game;
    AlchemyService& bench = PlayerService::Of<AlchemyService>();
    int first = bench.Nodes()[0].id;

    void SetUp() override {
        // A time server whose time does not depend on the device's clock.
        outside::Outside::Get().http->SetServer("time.lampfolk.local", [this](const engine::HttpRequest&) {
            const engine::DateTime now = began + Duration::FromSeconds(game.Game().UnscaledNow() + away);
            return engine::HttpReply{200, R"({"code":1,"7":)" + std::to_string(now.UnixMilliseconds()) + "}", {}};
        });
        SingleBehaviour::Of<TimeUpdateService>();
        game.Play(2);
        SetMoney(MoneyType::ore, 100);
    }
    void PassTime(double seconds) {
        away += seconds;
        game.Device().clock = game.Device().clock + Duration::FromSeconds(seconds);
    }
    engine::DateTime began = game.Device().clock;
    double away = 0;  // the seconds that PassTime has skipped
};

TEST_F(Laboratory, TakesOreAndTimeAndOnlyOneIsAtWork) {
    const double before = Attack();
    ASSERT_TRUE(bench.Learn(first).IsSuccess());
    EXPECT_EQ(AmountOf(MoneyType::ore), 70);
    EXPECT_FALSE(bench.Learn(first).IsSuccess());
    EXPECT_EQ(AmountOf(MoneyType::ore), 70);
    PassTime(bench.Nodes()[0].time - 30);
    game.Play(10);
    EXPECT_TRUE(bench.IsBusy());
    game.Play(25);
    EXPECT_FALSE(bench.IsBusy());
    EXPECT_EQ(bench.GetLevel(first), 1);
    EXPECT_EQ(Asked().totalResearchLevel(), 1);
    EXPECT_GT(Attack(), before);
    EXPECT_EQ(bench.TakeUnannouncedResearchId(), first);
    EXPECT_EQ(bench.TakeUnannouncedResearchId(), -1) << "told once";
}

TEST_F(Laboratory, ATurnedClockFinishesNothing) {
    ASSERT_TRUE(bench.Learn(first).IsSuccess());
    for (const int minutes : {15, 24 * 60, -24 * 60}) {
        game.Device().clock = game.Device().clock + Duration::FromSeconds(60 * minutes);
        EXPECT_FALSE(bench.CheckResearchUpdateSuccess()) << minutes << ": at once";
        game.Play(8);
        EXPECT_TRUE(bench.IsBusy()) << minutes;
        EXPECT_NEAR(bench.GetUpdateTimeRemain().TotalSeconds(), bench.Nodes()[0].time - game.Game().UnscaledNow(), 5) << minutes;
    }
}

// A clock that was turned just now, which the game has not noticed yet, makes no level quicker or cheaper either.
TEST_F(Laboratory, ATurnedClockCheatsNobodyInTheSameSecondEither) {
    const auto turn = [&](double days) { game.Device().clock = game.Device().clock + Duration::FromSeconds(86'400 * days); };
    turn(-1);
    EXPECT_FALSE(bench.Learn(first).IsSuccess());
    EXPECT_EQ(AmountOf(MoneyType::ore), 100);
    game.Play(3);
    ASSERT_TRUE(bench.Learn(first).IsSuccess());
    SetMoney(MoneyType::gem, 1);
    turn(1);
    EXPECT_FALSE(bench.ReduceTimeByGem().IsSuccess());
    game.Play(3);
    EXPECT_FALSE(bench.ReduceTimeByGem().IsSuccess()) << "one gem is one minute";
    EXPECT_TRUE(bench.IsBusy());
}

TEST_F(Laboratory, EveryBegunMinuteIsPaidFor) {
    ASSERT_TRUE(bench.Learn(first).IsSuccess());
    const auto costWith = [&](double left) {
        PassTime(bench.GetUpdateTimeRemain().TotalSeconds() - left);
        return bench.GetCostReduceTime();
    };
    EXPECT_EQ(costWith(61), 2);
    EXPECT_EQ(costWith(60.9), 1);
    EXPECT_EQ(costWith(-5), 1);
    costWith(50);
    game.Play(2);
    SetMoney(MoneyType::gem, 0);
    EXPECT_FALSE(bench.ReduceTimeByGem().IsSuccess());
    SetMoney(MoneyType::gem, 1);
    EXPECT_TRUE(bench.ReduceTimeByGem().IsSuccess());
    EXPECT_FALSE(bench.ReduceTimeByGem().IsSuccess()) << "nothing is at work: no level for nothing";
    EXPECT_EQ(bench.GetLevel(first), 1);
}

TEST_F(Laboratory, AdsShortenTheWaitAndAreBackOnTheNextDay) {
    PlayerService::Of<AdsService>().OnAddNewRemoveAd(-1);  // the player has bought "no ads", so the reward for an ad comes at once
    const auto watch = [&] {
        bool isWatched = false;
        bench.ReduceTimeByAd([&](bool watched) { isWatched = watched; });
        return isWatched;
    };
    EXPECT_FALSE(watch()) << "nothing is at work";
    SetMoney(MoneyType::ore, 1000);
    SetMoney(MoneyType::gem, 1000);
    for (int level = 0; level < 4; ++level) {
        ASSERT_TRUE(bench.Learn(first).IsSuccess());
        ASSERT_TRUE(bench.ReduceTimeByGem().IsSuccess());
    }
    ASSERT_TRUE(bench.Learn(first).IsSuccess());
    const double whole = bench.GetUpdateTimeRemain().TotalSeconds();
    EXPECT_TRUE(watch());
    EXPECT_NEAR(bench.GetUpdateTimeRemain().TotalSeconds(), whole - 1800, 1);
    while (watch()) {}
    EXPECT_FALSE(bench.IsBusy());
    EXPECT_EQ(bench.GetLevel(first), 5);
    EXPECT_EQ(bench.Ads().WatchedToday(), 3);
    PassTime(86'400);
    game.Play(3);
    EXPECT_EQ(bench.Ads().WatchedToday(), 3);
    bench.CheckNewDay();  // as the laboratory's page does when it is opened
    EXPECT_EQ(bench.Ads().WatchedToday(), 0);
}

TEST_F(Laboratory, ALevelThatNobodyCanHaveReachedIsPutRight) {
    auto record = std::make_shared<PlayerResearchCollection>();
    record->ResearchOwned[first] = {.Id = first, .Level = -7, .IsUpdate = false};
    record->ResearchOwned[4711] = {.Id = bench.Nodes()[1].id, .Level = std::numeric_limits<int32_t>::max(), .IsUpdate = false};
    PlayerSaveLoadService::Slot<PlayerResearchCollection>("player_research").SaveData(record);
    bench.UpdatePlayerCollection();
    EXPECT_EQ(bench.GetLevel(first), 0);
    EXPECT_TRUE(bench.IsMaxLevel(bench.Nodes()[1].id));
    EXPECT_GT(bench.GetTotalLevel(), 0);
    EXPECT_TRUE(bench.Learn(first).IsSuccess());
}

TEST_F(Laboratory, ALevelThatDoesNotSayWhetherItIsAtWorkIsFinishedAtTheNextLook) {
    PlayerSaveLoadService::Slot("player_research")
        .Restore(fmt::format(R"({{"research_owned": {{"{0}": {{"research_id": {0}, "research_level": 2}}}}}})", first));
    bench.UpdatePlayerCollection();
    EXPECT_TRUE(bench.IsBusy());
    game.Play(8);
    EXPECT_EQ(bench.GetLevel(first), 3);
}
