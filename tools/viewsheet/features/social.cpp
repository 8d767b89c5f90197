// Sets up the diary on its first day with a quest to claim, the mail and a reward of the ranking, for pictures of their pages.
#include "social/diary/diary_service.h"
#include "social/leaderboard/leaderboard_views.h"
#include "social/mail/mail_service.h"
#include "viewsheet/feature_views.h"

namespace {

const SampleProgress social([] {
    DiaryService& diary = PlayerService::Of<DiaryService>();
    diary.FirstInitEvent();
    auto quests = diary.GetQuestInDay(0);
    quests[0]->QuestState = QuestState::done_not_claim;
    Pub(&diary, MessageId::on_main_quest_new_created, 62);
});

const ViewArguments prize("modal_leaderboard_preview_rewards", [] {
    return Args{LeaderboardPreviewRewardsData{3, PlayerService::Of<LeaderboardService>().GetRewards(3)}};
});

}  // namespace
