// The tables of the tower.
#include <fmt/format.h>

#include "balance.h"

namespace {

using Row = NumbersFile::Row;
constexpr const char* kTableFolder = "MiniGame.MiniGameConfigData";
constexpr const char* kRewardColumns = "rewards.resourceType,rewards.resourceId,rewards.resourceValue";

// A row of a table that holds rewards: its own cells and the first reward, then a line for each further reward.
std::string WithRewards(const std::string& cells, const Row& words, size_t from) {
    std::string lines = cells, blank(static_cast<size_t>(std::ranges::count(cells, ',')), ',');
    for (size_t i = from; i < words.size(); ++i) lines += (i > from ? blank : "") + "," + Reward(words[i]).Cells() + "\n";
    return lines;
}

const TableWriter tower("tower", [](const NumbersFile& numbers) {
    const auto each = [&numbers](const char* word, const char* list, const std::string& header,
                          const std::function<std::string(const Row&)>& write) {
        Table table(kTableFolder, list);
        table << header << "\n";
        for (const Row& row : numbers.Rows())
            if (row[0] == word) table << write(row);
    };
    Table(kTableFolder, "values") << fmt::format("name,value\nmaxKey,{}\nkeyRegenTime,{}\nmaxNumberWatchAdsTorch,{}\ntorchAdRewards,{}\n",
        numbers.Number("torches"), numbers.Number("torch back"), numbers.Number("ads"), numbers.Number("ad torches"));
    each("room", "rooms", "roomType,maxReward,chestSize,chestStartGrade",
        [](const Row& row) { return fmt::format("{},{},{},{}\n", row.at(1), row.at(2), row.at(3), row.at(4)); });
    each("rooms", "roomRates", "level,maxLevel,floors.roomType,floors.rate", [](const Row& row) {
        return fmt::format("{},{},normal,{}\n,,strange,{}\n,,special,{}\n,,mysterious,{}\n", row.at(1), row.at(2), row.at(3), row.at(4),
            row.at(5), row.at(6));
    });
    int id = 0;
    each("find", "finds", fmt::format("id,rate,{}", kRewardColumns),
        [&id](const Row& row) { return WithRewards(fmt::format("{},{}", ++id, row.at(1)), row, 2); });
    each("chest", "chestRewards", fmt::format("chestGrade,{}", kRewardColumns),
        [](const Row& row) { return WithRewards(row.at(1), row, 2); });
    each(
        "prize", "progressRewards", fmt::format("floor,{}", kRewardColumns), [](const Row& row) { return WithRewards(row.at(1), row, 2); });
    each("every", "progressLoop", fmt::format("offset,{}", kRewardColumns), [](const Row& row) { return WithRewards(row.at(1), row, 2); });
    each("script", "tutorialFloors", "floor,roomType,chestResult,startGrade",
        [](const Row& row) { return fmt::format("{},{},{},{}\n", row.at(1), row.at(2), row.at(3), row.at(4)); });
    each("step", "tutorialRewards", fmt::format("floor,step,isChest,{}", kRewardColumns), [](const Row& row) {
        const bool isChest = row.at(3) == "chest";
        const std::string cells = fmt::format("{},{},{}", row.at(1), row.at(2), isChest);
        return isChest ? cells + ",,,\n" : WithRewards(cells, row, 3);
    });
});

}  // namespace
