// The home screen of a started game, as a player uses it.
#include "battle/character/battle_widgets.h"
#include "battle/gameplay_mode_controller.h"
#include "campaign/campaign_messages.h"
#include "campaign/campaign_service.h"
#include "campaign/hero_advice.h"
#include "economy/money_service.h"
#include "economy/player_stats_service.h"
#include "engine/camera.h"
#include "engine/draw/canvas.h"
#include "engine/painter.h"
#include "foundation/localize_service.h"
#include "foundation/ui/ui_service.h"
#include "heroes/hero_service.h"
#include "home/mainmenu/skill_bar.h"
#include "playerdata/player_auth_service.h"
#include "support/close_all_views.h"
#include "uikit/tutorial_dialog.h"
#include "uikit/direction_service.h"
#include "uikit/menu_messages.h"
#include "uikit/stage_window.h"
#include "uikit/turns.h"
#include "uikit/tutorial_hand.h"

extern const ModalType modal_idle_rewards, modal_stat_detail;

namespace {

struct HomeScreen : testing::Test {
    GameTest game;
    HomeScreen() { game.Start(); }
    BigNumber Gold() { return PlayerService::Of<MoneyService>().GetMoney(MoneyType::gold); }
};

TEST_F(HomeScreen, BackClosesWhatIsOpenAndThenAsksWhetherToLeave) {
    game.Tap("screen_main_menu/menu_hero");
    game.Play(0.5);
    EXPECT_FALSE(UIService::IsInMainMenu());
    game.Back();
    game.Play(0.3);
    EXPECT_TRUE(UIService::IsInMainMenu());
    game.Tap("activity_hub_main_menu/expandBtn");
    game.Play(0.5);
    EXPECT_TRUE(game.IsShown("activity_expand_setting/panel"));
    game.Back();
    EXPECT_FALSE(game.IsShown("activity_expand_setting/panel"));
    game.Back();
    game.Play(1);
    EXPECT_TRUE(game.IsShown("modal_pop_up_warning"));
}

// The player has bought attack only. After a defeat he is led to the card for health.
TEST_F(HomeScreen, WhoeverForgotHealthIsLedThereWhenHeFalls) {
    auto& stats = PlayerService::Of<PlayerStatsService>();
    PlayerService::Of<CampaignService>().CheatState(20101);  // a hard stage: a victory would close the advice
    Singleton::Of<GameplayModeController>().OpenGameplayMode(GameplayMode::campaign);
    const auto fall = [this] {
        CloseAllViews(game);
        UIService::OpenLoseCampaignActivity(true).Forget();
        game.Play(2.5);
    };
    fall();
    EXPECT_TRUE(game.IsShown("activity_campaign_lose/redirectEnhanceBtn"));
    EXPECT_FALSE(game.IsShown("activity_campaign_lose/redirectHealthBtn"));
    UIService::OpenModal(modal_stat_detail);
    game.Play(1);
    EXPECT_FALSE(Turns::IsHeld()) << "below a page it would keep back what is won there";
    UIService::CloseAllModals();
    fall();
    game.Tap("menu_hero");
    game.Play(1);
    EXPECT_FALSE(game.IsShown("activity_campaign_lose")) << "it would lie over the page";
    game.Tap("menu_hero");
    game.Play(1);
    UIService::CloseAllModals();
    stats.CheatStatLevel(EnhanceStatType::ATTACK_1, 200);
    fall();
    EXPECT_FALSE(game.IsShown("activity_campaign_lose/redirectEnhanceBtn"));
    game.Tap("activity_campaign_lose/redirectHealthBtn");
    game.Play(1);
    ASSERT_NE(TutorialHand::PointedWidget(), nullptr);
}

// The player has bought attack only, and the boss's time has run out.
TEST_F(HomeScreen, AdviceAfterADefeatLeavesNoCheapCardBehind) {
    auto& stats = PlayerService::Of<PlayerStatsService>();
    stats.CheatStatLevel(EnhanceStatType::ATTACK_1, 600);
    EXPECT_EQ(HeroAdvice::GetMostHelpfulUpgrade(), EnhanceStatType::HEALTH_1) << "he was struck down";
    PlayerService::Of<CampaignService>().HasRunOutOfTime = true;
    PlayerService::Of<MoneyService>().SetMoney(MoneyType::gold, stats.GetCostEnhance(EnhanceStatType::ATTACK_1) * 100);
    for (int levels = 0; levels < 300; ++levels) {
        int added = 0;
        const EnhanceStatType card = HeroAdvice::GetMostHelpfulUpgrade();
        ASSERT_NE(StatHelper::GetParentStatType(card), StatType::health) << "that is no help against the clock";
        stats.OnStatEnhance(card, stats.GetHeroUpgradeStatsCsv(card).maxLevel, 1, added);
    }
    for (const auto card : {EnhanceStatType::ATTACK_SPEED, EnhanceStatType::CRITICAL_CHANCE, EnhanceStatType::CRITICAL_DAMAGE_1})
        EXPECT_GT(stats.GetCostEnhance(card) * 10, stats.GetCostEnhance(EnhanceStatType::ATTACK_1)) << engine::EnumName(card);
}

// A player who is just buying levels isn't interrupted by the card. It waits until he pauses.
TEST_F(HomeScreen, AdviceAfterADefeatWaitsUntilTheFingerRests) {
    PlayerService::Of<CampaignService>().CheatState(20101);
    Singleton::Of<GameplayModeController>().OpenGameplayMode(GameplayMode::campaign);
    CloseAllViews(game);
    auto& stats = PlayerService::Of<PlayerStatsService>();
    const char* card = "activity_campaign_lose";
    const auto tapsOn = [&](double seconds) {
        const engine::Vec2 at = game.Find("screen_main_menu/_content[2]/upgradeBtn")->WorldRect().Center();
        for (const double end = game.Game().UnscaledNow() + seconds; game.Game().UnscaledNow() < end; game.Play(0.2)) {
            game.Touch(engine::InputEvent::Kind::Down, at);
            game.Play(0.05);
            game.Touch(engine::InputEvent::Kind::Up, at);
        }
    };
    for (const double seconds : {4.0, 7.0}) {
        PlayerService::Of<MoneyService>().SetMoney(MoneyType::gold, BigNumber(UnitType::normal, 1'000'000));
        UIService::OpenLoseCampaignActivity(true).Forget();
        const int before = stats.GetEnhanceStatLevel(EnhanceStatType::HEALTH_REGEN_1);
        tapsOn(seconds);
        EXPECT_GT(stats.GetEnhanceStatLevel(EnhanceStatType::HEALTH_REGEN_1), before + 10);
        EXPECT_EQ(game.IsShown(card), seconds < 6);
        if (!game.IsShown(card)) break;
        game.Play(1);
        game.Tap("activity_campaign_lose/closeBtn");
        game.Play(1);
        EXPECT_FALSE(game.IsShown(card));
    }
}

// At double speed the next wave may be won before the player has read the advice, and the hand shows him where to challenge the boss again.
TEST_F(HomeScreen, AdviceAfterADefeatStaysUntilItCanBeRead) {
    for (const bool isBossNext : {false, true}) {
        CloseAllViews(game);
        UIService::OpenLoseCampaignActivity(true).Forget();
        game.Play(3);
        if (isBossNext) Pub(nullptr, MessageId::campaign_fight_boss, FightBossMessage{101, EnemyType::e1});
        else Pub(nullptr, MessageId::campaign_wave_win);
        game.Play(1);
        EXPECT_TRUE(game.IsShown("activity_campaign_lose"));
        game.Play(4);
        EXPECT_FALSE(game.IsShown("activity_campaign_lose"));
    }
}

TEST_F(HomeScreen, AnEmptySocketLeadsToTheSkillsFromHomeAndSaysSoElsewhere) {
    PlayerService::Of<CampaignService>().CheatState(10206);
    Pub(this, MessageId::unlock_feature_has_new_unlocked, std::vector{FeatureType::skill_slot1});
    auto& modes = Singleton::Of<GameplayModeController>();
    const auto tap = [&](GameplayMode mode) {
        Turns::Clear();
        UIService::CloseAllModals();
        modes.OpenGameplayMode(mode);
        game.Play(1.5);
        std::vector<UISkillElement*> sockets;
        game.Find("activity_hub_main_menu")->GetAllBelow(sockets, false);
        const auto first = std::ranges::find(sockets, 1, &UISkillElement::slot);
        ASSERT_NE(first, sockets.end());
        (*first)->iconPlus->Click();
        game.Play(0.5);
    };
    tap(GameplayMode::gold_dungeon);
    EXPECT_EQ(game.TextOf("activity_toast_notification"), LocalizeService::GetLocalizedString("skills_chosen_at_home"));
    modes.OpenGameplayMode(GameplayMode::campaign);
    game.Play(2);
    EXPECT_FALSE(game.IsShown("sheet_skill")) << "and nothing opens later";
    tap(GameplayMode::campaign);
    EXPECT_TRUE(game.IsShown("sheet_skill"));
}

// A gift code may take the player over many stages. All features on the way open at once, whatever page is open, and are not announced.
TEST(Leap, OpensWhatItPassesWithoutAnnouncingIt) {
    const struct {
        SheetType page;
        std::vector<std::string> buttons, locks;  // widgets that are shown once their features are open, and only until then
    } pages[] = {
        {SheetType(), {"rouletteBtn", "battlePassBtn", "eventsBtn", "autoSkillBtn", "activity_expand_setting/leaderboardBtn"},
            {"menu_pet/lockBtn", "menu_dungeon/lockBtn", "menu_expedition/lockBtn", "x2SpeedBtn/lockObj"}},
        {SheetType::sheet_hero, {}, {"sheet_hero/lock/lockBtn"}},
        {SheetType::sheet_expedition, {"tower/enterBtn", "alchemy/enterBtn"}, {"tower/lockBtn", "alchemy/lockBtn"}},
        {SheetType::sheet_dungeon, {"sheet_dungeon/gold_dungeon/ways"}, {"sheet_dungeon/gold_dungeon/lockBtn"}},
    };
    for (const auto& [page, buttons, locks] : pages) {
        GameTest game;
        game.Start();
        if (page == SheetType()) game.Tap("activity_hub_main_menu/expandBtn");
        else Pub(nullptr, MessageId::go_to_main_menu_sheet, GotoMainMenuSheet{page});
        game.Play(1);
        for (const bool isOpen : {false, true}) {
            if (isOpen) PlayerService::Of<CampaignService>().CheatState(21005);
            for (const std::string& name : buttons) EXPECT_EQ(game.IsShown(name), isOpen) << name;
            for (const std::string& name : locks) EXPECT_EQ(game.IsShown(name), !isOpen) << name;
        }
        game.Play(3);
        EXPECT_EQ(UIService::GetModalCountActive(UiConstant::Modals), 0);
    }
}

// Checks three window heights, each with a page that leaves the skill sockets below the fighters and with a page that hides them.
TEST(PageRoom, AnOpenPageHasTheScreenButForAThirdInWhichTheFightStaysInSight) {
    for (const float height : {1440.f, 1920.f, 2400.f}) {
        SCOPED_TRACE(height);
        GameTest game({.screen = {1080, height}});
        game.Start();
        auto& camera = *engine::Camera::Of(game.Game());
        const float zoom = camera.zoom;
        const auto isSeenAbove = [&](float page) {
            const engine::Object& hero = Singleton::Of<GameplayModeController>().currentModeActive->Player->Owner();
            const engine::Vec2 feet = camera.ToScreen(hero.WorldPosition()),
                               head = camera.ToScreen(hero.WorldPosition() + engine::Vec2{0, 2});
            return feet.x > 0 && feet.x < 1080 && feet.y > page && head.y < height - 152;
        };
        const auto top = [&](const char* view) { return game.Find(view)->WorldRect().Top(); };
        const auto low = [&](const char* view) { return game.Find(view)->WorldRect().y; };
        game.Tap("screen_main_menu/menu_hero");
        game.Play(0.5);
        const float page = top("screen_main_menu/sheetContainer");
        EXPECT_GE(page, height * 0.62f);
        EXPECT_TRUE(isSeenAbove(page));
        EXPECT_FALSE(game.IsShown("screen_main_menu/sideRight"));
        for (const char* sign :
            {"activity_hub_main_menu/mainQuestUI", "activity_hub_main_menu/skills", "screen_main_menu/_levelProgressUi/levelTxt"}) {
            EXPECT_TRUE(game.IsShown(sign)) << sign;
            EXPECT_GE(low(sign), page - 20) << sign;
        }
        Pub(nullptr, MessageId::go_to_main_menu_sheet, GotoMainMenuSheet{SheetType::sheet_skill});
        game.Play(0.5);
        EXPECT_GE(top("screen_main_menu/sheetContainer"), std::min(page, 1200.f));  // a page is never higher than its contents
        EXPECT_FALSE(game.IsShown("activity_hub_main_menu/skills"));
        EXPECT_TRUE(isSeenAbove(top("screen_main_menu/sheetContainer")));
        game.Back();
        constexpr float kGround = 216;  // so far below the fighters the scenery reaches
        for (int frame = 0; frame < 30; ++frame) {
            game.Step(1.0 / 60);
            EXPECT_LE((camera.anchor.y - StageWindow::Of(game.Game())->LowerEdge()) * height, kGround * camera.zoom) << "frame " << frame;
        }
        EXPECT_EQ(camera.zoom, zoom);
        EXPECT_TRUE(game.IsShown("screen_main_menu/sideRight"));
        EXPECT_TRUE(game.IsShown("activity_hub_main_menu/skills"));
    }
}

// The hero with the tallest hat, which reaches behind the signs above the stage. His health bar is the only thing that is painted pure red.
TEST(HerosHealth, IsSeenAboveHisFaceInEveryWindowWithAPageAndWithout) {
    for (const float height : {1440.f, 1920.f}) {
        SCOPED_TRACE(height);
        GameTest game({.screen = {1080, height}});
        game.Start();
        constexpr int kVesper = 104;
        PlayerService::Of<HeroService>().OnEarnNewHero(kVesper);
        PlayerService::Of<HeroService>().OnEquipHero(kVesper);
        CloseAllViews(game);
        engine::Window window({.offscreen = true, .width = 1080, .height = static_cast<int>(height)});
        engine::Canvas canvas(window, game.Game().GetFonts());
        const auto isSeen = [&] {
            engine::Object& hero = Singleton::Of<GameplayModeController>().currentModeActive->Player->Owner();
            auto* bar = hero.GetBelow<UiHealthBar>()->health->Get<engine::Image>();
            bar->SetSprite("ui/white");
            bar->color = {1, 0, 0, 1};
            canvas.Begin();
            engine::Painter(canvas).Paint(game.Game());
            canvas.End();
            const engine::Camera& camera = *engine::Camera::Of(game.Game());
            constexpr float kFace = 2, kHat = 4;
            const engine::Vec2 face = camera.ToScreen(hero.WorldPosition() + engine::Vec2{0, kFace});
            for (const float aside : {0.f, -25.f, 25.f})  // at one of these places no number of the fight covers the health bar
                for (float up = 0; up < (kHat - kFace) * 100 * camera.zoom; up += 2) {
                    const engine::Color seen = canvas.PixelAt(face + engine::Vec2{aside * camera.zoom, up});
                    if (seen.r > 0.95f && seen.g < 0.05f && seen.b < 0.05f) return true;
                }
            return false;
        };
        EXPECT_TRUE(isSeen());
        for (const char* page : {"opens", "closes"}) {
            game.Tap("screen_main_menu/menu_hero");
            for (int frame = 0; frame < 20; ++frame, game.Step(1.0 / 60)) EXPECT_TRUE(isSeen()) << page << ", frame " << frame;
        }
    }
}

TEST(HerosHealth, NothingThatHangsOverTheStageReachesDownToIt) {
    for (const float height : {1440.f, 1920.f, 2400.f}) {
        SCOPED_TRACE(height);
        GameTest game({.screen = {1080, height}});
        game.Start();
        for (const char* sign : {"stageProgressObj", "bossHealthUI", "bossFightInGameTime", "loopStageIcon", "bossChallengeBtn"})
            EXPECT_GE(game.Find("_levelProgressUi/" + std::string(sign))->WorldRect().y, StageWindow::Of(game.Game())->FreeArea().Top())
                << sign;
    }
}

TEST(HomeScreenInALowWindow, TheChosenTabNeverLosesItsNameWhileItsPageComesBack) {
    GameTest game({.screen = {1080, 1440}});
    game.Start();
    for (int time = 0; time < 3; ++time) {
        game.Tap("screen_main_menu/menu_hero");
        game.Step(1.0 / 60);
        EXPECT_NE(game.TextOf("sheet_hero/moveButton/_buttonName"), "") << time;
        game.Play(0.5);
        game.Tap("screen_main_menu/menu_hero");
        game.Play(0.5);
    }
}

TEST_F(HomeScreen, TheQuestsBannerLeadsFromAPageToTheLineItMeans) {
    game.Tap("screen_main_menu/menu_hero");
    game.Play(0.5);
    game.Tap("activity_hub_main_menu/mainQuestUI/_claimBtn");  // the main quest asks to raise attack
    game.Play(0.5);
    EXPECT_TRUE(UIService::IsInMainMenu());
    ASSERT_NE(TutorialHand::PointedWidget(), nullptr);
    const engine::Touchable* below = game.Game().GetInput().At(TutorialHand::PointedWidget()->WorldRect().Center());
    EXPECT_TRUE(below && below->Owner().Name() == "upgradeBtn");
}

TEST_F(HomeScreen, BackNeitherLeavesADungeonNorTheGameFromThere) {
    auto& modes = Singleton::Of<GameplayModeController>();
    const auto enter = [&](GameplayMode mode) { modes.currentModeActive->gameplayMode = mode; };
    enter(GameplayMode::gold_dungeon);
    game.Back();
    game.Play(1);
    EXPECT_FALSE(game.IsShown("modal_pop_up_warning"));
    EXPECT_EQ(modes.currentModeActive->gameplayMode, GameplayMode::gold_dungeon);
    enter(GameplayMode::world_land);
    game.Back();
    game.Play(1);
    EXPECT_EQ(modes.currentModeActive->gameplayMode, GameplayMode::campaign);
    EXPECT_FALSE(game.IsShown("modal_pop_up_warning"));
}

// Leaves the campaign after a boss was announced and before he appears.
TEST_F(HomeScreen, ThePlayerMayLeaveJustBeforeABossComes) {
    ASSERT_TRUE(game.PlayUntil([&] { return game.IsShown("activity_boss_fight"); }, 120));
    ASSERT_TRUE(game.PlayUntil([&] { return !game.Find("activity_boss_fight"); }, 5));
    Singleton::Of<GameplayModeController>().OpenGameplayMode(GameplayMode::mine);
    game.Play(1);
}

TEST_F(HomeScreen, ThePortraitShowsThePlayersCard) {
    game.Tap("screen_main_menu/hero/btn");
    game.Play(1);
    EXPECT_EQ(game.TextOf("modal_my_info/playerName"), PlayerService::Of<PlayerAuthService>().GetPlayerName());
}

TEST_F(HomeScreen, OnlyOneHandPointsAtAnything) {
    Pub(nullptr, MessageId::campaign_wave_change, CampaignConstant::WAVE_LOOP);
    game.Play(0.5);
    const char* atTheBoss = "screen_main_menu/bossChallengeBtn/hand";
    EXPECT_TRUE(game.IsShown(atTheBoss));
    auto* lesson = game.Find<TutorialHand>("screen_main_menu/handTutorial");
    lesson->PointAt(*game.Find("screen_main_menu/hero/btn"), TutorialHandDirection::right_down);
    game.Play(0.5);
    EXPECT_FALSE(game.IsShown(atTheBoss));
    lesson->Hide();
    game.Play(0.1);
    EXPECT_TRUE(game.IsShown(atTheBoss));
}

// The hand points at a card in the list. When the player scrolls that card out of sight the hand disappears, and doesn't point below the list.
TEST_F(HomeScreen, TheHandLeavesTheListNowhere) {
    CloseAllViews(game);
    const char* hand = "screen_main_menu/tutorialHandForEnhanceStat";
    const auto card = static_cast<int>(EnhanceStatType::CRITICAL_DAMAGE_1);
    Singleton::Of<DirectionService>().GotoFeature(DirectionType::enhance_stat, card);
    game.Play(1);
    EXPECT_TRUE(game.IsShown(hand));
    auto* list = game.Find<engine::ScrollView>("screen_main_menu/statScroll");
    const engine::Vec2 there = list->Normalized();
    list->SetNormalized({0, 1});
    game.Play(0.5);
    EXPECT_FALSE(game.IsShown(hand));
    list->SetNormalized(there);
    game.Play(0.5);
    EXPECT_TRUE(game.IsShown(hand));
}

TEST_F(HomeScreen, TheChestShowsWhenItIsFullEnoughAndPaysOnce) {
    PlayerService::Of<CampaignService>().CheatState(10201);
    EXPECT_FALSE(game.IsShown("screen_main_menu/idleRewardBtn"));
    game.Device().clock = game.Device().clock + engine::Duration::FromSeconds(3 * 3600);
    game.Play(11);
    ASSERT_TRUE(game.IsShown("screen_main_menu/idleRewardBtn"));
    game.Game().SetSpeed(0);  // no gold from the fight meanwhile
    const BigNumber before = Gold();
    game.Tap("screen_main_menu/idleRewardBtn");
    game.Play(1);
    EXPECT_EQ(game.TextOf("modal_idle_rewards/idleTimeTxt"), "3h");
    EXPECT_FALSE(game.IsShown("screen_main_menu/idleRewardBtn"));
    const BigNumber after = Gold();
    EXPECT_GT(after, before);
    game.Tap("modal_idle_rewards/okBtn");
    game.Play(1);
    EXPECT_FALSE(game.IsShown("modal_idle_rewards"));
    game.Game().SetSpeed(1);
    UIService::OpenModal(modal_idle_rewards);  // the chest is empty, so its page closes by itself
    game.Game().SetSpeed(0);
    game.Play(1);
    EXPECT_FALSE(game.IsShown("modal_idle_rewards"));
    EXPECT_EQ(Gold(), after);
}

}  // namespace

TEST_F(HomeScreen, NobodyWhispersUnderItsOpenMenu) {
    CloseAllViews(game);
    Pub(nullptr, MessageId::open_activity_expand_setting);
    game.Play(1);
    TutorialHelper::ShowTutorialDialog("Psst!", {}, 0, BoardPosition::middle);
    game.Play(3);
    EXPECT_FALSE(TutorialHelper::IsDialogShown());
    game.Back();
    EXPECT_TRUE(game.PlayUntil([] { return TutorialHelper::IsDialogShown(); }, 5)) << "it is never left out";
}
