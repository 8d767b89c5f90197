#include "battle/character/character_damage_bridge.h"
#include "battle/character/character_stats_bridge.h"
#include "battle/enemy/enemy_bridges.h"
#include "battle/gameplay_mode_controller.h"
#include "campaign/campaign_service.h"
#include "dungeons/dungeon_service.h"
#include "dungeons/manager_mode_dungeon.h"
#include "dungeons/strongman.h"
#include "economy/money_service.h"
#include "foundation/singleton.h"
#include "foundation/ui/ui_service.h"
#include "playerdata/schedule/server_admin_load_service.h"
#include "support/close_all_views.h"
#include "uikit/turns.h"
#include "uikit/tutorial_hand.h"
#include "uikit/unlock_feature_service.h"

using enum GameplayMode;

namespace {

// A player who can enter the dungeons.
struct DungeonFight : testing::Test {
    GameTest game;
    int cleared = 0;  // how many fights in dungeons were won

    DungeonFight() {
        game.Start();
        Sub(this, MessageId::dungeon_clear, [this](const Message&) { ++cleared; });
    }
    DungeonService& Service() { return PlayerService::Of<DungeonService>(); }
    ManagerModeBase& Stage() { return *ManagerModeBase::instance; }
    bool IsInCampaign() { return Stage().gameplayMode == campaign; }
    static void Kill(CharacterBridge& who) { who.CharacterStatsBridge->ChangeHealth(false, BigNumber(UnitType::Z, 1), false); }
    void Enter(GameplayMode mode) {
        ASSERT_TRUE(Service().EnterDungeon(mode).IsSuccess());
        ASSERT_TRUE(Stage().Player) << "relics look for the hero as soon as the mode is announced";
    }
    // Waits for the next foes and kills them all. Returns how many there were.
    size_t KillWave() {
        EXPECT_TRUE(game.PlayUntil([this] { return !Stage().aliveEnemies.empty(); }, 6));
        const auto foes = Stage().aliveEnemies;
        for (const auto& [id, foe] : foes) Kill(*foe);
        return foes.size();
    }
    void Hit(CharacterBridge& who, double amount) {
        who.CharacterDamageBridge->TakeDamage({.damageStat = BigNumber(UnitType::normal, amount), .sourceDamage = Stage().Player.Get()});
    }
};

}  // namespace

TEST_F(DungeonFight, FiveCrabsAreAWin) {
    Enter(gem_dungeon);
    EXPECT_EQ(game.TextOf("screen_dungeon_gem/waveTxt"), "0/5");
    for (int wave = 0; wave < 5; ++wave) EXPECT_EQ(KillWave(), 1u);
    EXPECT_EQ(game.TextOf("screen_dungeon_gem/waveTxt"), "5/5");
    EXPECT_EQ(cleared, 0) << "he pays when the hero is home";
    game.Play(2.5);
    EXPECT_TRUE(IsInCampaign());
    EXPECT_EQ(cleared, 1);
    EXPECT_EQ(Service().CountKeys(gem_dungeon), 1);
    EXPECT_EQ(Service().GetCurrentDungeonLevel(gem_dungeon), 2);
    EXPECT_TRUE(game.IsShown("screen_main_menu"));
}

TEST_F(DungeonFight, TheCoffinClosesEachMarch) {
    Enter(relic_dungeon);
    ASSERT_TRUE(game.PlayUntil([this] { return !Stage().aliveEnemies.empty(); }, 6));
    int bosses = 0;
    float farthest = 0;
    for (const auto& [id, foe] : Stage().aliveEnemies) {
        const bool isBoss = foe->GetCharacterBehaviour<EnemyBehaviour>()->IsBoss;
        bosses += isBoss;
        EXPECT_EQ(isBoss, foe->enemyType == EnemyType::e_relic_dungeon);
        if (!isBoss) farthest = std::max(farthest, foe->Position().x);
        else EXPECT_GT(foe->Position().x, farthest);
    }
    EXPECT_EQ(bosses, 1);
}

