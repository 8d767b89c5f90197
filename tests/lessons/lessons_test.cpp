#include <cmath>

#include "campaign/campaign_service.h"
#include "dungeons/dungeon_service.h"
#include "economy/money_service.h"
#include "economy/player_stats_service.h"
#include "economy/resource_service.h"
#include "events/giant/event_angry_giant_service.h"
#include "foundation/load_resource_service.h"
#include "foundation/ui/ui_service.h"
#include "growth/boosters/booster_service.h"
#include "heroes/gear/gear_service.h"
#include "home/mainmenu/side_buttons.h"
#include "shop/summon/gacha_service.h"
#include "sidemodes/land/world_land_service.h"
#include "social/quests/quest_service.h"
#include "support/game_test.h"
#include "uikit/tutorial_dialog.h"
#include "uikit/tutorial_hand.h"
#include "uikit/tutorial_service.h"
#include "uikit/turns.h"
#include "uikit/unlock_feature_service.h"

extern const ModalType modal_setting_2;

namespace {

struct LessonsTest : testing::Test {
    FreshFolder folder;
    GameTest game{{.saves = folder / "saves", .cloud = folder / "cloud", .lessons = true}};
    void SetUp() override {
        game.Device().clock = game.Device().clock + Duration::FromDays(14);  // the event of the giant runs then
        game.Start();
        for (int i = 0; i < 12 && game.IsShown("activity_story/button"); ++i) {
            game.Tap("activity_story/button");
            game.Play(0.1);
        }
        game.Play(2);
    }
    static TutorialService& Lessons() { return PlayerService::Of<TutorialService>(); }
    // The lesson's step that is saved in the player's record.
    static int Step(TutorialFeatureType lesson) {
        return PlayerSaveLoadService::Slot<PlayerTutorialCollection>("player_tutorials").GetSnapshot()->Tutorials[lesson].Step;
    }
    static void Give(MoneyType money, int amount) {
        PlayerService::Of<MoneyService>().AddMoney(money, BigNumber(UnitType::normal, amount));
    }

    void DoNextStep() { game.DoNextStep(); }  // does what a new player would do next, such as tapping where the hand points

    // Marks all lessons as done but this one and, if given, another.
    static void SkipOtherLessons(TutorialFeatureType lesson, std::optional<TutorialFeatureType> other = {}) {
        auto record = std::make_shared<PlayerTutorialCollection>();
        record->IsPlayStoryGame = true;
        for (const auto& member : engine::EnumMembers<TutorialFeatureType>()) {
            const auto feature = static_cast<TutorialFeatureType>(member.value);
            record->Tutorials[feature] = {feature, 1, TutorialState::done, true};
        }
        record->Tutorials[lesson].TutorialState = TutorialState::doing;
        if (other) record->Tutorials[*other].TutorialState = TutorialState::doing;
        PlayerSaveLoadService::Slot<PlayerTutorialCollection>("player_tutorials").SaveData(record);
        Lessons().UpdatePlayerCollection();
    }
};

}  // namespace

TEST_F(LessonsTest, TheHandLiesOnAttackThenOnTheReward) {
    Give(MoneyType::gold, 40);
    ASSERT_TRUE(
        game.PlayUntil([] { return TutorialHand::PointedWidget() != nullptr && Lessons().IsTeaching(TutorialType::enhance_stat); }, 20));
    for (int i = 0; i < 40 && !Lessons().IsTutorialCompleted(TutorialFeatureType::first_tutorial); ++i) DoNextStep();
    EXPECT_TRUE(Lessons().IsTutorialCompleted(TutorialFeatureType::first_tutorial));
    EXPECT_EQ(PlayerService::Of<QuestService>().GetCurrentMainQuestId(), 2) << "he has taken the reward";
}

