#pragma once
#include "social/quests/quest_data.h"

// A chest on a bar of points.
struct ProgressionBonusReward {
    int32_t questRequire = 0;  // the points that open the chest; also identifies it in the player's record
    std::vector<RewardDataConfig> rewards;

    std::vector<ResourceItem> GetResourceItemRewards() const;
    DESCRIBE(ProgressionBonusReward, questRequire, rewards)
};

namespace Quest {

// The chain of main quests, numbered without a gap. A number is never given to another quest: features open by it, and saves name it. If
// the chain has to be rewritten all the same, oldQuests keeps the old one for players who have begun it. Without rows there, all players
// follow the same chain.
struct MainQuestDataConfig {
    std::vector<QuestDataConfig> quests, oldQuests;  // oldQuests: the chain before it was rewritten
    const std::vector<QuestDataConfig>& Chain(bool newUser) const { return newUser || oldQuests.empty() ? quests : oldQuests; }
    const QuestDataConfig* TryGetQuest(int id, bool newUser) const {
        return id >= 1 && id <= GetLastQuestId(newUser) ? &Chain(newUser)[static_cast<size_t>(id) - 1] : nullptr;
    }
    int GetLastQuestId(bool newUser) const { return static_cast<int>(Chain(newUser).size()); }
    DESCRIBE(MainQuestDataConfig, quests, oldQuests)
};

struct DailyQuestDataConfig {
    std::vector<QuestDataConfig> quests;
    std::vector<ProgressionBonusReward> dailyBonusRewards, weeklyBonusRewards;
    const QuestDataConfig* Find(int id) const;
    // The points at which the progress bar is full: a tenth more than the last chest needs. 0 without chests.
    static float GetFullBarPoints(const std::vector<ProgressionBonusReward>& chests) {
        return chests.empty() ? 0 : 1.1f * static_cast<float>(chests.back().questRequire);
    }
    DESCRIBE(DailyQuestDataConfig, quests, dailyBonusRewards, weeklyBonusRewards)
};

}  // namespace Quest
