// What the code can do with the quests' tables.
#include "foundation/load_resource_service.h"
#include "social/quests/quest_service.h"
#include "support/game_test.h"

namespace {

void CheckRow(const QuestDataConfig& row, std::vector<std::string>& problems) {
    const QuestData& data = row.questData;
    const auto problem = [&](const char* what) { problems.push_back(fmt::format("quest {}: {}", row.id, what)); };
    if (!QuestHelper::IsPossible(data)) problem("this kind with this target can never be finished");
    if (data.questType == QuestType::try_any_mode && data.questTarget != QuestTarget::dungeon_ring &&
        data.questTarget != QuestTarget::campaign)
        problem("only the rings are for trying: the others can be won");
    if ((data.questType == QuestType::clear_mode || data.questTarget == QuestTarget::campaign) && data.requireNumber != 1)
        problem("a stage or a level is reached once");
    if (data.requireNumber < 1) problem("it asks for nothing");
    if (row.rewards.empty()) problem("it pays nothing");
    for (const RewardDataConfig& reward : row.rewards)
        if (reward.resourceType == ResourceType::money && reward.resourceId == static_cast<int>(MoneyType::gold))
            problem("gold soon grows past what a row can say");
}

}  // namespace

TEST(QuestTables, CanAllBeFinished) {
    GameTest game;
    const auto& chain = Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Quest::MainQuestDataConfig>();
    const auto& sheet = Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Quest::DailyQuestDataConfig>();
    std::vector<std::string> problems;
    for (const auto* quests : {&chain.quests, &chain.oldQuests})
        for (size_t i = 0; i < quests->size(); ++i) {
            const QuestDataConfig& row = (*quests)[i];
            if (row.id != static_cast<int>(i) + 1) problems.push_back(fmt::format("quest {} stands at place {}", row.id, i + 1));
            CheckRow(row, problems);
            if (row.featureType != FeatureType::none && !QuestLeadsSomewhere(row))
                problems.push_back(fmt::format("quest {}: nothing leads there", row.id));
        }
    for (const QuestDataConfig& row : sheet.quests) {
        CheckRow(row, problems);
        const QuestType type = row.questData.questType;
        if (type == QuestType::summon || type == QuestType::clear_mode || type == QuestType::enhance)
            problems.push_back(fmt::format("daily quest {}: old players meet it the moment the day begins", row.id));
    }
    for (const auto* chests : {&sheet.dailyBonusRewards, &sheet.weeklyBonusRewards})
        for (size_t i = 1; i < chests->size(); ++i)
            if ((*chests)[i].questRequire <= (*chests)[i - 1].questRequire) problems.push_back("two chests at one mark, or out of order");
    EXPECT_TRUE(problems.empty()) << fmt::format("{}", fmt::join(problems, "\n"));
}
