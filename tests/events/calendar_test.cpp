#include "events/companies.h"

#include "campaign/campaign_service.h"
#include "shop/packs/shop_service.h"
#include "uikit/turns.h"

struct Calendar : testing::Test, Companies {
    const FreshFolder folder;
    const GameTest::Options player{.saves = folder / "saves", .cloud = folder / "cloud"};
    std::optional<GameTest> game{player};
    LoginEventService& Band() { return LoginEventService::Of(event_login); }
    int Days() {
        return static_cast<int>(std::ranges::count_if(
            Band().GetLoginDailyRewardByPage(0), [](const auto& day) { return day.state != EventLoginRewardState::Normal; }));
    }
};

TEST_F(Calendar, WhoComesOnDays1And4And9HasThreeRewards) {
    Come(event_login, 28);
    Band();
    const int visits[] = {0, 3, 5};
    for (const int after : visits) {
        game->Device().clock = game->Device().clock + Duration::FromDays(after);
        EXPECT_TRUE(Band().CanCheckInLogin());
        EXPECT_TRUE(Band().CanCheckInLogin()) << "twice on one day";
    }
    EXPECT_EQ(Days(), 3);
    const double before = Purse();
    const auto rewards = Band().OnClaimReward();
    double worth = 0;
    for (const ResourceItem& reward : rewards) worth += reward.ResourceBigNumber.GetValueInDouble();
    EXPECT_EQ(Purse() - before, worth);
    EXPECT_FALSE(Band().IsHaveAnyRewardCanClaim());
    EXPECT_TRUE(Band().OnClaimReward().empty());
    EXPECT_EQ(Band().GetLoginCumulativeReward()[0].state, EventLoginRewardState::Claimed) << "after three days";
    EXPECT_EQ(Purse() - before, worth);
}

TEST_F(Calendar, ADayNeedsTheNetworkAndASeasonDoesNot) {
    Come(event_login, 14, 0, 14);
    EXPECT_TRUE(Band().CanCheckInLogin());
    Band().OnClaimReward();
    game->Device().network = false;
    Later(*game, 1);
    EXPECT_EQ(Days(), 1);
    game->Device().network = true;
    EXPECT_TRUE(Band().OnEnterEventCalculate().IsSuccess());
    EXPECT_EQ(Days(), 2);
    game->Device().network = false;
    Later(*game, 13);
    EXPECT_EQ(Days(), 0);
    EXPECT_TRUE(Band().OnClaimReward().empty()) << "the last season's second day";
}

TEST_F(Calendar, AClockThatWasAheadTakesNoDays) {
    Come(event_login, 28, 0, 28);
    for (int day = 0; day < 5; ++day) {
        Band().OnEnterEventCalculate();
        Band().OnClaimReward();
        game->Device().clock = game->Device().clock + Duration::FromDays(1);
    }
    for (const int ahead : {40, 365, -365, -40}) {
        game->Device().clock = game->Device().clock + Duration::FromDays(ahead);
        Band().OnEnterEventCalculate();
    }
    EXPECT_EQ(Days(), 6);
}

TEST_F(Calendar, OpensOnTheRightWeek) {
    Come(event_login, 28);
    for (int day = 0; day < 9; ++day) {
        Later(*game, day ? 1 : 0);
        Band().OnEnterEventCalculate();
        if (day == 6) Band().OnClaimReward();
    }
    EXPECT_EQ(Band().GetCurrentDailyRewardNeedShow(), 1);
    EXPECT_EQ(Band().CountPages(), 3);
    for (int day = 0; day < 19; ++day) Later(*game, 1);
    Band().OnClaimReward();
    EXPECT_EQ(Band().GetCurrentDailyRewardNeedShow(), 0) << "all is taken";
}

// A reward and the note that it was taken are saved together.
TEST_F(Calendar, KilledAtAnyMomentHeHasBothOrNeither) {
    game->Start();
    Come(event_login, 28);
    Band().OnEnterEventCalculate();
    const double before = Purse();
    const DateTime now = game->Device().clock;
    Band().OnClaimReward();
    EXPECT_GT(Purse(), before);
    const double after = Purse();
    game->Kill();
    game.reset();
    game.emplace(player);
    game->Device().clock = now + Duration::FromSeconds(5);
    game->Start();
    Come(event_login, 28);
    EXPECT_EQ(Purse(), after);
    EXPECT_TRUE(Band().OnClaimReward().empty());
}

TEST_F(Calendar, OneAfterTheOtherOpensByItselfOnEachDay) {
    game->Start();
    game->Play(5);
    PlayerService::Of<CampaignService>().CheatState(21005);
    PlayerService::Of<ShopService>().SetShowFirstPurchase(true);  // so that the offer for the first purchase doesn't open by itself
    SendAllAway(*game);
    Come(event_login, 28);
    Come(event_halloween_login, 28);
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
    EXPECT_EQ(Days(), 2);
}

TEST_F(Calendar, TheDayOnWhichItOpensIsItsFirst) {
    game->Start();
    game->Play(5);
    SendAllAway(*game);
    Come(event_login, 28);
    PlayerService::Of<CampaignService>().CheatState(21001);
    Pub(nullptr, MessageId::campaign_reach_new_max_stage);
    EXPECT_TRUE(game->PlayUntil([&] { return game->IsShown("activity_event_login"); }, 30));
    EXPECT_EQ(Days(), 1);
}
