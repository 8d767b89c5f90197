#include <fmt/format.h>

#include "battle/character/character_stats_bridge.h"
#include "battle/enemy/boss_mark.h"
#include "battle/enemy/enemy_base_stat_data.h"
#include "battle/gameplay_mode_controller.h"
#include "campaign/campaign_messages.h"
#include "campaign/campaign_service.h"
#include "campaign/manager_mode_campaign.h"
#include "economy/player_stats_service.h"
#include "engine/templates.h"
#include "foundation/load_resource_service.h"
#include "foundation/singleton.h"
#include "foundation/ui/navigator.h"
#include "heroes/hero_service.h"
#include "heroes/pets/pet_service.h"
#include "support/arena.h"
#include "support/expect_error.h"
#include "support/game_test.h"
#include "support/record_events.h"

using namespace CampaignConstant;

namespace {

// The campaign without the rest of the game. The test kills foes and hero, or lets them fight.
struct CampaignBattle : testing::Test {
    GameTest game;
    CampaignService& campaign = PlayerService::Of<CampaignService>();
    std::vector<int> waves;                                                // the numbers of the waves that have begun, in their order
    int stagesWon = 0, stagesLost = 0, bossesAppeared = 0, announced = 0;  // announced: how many boss fights were
    double gold = 0;                                                       // all the gold that foes have dropped

    CampaignBattle() {
        Sub(this, MessageId::campaign_wave_change, [this](const Message& m) { waves.push_back(m.As<int>()); });
        Sub(this, MessageId::campaign_stage_change, [this](const Message& m) { ++(m.As<bool>() ? stagesWon : stagesLost); });
        Sub(this, MessageId::campaign_fight_boss, [this](const Message&) { ++announced; });
        Sub(this, MessageId::boss_instance_id, [this](const Message&) { ++bossesAppeared; });
        Sub(this, MessageId::campaign_gold_drop, [this](const Message& m) { gold += m.As<GoldDropMessage>().goldEarn.GetValueInDouble(); });
    }
    void Open(int stage = 10101, int wave = WAVE_MIN) {
        campaign.CheatState(stage);
        stagesWon = 0;
        campaign.CurrentWave = wave;
        Singleton::Of<GameplayModeController>().OpenGameplayMode(GameplayMode::campaign);
    }
    ManagerModeBase& Stage() { return *ManagerModeBase::instance; }
    bool WaitForFoes() {
        return game.PlayUntil([this] { return !Stage().aliveEnemies.empty(); }, 6);
    }
    static void Kill(CharacterBridge& who) { who.CharacterStatsBridge->ChangeHealth(false, BigNumber(UnitType::Z, 1), false); }
    void KillFoes() {
        ASSERT_TRUE(WaitForFoes());
        const auto foes = Stage().aliveEnemies;
        for (const auto& [id, foe] : foes) Kill(*foe);
    }
    void KillHero() { Kill(*Stage().Player); }
    void ComeToBoss() {
        for (int i = 0; i < WAVE_MAX; ++i) KillFoes();
        ASSERT_TRUE(game.PlayUntil([this] { return bossesAppeared > 0; }, 6));
    }
};

}  // namespace

TEST_F(CampaignBattle, FourWavesAndABossLeadToTheNextStage) {
    Open(10105);
    ASSERT_TRUE(WaitForFoes());
    const int number = static_cast<int>(Stage().aliveEnemies.size());
    KillFoes();
    const double each = gold / number;
    for (int i = 1; i < WAVE_MAX; ++i) KillFoes();
    const double before = gold;
    KillFoes();
    EXPECT_NEAR(gold - before, each * number, 0.01) << "the boss leaves as much as a wave";
    EXPECT_EQ(campaign.GetCurrentStage(), 10106) << "settled before anything moves";
    ASSERT_TRUE(WaitForFoes());
    EXPECT_EQ(waves, (std::vector{1, 2, 3, 4, WAVE_BOSS, 1}));
    EXPECT_EQ(stagesWon, 1);
}