TEST_F(LessonsTest, TheFingertipStaysWhereItPointsWhateverTheWindow) {
    Give(MoneyType::gold, 40);
    ASSERT_TRUE(game.PlayUntil([] { return TutorialHand::PointedWidget() != nullptr; }, 20));
    for (const engine::Vec2 screen : {engine::Vec2{1080, 1440}, engine::Vec2{1080, 2400}, engine::Vec2{1080, 1920}}) {
        game.Game().SetScreen(screen);
        game.Play(0.5);
        std::vector<TutorialHand*> hands;
        game.Game().Interface().GetAllBelow(hands);
        std::erase_if(hands, [](const TutorialHand* hand) { return !hand->Owner().IsActive(); });
        ASSERT_EQ(hands.size(), 1u);
        const engine::Object* there = TutorialHand::PointedWidget();
        ASSERT_TRUE(there);
        const engine::Vec2 off = hands[0]->Owner().WorldPlace() * engine::Vec2{} - there->WorldPlace() * there->LocalRect().Center();
        EXPECT_LT(std::abs(off.x) + std::abs(off.y), 2) << "in a window of " << screen.x << " x " << screen.y;
    }
}

// While the player can't pay, neither the hand nor the prompter's dialog appears.
TEST_F(LessonsTest, TheHandWaitsUntilThereIsGoldEnough) {
    auto& money = PlayerService::Of<MoneyService>();
    ASSERT_TRUE(game.PlayUntil([] { return TutorialHand::PointedWidget() && Lessons().IsTeaching(TutorialType::enhance_stat); }, 30));
    money.SubMoney(MoneyType::gold, money.GetMoney(MoneyType::gold), SpendSource::enhance_stat);
    game.Play(0.4);
    EXPECT_EQ(TutorialHand::PointedWidget(), nullptr);
    Give(MoneyType::gold, 40);
    ASSERT_TRUE(game.PlayUntil([] { return TutorialHand::PointedWidget() != nullptr; }, 1));
    ASSERT_TRUE(game.PlayUntil([] { return TutorialHelper::IsDialogShown(); }, 3));
    DoNextStep();
    game.Play(5);
    EXPECT_FALSE(TutorialHelper::IsDialogShown()) << "once is enough";
}

TEST_F(LessonsTest, WhoGoesElsewhereIsShownTheWayBack) {
    Give(MoneyType::gold, 40);
    ASSERT_TRUE(game.PlayUntil([] { return Lessons().IsTeaching(TutorialType::enhance_stat) && TutorialHand::PointedWidget(); }, 5));
    ASSERT_TRUE(game.PlayUntil([] { return TutorialHelper::IsDialogShown(); }, 5)) << "he is told what gold is good for";
    DoNextStep();
    game.Tap("screen_main_menu/menu_hero");
    game.Play(1);
    ASSERT_NE(TutorialHand::PointedWidget(), nullptr);
    EXPECT_EQ(TutorialHand::PointedWidget()->Name(), "menu_hero") << "the lines lie below the page";
    DoNextStep();
    EXPECT_FALSE(game.IsShown("sheet_hero"));
    ASSERT_NE(TutorialHand::PointedWidget(), nullptr);
    EXPECT_EQ(TutorialHand::PointedWidget()->Name(), "tutorialPos");
}

// A lesson that is interrupted by closing the game goes on at the same step. A step that the player has done by himself is left out.
TEST(Lessons, GoOnAfterARestartAndEndOnTheirOwn) {
    const FreshFolder folder;
    const GameTest::Options player{.saves = folder / "saves", .cloud = folder / "cloud", .lessons = true};
    const auto lessons = []() -> TutorialService& { return PlayerService::Of<TutorialService>(); };
    {
        GameTest game(player);
        lessons().SetPlayStoryGame();
        game.Start();
        PlayerService::Of<QuestService>().CheatMainQuest(7);
        ASSERT_TRUE(lessons().IsTeaching(TutorialType::summon));
        PlayerService::Of<MoneyService>().AddMoney(MoneyType::gem, BigNumber(UnitType::normal, 150));
        std::vector<GachaResourceData> drawn;
        PlayerService::Of<GachaService>().GachaPremium(GachaType::gear, drawn);
        ASSERT_TRUE(lessons().IsTeaching(TutorialType::equip_gear));
        game.Close();
    }
    GameTest game(player);
    game.Start();
    game.Play(1);
    EXPECT_TRUE(lessons().IsTeaching(TutorialType::equip_gear));
    for (const GearType type : {GearType::weapon, GearType::armor}) PlayerService::Of<GearService>().QuickEquip(type);
    EXPECT_TRUE(lessons().IsTutorialCompleted(TutorialFeatureType::item_tutorial));
    game.Play(1);
    EXPECT_EQ(TutorialHand::PointedWidget(), nullptr);
}

