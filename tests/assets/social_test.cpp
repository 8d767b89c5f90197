// Checks that the code can work with the tables of the diary, the letters, the ranking and the gift codes.
#include <set>

#include "campaign/campaign_helper.h"
#include "foundation/load_resource_service.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "social/diary/diary_service.h"
#include "social/giftcode/gift_code_client.h"
#include "social/leaderboard/leaderboard_service.h"
#include "social/mail/mail_service.h"
#include "social/rateus/rate_us_service.h"
#include "support/game_test.h"

TEST(SocialTables, TheDiaryCanBeFilled) {
    GameTest game;
    LocalizeService::Initialize().Forget();
    const auto& diary = Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Diary::DiaryDataConfig>();
    ASSERT_EQ(diary.diaryQuests.size(), static_cast<size_t>(DiaryConstant::EVENT_DAY_DURATION));
    std::set<int> ids;
    int quests = 0;
    for (size_t day = 0; day < diary.diaryQuests.size(); ++day) {
        EXPECT_EQ(diary.diaryQuests[day].dayIndex, static_cast<int>(day));
        for (const QuestDataConfig& quest : diary.diaryQuests[day].quests) {
            ++quests;
            EXPECT_TRUE(ids.insert(quest.id).second) << "quest " << quest.id << " stands on two days";
            EXPECT_TRUE(QuestHelper::IsPossible(quest.questData)) << "quest " << quest.id << " can never be finished";
            EXPECT_FALSE(quest.IsQuestAd()) << "no ad would come for quest " << quest.id;
            EXPECT_FALSE(quest.rewards.empty()) << "quest " << quest.id;
        }
        EXPECT_TRUE(LocalizeService::Has("diary_page_" + std::to_string(day + 1)));
    }
    EXPECT_EQ(quests, DiaryConstant::MAX_QUEST_COMPLETED) << "there the bar ends";
    EXPECT_LE(diary.bonusRewards.back().questRequire, quests);
}

TEST(SocialTables, LettersPayAndHaveTheirWords) {
    GameTest game;
    LocalizeService::Initialize().Forget();
    const auto& mail = Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Mail::MailConfigData>();
    const auto check = [](const auto& row) {
        EXPECT_TRUE(row.mailType == MailType::receive || row.mailType == MailType::ad)
            << "letter " << row.id << " shows a reward that nobody gets";
        EXPECT_FALSE(row.rewards.empty()) << "letter " << row.id;
        EXPECT_TRUE(LocalizeService::Has(row.mailTitleKey) && LocalizeService::Has(row.mailDescriptionKey)) << "letter " << row.id;
    };
    for (const auto& row : mail.mailLoopDataCsvs) check(row);
    for (const auto& row : mail.mailQuestDataCsvs) check(row);
    EXPECT_EQ(mail.mailLoopDataCsvs.size(), 3u) << "those added later never reach old players";
}

TEST(SocialTables, EveryDifficultyPaysAndEveryMomentIsSet) {
    GameTest game;
    LocalizeService::Initialize().Forget();
    const auto& ranking = Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Leaderboard::Model::LeaderboardRewardConfigData>();
    for (const int difficulty : {1, 2, 3, 4, 5, 6, 7, 8, 9, -1}) EXPECT_FALSE(ranking.GetRewards(difficulty).empty()) << difficulty;
    for (const int stage : {10101, 60101, 101010, 250101})
        EXPECT_TRUE(LoadSpriteService::LoadLeaderboardIconDifficulty(LeaderboardService::GetDifficultyLevel(stage))) << stage;
    const auto& rating = Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<RateUs::RateUsConfigData>();
    for (const auto type :
        {RateUsConditionType::summon_item_rarity, RateUsConditionType::pass_map_campaign, RateUsConditionType::play_continuously}) {
        std::string value;
        EXPECT_TRUE(rating.TryGetConditionValue(type, value)) << "a missing row asks at once: " << engine::EnumName(type);
    }
    for (const auto& code : engine::EnumMembers<GiftCodeClient::LogicCode>())
        if (code.value) EXPECT_TRUE(LocalizeService::Has("gift_code_error_" + std::to_string(code.value))) << code.name;
}
