#include "uikit/unlock_feature_service.h"

#include "analytics/tool_tracking_service.h"
#include "campaign/campaign_service.h"
#include "engine/templates.h"
#include "foundation/load_resource_service.h"
#include "foundation/localize_service.h"
#include "foundation/questions.h"
#include "playerdata/player_service.h"
#include "shop/packs/shop_service.h"
#include "support/features.h"
#include "support/game_test.h"
#include "uikit/lock_overlay.h"
#include "uikit/turns.h"

namespace {

struct Unlocks : testing::Test {
    GameTest game;
    int stage = 10101, research = 0;  // the highest stage reached, and the sum of all research levels
    void SetUp() override {
        IgnoreMissingFeaturePages();
        ScreenNavigatorLauncher::Launch();
        LocalizeService::Initialize().Forget();
        Asked().maxCampaignStage = [this] { return stage; };
        Asked().totalResearchLevel = [this] { return research; };
        Asked().stageLabel = [](int id) { return "Wood " + std::to_string(id % 100); };
    }
    UnlockFeatureService& Service() { return Singleton::Of<UnlockFeatureService>(); }
    void ReachStage(int id) {
        stage = id;
        Pub(this, MessageId::campaign_reach_new_max_stage);
    }
};

TEST_F(Unlocks, ALockedFeatureNamesWhatOpensItAndOpensWithoutARestart) {
    Object* card = game.Game().GetTemplates().Make("lock_overlay", &game.Game().Interface(), false);
    auto& overlay = *card->Get<UIUnlockFeature>();
    overlay.featureType = FeatureType::pet;
    overlay.haveText = true;
    card->SetActive(true);
    EXPECT_FALSE(Service().IsUnlocked(FeatureType::pet));
    EXPECT_TRUE(overlay.lockBtn->IsActive());
    EXPECT_EQ(overlay.localizedUnlockTxt->Get(), "Opens at Wood 6");
    game.Tap("lock_overlay/lockBtn");
    game.Play(0.5);
    EXPECT_EQ(game.TextOf("activity_toast_notification"), "Opens at Wood 6");
    std::vector<FeatureType> told;
    Sub(this, MessageId::unlock_feature_has_new_unlocked, [&](const Message& m) { told = m.As<std::vector<FeatureType>>(); });
    ReachStage(10106);
    EXPECT_EQ(told.front(), FeatureType::pet);
    EXPECT_FALSE(overlay.lockBtn->IsActive());
    game.Play(1.5);
    EXPECT_TRUE(game.IsShown("modal_on_unlock_feature"));
    EXPECT_EQ(game.TextOf("modal_on_unlock_feature/content"), LocalizeService::GetLocalizedString("pet_unlock_content"));
    game.Back();
    game.Play(1);
    ReachStage(10401);
    game.Play(1.5);
    EXPECT_FALSE(game.IsShown("modal_on_unlock_feature")) << "one more socket is nothing new";
}

TEST_F(Unlocks, WhatTheGameLacksStaysClosedAndNobodyHearsOfIt) {
    auto& table = const_cast<UnlockFeature::UnlockFeatureConfigData&>(
        *Singleton::Of<LoadResourceService>().LoadCsv<UnlockFeature::UnlockFeatureConfigData>());
    table.unlockFeatureMap[FeatureType::pet].page = "sheet_of_tomorrow";
    Service();
    std::vector<FeatureType> told;
    Sub(this, MessageId::unlock_feature_has_new_unlocked, [&](const Message& m) { told = m.As<std::vector<FeatureType>>(); });
    ReachStage(10106);
    EXPECT_EQ(told, std::vector{FeatureType::pet_slot1});
    EXPECT_FALSE(Service().IsUnlocked(FeatureType::pet));
    EXPECT_EQ(Service().GetUnlockFeatureData(FeatureType::pet).UnlockLocalizedMessage, LocalizeService::GetLocalizedString("not_open_yet"));
}

TEST_F(Unlocks, OfSeveralRowsTheFirstCountsWhosePageIsThere) {
    UnlockFeature::UnlockFeatureConfigData table;
    for (const auto& [page, stage] : {std::pair{"sheet_of_tomorrow", 20201}, {"sheet_hero", 20601}, {"sheet_character", 20701}})
        table.features.push_back({FeatureType::expedition, page, false, {{UnlockConditionType::campaign, stage}}});
    table.Convert();
    EXPECT_EQ(table.unlockFeatureMap[FeatureType::expedition].conditions[0].conditionValue, 20601);
}

TEST_F(Unlocks, APlayTestNotesWhatHasOpened) {
    const auto& noted = ToolTrackingService::Events();
    Service();
    ReachStage(10106);
    EXPECT_TRUE(noted.empty()) << "only a developer's game is noted";
    PlayerService::SetCheatMode(true);
    ReachStage(10106);
    ASSERT_FALSE(noted.empty());
    EXPECT_EQ(noted[0].EventName, "feature_unlock");
    EXPECT_EQ(noted[0].Params["param_1"].AsText(), "pet");
}

TEST_F(Unlocks, AnnouncementsWaitUntilAModalThatIsJustOpeningWasRead) {
    EXPECT_FALSE(Service().IsUnlocked(FeatureType::change_hero));
    UIService::OpenModalPopupConfirm({}, "busy").Forget();
    ReachStage(10110);
    game.Play(1.5);
    EXPECT_FALSE(game.IsShown("modal_on_unlock_feature"));
    UIService::CloseAllModals();
    game.Play(1.5);
    EXPECT_TRUE(game.IsShown("modal_on_unlock_feature"));
}

static void PlayUpTo(int stage) {
    PlayerService::Of<CampaignService>().CheatState(stage);
    Pub(nullptr, MessageId::campaign_reach_new_max_stage);
}

// The player closes the game before the page that announces a new feature has opened, or while it opens.
TEST(NewFeatures, AreShownOnceToWhoHasLeftTooSoon) {
    const std::pair<const char*, std::function<void()>> opens[] = {{"modal_on_unlock_feature", [] { PlayUpTo(10106); }},
        {"activity_first_purchase", [] { PlayUpTo(10303); }},
        {"modal_battle_pass",
            [] {
                PlayerService::Of<ShopService>().SetShowFirstPurchase(true);  // otherwise that offer would open first
                PlayUpTo(20401);
            }},
        {"activity_seven_day_login", [] { Pub(nullptr, MessageId::on_main_quest_new_created, 30); }}};
    for (const auto& [page, open] : opens)
        for (const bool isOpening : {false, true}) {
            SCOPED_TRACE(fmt::format("{} {}", page, isOpening));
            const FreshFolder folder;
            const GameTest::Options saved{.saves = folder / "saves", .cloud = folder / "cloud"};
            {
                GameTest game(saved);
                game.Start();
                open();
                for (int frame = 0; isOpening && frame < 1200 && !game.Find(page); ++frame) game.Step(1.0 / 60);
                EXPECT_EQ(game.Find(page) != nullptr, isOpening);
                game.Close();
            }
            for (const bool isNew : {true, false}) {
                GameTest game(saved);
                game.Start();
                bool isShown = false;
                for (int i = 0; i < 30 && !isShown; ++i) {
                    game.Play(1);
                    isShown = game.IsShown(page);
                    if (isShown) game.Play(1);  // until the page has opened
                    if (Turns::IsAnyPageOpen()) game.Back();
                }
                EXPECT_EQ(isShown, isNew);
                game.Close();
            }
        }
}

// The page of a new feature waits until the player has left the hero's page, and then for some seconds without a touch. Meanwhile he opens
// it himself.
TEST(NewFeatures, DoNotOpenAgainForWhoHasOpenedThemHimself) {
    const struct {
        int stage;
        std::vector<const char*> taps;  // they lead from the hero's page to the new one
        const char* page;
    } cases[] = {{20401, {"menu_hero", "screen_main_menu/battlePassBtn", "modal_pass/passElements[0]/enterBtn"}, "modal_battle_pass"},
        {10303, {"menu_hero", "side_first_purchase"}, "activity_first_purchase"}};
    for (const auto& [stage, taps, page] : cases) {
        SCOPED_TRACE(page);
        GameTest game;
        game.Start();
        PlayerService::Of<ShopService>().SetShowFirstPurchase(stage != 10303);  // otherwise that offer would open before the pass
        game.Tap("menu_hero");
        game.Play(1);
        PlayUpTo(stage);
        game.Game().SetSpeed(0);  // so that no lost fight interrupts him
        for (const char* tap : taps) {
            game.Tap(tap);
            game.Play(1);
        }
        EXPECT_TRUE(game.IsShown(page));
        while (Turns::IsAnyPageOpen()) {
            game.Back();
            game.Play(1);
        }
        game.Play(10);
        EXPECT_FALSE(game.IsShown(page));
    }
}

// A player who taps on and on must not close the second card before he has read it.
TEST(NewFeatures, ComeOneByOneToHandsThatRest) {
    GameTest game;
    game.Start();
    for (const int stage : {10103, 10104}) PlayUpTo(stage);
    const auto isShown = [&] { return game.IsShown("modal_on_unlock_feature"); };
    ASSERT_TRUE(game.PlayUntil(isShown, 5));
    game.Play(1);
    for (int tap = 0; tap < 15; ++tap) {
        game.Touch(engine::InputEvent::Kind::Down, {540, 1600});
        game.Play(0.1);
        game.Touch(engine::InputEvent::Kind::Up, {540, 1600});
        game.Play(0.1);
    }
    EXPECT_FALSE(isShown());
    EXPECT_TRUE(game.PlayUntil(isShown, 2));
}

// The card that announces a new feature opens between two taps of a player who raises his attack once a second.
TEST(NewFeatures, AreNotClosedByTheNextTapOnAnUpgrade) {
    GameTest game;
    game.Start();
    PlayUpTo(10103);
    const auto isShown = [&] { return game.IsShown("modal_on_unlock_feature"); };
    ASSERT_TRUE(game.PlayUntil(isShown, 5));
    for (const bool staysOpen : {true, false}) {
        game.Play(0.5);
        game.Touch(engine::InputEvent::Kind::Down, {866, 754});
        game.Play(0.1);
        game.Touch(engine::InputEvent::Kind::Up, {866, 754});
        game.Play(0.6);
        EXPECT_EQ(isShown(), staysOpen);
    }
}

TEST_F(Unlocks, WhoHasResearchedKeepsTheLaboratory) {
    research = 1;
    EXPECT_FALSE(Service().GetUnlockFeatureData(FeatureType::research).IsUnlocked);
    EXPECT_TRUE(Service().IsUnlocked(FeatureType::research));
    EXPECT_TRUE(Service().GetUnlockFeatureData(FeatureType::research).IsUnlocked);
    research = 0;
    Service().ReloadData();
    EXPECT_FALSE(Service().IsUnlocked(FeatureType::research)) << "another save was chosen";
    EXPECT_TRUE(Service().IsUnlocked(FeatureType::none));
}

TEST_F(Unlocks, TheFirstArtifactIsWatchedForUntilItHasOpenedSomething) {
    auto* table = const_cast<UnlockFeature::UnlockFeatureConfigData*>(
        Singleton::Of<LoadResourceService>().LoadCsv<UnlockFeature::UnlockFeatureConfigData>());
    table->unlockFeatureMap[FeatureType::artifact].conditions.push_back({UnlockConditionType::campaign, 10110});
    bool owned = false;
    Asked().isAnyArtifactUnlocked = [&] { return owned; };
    Service();
    int told = 0;
    Sub(this, MessageId::unlock_feature_has_new_unlocked, [&](const Message&) { ++told; });
    const auto enhanceLand = [this] { Pub(this, MessageId::land_enhanced_success); };
    enhanceLand();
    owned = true;
    enhanceLand();
    EXPECT_EQ(told, 0) << "the stage is still missing";
    stage = 10111;
    enhanceLand();
    enhanceLand();
    EXPECT_EQ(told, 1);
}

TEST_F(Unlocks, EveryAnnouncedFeatureHasItsWords) {
    const auto* table = Singleton::Of<LoadResourceService>().LoadCsv<UnlockFeature::UnlockFeatureConfigData>();
    ASSERT_TRUE(table);
    for (const auto& row : table->features)
        if (row.unlockedContent)
            EXPECT_TRUE(LocalizeService::Has(std::string(EnumName(row.featureType)) + "_unlock_content")) << EnumName(row.featureType);
}

}  // namespace