// Every lesson in its turn: what opens it is brought about, then the player only does what he is shown.
TEST_F(LessonsTest, WhoFollowsTheHandIsTaughtAll) {
    const auto& table = Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Tutorial::TutorialDataConfig>();
    for (const auto& lesson : table.GetAllUnlockCondition()) {
        const std::string name(engine::EnumName(lesson.tutorialFeatureType));
        for (const auto& condition : lesson.conditions) {
            if (condition.tutorialUnlockType == TutorialUnlockType::enough_money)
                Give(static_cast<MoneyType>(condition.targetId), condition.targetValue * 10);
            if (condition.tutorialUnlockType == TutorialUnlockType::main_quest_claimed) {
                PlayerService::Of<QuestService>().CheatMainQuest(condition.targetId + 1);
                Give(MoneyType::gem, 150);
            }
            if (condition.tutorialUnlockType != TutorialUnlockType::feature_unlocked) continue;
            const auto feature = static_cast<FeatureType>(condition.targetId);
            for (int level = 0;
                 feature == FeatureType::artifact && level < 20 && !Singleton::Of<UnlockFeatureService>().IsUnlocked(feature); ++level) {
                Give(MoneyType::soul, 1'000'000);
                PlayerService::Of<WorldLandService>().OnEnhanceLand(1);
            }
            for (int stage = PlayerService::Of<CampaignService>().GetMaxStage();
                 !Singleton::Of<UnlockFeatureService>().IsUnlocked(feature) && stage < 40101;) {
                stage = CampaignHelper::GetNextCampaignLevel(stage);
                PlayerService::Of<CampaignService>().CheatState(stage);
                Pub(this, MessageId::campaign_reach_new_max_stage);
            }
        }
        for (int i = 0; i < 120 && !Lessons().IsTutorialCompleted(lesson.tutorialFeatureType); ++i) {
            DoNextStep();
            if (i < 60 || !Lessons().IsTeaching(TutorialType::claim_main_quest)) continue;
            PlayerService::Of<QuestService>().CheatMainQuest(PlayerService::Of<QuestService>().GetCurrentMainQuestId() + 1);
            Pub(this, MessageId::on_main_quest_update);  // as if the player had gone on playing
        }
        ASSERT_TRUE(Lessons().IsTutorialCompleted(lesson.tutorialFeatureType)) << name;
    }
}