TEST_F(CampaignBattle, WhoeverFallsGoesBackAStage) {
    Open(10201);
    ASSERT_TRUE(WaitForFoes());
    const auto* scenery = game.Game().World().GetBelow<BackgroundLoop>();
    ASSERT_TRUE(scenery);
    EXPECT_EQ(scenery->background, "bg2");
    KillHero();
    EXPECT_EQ(campaign.GetCurrentStage(), 10110);
    ASSERT_TRUE(game.PlayUntil(MessageId::hero_respawn, 8));
    EXPECT_FALSE(Stage().Player->CharacterStatsBridge->IsDead());
    EXPECT_EQ(waves.back(), 1);
    EXPECT_EQ(stagesLost, 1);
    EXPECT_EQ(scenery->background, "bg1");
}

TEST_F(CampaignBattle, EachDifficultyDressesStageAndHouse) {
    Object* const house = game.Game().GetTemplates().Make("window_house", &game.Game().Interface());
    Open(20101);
    ASSERT_TRUE(WaitForFoes());
    const auto* scenery = game.Game().World().GetBelow<BackgroundLoop>();
    const auto* garland = house->Find("garlands")->Children().front()->Get<engine::Image>();
    EXPECT_EQ(scenery->background, "bg1 hard");
    EXPECT_TRUE(garland->Owner().IsActive());
    EXPECT_TRUE(garland->GetSprite());
    const auto wearsHat = [this] { return Stage().aliveEnemies.begin()->second->Owner().GetBelow<BossMark>()->crown->Owner().IsActive(); };
    EXPECT_TRUE(wearsHat());
    KillHero();  // a defeat takes the player back to the first difficulty
    ASSERT_TRUE(game.PlayUntil(MessageId::hero_respawn, 8));
    EXPECT_EQ(scenery->background, "bg10");
    EXPECT_FALSE(garland->Owner().IsActive());
    ASSERT_TRUE(WaitForFoes());
    EXPECT_FALSE(wearsHat());
}

TEST_F(CampaignBattle, ALostBossIsChallengedAgainFromTheWavesWithoutEnd) {
    Open(10103);
    ComeToBoss();
    KillHero();
    ASSERT_TRUE(game.PlayUntil(MessageId::hero_respawn, 8));
    EXPECT_EQ(campaign.GetCurrentStage(), 10103);
    for (int i = 0; i < 5; ++i) KillFoes();
    EXPECT_EQ(waves.back(), WAVE_LOOP);
    Pub(this, MessageId::campaign_click_fight_boss, true);
    EXPECT_TRUE(Stage().aliveEnemies.empty());
    ASSERT_TRUE(game.PlayUntil([this] { return bossesAppeared == 2; }, 4));
    EXPECT_EQ(Stage().aliveEnemies.size(), 1u) << "the next wave stays away";

    KillHero();
    game.PlayUntil(MessageId::hero_respawn, 8);
    KillHero();
    EXPECT_EQ(campaign.GetCurrentStage(), 10102) << "falling to the waves still costs a stage";
}

TEST_F(CampaignBattle, TheClockDecidesOnlyABossFight) {
    Open(10103);
    ASSERT_TRUE(WaitForFoes());
    Pub(this, MessageId::campaign_boss_fight_run_out_of_time);
    Pub(this, MessageId::campaign_click_fight_boss, true);
    game.Play(1);
    EXPECT_EQ(campaign.CurrentWave, 1);
    ComeToBoss();
    Pub(this, MessageId::campaign_boss_fight_run_out_of_time);
    EXPECT_EQ(campaign.CurrentWave, WAVE_LOOP);
}

