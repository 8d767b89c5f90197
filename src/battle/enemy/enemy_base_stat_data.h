#pragma once
#include "battle/enemy/enemy_type.h"
#include "economy/stats.h"

// The stats, speed and reach of each kind of foe. Modes replace health and attack by their own.
namespace Enemy {

// A stat of a kind of foe, as a common foe and as a boss.
struct EnemyStat {
    StatType statType = StatType::none;
    Unit normalStat, bossStat;
    DESCRIBE(EnemyStat, statType, normalStat, bossStat)
};

// What each level above the first adds to a foe's stats.
struct EnemyStatsEnhanceData {
    EnemyType enemyType = EnemyType::e1;
    std::vector<EnemyStat> stats;
    std::vector<StatData> GetStatData(bool isBoss) const;
    DESCRIBE(EnemyStatsEnhanceData, enemyType, stats)
};

// What a kind of foe has at level 1.
struct EnemyStatsBaseData {
    EnemyType enemyType = EnemyType::e1;
    float attackDistance = 0;
    float moveSpeed = 0;  // units a second, times 50: 150 is 3 a second
    std::vector<EnemyStat> stats;
    std::vector<StatData> GetStatData(bool isBoss) const;
    DESCRIBE(EnemyStatsBaseData, enemyType, attackDistance, moveSpeed, stats)
};

class EnemyBaseStatData {
public:
    static const EnemyBaseStatData& Load();  // an empty one when the files are missing
    // The row of that kind, or the first there is.
    const EnemyStatsBaseData& GetEnemyBaseStats(EnemyType enemyType) const;
    const EnemyStatsEnhanceData& GetEnemyIncrementStats(EnemyType enemyType) const;
    void Convert();  // called after loading: fills the maps from the rows

    engine::Dictionary<EnemyType, EnemyStatsBaseData> enemyBaseStatsMap;
    engine::Dictionary<EnemyType, EnemyStatsEnhanceData> enemyIncrementStatsMap;

private:
    std::vector<EnemyStatsBaseData> needConvertData;            // the loaded rows, from which Convert() fills enemyBaseStatsMap
    std::vector<EnemyStatsEnhanceData> needConvertDataEnhance;  // the loaded rows, from which Convert() fills enemyIncrementStatsMap
    DESCRIBE(EnemyBaseStatData, needConvertData, needConvertDataEnhance)
};

// The skin and clip with which the announcement of a boss shows a foe.
struct EnemySpineName {
    EnemyType enemyType = EnemyType::e1;
    std::string skinName, idleAnimName;
    DESCRIBE(EnemySpineName, enemyType, skinName, idleAnimName)
};

struct EnemySpineNameData {
    static const EnemySpineNameData& Load();
    const EnemySpineName& GetEnemySpineName(EnemyType enemyType) const;  // the row of that kind, or the first there is
    std::vector<EnemySpineName> data;
    DESCRIBE(EnemySpineNameData, data)
};

}  // namespace Enemy