// A player who never does what the lessons' hand shows can touch the same widgets as one without lessons who has come equally far.
TEST(Lessons, WhoIgnoresThemMissesNothingElse) {
    const auto playMonth = [](bool withLessons) {
        GameTest game({.lessons = withLessons});
        PlayerService::Of<TutorialService>().SetPlayStoryGame();
        game.Start();
        std::vector<std::string> found;
        const auto look = [&] {
            std::vector<engine::Touchable*> all;
            game.Game().Interface().GetAllBelow(all, false);
            for (const engine::Touchable* one : all) {
                if (one->IsActive() && game.Game().GetInput().At(one->Owner().WorldRect().Center()) == one)
                    found.push_back(fmt::format("{} {}", one->Owner().Name(), one->IsInteractable()));
            }
        };
        for (const int stage : {10106, 10210, 10401, 10701, 20101, 20601, 30201, 30501}) {
            PlayerService::Of<CampaignService>().CheatState(stage);
            Pub(&game, MessageId::campaign_reach_new_max_stage);
            PlayerService::Of<QuestService>().CheatMainQuest(stage / 100 % 100 * 3 + stage / 10000 * 10);
            PlayerService::Of<MoneyService>().AddMoney(MoneyType::gem, BigNumber(UnitType::normal, 1000));
            for (int i = 0; i < 12; ++i) {  // closes the pages that open by themselves
                game.Play(1);
                if (TutorialHelper::IsDialogShown()) game.Tap("activity_tutorial_dialog/closeBtn");
                else if (Turns::IsBusy() || UIService::GetModalCountActive(UiConstant::Modals) > 0) game.Back();
            }
            EXPECT_EQ(PlayerService::Of<TutorialService>().IsInAnyTutorial(), withLessons);
            found.push_back(fmt::format("--- {} quest {}", stage, PlayerService::Of<QuestService>().GetCurrentMainQuestId()));
            look();
        }
        return found;
    };
    const std::vector<std::string> taught = playMonth(true), free = playMonth(false);
    EXPECT_GT(free.size(), 100u);
    EXPECT_EQ(taught, free);
}

// Double speed is only taught by the hand. A player who ignores it gets all other lessons.
TEST_F(LessonsTest, DoubleSpeedKeepsNobodyWaiting) {
    PlayerService::Of<CampaignService>().CheatState(10106);
    Pub(this, MessageId::campaign_reach_new_max_stage);
    game.Play(1);
    for (const EnhanceStatType line : {EnhanceStatType::ATTACK_1, EnhanceStatType::HEALTH_1}) {
        int added = 0;
        Give(MoneyType::gold, 1000);
        PlayerService::Of<PlayerStatsService>().OnStatEnhance(line, 1000, 9, added);
    }
    PlayerService::Of<QuestService>().CheatMainQuest(5);
    Pub(this, MessageId::on_main_quest_update);
    ASSERT_TRUE(game.PlayUntil([] { return Lessons().IsTeaching(TutorialType::use_x2_speed); }, 20));
    PlayerService::Of<QuestService>().CheatMainQuest(9);
    Give(MoneyType::gem, 150);
    Pub(this, MessageId::on_main_quest_update);
    std::vector<GachaResourceData> drawn;
    PlayerService::Of<GachaService>().GachaPremium(GachaType::gear, drawn);
    for (const GearType type : {GearType::weapon, GearType::armor}) PlayerService::Of<GearService>().QuickEquip(type);
    ASSERT_TRUE(Lessons().IsTutorialCompleted(TutorialFeatureType::item_tutorial));
    EXPECT_TRUE(Lessons().IsTeaching(TutorialType::summon)) << "skills come next";
}

// The lesson about skills waits for 150 gems. A slip that asks for a summons shows meanwhile what the player can pay.
TEST_F(LessonsTest, WhileOneWaitsForGemsTheSlipShowsTheSmallSummons) {
    SkipOtherLessons(TutorialFeatureType::skill_tutorial);
    PlayerService::Of<CampaignService>().CheatState(10706);
    Pub(this, MessageId::campaign_reach_new_max_stage);
    PlayerService::Of<MoneyService>().SetMoney(MoneyType::gem, BigNumber(UnitType::normal, 80));
    PlayerService::Of<QuestService>().CheatMainQuest(42);
    Pub(this, MessageId::on_main_quest_update);
    game.Play(5);
    while (Turns::IsAnyPageOpen() || TutorialHelper::IsDialogShown()) game.DoNextStep();
    ASSERT_TRUE(Lessons().IsTeaching(TutorialType::summon));
    game.Tap("mainQuestUI/_claimBtn");
    game.Play(1);
    ASSERT_NE(TutorialHand::PointedWidget(), nullptr);
    EXPECT_EQ(TutorialHand::PointedWidget()->Name(), "_normalGachaBtn");
}

