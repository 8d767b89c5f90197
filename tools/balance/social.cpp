// Writes the tables of the diary, of the mail and of the ranking's rewards.
#include <algorithm>
#include <cmath>

#include <fmt/format.h>

#include "balance.h"
#include "economy/money_type.h"
#include "economy/resource_item.h"

namespace {

using Row = NumbersFile::Row;

constexpr int kDiaryDays = 30;  // the days for which the diary has quests

// The rewards of a row from its n-th word on: the first beside the row's own cells, the others below it.
void WriteRewards(Table& table, const std::string& cells, const Row& row, size_t first) {
    const std::string blank(static_cast<size_t>(std::ranges::count(cells, ',')), ',');
    for (size_t i = first; i < row.size(); ++i) table << (i == first ? cells : blank) << Reward(row[i]).Cells() << '\n';
}

// Writes the tables of the diary: the quests of each day, and the rewards for a number of finished quests.
void WriteDiary(const NumbersFile& numbers) {
    std::vector<Row> kinds;
    for (const Row& row : numbers.Rows())
        if (row[0] == "diary") kinds.push_back(row);
    const Row pays = numbers.Words("diary_pays");
    Table quests("Diary.DiaryDataConfig", "diaryQuests");
    quests
        << "dayIndex,quests.id,quests.questData.questType,quests.questData.questTarget,quests.questData.targetId,quests.questData."
           "requireNumber,quests.questAd,"
           "quests.rewards.resourceType,quests.rewards.resourceId,quests.rewards.rewardQuantity,quests.directionType,quests.featureType\n";
    size_t next = 0;
    for (int day = 0; day < kDiaryDays; ++day)
        for (int n = 0; n < (day % 3 == 2 ? 3 : 2); ++n, ++next) {
            const Row& kind = kinds[next % kinds.size()];
            const int which = kind[2] == "money" ? static_cast<int>(MoneyType::gem) : 0;
            quests << fmt::format("{},{},{},{},{},{:.0f},0,{},{},{}\n", n ? "" : std::to_string(day), (day + 1) * 10 + n + 1, kind[1],
                kind[2], which, std::ceil(ParseNumber(kind[3]) * (day + 1)), Reward(pays[next % pays.size()]).Cells(), kind[4], kind[5]);
        }
    Table marks("Diary.DiaryDataConfig", "bonusRewards");
    marks << "questRequire,rewards.resourceType,rewards.resourceId,rewards.rewardQuantity\n";
    for (const Row& row : numbers.Rows())
        if (row[0] == "mark") WriteRewards(marks, row[1] + ",", row, 2);
}

void WriteMails(const NumbersFile& numbers) {
    Table loops("Mail.MailConfigData", "mailLoopDataCsvs"), letters("Mail.MailConfigData", "mailQuestDataCsvs");
    const std::string columns =
        "timeExpire,mailTitleKey,mailDescriptionKey,mailContentKey,mailIconName,rewards.resourceType,rewards.resourceId,rewards."
        "resourceValue\n";
    loops << "id,mailType,mailResetType," << columns;
    letters << "id,mailType,questId," << columns;
    for (const Row& row : numbers.Rows()) {
        if (row[0] == "loop")
            WriteRewards(loops,
                fmt::format("{},{},{},0,mail_loop_{}_title,mail_loop_{}_text,,{},", row[1], row[2], row[3], row[1], row[1], row[4]), row,
                5);
        if (row[0] == "letter" && row[1] != "days")
            WriteRewards(letters,
                fmt::format("{},receive,{},{},mail_hero_{}_title,mail_hero_{}_text,,stamp_{},", row[1], row[2],
                    numbers.Number("letter days") * 86400, row[3], row[3], row[3]),
                row, 4);
    }
}

const TableWriter social("social", [](const NumbersFile& numbers) {
    WriteDiary(numbers);
    WriteMails(numbers);
    Table("Leaderboard.Model.LeaderboardRewardConfigData", "values")
        << "name,value\nmaxOfflineTime," << static_cast<int64_t>(numbers.Number("ranking days")) * 86400 << "\n";
    Table difficulties("Leaderboard.Model.LeaderboardRewardConfigData", "difficultyRewards");
    difficulties << "difficulty,rewards.resourceType,rewards.resourceId,rewards.resourceValue\n";
    for (const Row& row : numbers.Rows())
        if (row[0] == "difficulty") WriteRewards(difficulties, row[1] + ",", row, 2);
});

}  // namespace
