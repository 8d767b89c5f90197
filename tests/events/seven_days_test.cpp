#include "events/event_helpers.h"

#include "campaign/campaign_service.h"
#include "events/seven_days/seven_day_login_service.h"
#include "heroes/hero_service.h"
#include "social/quests/quest_service.h"
#include "uikit/unlock_feature_service.h"

struct SevenDayRewards : testing::Test, EventHelpers {
    GameTest game;
    SevenDayLoginService& SevenDayLogin() { return PlayerService::Of<SevenDayLoginService>(); }
};

TEST_F(SevenDayRewards, IsThereFromQuest30OnAndGoneAfterSevenVisits) {
    EXPECT_TRUE(SevenDayLogin().CheckIn().empty()) << "it is not his yet";
    Pub(this, MessageId::on_main_quest_new_created, 29);
    EXPECT_FALSE(SevenDayLogin().IsUnlock());
    Pub(this, MessageId::on_main_quest_new_created, 30);
    const int gaps[] = {0, 1, 7, 1, 1, 30, 1};
    for (int visit = 0; visit < 7; ++visit) {
        EXPECT_FALSE(SevenDayLogin().IsClaimAll());
        SkipDays(game, gaps[visit]);
        EXPECT_EQ(SevenDayLogin().GetNotification(), ShowNotificationType::dot) << "without a tap, on visit " << visit;
        EXPECT_TRUE(SevenDayLogin().CanClaim(visit));
        EXPECT_EQ(SevenDayLogin().CheckIn().size(), 1u);
        EXPECT_TRUE(SevenDayLogin().CheckIn().empty()) << "a second tap on visit " << visit;
        EXPECT_EQ(SevenDayLogin().GetNotification(), ShowNotificationType::none);
    }
    EXPECT_TRUE(PlayerService::Of<HeroService>().IsHeroOwned(102));
    SkipDays(game, 1);
    EXPECT_TRUE(SevenDayLogin().IsClaimAll() && SevenDayLogin().CheckIn().empty());
}

TEST_F(SevenDayRewards, ComesByItselfAndClosingItTakesTheReward) {
    game.Start();
    PlayerService::Of<CampaignService>().CheatState(10210);
    CloseAllViews(game);
    auto& quests = PlayerService::Of<QuestService>();
    PlayerService::Of<CampaignService>().CheatState(10510);  // main quest 29 asks for this stage
    quests.CheatMainQuest(29);
    PlayerService::Of<CampaignService>().CheatState(10210);  // back to an early stage, so that no other feature opens and shows itself
    Singleton::Of<UnlockFeatureService>().ReloadData();
    ASSERT_TRUE(quests.IsCurrentMainQuestClaimable());
    EXPECT_FALSE(SevenDayLogin().IsUnlock());
    quests.ClaimMainQuest();
    ASSERT_TRUE(game.PlayUntil([&] { return game.IsShown("activity_seven_day_login"); }, 20));
    game.Play(1);
    const double before = CountMoney();
    game.Back();
    game.Play(1);
    ASSERT_TRUE(game.IsShown("activity_seven_day_login")) << "it waits for its button";
    EXPECT_EQ(game.TextOf("activity_seven_day_login/_closeBtn"), "Take it");
    game.Tap("activity_seven_day_login/_closeBtn");
    game.Play(1);
    EXPECT_FALSE(game.IsShown("activity_seven_day_login"));
    EXPECT_EQ(CountMoney(), before + 50);
    EXPECT_TRUE(SevenDayLogin().IsClaim(0));
    constexpr const char* kDot = "activity_hub_main_menu/expand/_noti";
    EXPECT_FALSE(game.IsShown(kDot));
    UIService::OpenActivity(ActivityType::activity_seven_day_login);
    game.Play(1);
    EXPECT_EQ(game.TextOf("activity_seven_day_login/_closeBtn"), "OK") << "there is nothing more to take today";
    game.Device().clock = TimeService::NextDayMidNight() - Duration::FromSeconds(2);
    EXPECT_TRUE(game.PlayUntil([&] { return game.IsShown(kDot); }, 5)) << "from midnight on";
}