// While a lesson waits for a later quest, the banner with the main quest still shows the way: the hand points at it when the player hesitates.
TEST_F(LessonsTest, WhileOneWaitsTheSlipShowsTheWay) {
    SkipOtherLessons(TutorialFeatureType::x2_speed);
    Pub(this, MessageId::ads_x2_speed_change);  // the lesson about double speed is done
    game.Play(1);
    while (TutorialHelper::IsDialogShown()) game.DoNextStep();
    ASSERT_TRUE(Lessons().IsTeaching(TutorialType::claim_main_quest));
    PlayerService::Of<QuestService>().CheatMainQuest(5);
    Pub(this, MessageId::on_main_quest_update);
    ASSERT_TRUE(game.PlayUntil([] { return TutorialHand::PointedWidget() != nullptr; }, 30));
    EXPECT_EQ(TutorialHand::PointedWidget()->Name(), "_claimBtn");
    for (const int quest : {5, 6}) {  // quest 5 asks for attack, quest 6 for a stage, which takes a stronger hero
        PlayerService::Of<QuestService>().CheatMainQuest(quest);
        Pub(this, MessageId::on_main_quest_update);
        ASSERT_TRUE(game.PlayUntil([&] { return !TutorialHand::PointedWidget() && game.IsShown("mainQuestUI/_claimBtn"); }, 20));
        game.Tap("mainQuestUI/_claimBtn");
        ASSERT_TRUE(game.PlayUntil([] { return TutorialHand::PointedWidget() != nullptr; }, 2)) << quest;
        EXPECT_EQ(TutorialHand::PointedWidget()->Name(), "tutorialPos") << quest;
    }
}

TEST_F(LessonsTest, AnAccountIsOfferedForAWhileAndNoLonger) {
    const auto isOffered = [] { return TutorialHand::PointedWidget() && TutorialHand::PointedWidget()->Name() == "settingIcon"; };
    SkipOtherLessons(TutorialFeatureType::account_linking);
    ASSERT_TRUE(game.PlayUntil(isOffered, 10));
    ASSERT_TRUE(game.PlayUntil([&] { return !isOffered(); }, 40));
    EXPECT_FALSE(game.PlayUntil(isOffered, 60)) << "the slip may show what comes next";
    UIService::OpenModal(modal_setting_2);
    EXPECT_TRUE(game.PlayUntil([] { return TutorialHand::PointedWidget() && TutorialHand::PointedWidget()->Name() == "_accountBtn"; }, 2))
        << "who opens the settings himself is led on";
}

// A lesson that needs a key may have to wait for a day. Meanwhile the next lesson, about letters, comes first.
TEST_F(LessonsTest, TheNextOneGoesFirstWhileAKeyIsMissing) {
    auto& money = PlayerService::Of<MoneyService>();
    PlayerService::Of<CampaignService>().CheatState(10406);
    money.SetMoney(MoneyType::dungeon_gem_key, BigNumber::Zero());
    SkipOtherLessons(TutorialFeatureType::gem_dungeon_tutorial, TutorialFeatureType::mail_tutorial);
    EXPECT_TRUE(Lessons().IsTeaching(TutorialType::enter_dungeon));
    ASSERT_TRUE(game.PlayUntil([] { return Lessons().IsTeaching(TutorialType::mail); }, 15));
    game.Play(5);
    EXPECT_TRUE(Lessons().IsTeaching(TutorialType::mail));
    Give(MoneyType::dungeon_gem_key, 1);
    EXPECT_TRUE(game.PlayUntil([] { return Lessons().IsTeaching(TutorialType::enter_dungeon); }, 2)) << "it was only passed over";
}

