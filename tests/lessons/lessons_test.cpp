#include "campaign/campaign_service.h"
#include "economy/money_service.h"
#include "foundation/load_resource_service.h"
#include "foundation/ui/ui_service.h"
#include "social/quests/quest_service.h"
#include "support/game_test.h"
#include "uikit/tutorial_dialog.h"
#include "uikit/tutorial_hand.h"
#include "uikit/tutorial_service.h"
#include "uikit/unlock_feature_service.h"

namespace {

struct LessonsTest : testing::Test {
    FreshFolder folder;
    GameTest game{{.saves = folder / "saves", .cloud = folder / "cloud", .lessons = true}};
    void SetUp() override {
        game.Device().clock = game.Device().clock + Duration::FromDays(14);  // the giant is awake
        game.Start();
        for (int i = 0; i < 12 && game.IsShown("activity_story/button"); ++i) {
            game.Tap("activity_story/button");
            game.Play(0.1);
        }
        game.Play(2);
    }
    static TutorialService& Lessons() { return PlayerService::Of<TutorialService>(); }
    static void Give(MoneyType money, int amount) { PlayerService::Of<MoneyService>().AddMoney(money, BigNumber(UnitType::normal, amount)); }

    // A player who does what he is shown, and nothing else. What he is given he takes.
    void Follow() {
        if (TutorialHelper::IsDialogShown()) return game.Tap("activity_tutorial_dialog/closeBtn");
        if (const engine::Object* there = TutorialHand::Shown()) {
            const engine::Vec2 at = there->WorldPlace() * there->LocalRect().Center();
            const engine::Touchable* hit = game.Game().GetInput().At(at);
            if (hit && (hit->Owner().IsBelow(*there) || there->IsBelow(hit->Owner()))) {
                game.Touch(engine::InputEvent::Kind::Down, at);
                game.Play(0.05);
                game.Touch(engine::InputEvent::Kind::Up, at);
                return game.Play(0.6);
            }
        }
        if (UIService::GetModalCountActive(UiConstant::Modals) > 0) game.Back();
        game.Play(0.6);
    }
};

}  // namespace

TEST_F(LessonsTest, TheHandLiesOnAttackThenOnTheReward) {
    Give(MoneyType::gold, 40);
    ASSERT_TRUE(game.PlayUntil([] { return TutorialHand::Shown() != nullptr && Lessons().IsTeaching(TutorialType::enhance_stat); }, 20));
    for (int i = 0; i < 40 && !Lessons().IsTutorialCompleted(TutorialFeatureType::first_tutorial); ++i) Follow();
    EXPECT_TRUE(Lessons().IsTutorialCompleted(TutorialFeatureType::first_tutorial));
    EXPECT_EQ(PlayerService::Of<QuestService>().GetCurrentMainQuestId(), 2) << "he has taken the reward";
}

// Every lesson in its turn: what opens it is brought about, then the player only does what he is shown.
TEST_F(LessonsTest, WhoFollowsTheHandIsTaughtAll) {
    const auto& table = Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Tutorial::TutorialDataConfig>();
    for (const auto& lesson : table.GetAllUnlockCondition()) {
        const std::string name(engine::EnumName(lesson.tutorialFeatureType));
        for (const auto& condition : lesson.conditions) {
            if (condition.tutorialUnlockType == TutorialUnlockType::enough_money) Give(static_cast<MoneyType>(condition.targetId), condition.targetValue * 10);
            if (condition.tutorialUnlockType == TutorialUnlockType::main_quest_claimed) {
                PlayerService::Of<QuestService>().CheatMainQuest(condition.targetId + 1);
                Give(MoneyType::gem, 150);
            }
            if (condition.tutorialUnlockType != TutorialUnlockType::feature_unlocked) continue;
            const auto feature = static_cast<FeatureType>(condition.targetId);
            for (int stage = PlayerService::Of<CampaignService>().GetMaxStage(); !Singleton::Of<UnlockFeatureService>().IsUnlocked(feature) && stage < 40101;) {
                stage = CampaignHelper::GetNextCampaignLevel(stage);
                PlayerService::Of<CampaignService>().CheatState(stage);
                Pub(this, MessageId::campaign_reach_new_max_stage);
            }
        }
        for (int i = 0; i < 120 && !Lessons().IsTutorialCompleted(lesson.tutorialFeatureType); ++i) Follow();
        ASSERT_TRUE(Lessons().IsTutorialCompleted(lesson.tutorialFeatureType)) << name;
    }
}
