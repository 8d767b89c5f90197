#include "campaign/idle/idle_reward_service.h"

#include "campaign/campaign_service.h"
#include "economy/item_random_service.h"
#include "economy/money_service.h"
#include "foundation/singleton.h"
#include "foundation/time_sync_service.h"
#include "support/game_test.h"

namespace {

// Numbers of LogicCode.
constexpr int SUCCESS = 0, TOO_EARLY = 24, CLAIMED_WITH_EXTRA_REWARD = 25, NO_EXTRA_REWARD = 26;

struct IdleChest : testing::Test {
    GameTest game;
    IdleRewardService& idle = PlayerService::Of<IdleRewardService>();
    void PassTime(double seconds) { game.Device().clock = game.Device().clock + Duration::FromSeconds(seconds); }
    static double Gold() { return PlayerService::Of<MoneyService>().GetMoney(MoneyType::gold).GetValueInDouble(); }
    static double GoldOf(const std::vector<ResourceItem>& rewards) { return rewards.at(0).ResourceBigNumber.GetValueInDouble(); }
};

}  // namespace

TEST_F(IdleChest, PaysTheShareOfTheTimeOnce) {
    const double all = GoldOf(idle.GetIdleReward(10101, idle.GetIdleTimeMax()));
    EXPECT_EQ(idle.OnClickClaimReward().LogicCode, TOO_EARLY);
    PassTime(3600);
    EXPECT_EQ(idle.OnClickClaimReward().LogicCode, SUCCESS);
    EXPECT_NEAR(Gold(), all * 3600 / idle.GetIdleTimeMax(), all * 0.001);
    EXPECT_EQ(idle.OnClickClaimReward().LogicCode, TOO_EARLY);

    const double before = Gold();
    PassTime(100 * 86400);
    EXPECT_EQ(idle.OnClickClaimReward().LogicCode, CLAIMED_WITH_EXTRA_REWARD);
    EXPECT_NEAR(Gold() - before, all, all * 0.001) << "no more than the longest time";
}

TEST_F(IdleChest, TheFirstNightFillsItThoughNothingWasTakenOutBefore) {
    game.Start();
    game.Play(60);
    game.Close();
    GameTest morning({.saves = game.Saves(), .cloud = game.Game().GetOptions().cloud});
    morning.Device().clock = game.Device().clock + Duration::FromSeconds(8 * 3600);
    morning.Start();
    morning.Play(1);
    EXPECT_TRUE(morning.IsShown("screen_main_menu/idleRewardBtn/_noti")) << "the first that he looks for";
    EXPECT_GE(PlayerService::Of<IdleRewardService>().GetCurrentIdleTime(), 8 * 3600);
}

TEST_F(IdleChest, AnAdAddsHalfOfItOnce) {
    EXPECT_EQ(idle.OnWatchAdSuccessClaimExtraReward().LogicCode, NO_EXTRA_REWARD);
    PassTime(idle.GetIdleTimeMax());
    const IdleRewardResultCode claim = idle.OnClickClaimReward();
    const double before = Gold();
    EXPECT_EQ(idle.OnWatchAdSuccessClaimExtraReward().LogicCode, SUCCESS);
    EXPECT_NEAR(Gold() - before, GoldOf(claim.rewards) / 2, 1);
    EXPECT_EQ(idle.OnWatchAdSuccessClaimExtraReward().LogicCode, NO_EXTRA_REWARD);
}

TEST_F(IdleChest, AWrongClockCostsNoDays) {
    PassTime(30 * 86400);  // the device's clock is a month ahead
    idle.OnClickClaimReward();
    PassTime(-30 * 86400);  // the clock is put right
    EXPECT_EQ(idle.GetCurrentIdleTime(), 0);
    PassTime(3600);
    EXPECT_EQ(idle.GetCurrentIdleTime(), 3600);
}

TEST_F(IdleChest, AClockSetBackBringsNothingOnceTheServerAnswers) {
    TimeSyncService& server = Singleton::Of<TimeSyncService>();
    server.CanUpdateTime = false;  // the game has just been started and asks for the time
    PassTime(-86400);
    EXPECT_EQ(idle.GetCurrentIdleTime(), 0);
    server.ServerTimeDeltaInSeconds = 86400;
    server.CanUpdateTime = true;
    EXPECT_EQ(idle.GetCurrentIdleTime(), 0);
}

TEST_F(IdleChest, PastTheTableItGoesOnGrowing) {
    const double full = idle.GetIdleTimeMax(), before = GoldOf(idle.GetIdleReward(101009, full)),
                 last = GoldOf(idle.GetIdleReward(101010, full));
    PlayerService::Of<CampaignService>().CheatState(110103);
    PassTime(full);
    EXPECT_NEAR(GoldOf(idle.OnClickClaimReward().rewards) / last, std::pow(last / before, 3), 0.02) << "three stages further";
}

TEST_F(IdleChest, ItemsComeFromTheKindsThatHaveTheirRarity) {
    auto& random = Singleton::Of<ItemRandomService>();
    for (const ResourceType kind : {ResourceType::gear_weapon, ResourceType::gear_armor, ResourceType::skill})
        random.SetRarityData(kind, [] { return ItemRandomService::RarityData(); });
    random.SetRarityData(ResourceType::pet, [] { return ItemRandomService::RarityData{{RarityEnum::common, {7}}}; });
    int pets = 0;
    for (const ResourceItem& item : idle.GetIdleReward(10101, idle.GetIdleTimeMax())) {
        if (item.ResourceType == ResourceType::money) continue;
        EXPECT_EQ(item.GetKeyCheckSame(), "pet_7");
        pets += item.ResourceBigNumber.GetValueInInteger();
    }
    EXPECT_GT(pets, 0);
    EXPECT_LT(pets, 20) << "a draw of weapons, of which there are none, gives nothing";
}
