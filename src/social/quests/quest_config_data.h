#pragma once
#include "social/quests/quest_data.h"

// A chest on a bar of points.
struct ProgressionBonusReward {
    int32_t questRequire = 0;   // the points that open it; a claimed one is remembered by them
    std::vector<RewardDataConfig> rewards;

    std::vector<ResourceItem> GetResourceItemRewards() const;
    DESCRIBE(ProgressionBonusReward, questRequire, rewards)
};

namespace Quest {

// One chain for everybody, its numbers without a gap. A number is never given to another quest: it opens features, and players stand on it.
struct MainQuestDataConfig {
    std::vector<QuestDataConfig> quests;
    const QuestDataConfig* Find(int id) const { return id >= 1 && id <= GetLastQuestId() ? &quests[static_cast<size_t>(id) - 1] : nullptr; }
    int GetLastQuestId() const { return static_cast<int>(quests.size()); }
    DESCRIBE(MainQuestDataConfig, quests)
};

struct DailyQuestDataConfig {
    std::vector<QuestDataConfig> quests;
    std::vector<ProgressionBonusReward> dailyBonusRewards, weeklyBonusRewards;
    const QuestDataConfig* Find(int id) const;
    // A tenth more than the last chest asks for: the full length of the bar. 0 without chests.
    static float GetMaxRequire(const std::vector<ProgressionBonusReward>& chests) { return chests.empty() ? 0 : 1.1f * static_cast<float>(chests.back().questRequire); }
    DESCRIBE(DailyQuestDataConfig, quests, dailyBonusRewards, weeklyBonusRewards)
};

}  // namespace Quest