TEST_F(CampaignBattle, TheFirstEndingCounts) {
    Open(10103);
    ComeToBoss();
    KillFoes();
    KillHero();  // by a shot that was on its way when the last foe died
    ASSERT_TRUE(WaitForFoes());
    EXPECT_EQ(campaign.GetCurrentStage(), 10104);
    EXPECT_FALSE(Stage().Player->CharacterStatsBridge->IsDead());

    bossesAppeared = 0;
    ComeToBoss();
    KillHero();
    KillFoes();
    Pub(this, MessageId::campaign_boss_fight_run_out_of_time);
    EXPECT_EQ(campaign.CurrentWave, WAVE_LOOP);
    EXPECT_EQ(stagesWon, 1);
}

TEST_F(CampaignBattle, ComesBackToWhereItWasLeft) {
    Open(10103, WAVE_MAX);
    EXPECT_EQ(announced, 1);
    bool isCancelled = false;
    Sub(this, MessageId::campaign_cancel_fight_boss, [&](const Message&) { isCancelled = true; });
    Singleton::Of<GameplayModeController>().OpenGameplayMode(GameplayMode::campaign);
    EXPECT_TRUE(isCancelled);
    game.Play(3);
    EXPECT_EQ(announced, 2);
    EXPECT_EQ(bossesAppeared, 1);

    for (const int wave : {3, WAVE_LOOP}) {
        Open(10103, wave);
        KillFoes();
        EXPECT_EQ(campaign.CurrentWave, wave == 3 ? 4 : WAVE_LOOP);
    }
}

// Analytics get each attempt at a stage once, with its outcome.
TEST_F(CampaignBattle, EveryAttemptIsReportedOnce) {
    const auto& battles = RecordEvents([](std::string_view event, const auto& p) {
        return event == "battle_end" ? fmt::format("{} {} {}", p[1].second.AsInt(), p[2].second.AsInt(), p[5].second.AsInt()) : "";
    });
    Open(10103);
    ComeToBoss();
    KillFoes();  // won
    ASSERT_TRUE(WaitForFoes());
    Open(10104, campaign.CurrentWave);  // the first attempt ends without a result, and the stage begins anew
    ASSERT_TRUE(WaitForFoes());
    KillHero();
    KillFoes();
    ASSERT_TRUE(game.PlayUntil(MessageId::hero_respawn, 8));
    EXPECT_EQ(battles, (std::vector<std::string>{"10103 1 -1", "10104 2 1", "10104 0 1"})) << "stage, outcome, last wave";
}

TEST_F(CampaignBattle, AFoeWhoGotPastTheHeroComesOnAgain) {
    Open();
    ASSERT_TRUE(WaitForFoes());
    CharacterBridge& foe = *Stage().aliveEnemies.begin()->second;
    foe.Owner().JumpTo(Stage().Player->Position() - Vec2{20, 0});
    game.Play(1.1);
    EXPECT_GT(foe.Position().x, Stage().Player->Position().x);
}

TEST_F(CampaignBattle, TheWayNeverEnds) {
    Open();
    ASSERT_TRUE(WaitForFoes());
    Stage().Player->Owner().JumpTo({3500, 0});
    KillFoes();
    ASSERT_TRUE(WaitForFoes());
    EXPECT_LT(Stage().Player->Position().x, 100);
    EXPECT_LT(Stage().aliveEnemies.begin()->second->Position().x, 100);
}

TEST_F(CampaignBattle, AnotherHeroTakesOverWithTheSameShareOfHealth) {
    PlayerService::Of<HeroService>().OnEarnNewHero(103);
    Open();
    game.Play(1);
    Stage().Player->CharacterStatsBridge->ChangeHealthByPercent(0.5f);
    const float x = Stage().Player->Position().x;
    PlayerService::Of<HeroService>().OnEquipHero(103);
    EXPECT_EQ(Stage().Player->heroId, 103);
    EXPECT_FLOAT_EQ(Stage().Player->CharacterStatsBridge->GetCurrentHealthPercent(), 0.5f);
    EXPECT_FLOAT_EQ(Stage().Player->Position().x, x);
}

