#include "foundation/ui/ui_service.h"
#include "social/diary/diary_service.h"
#include "support/features.h"
#include "support/game_test.h"

extern const ModalType modal_diary;

namespace {

struct DiaryTest : testing::Test {
    GameTest game;
    DiaryService& diary = PlayerService::Of<DiaryService>();
    void PassDays(double days) { game.Device().clock = game.Device().clock + Duration::FromSeconds(days * 86400); }
    void Open() {
        PlayerService::Of<QuestService>().CheatMainQuest(36);
        Pub(this, MessageId::on_open_diary);
    }
    // Completes all quests of a day.
    void CompleteQuests(int day) {
        for (PlayerQuestBase* quest : diary.GetQuestInDay(day)) quest->QuestState = QuestState::done_not_claim;
    }
};

}  // namespace

TEST_F(DiaryTest, TheThirtyFifthQuestOpensItForThirtyDays) {
    QuestService& quests = PlayerService::Of<QuestService>();
    quests.CheatMainQuest(35);
    EXPECT_FALSE(diary.CanOpenDiary());
    const_cast<PlayerQuestBase&>(quests.GetCurrentMainQuest()).QuestState = QuestState::done_not_claim;
    quests.ClaimMainQuest();
    ASSERT_TRUE(diary.CanOpenDiary());
    EXPECT_EQ(diary.GetDayIndex(), 0);
    PassDays(1);
    EXPECT_EQ(diary.GetDayIndex(), 1) << "a day ends at midnight";
    PassDays(28);
    EXPECT_TRUE(diary.IsOpenEvent());
    PassDays(1);
    EXPECT_FALSE(diary.IsOpenEvent());
}

TEST_F(DiaryTest, WhatIsDoneEarlyWaitsForItsDay) {
    Open();
    for (int i = 0; i < 10'000; ++i) Pub(this, MessageId::enemy_campaign_die);
    int early = -1;
    for (const int day : diary.GetDayIndexs())
        for (const PlayerQuestBase* quest : diary.GetQuestInDay(day))
            if (day > 0 && quest->QuestState == QuestState::done_not_claim) early = std::max(early, day);
    EXPECT_GT(diary.GetQuestInDay(0).front()->QuestProgress, 0);
    if (early < 0) early = 3, CompleteQuests(3);
    EXPECT_FALSE(diary.IsQuestsInDayClaimable(early));
    EXPECT_FALSE(diary.ClaimOneQuest(early, diary.GetQuestInDay(early).front()->QuestId).IsSuccess());
    PassDays(early);
    EXPECT_TRUE(diary.IsQuestsInDayClaimable(early));
}

TEST_F(DiaryTest, AClockThatWasAheadLocksNoBookForMonths) {
    PassDays(200);
    Open();
    PassDays(-200);
    EXPECT_FALSE(diary.IsOpenEvent()) << "the next main quest opens it";
    Open();
    EXPECT_EQ(diary.GetDayIndex(), 0);
    EXPECT_LE(diary.GetTimeRemain().Days(), 30);
    PassDays(-3);  // the clock is three days behind for a while
    EXPECT_FALSE(diary.IsOpenEvent());
    PassDays(5);
    EXPECT_EQ(diary.GetDayIndex(), 2);
    EXPECT_TRUE(diary.IsOpenEvent());
}

TEST_F(DiaryTest, QuestsAndMarksPayOnce) {
    Open();
    EXPECT_EQ(diary.ClaimOneQuest(99, 1), ResultCode(LogicCode::DIARY_QUEST_NOT_HAVE_DATA_OF_DAY));
    const int first = diary.GetQuestInDay(0).front()->QuestId, mark = diary.Table().bonusRewards.front().questRequire;
    EXPECT_EQ(diary.ClaimOneQuest(0, first), ResultCode(LogicCode::DIARY_QUEST_NOT_HAVE_CLAIMABLE_QUEST_TO_CLAIM));
    EXPECT_TRUE(diary.ClaimBonusReward(mark).empty());
    PassDays(10);
    for (int day = 0; day < 10; ++day) {
        CompleteQuests(day);
        for (const PlayerQuestBase* quest : diary.GetQuestInDay(day)) {
            EXPECT_TRUE(diary.ClaimOneQuest(day, quest->QuestId).IsSuccess());
            EXPECT_FALSE(diary.ClaimOneQuest(day, quest->QuestId).IsSuccess());
        }
    }
    EXPECT_FALSE(diary.ClaimBonusReward(mark).empty());
    EXPECT_TRUE(diary.ClaimBonusReward(mark).empty());
}

TEST_F(DiaryTest, ABookGoesOnUntilItIsFullAndThenTheNextBegins) {
    Open();
    PassDays(29);
    for (const int day : diary.GetDayIndexs()) {
        CompleteQuests(day);
        for (const PlayerQuestBase* quest : diary.GetQuestInDay(day)) diary.ClaimOneQuest(day, quest->QuestId);
    }
    const int all = diary.GetQuestCompleted();
    PassDays(1);
    Open();
    EXPECT_EQ(diary.GetQuestCompleted(), all) << "its chests are still closed";
    for (const auto& chest : diary.Table().bonusRewards) EXPECT_FALSE(diary.ClaimBonusReward(chest.questRequire).empty());
    PassDays(30);
    Open();
    EXPECT_EQ(diary.GetQuestCompleted(), 0);
    CompleteQuests(0);
    EXPECT_TRUE(diary.ClaimOneQuest(0, diary.GetQuestInDay(0).front()->QuestId).IsSuccess());
    EXPECT_FALSE(diary.IsClaimBonusReward(diary.Table().bonusRewards.front().questRequire));
}

TEST_F(DiaryTest, ItsButtonComesAndGoesWithItsMonth) {
    game.Start();
    game.Play(1);
    EXPECT_FALSE(game.IsShown("screen_main_menu/diaryBtn"));
    Open();
    game.Play(3);
    EXPECT_TRUE(game.Find("screen_main_menu/diaryBtn")->ActiveSelf());
    CompleteQuests(0);
    UIService::OpenModal(modal_diary);
    game.Play(1);
    game.Tap("modal_diary/_scrollRect/_content[0]/_questButton");
    game.Play(2);
    EXPECT_EQ(diary.GetQuestCompleted(), 1);
    UIService::CloseAllModals();
    PassDays(12);
    UIService::OpenModal(modal_diary);
    game.Play(3);
    EXPECT_GT(game.Find<engine::ScrollView>("modal_diary/daysScroll")->Normalized().x, 0) << "today's tab is in sight";
    PassDays(18);
    game.Play(4);
    EXPECT_FALSE(game.Find("screen_main_menu/diaryBtn")->ActiveSelf());
}
