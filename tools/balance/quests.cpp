// The tables of the main quests, the daily quests and their chests.
#include "balance.h"
#include "economy/money_type.h"
#include "economy/resource_item.h"
#include "economy/stat_type.h"

namespace {

using Row = NumbersFile::Row;

constexpr const char* kHeader =
    "id,questData.questType,questData.questTarget,questData.targetId,questData.requireNumber,questAd,"
    "rewards.resourceType,rewards.resourceId,rewards.rewardQuantity,directionType,featureType\n";

// The target id of a quest, which the file of numbers gives as a number or as the name of a stat or a currency.
int TargetId(const std::string& word) {
    if (const auto line = engine::EnumValue<EnhanceStatType>(word)) return static_cast<int>(*line);
    if (const auto money = engine::EnumValue<MoneyType>(word)) return static_cast<int>(*money);
    return ParseInteger(word);
}

struct Quest {
    std::string kind, target;        // names of a QuestType and a QuestTarget: what to do, and with what kind of thing
    int which = 0;                   // the stage, level, stat or currency that the quest is about
    std::string howMany, reward;     // howMany: the number that the task asks for; reward: one, or several with commas between them
    std::string direction, feature;  // direction: where a tap on the quest leads; feature: has to be open for the quest
    int ad = 0;                      // 1: the reward is claimed after an ad
};

// Writes a quest into the table. Its reward "150" means gems, "skill/105*1,10" a skill and then gems. Each reward after the first takes a
// line of its own.
void Write(Table& table, int id, const Quest& q) {
    table << id << ',' << q.kind << ',' << q.target << ',' << q.which << ',' << q.howMany << ',' << q.ad;
    std::istringstream rewards(q.reward);
    std::string reward, after = ',' + q.direction + ',' + q.feature + '\n';
    for (const char* before = ","; std::getline(rewards, reward, ','); before = ",,,,,,")
        table << before << Reward(std::isdigit(static_cast<unsigned char>(reward[0])) ? "money/gem*" + reward : reward).Cells()
              << std::exchange(after, ",,\n");
}

void WriteMainQuests(const NumbersFile& numbers) {
    Table table("Quest.MainQuestDataConfig", "quests");
    table << kHeader;
    int id = 0;
    const auto write = [&](const Row& row) {
        Write(table, ++id, {row.at(1), row.at(2), TargetId(row.at(3)), row.at(4), row.at(5), row.at(6), row.at(7)});
    };
    std::vector<Row> rounds;
    int until = 0;
    const auto goRound = [&] {
        size_t next = 0;
        while (id < until) write(rounds[next++ % rounds.size()]);
    };
    for (const Row& row : numbers.Rows()) {
        if (row[0] == "quest") write(row);
        if (row[0] == "round") rounds.push_back(row);
        if (row[0] == "rounds") goRound(), rounds.clear(), until = ParseInteger(row.at(2));
    }
    goRound();
}

void WriteDailyQuests(const NumbersFile& numbers) {
    Table quests("Quest.DailyQuestDataConfig", "quests");
    quests << kHeader;
    int id = 0;
    for (const Row& row : numbers.Rows()) {
        if (row[0] != "daily" && row[0] != "daily_ad") continue;
        Write(quests, ++id, {row[1], row[2], TargetId(row[3]), row[4], "money/exp_shard*" + row[5], row[6], row[7], row[0] == "daily_ad"});
        quests << ",,,,,,battle_pass_exp,0," << numbers.Number("season pass experience") << ",,\n,,,,,,flame_born_pass_exp,0,"
               << numbers.Number("flame pass experience") << ",,\n";
    }
    for (const auto& [word, list] : {std::pair("day_chest", "dailyBonusRewards"), std::pair("week_chest", "weeklyBonusRewards")}) {
        Table chests("Quest.DailyQuestDataConfig", list);
        chests << "questRequire,rewards.resourceType,rewards.resourceId,rewards.rewardQuantity\n";
        for (const Row& row : numbers.Rows())
            for (size_t i = 2; row[0] == word && i + 2 < row.size(); i += 3)
                chests << (i == 2 ? row[1] : "") << ',' << row[i] << ',' << TargetId(row[i + 1]) << ',' << row[i + 2] << '\n';
    }
}

const TableWriter quests("quests", [](const NumbersFile& numbers) {
    WriteMainQuests(numbers);
    WriteDailyQuests(numbers);
});

}  // namespace
