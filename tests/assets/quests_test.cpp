// Checks that the code can work with every row of the quests' tables.
#include <fmt/ranges.h>

#include "campaign/campaign_helper.h"
#include "economy/money_service.h"
#include "foundation/load_resource_service.h"
#include "shop/summon/gacha_service.h"
#include "social/quests/quest_service.h"
#include "support/game_test.h"
#include "uikit/unlock_feature_service.h"

namespace {

// isEarly: whether the quest comes so early in the game that it may pay gold.
void CheckRow(const QuestDataConfig& row, bool isEarly, std::vector<std::string>& problems) {
    const QuestData& data = row.questData;
    const auto problem = [&](const char* what) { problems.push_back(fmt::format("quest {}: {}", row.id, what)); };
    if (!QuestHelper::IsPossible(data)) problem("this kind with this target can never be finished");
    if (data.questType == QuestType::try_any_mode && data.questTarget != QuestTarget::dungeon_ring &&
        data.questTarget != QuestTarget::campaign)
        problem("only the rings are for trying: the others can be won");
    const bool isAnyStage = data.questType == QuestType::try_any_mode && data.targetId == CampaignHelper::GetFirstDefaultCampaignLevel();
    if ((data.questType == QuestType::clear_mode || data.questTarget == QuestTarget::campaign) && (data.requireNumber != 1) != isAnyStage)
        problem("a stage or a level is reached once, and one of many stages is none");
    if (data.requireNumber < 1) problem("it asks for nothing");
    if (row.rewards.empty()) problem("it pays nothing");
    // Only early quests may pay gold: later a fixed amount is soon worth nothing.
    for (const RewardDataConfig& reward : row.rewards)
        if (reward.resourceType == ResourceType::money && reward.resourceId == static_cast<int>(MoneyType::gold) && !isEarly)
            problem("gold soon grows past what a row can say");
}

}  // namespace

TEST(QuestTables, CanAllBeFinished) {
    GameTest game;
    const auto& chain = Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Quest::MainQuestDataConfig>();
    const auto& sheet = Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Quest::DailyQuestDataConfig>();
    std::vector<std::string> problems;
    for (const auto* quests : {&chain.quests, &chain.oldQuests}) {
        bool isEarly = true;
        for (size_t i = 0; i < quests->size(); ++i) {
            const QuestDataConfig& row = (*quests)[i];
            isEarly &= row.questData.questType != QuestType::clear_mode || row.questData.targetId < 20101;
            if (row.id != static_cast<int>(i) + 1) problems.push_back(fmt::format("quest {} stands at place {}", row.id, i + 1));
            CheckRow(row, isEarly, problems);
            if (row.featureType != FeatureType::none && !QuestOpensPage(row))
                problems.push_back(fmt::format("quest {}: nothing leads there", row.id));
        }
    }
    for (const QuestDataConfig& row : sheet.quests) {
        CheckRow(row, false, problems);
        const QuestType type = row.questData.questType;
        if (type == QuestType::summon || type == QuestType::clear_mode || type == QuestType::enhance)
            problems.push_back(fmt::format("daily quest {}: old players meet it the moment the day begins", row.id));
    }
    for (const auto* chests : {&sheet.dailyBonusRewards, &sheet.weeklyBonusRewards})
        for (size_t i = 1; i < chests->size(); ++i)
            if ((*chests)[i].questRequire <= (*chests)[i - 1].questRequire) problems.push_back("two chests at one mark, or out of order");
    EXPECT_TRUE(problems.empty()) << fmt::format("{}", fmt::join(problems, "\n"));
}

TEST(QuestTables, HaveTheirWords) {
    for (const std::string language : {"en-US", "de"}) {
        GameTest game({.language = language});
        game.Start();
        QuestService& quests = PlayerService::Of<QuestService>();
        for (const QuestDataConfig& row : Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Quest::MainQuestDataConfig>().quests) {
            if (row.id > 200) break;  // later quests repeat the same round
            quests.CheatMainQuest(row.id);
            const std::string asked = quests.GetCurrentMainQuest().BaseQuest->GetDescription(true);
            EXPECT_FALSE(asked.empty() || asked[0] == '#') << "quest " << row.id << " says \"" << asked << "\" in " << language;
        }
    }
}

// A player who always spends all his gems on one kind of summons can still do each quest that asks him to summon or to spend: the quest before has
// paid enough for it.
TEST(QuestTables, CostNothingThatWasNotPaid) {
    for (const GachaType favourite : {GachaType::gear, GachaType::skill, GachaType::pet}) {
        GameTest game;
        QuestService& quests = PlayerService::Of<QuestService>();
        MoneyService& purse = PlayerService::Of<MoneyService>();
        const auto& chain = Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Quest::MainQuestDataConfig>().quests;
        for (size_t i = 1; i < chain.size(); ++i) {
            const QuestType type = chain[i].questData.questType;
            if (type != QuestType::summon && type != QuestType::summon_event && type != QuestType::use_currency) continue;
            quests.CheatMainQuest(chain[i].id);
            EXPECT_FALSE(quests.IsCurrentMainQuestClaimable()) << "quest " << chain[i].id << " was met long ago";
            purse.SetMoney(MoneyType::gem, {});
            for (const ResourceItem& reward : chain[i - 1].GetResourceItemRewards())
                if (reward.ResourceType == ResourceType::money)
                    purse.AddMoney(static_cast<MoneyType>(reward.ResourceId), reward.ResourceBigNumber);
            std::vector<GachaResourceData> finds;
            while (PlayerService::Of<GachaService>().GachaNormal(favourite, finds).IsSuccess()) {}
            EXPECT_TRUE(quests.IsCurrentMainQuestClaimable())
                << "quest " << chain[i].id << " can't be done by who summons " << engine::EnumName(favourite);
        }
    }
}

TEST(QuestTables, ComeAfterWhatOpensTheirFeature) {
    GameTest game;
    int reached = CampaignHelper::GetFirstDefaultCampaignLevel();
    for (const QuestDataConfig& row : Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Quest::MainQuestDataConfig>().quests) {
        if (row.questData.questType == QuestType::clear_mode && row.questData.questTarget == QuestTarget::campaign)
            reached = std::max(reached, CampaignHelper::GetNextCampaignLevel(row.questData.targetId));
        const auto* feature = Singleton::Of<UnlockFeatureService>().Find(row.featureType);
        if (!feature) continue;
        for (const auto& condition : feature->conditions)
            if (condition.unlockCondition == UnlockConditionType::campaign)
                EXPECT_LE(condition.conditionValue, reached) << "quest " << row.id << " comes before " << engine::EnumName(row.featureType);
    }
}
