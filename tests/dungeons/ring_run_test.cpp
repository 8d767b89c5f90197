#include "battle/character/character_effect_bridge.h"
#include "battle/character/character_stats_bridge.h"
#include "battle/gameplay_mode_controller.h"
#include "dungeons/screen_dungeon_ring.h"
#include "economy/money_service.h"
#include "economy/player_stats_service.h"
#include "support/game_test.h"

using enum GameplayMode;

namespace {

struct RingRun : testing::Test {
    GameTest game;
    DungeonService& service = PlayerService::Of<DungeonService>();
    RingService& rings = PlayerService::Of<RingService>();

    void SetKeys(int keys) { PlayerService::Of<MoneyService>().SetMoney(MoneyType::dungeon_ring_key, BigNumber(UnitType::normal, keys)); }
    // Makes up a door with this effect, since the real ones are drawn by chance.
    RingDungeonCardData MakeDoor(RingDungeonEnhanceType type, EffectType effect, StatType stat = StatType::none) {
        RingDungeonCardData card = service.GetRingDungeonCardOptions().at(0);
        return card.CardType = type, card.CardEffect.EffectType = effect, card.CardEffect.EffectTargetId = static_cast<int>(stat), card;
    }
    void Enter(int points = 0) { ASSERT_TRUE(service.OnEnterRingDungeon(points, false).IsSuccess()); }
    RingDungeonEndBattleLogicCode WinFloor() {
        EXPECT_TRUE(service.OnSelectRingDungeonCard(service.GetRingDungeonCardOptions()[0]).IsSuccess());
        return service.OnWinRingDungeonFloor();
    }
};

constexpr int FAILED = static_cast<int>(LogicCode::FAILED), FINISHED = static_cast<int>(LogicCode::RING_DUNGEON_FINISH);

}  // namespace

TEST_F(RingRun, FifteenFloorsMakeARingAndOpenTheNextLevel) {
    Enter();
    EXPECT_EQ(service.CountKeys(ring_dungeon), 0);
    for (int floor = 1; floor < 15; ++floor) {
        EXPECT_EQ(service.GetRingDungeonCurrentFloor(), floor);
        EXPECT_EQ(service.GetRingDungeonCardOptions().size(), 3u);
        ASSERT_TRUE(WinFloor().IsSuccess());
    }
    const auto end = WinFloor();
    EXPECT_EQ(end.LogicCode, FINISHED);
    EXPECT_EQ(end.floor, 15);
    EXPECT_FALSE(service.IsInRingDungeonNotFinish());
    EXPECT_EQ(service.GetCurrentDungeonLevel(ring_dungeon), 2);
    ASSERT_EQ(rings.GetRingOwnedNumber(), 1);
    EXPECT_GT(rings.GetRing(end.ringReward.Id)->RingSkillId, 0);
}

TEST_F(RingRun, AStepCountsOnlyWhenItIsItsTurn) {
    EXPECT_EQ(service.OnWinRingDungeonFloor().LogicCode, FAILED);
    EXPECT_EQ(service.OnGetOutOfRingDungeon().LogicCode, FAILED);
    Enter();
    EXPECT_EQ(service.OnWinRingDungeonFloor().LogicCode, FAILED) << "no door was chosen";
    const auto cards = service.GetRingDungeonCardOptions();
    EXPECT_TRUE(service.OnSelectRingDungeonCard(cards[1]).IsSuccess());
    EXPECT_EQ(service.OnSelectRingDungeonCard(cards[0]).LogicCode, FAILED) << "the second tap";
    EXPECT_EQ(service.OnRingDungeonRefreshCard().LogicCode, FAILED) << "the late ad";
    EXPECT_EQ(service.GetRingDungeonCardOptions(), cards);
    EXPECT_TRUE(service.OnWinRingDungeonFloor().IsSuccess());
    EXPECT_EQ(service.OnWinRingDungeonFloor().LogicCode, FAILED) << "the late victory";
    EXPECT_EQ(service.GetRingDungeonCurrentFloor(), 2);
    EXPECT_EQ(service.OnGetOutOfRingDungeon().LogicCode, FINISHED);
    EXPECT_EQ(rings.GetRingOwnedNumber(), 1);
}

TEST_F(RingRun, TheGalleryMakesABetterRing) {
    Enter(15);
    EXPECT_EQ(service.GetRingCreating()->Rarity, RarityEnum::rare);
    EXPECT_EQ(service.GetRingLevelBonus(*service.GetRingCreating()), 4);
}

TEST_F(RingRun, WithThirtyRingsTheKeyStays) {
    for (int i = 0; i < RingService::RING_NUMBER_MAX; ++i) rings.OnEarnRing({.Id = 7});
    EXPECT_EQ(rings.GetRingOwnedNumber(), 30) << "of the same second, and all of them there";
    EXPECT_EQ(service.OnEnterRingDungeon(0, false).LogicCode, static_cast<int>(LogicCode::RING_OVER_MAX_NUMBER));
    EXPECT_EQ(service.CountKeys(ring_dungeon), 1);
    SetKeys(0);
    EXPECT_EQ(service.OnEnterRingDungeon(0, false).LogicCode, static_cast<int>(LogicCode::NOT_ENOUGH_RESOURCES));
}

