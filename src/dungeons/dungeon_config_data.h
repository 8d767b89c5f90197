#pragma once
#include <map>

#include "battle/enemy/enemy_type.h"
#include "economy/resource_item.h"

// The foes and the rewards of each level of a dungeon. Levels past a table's last row are computed from it with the factors in the table.
namespace Gameplay::Dungeon {

struct DungeonRewardLevelCsv {
    int32_t level = 0;
    ResourceItemCsv upReward;                   // the part of the reward that grows with the level
    std::vector<ResourceItemCsv> notUpRewards;  // the rest of the reward; past the table's last row it stays as in that row
    DESCRIBE(DungeonRewardLevelCsv, level, upReward, notUpRewards)
};

// A group of foes of one kind.
struct DungeonEnemyConfigCsv {
    EnemyType enemyType = EnemyType::e1;
    int32_t enemyNumber = 1;
    std::vector<Unit> attackStat, healthStat;
    DESCRIBE(DungeonEnemyConfigCsv, enemyType, enemyNumber, (attackStat, Columns("attack_{0}")), (healthStat, Columns("health_{0}")))
};

// The foes of one level of a dungeon.
struct DungeonSpawnLevelCsv {
    int32_t level = 0;
    std::vector<DungeonEnemyConfigCsv> enemySpawns;  // a wave: all waves of a level are alike
    DESCRIBE(DungeonSpawnLevelCsv, level, enemySpawns)
};

// The foes of one kind in a wave: how many there are, and the stats of each.
struct DungeonSpawnMessage {
    EnemyType enemyType = EnemyType::e1;
    int enemyNumber = 0;
    BigNumber attackStat, healthStat;
};

struct DungeonConfigData {
    float dungeonTime = 0;                         // seconds for the whole fight
    float numberUp = 1;                            // changes upReward for each level past the table, as isNumberUpAdded says
    bool isNumberUpAdded = false;                  // true: numberUp is added to upReward; false: upReward is multiplied by it
    float numberUpAttack = 1, numberUpHealth = 1;  // factors of the foes' stats for each level past the table
    std::vector<DungeonRewardLevelCsv> rewards;
    std::vector<DungeonSpawnLevelCsv> spawns;

    void Convert();  // called after loading: fills the maps from the rows
    std::vector<ResourceItem> GetReward(int level) const;
    std::vector<DungeonSpawnMessage> GetSpawnMessage(int level) const;                 // the groups of foes in a wave of this level
    void GetSpawnStat(int level, BigNumber& healthStat, BigNumber& attackStat) const;  // of the wave's first foe
    DESCRIBE(DungeonConfigData, dungeonTime, numberUp, isNumberUpAdded, numberUpAttack, numberUpHealth, rewards, spawns)

private:
    std::map<int, std::vector<DungeonSpawnMessage>> _waves;  // the groups of foes in a wave, by the dungeon's level
    std::map<int, DungeonRewardLevelCsv> _rewards;
};

// Each dungeon has a table of its own, which is found by its type.
struct DungeonGoldConfigData : DungeonConfigData {};
struct DungeonGemConfigData : DungeonConfigData {};
struct DungeonRelicConfigData : DungeonConfigData {};
struct DungeonTraitConfigData : DungeonConfigData {};

}  // namespace Gameplay::Dungeon
