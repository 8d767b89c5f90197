// Red dots on the screen appear and disappear at once, without the page being opened again.
#include <map>

#include "campaign/campaign_service.h"
#include "dungeons/dungeon_service.h"
#include "economy/money_service.h"
#include "economy/resource_service.h"
#include "growth/zodiac/zodiac_service.h"
#include "heroes/hero_service.h"
#include "heroes/skills/skill_service.h"
#include "support/game_test.h"
#include "uikit/notification_service.h"

namespace {

struct Dots : testing::Test {
    GameTest game;
    std::map<NotificationType, ShowNotificationType> shown;

    void SetUp() override {
        game.Start();
        PlayerService::Of<CampaignService>().CheatState(60101);
        game.Play(1);
        for (const auto& type : engine::EnumMembers<NotificationType>())
            Sub(this, static_cast<NotificationType>(type.value),
                [this, type = static_cast<NotificationType>(type.value)](const Message& m) { shown[type] = m.As<ShowNotificationType>(); });
        for (const auto& place : NotificationService::Places()) Singleton::Of<NotificationService>().PushNotification(place.type);
        CheckDots("at first");
    }
    void CheckDots(const std::string& after) {
        auto& dots = Singleton::Of<NotificationService>();
        dots.UpdateDots();
        for (const auto& [type, state] : shown)
            EXPECT_EQ(state != ShowNotificationType::none, dots.CheckCanShowNotification(type) != ShowNotificationType::none)
                << engine::EnumName(type) << " after " << after;
    }
    bool IsShown(NotificationType type) { return shown[type] != ShowNotificationType::none; }
};

}  // namespace

TEST_F(Dots, AStarSeesWhatComesLater) {
    auto& stars = PlayerService::Of<ZodiacService>();
    auto& skills = PlayerService::Of<SkillService>();
    stars.OnReceiveZodiacStar(11, 1);
    CheckDots("a star that likes lanterns");
    EXPECT_FALSE(IsShown(NotificationType::zodiac));
    skills.OnEarn(101, 60);
    skills.EnhanceAll();
    CheckDots("a lantern of level 10");
    EXPECT_TRUE(IsShown(NotificationType::zodiac));
}

TEST_F(Dots, AFreeSocketSeesWhatComesOutOfFusing) {
    auto& skills = PlayerService::Of<SkillService>();
    skills.OnEarn(101, 692);
    skills.QuickEquip();
    CheckDots("one skill in its socket");
    EXPECT_FALSE(IsShown(NotificationType::skill_slot_2));
    skills.EnhanceAll();
    EXPECT_TRUE(skills.Ladder().IsOwned(102));
    CheckDots("fusing");
    EXPECT_TRUE(IsShown(NotificationType::skill_slot_2));
}

TEST_F(Dots, OfTheHeroesComeAndGoWithElderStones) {
    auto& heroes = PlayerService::Of<HeroService>();
    auto& money = PlayerService::Of<MoneyService>();
    const int wick = HeroConstant::HERO_DEFAULT;
    heroes.CheatLevelHero(wick, 100);
    money.SetMoney(MoneyType::exp_shard, BigNumber(UnitType::normal, 100'000));
    while (heroes.OnEnhanceHero(wick).IsSuccess()) {}
    money.SetMoney(MoneyType::exp_shard, BigNumber());
    CheckDots("the last shard");
    EXPECT_FALSE(IsShown(NotificationType::hero_change));
    int stones = 0;
    ASSERT_TRUE(heroes.IsHeroInAscensionStatus(wick, stones));
    money.SetMoney(MoneyType::elder_stone, BigNumber(UnitType::normal, stones));
    CheckDots("enough stones for the next gate");
    EXPECT_TRUE(IsShown(NotificationType::hero_change));
    EXPECT_EQ(heroes.OnAscensionHero(wick), LogicCode::SUCCESS);
    CheckDots("the gate");
    EXPECT_FALSE(IsShown(NotificationType::hero_change));
}

TEST_F(Dots, OfTheDungeonsGoOutWithTheLastAd) {
    auto& dungeons = PlayerService::Of<DungeonService>();
    for (const GameplayMode mode : {GameplayMode::gold_dungeon, GameplayMode::gem_dungeon, GameplayMode::relic_dungeon,
             GameplayMode::trait_dungeon, GameplayMode::ring_dungeon}) {
        PlayerService::Of<MoneyService>().SetMoney(DungeonService::GetDungeonKey(mode), BigNumber());
        if (mode != GameplayMode::gold_dungeon)
            while (dungeons.GetNumberWatchAdRemain(mode) > 0) {
                dungeons.OnDungeonWatchAdSuccess(mode);
                PlayerService::Of<MoneyService>().SetMoney(DungeonService::GetDungeonKey(mode), BigNumber());
            }
    }
    CheckDots("all keys but two for ads");
    EXPECT_TRUE(IsShown(NotificationType::dungeon));
    dungeons.OnDungeonSweep(GameplayMode::gold_dungeon, 2).Forget();
    game.Play(0.5);
    CheckDots("a sweep");
    EXPECT_FALSE(IsShown(NotificationType::dungeon));
}

TEST_F(Dots, SeeWhatIsEarned) {
    for (const auto& money : engine::EnumMembers<MoneyType>()) {
        if (money.value < 0) continue;
        ResourceService::AddMoney(static_cast<MoneyType>(money.value), BigNumber(UnitType::normal, 1e7), EarnSource::mail, {});
        CheckDots("much " + std::string(money.name));
    }
}