TEST_F(DungeonFight, LosingOrLeavingCostsNothing) {
    Enter(gold_dungeon);
    game.PlayUntil([this] { return !Stage().aliveEnemies.empty(); }, 6);
    Kill(*Stage().Player);
    game.Play(2.5);
    EXPECT_TRUE(IsInCampaign());

    Enter(gold_dungeon);
    Pub(this, MessageId::dungeon_gold_run_out_of_time, true);
    game.Play(2.5);
    EXPECT_TRUE(IsInCampaign());

    Enter(gold_dungeon);
    game.Tap("screen_dungeon_gold/runAwayBtn");
    game.Play(0.5);
    EXPECT_TRUE(IsInCampaign());

    Enter(gold_dungeon);
    KillWave();
    game.Play(1);
    game.Tap("screen_dungeon_gold/runAwayBtn");  // leaves before the reward is given
    game.Play(3);
    EXPECT_TRUE(IsInCampaign());
    EXPECT_EQ(cleared, 0);
    EXPECT_EQ(Service().CountKeys(gold_dungeon), 2);
    EXPECT_FALSE(game.IsShown("screen_dungeon_gold"));
}

TEST_F(DungeonFight, WhoLeavesTheStrongmanAtOnceStillSeesWhatHePaid) {
    Enter(trait_dungeon);
    game.PlayUntil([this] { return !Stage().aliveEnemies.empty(); }, 6);
    Kill(*Stage().Player);
    game.Play(1);
    game.Tap("screen_dungeon_trait/runAwayBtn");
    EXPECT_TRUE(game.PlayUntil([this] { return game.IsShown("modal_show_rewards"); }, 3));
}

TEST_F(DungeonFight, ADefeatSaysWhatCanBeWonAllTheSame) {
    Service().OnDungeonWin(gold_dungeon);
    game.Play(3);
    UIService::CloseAllModals();
    Enter(gold_dungeon);
    game.PlayUntil([this] { return !Stage().aliveEnemies.empty(); }, 6);
    Kill(*Stage().Player);
    ASSERT_TRUE(game.PlayUntil([this] { return IsInCampaign(); }, 4));
    game.Play(0.5);
    EXPECT_NE(game.TextOf("activity_toast_notification").find("Level 1 pays"), std::string::npos);
    for (const bool isAdvised : {true, false}) {
        UIService::OpenModal(DungeonFactsOf(gold_dungeon).levelSelectModal, {gold_dungeon});
        game.Play(1);
        EXPECT_EQ(TutorialHand::PointedWidget() == game.Find("modal_dungeon_level_select/previousBtn"), isAdvised);
        UIService::CloseAllModals();
        game.Play(1);
    }
}

TEST_F(DungeonFight, TheFirstEndingCounts) {
    Enter(gold_dungeon);
    KillWave();
    Kill(*Stage().Player);
    Pub(this, MessageId::dungeon_gold_run_out_of_time, true);
    game.Play(3);
    EXPECT_EQ(cleared, 1);

    Enter(trait_dungeon);
    game.PlayUntil([this] { return !Stage().aliveEnemies.empty(); }, 6);
    Kill(*Stage().Player);
    game.Play(1);
    Pub(this, MessageId::dungeon_trait_run_out_of_time);
    Pub(this, MessageId::dungeon_trait_win);
    game.Play(3);
    EXPECT_EQ(cleared, 2);
    EXPECT_EQ(Service().CountKeys(trait_dungeon), 1) << "one key for one fight";
}

TEST_F(DungeonFight, TheCampaignGoesOnWhereItWasLeft) {
    auto& campaignService = PlayerService::Of<CampaignService>();
    campaignService.CurrentWave = 3;
    Enter(gold_dungeon);
    KillWave();
    game.Play(2.5);
    EXPECT_EQ(campaignService.CurrentWave, 3);
    EXPECT_TRUE(game.PlayUntil([this] { return !Stage().aliveEnemies.empty(); }, 6));
}