// What the prompter speaks of can be tapped while he speaks. A tap anywhere else only closes his dialog.
TEST_F(LessonsTest, ATapOnWhatThePrompterSpeaksOfCounts) {
    const auto touch = [&](const char* what) {
        const engine::Object* there = game.Find(what);
        ASSERT_NE(there, nullptr) << what;
        const engine::Vec2 at = there->WorldRect().Center();
        game.Touch(engine::InputEvent::Kind::Down, at);
        game.Step(1.0 / 60);
        game.Touch(engine::InputEvent::Kind::Up, at);
        game.Play(0.5);
    };
    const auto health = [] { return PlayerService::Of<PlayerStatsService>().GetEnhanceStatLevel(EnhanceStatType::HEALTH_1); };
    for (const bool isSpokenOf : {false, true}) {
        Give(MoneyType::gold, 40);
        if (isSpokenOf) TutorialHelper::ShowTutorialDialog("Spend it here!", {}, 0, BoardPosition::top);
        ASSERT_TRUE(game.PlayUntil([] { return TutorialHelper::IsDialogShown() && TutorialHand::PointedWidget(); }, 5));
        const int before = health();
        touch(isSpokenOf ? "screen_main_menu/_content[1]/upgradeBtn" : "screen_main_menu/menu_hero");
        EXPECT_FALSE(TutorialHelper::IsDialogShown());
        EXPECT_EQ(health(), before + isSpokenOf) << "the hand points at the attack, but this is gold well spent, too";
        EXPECT_FALSE(game.IsShown("sheet_hero"));
    }
    PlayerService::Of<CampaignService>().CheatState(10106);  // the stage at which double speed is explained
    Pub(this, MessageId::unlock_feature_has_new_unlocked, std::vector{FeatureType::x2_speed});
    SkipOtherLessons(TutorialFeatureType::x2_speed);
    for (int words = 0; words < 3; ++words) {
        ASSERT_TRUE(game.PlayUntil(&TutorialHelper::IsDialogShown, 5));
        game.Play(0.5);
        touch("activity_hub_main_menu/x2SpeedBtn");
    }
    EXPECT_TRUE(PlayerService::Of<TutorialService>().IsUsedX2SpeedFree()) << "\"Tap the two arrows!\"";
}

// If the player has opened a page before the prompter could speak, the prompter waits until it is closed.
TEST_F(LessonsTest, ThePrompterBreaksIntoNoPage) {
    Give(MoneyType::gold, 5);
    ASSERT_TRUE(game.PlayUntil([] { return TutorialHand::PointedWidget() != nullptr; }, 5));
    UIService::OpenActivityAsync(ActivityType::activity_first_ad_bonus).Forget();
    game.Play(3);
    EXPECT_FALSE(TutorialHelper::IsDialogShown());
    game.Back();
    game.Play(3);
    EXPECT_TRUE(TutorialHelper::IsDialogShown());
}

TEST_F(LessonsTest, ThePrompterWaitsForThePageThatWasOpenedDuringAVictory) {
    const auto isSpeaking = [&] { return game.IsShown("activity_tutorial_dialog/boardRect"); };
    TutorialHelper::ShowTutorialDialog("Here!", {}, 0, BoardPosition::bottom);
    ASSERT_TRUE(game.PlayUntil(isSpeaking, 3));
    UIService::OpenActivity(ActivityType::activity_campaign_win);
    game.Play(0.2);
    ASSERT_FALSE(isSpeaking());
    game.Tap("screen_main_menu/hero/btn");
    game.Play(0.6);
    EXPECT_FALSE(game.IsShown("activity_campaign_win")) << "over what he reads";
    game.Play(2);
    EXPECT_FALSE(isSpeaking());
    game.Back();
    game.Play(1);
    EXPECT_FALSE(Turns::IsAnyPageOpen());
    EXPECT_TRUE(isSpeaking());
}

