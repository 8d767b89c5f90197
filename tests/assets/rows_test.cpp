// What is mostly mistyped in any table, whatever it is about: a row that is there twice, and a reward that nobody can give.
#include <fstream>
#include <map>

#include <fmt/ranges.h>

#include "economy/resource_service.h"
#include "engine/csv.h"
#include "support/game_test.h"

namespace fs = std::filesystem;

namespace {

// How many columns, from the first on, tell the rows of a table apart: mostly one. A table with 0 may have equal rows.
const std::map<std::string, size_t> kKeyColumns{{"Booster.BoosterVipConfigData/effects.csv", 2},
    {"Miner.Model.MinerConfigData/marketItemList.csv", 0}, {"MiniGame.MiniGameConfigData/tutorialRewards.csv", 3},
    {"Shop.ShopDataConfig/places.csv", 2}, {"Tutorial.TutorialDataConfig/tutorials.csv", 2},
    {"UnlockFeature.UnlockFeatureConfigData/features.csv", 2}};

std::vector<std::string> FindMistakes(const fs::path& tables) {
    std::vector<std::string> mistakes;
    for (const auto& entry : fs::recursive_directory_iterator(tables)) {
        if (entry.path().extension() != ".csv") continue;
        std::ifstream in(entry.path(), std::ios::binary);
        const auto lines = engine::ReadCsv(std::string(std::istreambuf_iterator<char>(in), {}));
        if (lines.empty()) continue;
        const std::string table = fs::relative(entry.path(), tables).string();
        const auto tell = [&](const engine::CsvLine& line, const std::string& what) {
            mistakes.push_back(fmt::format("{}:{}: {}", table, line.number, what));
        };
        const auto& head = lines.front().cells;
        const auto named = kKeyColumns.find(table);
        const size_t columns = named == kKeyColumns.end() ? 1 : named->second;
        std::map<std::vector<std::string>, int> seen;
        for (const engine::CsvLine& line : lines) {
            if (columns > 0 && !line.cells[0].empty()) {
                const std::vector<std::string> name(line.cells.begin(), line.cells.begin() + static_cast<ptrdiff_t>(columns));
                const auto [first, isNew] = seen.emplace(name, line.number);
                if (!isNew) tell(line, fmt::format("\"{}\" stands in line {} already", fmt::join(name, ","), first->second));
            }
            for (size_t i = 0; &line != &lines.front() && i + 2 < head.size(); ++i) {
                if (!head[i].ends_with("resourceType") || !head[i + 1].ends_with("resourceId") || line.cells[i].empty()) continue;
                if (!head[i + 2].ends_with("resourceValue") && !head[i + 2].ends_with("rewardQuantity")) continue;
                const std::string reward = fmt::format("{},{},{}", line.cells[i], line.cells[i + 1], line.cells[i + 2]);
                const auto kind = engine::EnumValue<ResourceType>(line.cells[i]);
                const int id = std::atoi(line.cells[i + 1].c_str()), amount = std::atoi(line.cells[i + 2].c_str());
                if (kind == ResourceType::customize_reward) continue;  // one of a group, which the player chooses
                if (!kind || !ResourceService::CanGive({*kind, id, amount})) tell(line, reward + ": nobody can give that");
                else if (amount <= 0 && amount != -1) tell(line, reward + ": that is nothing");  // -1 is for ever
            }
        }
    }
    return mistakes;
}

}  // namespace

TEST(Assets, NoRowIsThereTwiceAndEveryRewardCanBeGiven) {
    GameTest game;
    for (const std::string& mistake : FindMistakes(fs::path(SOURCE_DIR) / "assets/tables")) ADD_FAILURE() << mistake;

    const FreshFolder folder;
    folder.Write("Fair/prizes.csv",
        "# a "
        "remark\nid,reward.resourceType,reward.resourceId,reward.resourceValue\n1,money,1,5\n2,hero,99999,1\n,money,1,0\n1,money,1,-5\n");
    EXPECT_EQ(FindMistakes(folder.path),
        (std::vector<std::string>{"Fair/prizes.csv:4: hero,99999,1: nobody can give that", "Fair/prizes.csv:5: money,1,0: that is nothing",
            "Fair/prizes.csv:6: \"1\" stands in line 3 already", "Fair/prizes.csv:6: money,1,-5: that is nothing"}));
}
