#include "events/event_helpers.h"

#include "campaign/campaign_service.h"
#include "shop/packs/shop_service.h"
#include "uikit/turns.h"

struct Calendar : testing::Test, EventHelpers {
    const FreshFolder folder;
    const GameTest::Options player{.saves = folder / "saves", .cloud = folder / "cloud"};
    std::optional<GameTest> game{player};
    LoginEventService& LoginEvent() { return LoginEventService::Of(event_login); }
    int DaysVisited() {
        return static_cast<int>(std::ranges::count_if(
            LoginEvent().GetLoginDailyRewardByPage(0), [](const auto& day) { return day.state != EventLoginRewardState::Normal; }));
    }
};

TEST_F(Calendar, WhoComesOnDays1And4And9HasThreeRewards) {
    Schedule(event_login, 28);
    LoginEvent();
    const int visits[] = {0, 3, 5};
    for (const int after : visits) {
        game->Device().clock = game->Device().clock + Duration::FromDays(after);
        EXPECT_TRUE(LoginEvent().CanCheckInLogin());
        EXPECT_TRUE(LoginEvent().CanCheckInLogin()) << "twice on one day";
    }
    EXPECT_EQ(DaysVisited(), 3);
    const double before = CountMoney();
    const auto rewards = LoginEvent().OnClaimReward();
    double worth = 0;
    for (const ResourceItem& reward : rewards) worth += reward.ResourceBigNumber.GetValueInDouble();
    EXPECT_EQ(CountMoney() - before, worth);
    EXPECT_FALSE(LoginEvent().IsHaveAnyRewardCanClaim());
    EXPECT_TRUE(LoginEvent().OnClaimReward().empty());
    EXPECT_EQ(LoginEvent().GetLoginCumulativeReward()[0].state, EventLoginRewardState::Claimed) << "after three days";
    EXPECT_EQ(CountMoney() - before, worth);
}

TEST_F(Calendar, ADayNeedsTheNetworkAndASeasonDoesNot) {
    Schedule(event_login, 14, 0, 14);
    EXPECT_TRUE(LoginEvent().CanCheckInLogin());
    LoginEvent().OnClaimReward();
    game->Device().network = false;
    SkipDays(*game, 1);
    EXPECT_EQ(DaysVisited(), 1);
    game->Device().network = true;
    EXPECT_TRUE(LoginEvent().OnEnterEventCalculate().IsSuccess());
    EXPECT_EQ(DaysVisited(), 2);
    game->Device().network = false;
    SkipDays(*game, 13);
    EXPECT_EQ(DaysVisited(), 0);
    EXPECT_TRUE(LoginEvent().OnClaimReward().empty()) << "the last season's second day";
}

TEST_F(Calendar, AClockThatWasAheadTakesNoDays) {
    Schedule(event_login, 28, 0, 28);
    for (int day = 0; day < 5; ++day) {
        LoginEvent().OnEnterEventCalculate();
        LoginEvent().OnClaimReward();
        game->Device().clock = game->Device().clock + Duration::FromDays(1);
    }
    for (const int ahead : {40, 365, -365, -40}) {
        game->Device().clock = game->Device().clock + Duration::FromDays(ahead);
        LoginEvent().OnEnterEventCalculate();
    }
    EXPECT_EQ(DaysVisited(), 6);
}

TEST_F(Calendar, OpensOnTheRightWeek) {
    Schedule(event_login, 28);
    for (int day = 0; day < 9; ++day) {
        SkipDays(*game, day ? 1 : 0);
        LoginEvent().OnEnterEventCalculate();
        if (day == 6) LoginEvent().OnClaimReward();
    }
    EXPECT_EQ(LoginEvent().GetCurrentDailyRewardNeedShow(), 1);
    EXPECT_EQ(LoginEvent().CountPages(), 3);
    for (int day = 0; day < 19; ++day) SkipDays(*game, 1);
    LoginEvent().OnClaimReward();
    EXPECT_EQ(LoginEvent().GetCurrentDailyRewardNeedShow(), 0) << "all is taken";
}

// A reward and the note that it was taken are saved together.
TEST_F(Calendar, KilledAtAnyMomentHeHasBothOrNeither) {
    game->Start();
    Schedule(event_login, 28);
    LoginEvent().OnEnterEventCalculate();
    const double before = CountMoney();
    const DateTime now = game->Device().clock;
    LoginEvent().OnClaimReward();
    EXPECT_GT(CountMoney(), before);
    const double after = CountMoney();
    game->Kill();
    game.reset();
    game.emplace(player);
    game->Device().clock = now + Duration::FromSeconds(5);
    game->Start();
    Schedule(event_login, 28);
    EXPECT_EQ(CountMoney(), after);
    EXPECT_TRUE(LoginEvent().OnClaimReward().empty());
}

TEST_F(Calendar, OneAfterTheOtherOpensByItselfOnEachDay) {
    game->Start();
    game->Play(5);
    PlayerService::Of<CampaignService>().CheatState(21005);
    PlayerService::Of<ShopService>().SetShowFirstPurchase(true);  // so that the offer for the first purchase doesn't open by itself
    CloseAllViews(*game);
    Schedule(event_login, 28);
    Schedule(event_halloween_login, 28);
    for (int day = 0; day < 2; ++day) {
        game->Device().clock = TimeService::NextDayMidNight() - Duration::FromSeconds(2);
        ASSERT_TRUE(game->PlayUntil([&] { return game->IsShown("activity_event_login"); }, 20)) << day;
        EXPECT_FALSE(game->IsShown("activity_event_halloween_login"));
        game->Play(1);
        game->Tap("activity_event_login/okBtn");
        ASSERT_TRUE(game->PlayUntil([&] { return game->IsShown("activity_event_halloween_login"); }, 20)) << day;
        EXPECT_FALSE(game->IsShown("activity_event_login"));
        game->Play(1);
        game->Tap("activity_event_halloween_login/okBtn");
        game->Play(2);
        EXPECT_FALSE(game->IsShown("activity_event_halloween_login"));
    }
    EXPECT_EQ(DaysVisited(), 2);
}

TEST_F(Calendar, TheDayOnWhichItOpensIsItsFirst) {
    game->Start();
    game->Play(5);
    CloseAllViews(*game);
    Schedule(event_login, 28);
    PlayerService::Of<CampaignService>().CheatState(21001);
    Pub(nullptr, MessageId::campaign_reach_new_max_stage);
    EXPECT_TRUE(game->PlayUntil([&] { return game->IsShown("activity_event_login"); }, 30));
    EXPECT_EQ(DaysVisited(), 1);
}