TEST_F(LessonsTest, ThePrompterHidesNothingThatHePointsAt) {
    const auto speak = [&](BoardPosition position) {
        TutorialHelper::ShowTutorialDialog("Here!", {}, 0, position);
        EXPECT_TRUE(game.PlayUntil(&TutorialHelper::IsDialogShown, 3));
        game.Play(0.5);
        const engine::Rect board = game.Find("activity_tutorial_dialog/boardRect")->WorldRect();
        game.Tap("activity_tutorial_dialog/closeBtn");
        game.Play(0.5);
        return board;
    };
    const float height = game.Game().GetOptions().screen.y;
    EXPECT_FLOAT_EQ(speak(BoardPosition::top).Top(), height - 150);
    const engine::Rect low = speak(BoardPosition::bottom);
    EXPECT_FLOAT_EQ(low.y, 150);
    const engine::Object* below = nullptr;
    for (int row = 0; row < 5; ++row)
        if (const auto* button = game.Find(fmt::format("screen_main_menu/_content[{}]/upgradeBtn", row));
            button && button->WorldRect().Overlaps(low))
            below = button;
    ASSERT_TRUE(below);
    std::vector<TutorialHand*> hands;
    game.Game().Interface().GetAllBelow(hands);
    const auto hand = std::ranges::find_if(hands, [](const TutorialHand* h) { return h->Owner().Parent()->IsActive(); });
    ASSERT_NE(hand, hands.end());
    (*hand)->PointAt(*below, TutorialHandDirection::left_up);
    EXPECT_FALSE(speak(BoardPosition::bottom).Overlaps(below->WorldRect()));
}

TEST_F(LessonsTest, WhispersAndRewardsFollowOneAnother) {
    std::string heard;
    bool isVictory = false;
    Turns::HoldWhile([&isVictory] { return isVictory; });
    const auto isGiven = [] { return UIService::GetModalCountActive(UiConstant::Modals) > 0; };
    const std::vector<ResourceItem> gems{{MoneyType::gem, BigNumber(UnitType::normal, 5)}};
    UIService::ShowRewards(gems, false);
    for (const char* text : {"One.", "Two."})
        TutorialHelper::ShowTutorialDialog(
            text, [&heard, text] { heard += text; }, 0, BoardPosition::middle);
    game.Play(2);
    ASSERT_TRUE(isGiven());
    ASSERT_FALSE(TutorialHelper::IsDialogShown()) << "over what he is given";
    game.Back();
    ASSERT_TRUE(game.PlayUntil(&TutorialHelper::IsDialogShown, 3));
    EXPECT_EQ(game.TextOf("activity_tutorial_dialog/contentTxt"), "One.");
    UIService::ShowRewards(gems, false);
    isVictory = true;
    game.Play(1);
    EXPECT_FALSE(game.IsShown("activity_tutorial_dialog/boardRect")) << "over a victory";
    isVictory = false;
    game.Play(1);
    EXPECT_FALSE(isGiven()) << "below a whisper";
    game.Tap("activity_tutorial_dialog/closeBtn");
    ASSERT_TRUE(game.PlayUntil(isGiven, 3));
    game.Back();
    ASSERT_TRUE(game.PlayUntil(&TutorialHelper::IsDialogShown, 3));
    EXPECT_EQ(game.TextOf("activity_tutorial_dialog/contentTxt"), "Two.");
    game.Tap("activity_tutorial_dialog/closeBtn");
    EXPECT_EQ(heard, "One.Two.");
}

TEST_F(LessonsTest, WhatHeHasDoneAlreadyIsOverAtOnce) {
    const struct {
        TutorialFeatureType lesson;
        void (*reachGoal)();
    } cases[] = {
        {TutorialFeatureType::gem_dungeon_tutorial, [] { PlayerService::Of<DungeonService>().OnDungeonWin(GameplayMode::gem_dungeon); }},
        {TutorialFeatureType::booster_tutorial,
            [] {
                for (const auto& kind : engine::EnumMembers<BoosterType>()) PlayerService::Of<BoosterService>().GetBoosterFree(kind.value);
            }},
        {TutorialFeatureType::event_angry_giant, [] { PlayerService::Of<EventAngryGiantService>().CheatSetTrophy(5); }},
    };
    for (const auto& [lesson, reachGoal] : cases) {
        SkipOtherLessons(lesson);
        game.Play(1);
        EXPECT_EQ(Step(lesson), 1) << engine::EnumName(lesson) << ": he has not done it yet";
        reachGoal();
        SkipOtherLessons(lesson);
        game.Play(1);
        EXPECT_GT(Step(lesson), 1) << engine::EnumName(lesson);
    }
}

