#include "battle/gameplay_mode_controller.h"
#include "campaign/campaign_service.h"
#include "economy/money_service.h"
#include "foundation/questions.h"
#include "heroes/hero_service.h"
#include "shop/packs/shop_service.h"
#include "shop/purchases/iap_service.h"
#include "sidemodes/land/manager_mode_world_land.h"
#include "sidemodes/land/screen_world_land.h"
#include "support/game_test.h"
#include "uikit/notification_service.h"
#include "uikit/unlock_feature_service.h"

extern const ModalType modal_land_detail;

namespace {

WorldLandService& Lands() { return PlayerService::Of<WorldLandService>(); }
BigNumber Number(double value) { return {UnitType::normal, value}; }
BigNumber Soul() { return PlayerService::Of<MoneyService>().GetMoney(MoneyType::soul); }
PlayerWorldLandCollection& Record() {
    Lands().SavePlayerCollection();
    return *PlayerSaveLoadService::Slot<PlayerWorldLandCollection>("player_world_land").GetSnapshot();
}

class Land : public testing::Test {
protected:
    GameTest game;
    void SetUp() override { ASSERT_TRUE(Lands().OnBindingHeroToLand(101, 1).IsSuccess()); }
    void PassTime(double seconds) {
        game.Device().clock = game.Device().clock + Duration::FromSeconds(seconds);
        Lands().UpdateRealTime(WorldLandConstant::IDLE_REWARD_TIME_LOOP);
        Lands().UpdateRealTime(1);
    }
    double StoredSoul(int land = 1) { return Lands().GetPlayerLand(land)->IdleSoul.GetValueInDouble(); }
    // Whether the red dot that calls the player to the lands is shown.
    bool HasDot() {
        return Singleton::Of<NotificationService>().CheckCanShowNotification(NotificationType::expedition_world_land) !=
               ShowNotificationType::none;
    }
};

constexpr double kSoulPerRound = 15;  // souls that the hero Wick gathers in his own land at level 0 in each round of 5 s

TEST_F(Land, GathersWholeRoundsUntilItIsFull) {
    const struct {
        double seconds, rounds;
    } cases[] = {{2.5, 0}, {7.5, 2}, {12.5, 2}, {17.5, 4}, {6, 1}, {-5000, 0}, {3600, 720}, {3 * 3600, 1440}, {1e10, 1440}};
    for (const auto& [seconds, rounds] : cases) {
        PassTime(seconds);
        EXPECT_NEAR(StoredSoul(), rounds * kSoulPerRound, 0.01) << seconds << " s";
        EXPECT_EQ(HasDot(), rounds == 1440) << seconds << " s";
        Lands().OnClaimIdleRewardAll();
    }
}

TEST_F(Land, AnAdCountsUntilItEndsAndWhatItBroughtStays) {
    ASSERT_TRUE(Lands().OnWatchAdGetBuff().IsSuccess());
    const double withAd = 2.5 / 1.5;
    PassTime(7200 + 3600);
    EXPECT_NEAR(StoredSoul(), 1440 * kSoulPerRound * withAd, 1);
    EXPECT_TRUE(HasDot());
    PassTime(3600);
    EXPECT_NEAR(StoredSoul(), 1440 * kSoulPerRound * withAd, 1) << "above what it holds without one, and no more comes";
    Lands().OnClaimIdleRewardAll();
    Lands().OnWatchAdGetBuff();
    PassTime(7200 + 50);
    EXPECT_NEAR(StoredSoul(), 1440 * kSoulPerRound * withAd, 1);
    Lands().OnClaimIdleRewardAll();
    Lands().OnWatchAdGetBuff();
    PassTime(3600);
    Lands().OnWatchAdGetBuff(), Lands().OnWatchAdGetBuff();
    EXPECT_FALSE(Lands().CanWatchAd()) << "two and a half ahead";
    PassTime(3600);
    EXPECT_TRUE(Lands().CanWatchAd());
}

TEST_F(Land, AClockThatWasWrongNeitherTakesAnAdsTimeNorMakesItEndless) {
    const auto hours = [] { return std::lround((Lands().GetEndTimeAdBuff() - TimeService::CurrentTime()).TotalSeconds() / 3600); };
    for (int i = 0; i < 3; ++i) Lands().OnWatchAdGetBuff();
    ASSERT_EQ(hours(), 6);
    PassTime(-2 * 86'400);
    EXPECT_EQ(hours(), 6);
    PassTime(2 * 86'400);
    EXPECT_EQ(hours(), 6);

    PassTime(86'400 * 365.0);
    Lands().OnWatchAdGetBuff();
    PassTime(-86'400 * 364.0);
    EXPECT_LE(hours(), 6);
    PassTime(7 * 3600);
    EXPECT_FALSE(Lands().IsAdBuffRunning());
    Lands().OnWatchAdGetBuff();
    EXPECT_EQ(hours(), 2);
}

TEST_F(Land, TheDotGoesWithTheHeroAndWithMoreRoom) {
    PassTime(7200);
    ASSERT_TRUE(HasDot());
    Lands().OnWatchAdGetBuff();
    EXPECT_FALSE(HasDot()) << "there is room for more while it runs";
    PassTime(7300);
    EXPECT_TRUE(HasDot());
    Lands().OnUnlockLand(2);
    Lands().OnBindingHeroToLand(101, 2);
    EXPECT_FALSE(HasDot());
    EXPECT_FALSE(Lands().GetPlayerLand(1)->HasHero()) << "one hero, one land";
    const BigNumber before = Soul();
    ASSERT_TRUE(Lands().OnClaimIdleRewardAll().IsSuccess()) << "what he has left behind can still be claimed";
    EXPECT_GT(Soul(), before);
    EXPECT_EQ(Lands().OnClaimIdleRewardAll(), ResultCode(LogicCode::WORLD_LAND_NOT_HAVE_SOUL_TO_COLLECT));
}

TEST_F(Land, AClaimRaisesTheWorldAndOpensLands) {
    EXPECT_EQ(Asked().landLevel(2), std::nullopt);
    PassTime(600);
    ASSERT_TRUE(Lands().OnClaimIdleRewardOneLand(1).IsSuccess());
    EXPECT_EQ(Soul().GetValueInDouble(), 120 * kSoulPerRound);
    EXPECT_EQ(Lands().GetWorldLevel(), 1);
    EXPECT_EQ(Asked().landLevel(2), 0);
    Record().Lands[1].IdleSoul = Number(1e6);  // enough for several levels at once, each of which pays its reward
    const BigNumber gems = PlayerService::Of<MoneyService>().GetMoney(MoneyType::gem);
    Lands().OnClaimIdleRewardOneLand(1);
    EXPECT_GE(Lands().GetWorldLevel(), 7);
    EXPECT_TRUE(Lands().IsHaveLand(3));
    EXPECT_FALSE(Lands().IsHaveLand(4));
    EXPECT_EQ((PlayerService::Of<MoneyService>().GetMoney(MoneyType::gem) - gems).GetValueInInteger(), 60) << "levels 2 and 6";
}

TEST_F(Land, LargeClaimsAreCountedToTheLastPoint) {
    Record().WorldLevel = 49;
    Record().Lands[1].IdleSoul = BigNumber(UnitType::E, 1) + Number(789);
    Lands().OnClaimIdleRewardOneLand(1);
    EXPECT_EQ(Lands().GetWorldLevel(), 50);
    EXPECT_EQ(Lands().GetWorldExpByWorldMaxExp().first, 100'000'000'000'078 - 100 * 50 * 50 * 50);
    EXPECT_TRUE(Lands().OnReceiveWorldExp(INT64_MAX).empty()) << "the world cannot grow any further";
}

TEST_F(Land, RisesForSoulUpToItsLastLevel) {
    auto& money = PlayerService::Of<MoneyService>();
    EXPECT_EQ(Lands().OnEnhanceLand(1), ResultCode(LogicCode::NOT_ENOUGH_RESOURCES));
    EXPECT_EQ(Lands().OnEnhanceLand(2), ResultCode(LogicCode::WORLD_LAND_LAND_NOT_UNLOCKED_YET));
    money.SetMoney(MoneyType::soul, Number(4800));
    ASSERT_TRUE(Lands().OnEnhanceLand(1).IsSuccess());
    EXPECT_FALSE(Soul().IsGreaterThanZero());
    EXPECT_EQ(Lands().GetLandEnhanceCost(1).GetValueInDouble(), 9600);
    money.SetMoney(MoneyType::soul, BigNumber(UnitType::C, 1));
    while (Lands().OnEnhanceLand(1).IsSuccess()) {}
    EXPECT_EQ(Asked().landLevel(1), 100);
    EXPECT_EQ(Lands().OnEnhanceLand(1), ResultCode(LogicCode::WORLD_LAND_LAND_REACHED_MAX_LEVEL));
}

TEST_F(Land, QuestsPayOnceAndComeToAnEnd) {
    PlayerService::Of<MoneyService>().SetMoney(MoneyType::soul, Number(4800));
    EXPECT_EQ(Lands().ClaimWorldQuest(), ResultCode(LogicCode::WORLD_LAND_QUEST_IS_NOT_FINISH));
    Lands().OnEnhanceLand(1);
    ASSERT_TRUE(Lands().ClaimWorldQuest().IsSuccess());
    EXPECT_EQ(Soul().GetValueInDouble(), 2400);
    EXPECT_EQ(Lands().GetWorldQuest().QuestId, 2);
    EXPECT_EQ(Lands().ClaimWorldQuest(), ResultCode(LogicCode::WORLD_LAND_QUEST_IS_NOT_FINISH));
    Record().WorldQuest.InitData(static_cast<int>(Lands().Config().worldQuestMap.size()) + 1, 1000, QuestState::doing);
    EXPECT_EQ(Lands().ClaimWorldQuest(), ResultCode(LogicCode::WORLD_LAND_QUEST_IS_NOT_FINISH)) << "there is none any more";
}

TEST_F(Land, ADamagedRecordGoesOnAndTheOldQuestNoLongerCounts) {
    const PlayerQuestBase* old = &Lands().GetWorldQuest();
    const auto kept = std::make_shared<PlayerWorldLandCollection>();
    kept->WorldLevel = -3, kept->WorldExp = -50;
    kept->Lands[7].Level = 4000;
    kept->AdBuffEndTime = {engine::DateTime::kLast};
    const auto before = PlayerSaveLoadService::Slot<PlayerWorldLandCollection>("player_world_land").GetSnapshot();
    PlayerSaveLoadService::Slot<PlayerWorldLandCollection>("player_world_land").SaveData(kept);
    Lands().UpdatePlayerCollection();
    EXPECT_TRUE(Lands().IsHaveLand(1));
    EXPECT_EQ(Asked().landLevel(7), 100);
    PlayerService::Of<MoneyService>().SetMoney(MoneyType::soul, Number(4800));
    Lands().OnEnhanceLand(1);
    EXPECT_EQ(old->QuestProgress, 0);
    EXPECT_EQ(Lands().GetWorldQuest().QuestProgress, 1);
    PassTime(6);
    EXPECT_LE(Lands().GetEndTimeAdBuff(), TimeService::CurrentTime() + Duration::FromHours(6));
    Lands().OnReceiveWorldExp(100);
    EXPECT_EQ(Lands().GetWorldLevel(), 1);
}

TEST_F(Land, ThePackIsSoldOnceAndGivesNoPet) {
    PlayerService::Of<CampaignService>().CheatState(30301);
    auto& shop = PlayerService::Of<ShopService>();
    const PlayerShop* pack = shop.FindPack(ShopGroup::special, 9);
    ASSERT_TRUE(pack && shop.IsForSale(ShopGroup::special, *pack));
    Singleton::Of<IAPService>().GiftCodeIAPPack(pack->PackData.gameProductId);
    EXPECT_TRUE(Lands().IsBuffPackBought());
    EXPECT_FALSE(shop.IsForSale(ShopGroup::special, *pack));
    PassTime(5 * 3600);
    EXPECT_NEAR(StoredSoul(), 2880 * kSoulPerRound * 2 / 1.5, 1) << "half as much again of what it gathers by itself, and twice the room";
}

// ---------------------------------------------------------------- played by hand

class LandMap : public testing::Test {
protected:
    GameTest game;
    void SetUp() override {
        game.Start();
        auto& campaign = PlayerService::Of<CampaignService>();
        campaign.CheatState(30205);
        Singleton::Of<UnlockFeatureService>().ReloadData();
        Pub(this, MessageId::unlock_feature_has_new_unlocked, std::vector<FeatureType>());
        while (campaign.GetCurrentStage() != 10101) campaign.OnStageLose();  // back to a stage that the hero wins; features stay open
        for (int i = 0; i < 20; ++i) {                                       // closes what announces the new features
            game.Play(0.5);
            UIService::CloseAllModals();
            UIService::CloseAllActivities(*ActivityContainer::Find(UiConstant::Activities)).Forget();
        }
    }
    void Enter() {
        game.Tap("screen_main_menu/menu_expedition");
        game.Play(1);
        game.Tap("sheet_expedition/world_land/enterBtn");
        game.Play(2);
        ASSERT_TRUE(game.IsShown("screen_world_land"));
    }
};

TEST_F(LandMap, AHeroIsSentAndTheSecondLandOpensBeforeThePlayersEyes) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    const int wave = PlayerService::Of<CampaignService>().CurrentWave;
    EXPECT_FALSE(game.IsShown("activity_hub_main_menu"));
    game.Tap("screen_world_land/land1/claimBtn");
    game.Play(1);
    game.Tap("modal_land_detail/heroBtn");
    game.Play(1);
    EXPECT_FALSE(game.IsShown("modal_land_hero_binding/selectBtn"));
    game.Tap("modal_land_hero_binding/_content[0]");
    game.Tap("modal_land_hero_binding/selectBtn");
    game.Play(7);
    EXPECT_EQ(game.TextOf("screen_world_land/land1/idleSoulTxt"), "15") << "the first round";
    game.Back();
    game.Play(1);
    game.Device().clock = game.Device().clock + Duration::FromSeconds(600);
    game.Play(7);
    EXPECT_TRUE(game.IsShown("screen_world_land/land2/lockBtn"));
    game.Tap("screen_world_land/receiveAllBtn");
    game.Play(1);
    EXPECT_TRUE(game.IsShown("modal_world_reward_receive/expObj"));
    const Object* cloth = ManagerModeWorldLand::GetRunning()->FindLand(2)->Child("cloth");
    EXPECT_TRUE(cloth->IsActive()) << "nobody would see it go";
    game.Back();
    game.Play(3);
    EXPECT_FALSE(cloth->IsActive());
    EXPECT_FALSE(game.IsShown("screen_world_land/land2/lockBtn"));
    game.Back();
    game.Play(2);
    EXPECT_TRUE(game.IsShown("screen_main_menu"));
    EXPECT_TRUE(game.IsShown("activity_hub_main_menu"));
    EXPECT_EQ(PlayerService::Of<CampaignService>().CurrentWave, wave);
}

TEST_F(LandMap, AFlungMapDoesNotCarryALandAwayFromItsPage) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    const engine::Vec2 from{540, 1000}, step{-60, -60};
    game.Touch(engine::InputEvent::Kind::Down, from);
    for (int i = 1; i <= 5; ++i) game.Touch(engine::InputEvent::Kind::Move, from + step * static_cast<float>(i)), game.Play(0.02);
    game.Touch(engine::InputEvent::Kind::Up, from + step * 5);
    UIService::OpenModal(modal_land_detail, {1}, {.playAnimation = false, .backDropAlpha = 0.0f});
    game.Play(3);
    auto* map = ManagerModeWorldLand::GetRunning();
    EXPECT_NEAR(map->camera->ToScreen(map->FindLand(1)->WorldPosition()).x, 540, 1);
}

TEST_F(LandMap, ShowsAnotherCopyOfThePlayerAtOnce) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    Lands().OnUnlockLand(2);
    game.Play(2);
    EXPECT_FALSE(game.IsShown("screen_world_land/land2/lockBtn"));
    PlayerSaveLoadService::Slot("player_world_land")
        .Restore(R"({"world_level":4,"lands":{"1":{"land_id":1,"level":7,"hero_binding":101}}})");
    Pub(this, MessageId::select_snapshot_finish, true);
    game.Play(0.1);
    EXPECT_TRUE(game.IsShown("screen_world_land/land2/lockBtn"));
    EXPECT_EQ(game.TextOf("screen_world_land/land1/landLevelTxt"), "7");
    EXPECT_EQ(game.TextOf("screen_world_land/worldLevelTxt"), "4");
}

TEST_F(LandMap, TheMapMovesToItsEdgesAndComesCloserForALand) {
    const auto drag = [this](engine::Vec2 way) {  // drags the map; the finger may come down on a land
        for (int i = 0; i < 12; ++i) {
            const engine::Vec2 from{540, 1000};
            game.Touch(engine::InputEvent::Kind::Down, from);
            for (int step = 1; step <= 5; ++step)
                game.Touch(engine::InputEvent::Kind::Move, from + way * (static_cast<float>(step) / 5)), game.Play(0.02);
            game.Touch(engine::InputEvent::Kind::Up, from + way);
        }
        game.Play(1);
    };
    ASSERT_NO_FATAL_FAILURE(Enter());
    auto* map = ManagerModeWorldLand::GetRunning();
    const auto seen = [map] { return map->camera->VisibleArea(); };
    drag({0, -500});
    EXPECT_NEAR(seen().Top(), map->edgeHigh.y, 0.01f);
    drag({-400, 500});
    EXPECT_NEAR(seen().y, map->edgeLow.y, 0.01f);
    EXPECT_NEAR(seen().Right(), map->edgeHigh.x, 0.01f);
    const float usual = seen().w;
    UIService::OpenModal(modal_land_detail, {1}, {.playAnimation = false, .backDropAlpha = 0.0f});
    game.Play(1);
    EXPECT_LT(seen().w, usual);
    const engine::Vec2 land = map->camera->ToScreen(map->FindLand(1)->WorldPosition());
    EXPECT_GT(land.y, game.Find("modal_land_detail")->WorldRect().Top()) << "it can be seen above its page";
    game.Back();
    game.Play(1);
    EXPECT_NEAR(seen().w, usual, 0.01f);
    EXPECT_GE(seen().y, map->edgeLow.y - 0.01f);
}

TEST_F(LandMap, WhoComesAndGoesInAHurryFindsTheFightAsItWas) {
    auto& modes = Singleton::Of<GameplayModeController>();
    for (int i = 0; i < 12; ++i) {
        modes.OpenGameplayMode(GameplayMode::world_land);
        game.Play(0.05 * i);
        if (i % 3 == 0) UIService::OpenModal(modal_land_detail, {1}, {.playAnimation = false});
        if (i % 4 == 1) game.Back();
        modes.OpenGameplayMode(GameplayMode::campaign);
        game.Play(0.03 * (12 - i));
    }
    game.Play(1);
    UIService::CloseAllModals();
    game.Play(1);
    EXPECT_TRUE(game.IsShown("screen_main_menu") && game.IsShown("activity_hub_main_menu"));
    EXPECT_FALSE(game.IsShown("screen_world_land"));
}

TEST(LandSaves, NoSoulIsLostHoweverTheGameEnds) {
    for (const bool isKilled : {false, true}) {
        GameTest game;
        game.Start();
        Lands().OnBindingHeroToLand(101, 1);
        game.Play(70);  // long enough for the game to save the record
        game.Device().clock = game.Device().clock + Duration::FromSeconds(3600);
        game.Play(7);
        ASSERT_TRUE(Lands().OnClaimIdleRewardAll().IsSuccess());
        const BigNumber soul = Soul();
        if (isKilled) game.Kill();
        else game.Close();
        GameTest again({.saves = game.Saves(), .cloud = game.Game().GetOptions().cloud});
        again.Device().clock = game.Device().clock;
        again.Start();
        EXPECT_GE(Soul() + Lands().GetPlayerLand(1)->IdleSoul, soul) << "it is the player's, or lies where it lay";
        EXPECT_TRUE(isKilled || Lands().IsHaveLand(2));
    }
}

}  // namespace
