#include "dungeons/dungeon_config_data.h"

#include <cmath>

namespace Gameplay::Dungeon {

namespace {

// The row of that level. Past the table it is the last one, and `past` says by how many levels.
template <class Row>
const Row* Find(const std::map<int, Row>& rows, int level, int& past) {
    past = 0;
    if (const auto at = rows.find(level); at != rows.end()) return &at->second;
    if (rows.empty()) return nullptr;
    past = level - rows.rbegin()->first;
    return &rows.rbegin()->second;
}

}  // namespace

void DungeonConfigData::Convert() {
    for (const DungeonRewardLevelCsv& row : rewards) _rewards[row.level] = row;
    for (const DungeonSpawnLevelCsv& row : spawns) {
        auto& wave = _waves[row.level];
        wave.clear();
        for (const DungeonEnemyConfigCsv& group : row.enemySpawns)
            wave.push_back({group.enemyType, group.enemyNumber, BigNumber(group.attackStat), BigNumber(group.healthStat)});
    }
}

std::vector<ResourceItem> DungeonConfigData::GetReward(int level) const {
    int past;
    const DungeonRewardLevelCsv* row = Find(_rewards, level, past);
    if (!row) return {};
    std::vector<ResourceItem> reward{row->upReward.ToResourceItem()};
    BigNumber& amount = reward.front().ResourceBigNumber;
    if (past != 0)
        amount = isNumberUpAdded ? amount + BigNumber(UnitType::normal, numberUp * static_cast<float>(past))
                                 : amount * std::pow(static_cast<double>(numberUp), past);
    for (const ResourceItemCsv& extra : row->notUpRewards) reward.push_back(extra.ToResourceItem());
    return reward;
}

std::vector<DungeonSpawnMessage> DungeonConfigData::GetSpawnMessage(int level) const {
    int past;
    const auto* row = Find(_waves, level, past);
    if (!row) return {};
    auto wave = *row;
    if (past != 0)
        for (DungeonSpawnMessage& group : wave) {
            group.attackStat = group.attackStat * std::pow(static_cast<double>(numberUpAttack), past);
            group.healthStat = group.healthStat * std::pow(static_cast<double>(numberUpHealth), past);
        }
    return wave;
}

void DungeonConfigData::GetSpawnStat(int level, BigNumber& healthStat, BigNumber& attackStat) const {
    const auto wave = GetSpawnMessage(level);
    healthStat = wave.empty() ? BigNumber() : wave.front().healthStat;
    attackStat = wave.empty() ? BigNumber() : wave.front().attackStat;
}

}  // namespace Gameplay::Dungeon
