// The chain of main quests, today's call sheet and its chests.
#include <map>

#include "balance.h"
#include "campaign/campaign_helper.h"
#include "economy/money_type.h"
#include "economy/resource_item.h"
#include "economy/stat_type.h"

namespace {

using Row = Numbers::Row;

constexpr const char* kHeader =
    "id,questData.questType,questData.questTarget,questData.targetId,questData.requireNumber,questAd,"
    "rewards.resourceType,rewards.resourceId,rewards.rewardQuantity,directionType,featureType\n";

// What a quest is about: a number, or the name of a stat's line or a money.
int Which(const std::string& word) {
    if (const auto line = engine::EnumValue<EnhanceStatType>(word)) return static_cast<int>(*line);
    if (const auto money = engine::EnumValue<MoneyType>(word)) return static_cast<int>(*money);
    return std::stoi(word);
}

struct Quest {
    std::string kind, target;
    int which = 0;
    std::string howMany, reward;
    std::string direction, feature;
    int ad = 0;
};

void Write(Table& table, int id, const Quest& q) {
    table << id << ',' << q.kind << ',' << q.target << ',' << q.which << ',' << q.howMany << ',' << q.ad << ',' << q.reward << ','
          << q.direction << ',' << q.feature << '\n';
}

std::string Money(MoneyType money, const std::string& amount) { return "money," + std::to_string(static_cast<int>(money)) + "," + amount; }

// The stage that the plan reaches on a day, between its marks.
int StageOfDay(const std::map<int, int>& marks, int day) {
    const auto after = marks.upper_bound(day);
    if (after == marks.begin()) return after->second;
    const auto before = std::prev(after);
    if (after == marks.end()) return before->second;
    int stage = before->second;
    for (int steps = CampaignHelper::GetLevelGap(before->second, after->second) * (day - before->first) / (after->first - before->first);
         steps > 0; --steps)
        stage = CampaignHelper::GetNextCampaignLevel(stage);
    return stage;
}

void WriteChain(const Numbers& numbers) {
    Table table("Quest.MainQuestDataConfig", "quests");
    table << kHeader;
    int id = 0, days = 0;
    std::vector<Row> rounds;
    std::map<int, int> marks;
    for (const Row& row : numbers.Rows()) {
        if (row[0] == "quest") Write(table, ++id, {row[1], row[2], Which(row[3]), row[4], Money(MoneyType::gem, row[5]), row[6], row[7]});
        if (row[0] == "rounds") days = std::stoi(row[2]);
        if (row[0] == "round") rounds.push_back(row);
        if (row[0] == "day") marks[std::stoi(row[1])] = std::stoi(row[2]);
    }
    constexpr int kADay = 7;
    for (int n = 0; n < (days - 2) * kADay; ++n) {
        Row row = rounds[static_cast<size_t>(n) % rounds.size()];
        const int day = 2 + n / kADay;
        const bool grows = row[4] == "per";
        if (grows) row.erase(row.begin() + 4, row.begin() + 6);
        const bool isStage = row[1] == "stage", isLevel = row[1] == "level";
        const int howMany = isLevel ? 1 : std::stoi(row[3]) * (grows ? day + 1 : 1);
        const int which = isStage             ? StageOfDay(marks, day - 2)
                          : isLevel           ? 1 + static_cast<int>(std::stod(row[3]) * (day - 2))
                          : row[2] == "money" ? static_cast<int>(MoneyType::gem)
                                              : 0;
        Write(table, ++id,
            {isStage || isLevel ? "clear_mode" : row[1], row[2], which, std::to_string(howMany), Money(MoneyType::gem, row[4]), row[5],
                row[6]});
    }
}

void WriteSheet(const Numbers& numbers) {
    Table quests("Quest.DailyQuestDataConfig", "quests");
    quests << kHeader;
    int id = 0;
    for (const Row& row : numbers.Rows()) {
        if (row[0] != "daily" && row[0] != "daily_ad") continue;
        Write(quests, ++id,
            {row[1], row[2], Which(row[3]), row[4], Money(MoneyType::exp_shard, row[5]), row[6], row[7], row[0] == "daily_ad"});
        quests << ",,,,,,battle_pass_exp,0," << numbers.Number("season pass experience") << ",,\n,,,,,,flame_born_pass_exp,0,"
               << numbers.Number("flame pass experience") << ",,\n";
    }
    for (const auto& [word, list] : {std::pair("day_chest", "dailyBonusRewards"), std::pair("week_chest", "weeklyBonusRewards")}) {
        Table chests("Quest.DailyQuestDataConfig", list);
        chests << "questRequire,rewards.resourceType,rewards.resourceId,rewards.rewardQuantity\n";
        for (const Row& row : numbers.Rows())
            for (size_t i = 2; row[0] == word && i + 2 < row.size(); i += 3)
                chests << (i == 2 ? row[1] : "") << ',' << row[i] << ',' << Which(row[i + 1]) << ',' << row[i + 2] << '\n';
    }
}

const WritesTables quests("quests", [](const Numbers& numbers) {
    WriteChain(numbers);
    WriteSheet(numbers);
});

}  // namespace