// The player closes the game during a fight in the tower. After the next start he fights behind the same door, at the same level.
TEST(RingRunRestart, GoesOnBehindTheSameDoor) {
    const FreshFolder folder;
    const GameTest::Options player{.saves = folder / "saves", .cloud = folder / "cloud"};
    RingDungeonCardData card;
    {
        GameTest game(player);
        game.Start();
        auto& service = PlayerService::Of<DungeonService>();
        service.OnEnterRingDungeon(0, false);
        card = service.GetRingDungeonCardOptions()[2];
        service.OnSelectRingDungeonCard(card);
        game.Close();
    }
    GameTest game(player);
    game.Start();
    auto& service = PlayerService::Of<DungeonService>();
    ASSERT_TRUE(game.PlayUntil([&game] { return game.IsShown("modal_pop_up_confirm"); }, 20));
    game.Back();
    game.Play(1);
    EXPECT_TRUE(service.IsInRingDungeonNotFinish()) << "only the button says no";
    Singleton::Of<GameplayModeController>().OpenGameplayMode(ring_dungeon);
    ASSERT_TRUE(service.GetRingDungeonCardSelecting());
    EXPECT_EQ(*service.GetRingDungeonCardSelecting(), card);
    EXPECT_TRUE(game.IsShown("screen_dungeon_ring/gameplayUI"));
    EXPECT_TRUE(game.PlayUntil([] { return !ManagerModeBase::instance->aliveEnemies.empty(); }, 5));
}

TEST(RingTower, WhatDoorsGiveTheHeroCountsTogetherOnTheNextFloor) {
    GameTest game;
    game.Start();
    auto& service = PlayerService::Of<DungeonService>();
    service.OnEnterRingDungeon(0, false);
    Singleton::Of<GameplayModeController>().OpenGameplayMode(ring_dungeon);
    ASSERT_TRUE(game.IsShown("screen_dungeon_ring/interactUI"));
    const auto stat = [](StatType type) {
        return ManagerModeBase::instance->Player->CharacterStatsBridge->CurrentStats().GetStat(type).GetValueInDouble();
    };
    const double attack = PlayerService::Of<PlayerStatsService>().GetPlayerStat(StatType::attack).GetValueInDouble();
    const double health = PlayerService::Of<PlayerStatsService>().GetPlayerStat(StatType::health).GetValueInDouble();

    double attackMore = 0, healthMore = 0;
    auto* screen = game.Game().Interface().GetBelow<ScreenDungeonRing>();
    for (int floor = 0; floor < 60 && service.IsInRingDungeonNotFinish() && (attackMore == 0 || healthMore == 0); ++floor) {
        const auto cards = service.GetRingDungeonCardOptions();
        size_t best = 0;
        for (size_t i = 0; i < cards.size(); ++i)
            if (cards[i].CardType == RingDungeonEnhanceType::enhance_hero && cards[i].CardEffect.EffectType == EffectType::stat_change)
                best = i;
        if (cards[best].CardType == RingDungeonEnhanceType::enhance_hero && cards[best].CardEffect.EffectType == EffectType::stat_change) {
            if (cards[best].CardEffect.EffectTargetId == static_cast<int>(StatType::attack))
                attackMore += cards[best].CardEffect.EffectValue;
            if (cards[best].CardEffect.EffectTargetId == static_cast<int>(StatType::health))
                healthMore += cards[best].CardEffect.EffectValue;
        }
        ASSERT_TRUE(service.OnSelectRingDungeonCard(cards[best]).IsSuccess());
        dynamic_cast<ManagerModeDungeonRing&>(*ManagerModeBase::instance).InitData(*screen);
        EXPECT_NEAR(stat(StatType::attack), attack * (1 + attackMore), 0.01 * attack);
        EXPECT_NEAR(stat(StatType::health), health * (1 + healthMore), 0.01 * health);
        screen->OnWinBattle();
    }
}

TEST(RingTower, AFloorThatRunsOutEndsTheClimbAndLeavesItsRing) {
    GameTest game;
    game.Start();
    PlayerService::Of<DungeonService>().OnEnterRingDungeon(0, false);
    Singleton::Of<GameplayModeController>().OpenGameplayMode(ring_dungeon);
    auto* screen = game.Game().Interface().GetBelow<ScreenDungeonRing>();
    screen->ChooseDoor(0);
    screen->enterBattleBtn->Click();
    ASSERT_TRUE(game.IsShown("screen_dungeon_ring/gameplayUI"));
    Pub(nullptr, MessageId::dungeon_ring_run_out_of_time, true);
    game.Play(3);
    EXPECT_TRUE(game.IsShown("screen_dungeon_ring/resultUI"));
    EXPECT_TRUE(screen->loseObj->ActiveSelf());
    EXPECT_FALSE(screen->clearObj->ActiveSelf());
    EXPECT_FALSE(PlayerService::Of<DungeonService>().IsInRingDungeonNotFinish());
    EXPECT_EQ(PlayerService::Of<RingService>().GetRingOwnedNumber(), 1);
}

// The record says that a fight runs, but not behind which door. The player has to be able to choose a door again, or he could never leave.
TEST_F(RingRun, AFightWithoutItsDoorIsChosenAnew) {
    Enter();
    auto record = std::make_shared<PlayerDungeonCollection>();
    record->DungeonRingDetail.emplace().IsFighting = true;
    PlayerSaveLoadService::Slot<PlayerDungeonCollection>("player_dungeons").SaveData(record);
    service.UpdatePlayerCollection();
    ASSERT_EQ(service.GetRingDungeonCardOptions().size(), 3u);
    EXPECT_TRUE(service.OnSelectRingDungeonCard(service.GetRingDungeonCardOptions()[1]).IsSuccess());
}

TEST(RingTower, WithoutAClimbThereIsAWayOut) {
    GameTest game;
    game.Start();
    Singleton::Of<GameplayModeController>().OpenGameplayMode(ring_dungeon);
    game.Play(2);
    game.Tap("screen_dungeon_ring/quitDungeonBtn");
    game.Play(1);
    if (game.IsShown("modal_pop_up_warning")) game.Tap("modal_pop_up_warning/_buttonYes");
    game.Play(2);
    EXPECT_EQ(ManagerModeBase::instance->gameplayMode, campaign);
}