TEST_F(LessonsTest, TheHandLiesOnABouquetThatCostsNothing) {
    PlayerService::Of<CampaignService>().CheatState(20101);
    Pub(this, MessageId::campaign_reach_new_max_stage);
    auto& flowers = PlayerService::Of<BoosterService>();
    flowers.GetBoosterFree(1);
    SkipOtherLessons(TutorialFeatureType::booster_tutorial);
    for (int i = 0; i < 60 && !Lessons().IsTutorialCompleted(TutorialFeatureType::booster_tutorial); ++i) DoNextStep();
    EXPECT_FALSE(flowers.CanGetFree(2)) << "the first card has nothing more to give away";
    EXPECT_TRUE(Lessons().IsTutorialCompleted(TutorialFeatureType::booster_tutorial));
}

// The drawer opens only at the player's tap: while it is open, each tap beside it only folds it.
TEST_F(LessonsTest, TheHandShowsTheWayIntoTheDrawerAndLeavesItFolded) {
    for (const int id : {1, 2, 3}) ResourceService::Add({ResourceType::gear_weapon, id, 1}, EarnSource::main_quest, "");
    PlayerService::Of<CampaignService>().CheatState(10702);
    Pub(this, MessageId::campaign_reach_new_max_stage);
    SkipOtherLessons(TutorialFeatureType::item_linking_tutorial);
    const auto isPointedAt = [](const char* name) {
        return TutorialHand::PointedWidget() && TutorialHand::PointedWidget()->Name() == name;
    };
    for (int i = 0; i < 30 && !isPointedAt("itemLinkingBtn"); ++i) DoNextStep();
    std::vector<BaseButtonUI*> all;
    game.Game().Interface().GetBelow<SideButtons>()->Owner().GetAllBelow(all);
    for (BaseButtonUI* button : all) button->Owner().SetActive(true);  // so many that the drawer takes the last ones
    game.Play(3);
    EXPECT_TRUE(isPointedAt("moreBtn"));
    EXPECT_FALSE(game.IsShown("itemLinkingBtn"));
    game.Tap("moreBtn");
    EXPECT_TRUE(game.PlayUntil([&] { return isPointedAt("itemLinkingBtn"); }, 1));
}

// In the present copy of the game the player is in the middle of the first lesson. In the other copy he has finished it and is in the second.
TEST_F(LessonsTest, AnotherCopyOfThePlayerGoesOnWhereItWas) {
    Give(MoneyType::gold, 40);
    ASSERT_TRUE(game.PlayUntil([] { return Lessons().IsTeaching(TutorialType::enhance_stat); }, 5));
    auto other = std::make_shared<PlayerTutorialCollection>();
    other->IsPlayStoryGame = true;
    other->Tutorials[TutorialFeatureType::first_tutorial] = {TutorialFeatureType::first_tutorial, 3, TutorialState::done, false};
    other->Tutorials[TutorialFeatureType::first_tutorial_extra] = {
        TutorialFeatureType::first_tutorial_extra, 2, TutorialState::doing, false};
    PlayerSaveLoadService::Slot<PlayerTutorialCollection>("player_tutorials").SaveData(other);
    Lessons().UpdatePlayerCollection();
    EXPECT_FALSE(Lessons().IsTeaching(TutorialType::enhance_stat)) << "the old player's step goes on";
    EXPECT_TRUE(Lessons().IsTeaching(TutorialType::claim_main_quest));
    PlayerService::Of<QuestService>().CheatMainQuest(3);
    Pub(this, MessageId::on_main_quest_update);
    EXPECT_TRUE(Lessons().IsTutorialCompleted(TutorialFeatureType::first_tutorial_extra));
    PlayerService::Of<QuestService>().CheatMainQuest(7);
    Pub(this, MessageId::on_main_quest_update);
    EXPECT_TRUE(Lessons().IsTeaching(TutorialType::summon)) << "what opens the lessons is watched anew";
}