TEST_F(CampaignBattle, SomebodyFightsWhoeverTheSaveNames) {
    const ExpectError expected("there is no template");
    PlayerService::Of<HeroService>().OnEarnNewHero(999);
    PlayerService::Of<HeroService>().OnEquipHero(999);
    Open();
    EXPECT_TRUE(Stage().Player && Stage().Player->IsActive());
}

TEST_F(CampaignBattle, ANewHeroWinsHisFirstStageWithinAMinute) {
    Open();
    EXPECT_TRUE(game.PlayUntil([this] { return stagesWon > 0; }, 60));
    EXPECT_EQ(stagesLost, 0);
}

TEST_F(CampaignBattle, WhatHasOpenedIsAnnouncedWhenTheVictoryHasLeftTheStage) {
    game.Start();
    Open(10109, WAVE_BOSS);
    ASSERT_TRUE(game.PlayUntil([this] { return bossesAppeared > 0; }, 10));
    KillFoes();
    ASSERT_TRUE(game.PlayUntil([this] { return game.IsShown("activity_campaign_win"); }, 5));
    EXPECT_EQ(campaign.GetMaxStage(), 10110);
    while (game.IsShown("activity_campaign_win")) {
        ASSERT_FALSE(game.IsShown("modal_on_unlock_feature"));
        game.Play(0.05);
    }
    EXPECT_TRUE(game.PlayUntil([this] { return game.IsShown("modal_on_unlock_feature"); }, 2));
}

// Foes appear up to 1.5 units above or below the hero: each kind has to strike farther than that.
TEST(CampaignFoes, ReachTheHeroFromWhereTheyComeOn) {
    GameTest game;
    for (const auto& row : Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Gameplay::Campaign::CampaignConfigData>().spawns)
        for (const EnemyType kind : row.enemies)
            EXPECT_GT(Enemy::EnemyBaseStatData::Load().GetEnemyBaseStats(kind).attackDistance, 1.55f) << engine::EnumName(kind);
}

// Whatever happens to the hero, his pets are there and shoot at the next foe.
TEST_F(CampaignBattle, PetsAreThereAfterEverything) {
    Arena::BringPets({1, 3, 21});
    const auto expectPets = [&](const char* after) {
        std::vector<CharacterBridge*> fighters;
        game.Game().World().GetAllBelow(fighters, false);
        int pets = 0, hits = 0;
        for (const CharacterBridge* who : fighters)
            pets += who->characterType == CharacterType::Pet && std::abs(who->Position().x - Stage().Player->Position().x) < 3;
        EXPECT_EQ(pets, 3) << after;
        ASSERT_TRUE(WaitForFoes()) << after;
        const auto foes = Stage().aliveEnemies;
        for (const auto& [id, foe] : foes)
            foe->CharacterDamageBridge->OnTakenDamageAction.Add(&hits, [&hits](const DamageTransfer& hit) {
                hits += hit.sourceDamage.GetEvenIfLifeIsOver()->characterType == CharacterType::Pet;
            });
        EXPECT_TRUE(game.PlayUntil([&] { return hits > 0; }, 12)) << after;
        for (const auto& [id, foe] : foes)
            if (foe) foe->CharacterDamageBridge->OnTakenDamageAction.Remove(&hits);
    };
    Open();
    expectPets("the start");
    PlayerService::Of<HeroService>().OnEarnNewHero(104);
    PlayerService::Of<HeroService>().OnEquipHero(104);
    expectPets("a change of heroes");
    KillHero();
    game.Play(5);
    expectPets("a lost stage");
    ScreenNavigatorLauncher::Launch();
    Singleton::Of<GameplayModeController>().OpenGameplayMode(GameplayMode::mine);
    game.Play(1);
    Singleton::Of<GameplayModeController>().OpenGameplayMode(GameplayMode::campaign);
    expectPets("another mode");
    for (int wave = campaign.CurrentWave; wave <= WAVE_MAX; ++wave) KillFoes();
    ASSERT_TRUE(game.PlayUntil([this] { return bossesAppeared > 0; }, 10));
    expectPets("the way to the boss");
}