TEST_F(DungeonFight, WhatIsLeftOfABlowCountsOnTheNextLevel) {
    Enter(trait_dungeon);
    ASSERT_TRUE(game.PlayUntil([this] { return !Stage().aliveEnemies.empty(); }, 6));
    CharacterBridge& strongman = *Stage().aliveEnemies.begin()->second;
    auto& mind = *strongman.GetCharacterBehaviour<EnemyBehaviourDungeonTrait>();
    const auto bar = [](int level) {
        BigNumber health, attack;
        DungeonService::Config(trait_dungeon).GetSpawnStat(level, health, attack);
        return health.GetValueInDouble();
    };
    float shown = 1;
    Sub(this, MessageId::character_health_change, [&](const Message& m) {
        if (m.As<HealthBarChangeMessage>().InstanceId == strongman.InstanceId())
            shown = m.As<HealthBarChangeMessage>().CurrentHealthPercent;
    });
    Hit(strongman, bar(1) + bar(2) + bar(3) / 4);
    EXPECT_EQ(mind.CurrentLevel(), 3);
    EXPECT_NEAR(shown, 0.75, 0.01) << "the bar shows what is left, not a full one";
    EXPECT_FALSE(strongman.CharacterStatsBridge->IsDead());
    game.Play(0.5);
    EXPECT_EQ(game.TextOf("screen_dungeon_trait/levelTxt"), "Level 3");

    int wins = 0;
    Sub(this, MessageId::dungeon_trait_win, [&wins](const Message&) { ++wins; });
    strongman.CharacterDamageBridge->TakeDamage({.damageStat = BigNumber(UnitType::ZZ, 900), .sourceDamage = Stage().Player.Get()});
    EXPECT_EQ(mind.CurrentLevel(), DungeonConstant::DUNGEON_TRAIT_BOSS_MAX_LEVEL);
    EXPECT_EQ(wins, 1);
    game.Play(2.5);
    EXPECT_TRUE(IsInCampaign());
    EXPECT_EQ(Service().GetCurrentDungeonLevel(trait_dungeon), DungeonConstant::DUNGEON_TRAIT_BOSS_MAX_LEVEL);
}

TEST_F(DungeonFight, FourTapsLeadFromHomeToTheStage) {
    auto& campaignService = PlayerService::Of<CampaignService>();
    campaignService.CheatState(10206);
    Singleton::Of<UnlockFeatureService>().ReloadData();
    Pub(this, MessageId::unlock_feature_has_new_unlocked, std::vector<FeatureType>());
    while (campaignService.GetCurrentStage() != 10101)
        campaignService.OnStageLose();  // back to a stage that the hero wins; features stay open
    for (int i = 0; i < 20; ++i) {      // closes what announces the new features
        game.Play(0.5);
        UIService::CloseAllModals();
    }
    game.Tap("screen_main_menu/menu_dungeon");
    game.Play(1);
    game.Tap("sheet_dungeon/gold_dungeon/enterBtn");
    game.Play(1);
    game.Tap("modal_dungeon_level_select/battleBtn");
    EXPECT_TRUE(game.PlayUntil([this] { return Stage().gameplayMode == gold_dungeon && game.IsShown("screen_dungeon_gold"); }, 1))
        << "within a second";
}

// Questions, gifts and offers that open by themselves on a new day wait until the player is back in the campaign. The fight goes on meanwhile.
TEST_F(DungeonFight, MidnightBreaksIntoNoFight) {
    PlayerService::Of<CampaignService>().CheatState(21005);
    CloseAllViews(game);
    Turns::Clear();
    EventTime calendar;
    calendar.EventType = EventType::event_login;
    calendar.FirstSeason = TimeService::TodayMidnight();
    calendar.SeasonDuration = 28 * TimeConstant::SECONDS_OF_ONE_DAY;
    Singleton::Of<ServerAdminLoadService>().EventTimes()[calendar.EventType] = calendar;
    ASSERT_TRUE(Service().OnEnterRingDungeon(0, false).IsSuccess());  // an unfinished climb: at home the game asks whether to go on with it
    game.Device().clock = TimeService::NextDayMidNight() - Duration::FromSeconds(2);
    Enter(gold_dungeon);
    const auto pages = [] {
        return UIService::GetModalCountActive(UiConstant::Modals) + ActivityContainer::TryFind(UiConstant::Activities)->Count();
    };
    for (int second = 0; second < 5; ++second) {
        game.Play(1);
        ASSERT_FALSE(IsInCampaign());
        ASSERT_EQ(pages(), 0) << second;
    }
    game.Tap("screen_dungeon_gold/runAwayBtn");
    ASSERT_TRUE(game.PlayUntil([&] { return game.IsShown("modal_pop_up_confirm"); }, 10)) << "go on?";
    game.Play(1);
    game.Tap("modal_pop_up_confirm/_buttonNo");
    EXPECT_TRUE(game.PlayUntil([&] { return game.IsShown("activity_event_login"); }, 10));
}
