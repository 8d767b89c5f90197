#pragma once
#include <map>
#include <string>
#include <vector>

#include "battle/enemy/enemy_type.h"
#include "economy/big_number.h"

// The foes of a wave, or a boss: their possible kinds, their number and the stats of each.
struct CampaignSpawnMessage {
    std::vector<EnemyType> enemies;  // the kinds from which each foe is drawn
    int enemyNumber = 0;             // how many foes the wave has; 1 for a boss
    BigNumber attackStat, healthStat;

    void SetEnemies(std::vector<EnemyType> kinds) { enemies = std::move(kinds); }
    EnemyType GetEnemy() const;  // one of `enemies` at random
};

namespace Gameplay::Campaign {

// The scenery, the foes and the boss of a range of stages.
struct CampaignSpawnConfigCsv {
    int32_t startMap = 0, endMap = 0;  // ids of the first and the last stage, not of maps
    std::string background;
    EnemyType bossType = EnemyType::e1;
    std::vector<EnemyType> enemies;
    DESCRIBE(CampaignSpawnConfigCsv, startMap, endMap, background, bossType, enemies)
};

// How the foes' strength and the gold grow on stages past the last one that has rows of its own.
struct CampaignConstantConfigData {
    float timeDelayShowLoseTip = 0;  // seconds at least between two cards with advice after a defeat
    int32_t lastMapId = 0;           // the last stage with rows of its own; not a map
    int32_t enemyNumber = 0;
    // Factors by which the gold and the stats grow with each stage after lastMapId.
    float numberGoldUp = 1, numberUpAttack = 1, numberUpHealth = 1, numberUpBossAttack = 1, numberUpBossHealth = 1;
    Unit goldPerEnemy;  // on the stage lastMapId
    // The stats of a foe and of the boss on the stage lastMapId.
    std::vector<Unit> lastAttackStat, lastHealthStat, lastBossAttackStat, lastBossHealthStat;

    // The stats on a stage past the tables, computed from those on lastMapId.
    CampaignSpawnMessage GetEnemySpawnMessage(int stage) const;
    CampaignSpawnMessage GetBossSpawnStat(int stage) const;
    BigNumber GetEnemyGoldDrop(int currentStage) const;
    DESCRIBE(CampaignConstantConfigData, timeDelayShowLoseTip, lastMapId, enemyNumber, numberGoldUp, numberUpAttack, numberUpHealth,
        numberUpBossAttack, numberUpBossHealth, (goldPerEnemy, Columns("gold_per_enemy_{0}")), (lastAttackStat, Columns("attack_{0}")),
        (lastHealthStat, Columns("health_{0}")), (lastBossAttackStat, Columns("boss_attack_{0}")),
        (lastBossHealthStat, Columns("boss_health_{0}")))
};

struct CampaignConfigData {
    std::vector<CampaignSpawnConfigCsv> spawns;
    std::vector<CampaignConstantConfigData> constants;      // only the last row is used
    std::map<int, CampaignSpawnConfigCsv> spawnConfigData;  // by the id of the first stage to which the row applies
    CampaignConstantConfigData constantData;

    void Convert();  // called after loading: fills the maps from the rows
    int LastStage() const { return constantData.lastMapId; }
    // How many foes each wave has on stages past the last one with rows of its own.
    int TotalEnemyNumber() const { return constantData.enemyNumber; }
    float TimeDelayShowLoseTip() const { return constantData.timeDelayShowLoseTip; }
    const CampaignSpawnConfigCsv& GetSpawnConfigData(int stageId) const;  // stages past the table play like its last row
    std::string GetBackground(int stageId) const;                         // "bg1"
    std::string GetScenery(int stageId) const;        // the background, followed by the difficulty unless it is normal: "bg1 hard"
    std::string GetLocalizePlace(int stageId) const;  // "Whispering Wood"
    // The stats of the foes and of the boss, and the gold of a foe, on a stage past LastStage().
    CampaignSpawnMessage GetEnemySpawnData(int stageId) const { return constantData.GetEnemySpawnMessage(stageId); }
    CampaignSpawnMessage GetBossSpawnData(int stageId) const { return constantData.GetBossSpawnStat(stageId); }
    BigNumber GetGoldDrop(int stageId) const { return constantData.GetEnemyGoldDrop(stageId); }
    DESCRIBE(CampaignConfigData, spawns, constants)
};

// The foes' strength, stage by stage.
struct CampaignSpawnLevelData {
    int32_t enemyNumber = 0;
    std::vector<Unit> attackStat, healthStat, bossAttackStat, bossHealthStat;  // each holds one number, unit by unit
    DESCRIBE(CampaignSpawnLevelData, enemyNumber, (attackStat, Columns("attack_{0}")), (healthStat, Columns("health_{0}")),
        (bossAttackStat, Columns("boss_attack_{0}")), (bossHealthStat, Columns("boss_health_{0}")))
};

// A stage's row in the table of foes.
struct CampaignSpawnLevelCsv : CampaignSpawnLevelData {
    int32_t mapId = 0;  // the id of a stage, not of a map
    DESCRIBE(CampaignSpawnLevelCsv, mapId)
};

// The foes of each stage that has a row of its own. CampaignConfigData works out those of all later stages.
struct CampaignSpawnLevelConfig {
    std::vector<CampaignSpawnLevelCsv> levels;
    std::map<int, CampaignSpawnLevelData> spawnLevelMap;  // by the id of the stage

    void Convert();                                              // called after loading: fills the maps from the rows
    CampaignSpawnMessage GetEnemySpawnMessage(int stage) const;  // no foes for a stage without a row
    CampaignSpawnMessage GetBossSpawnMessage(int stage) const;   // the boss's stats; the caller adds its kind
    int GetTotalEnemyNumber(int stage) const;
    DESCRIBE(CampaignSpawnLevelConfig, levels)
};

// The gold that each foe of a stage leaves behind.
struct CampaignGoldDropLevelCsv {
    int32_t mapId = 0;  // the id of a stage, not of a map
    Unit goldPerEnemy;
    BigNumber GetGoldDrop() const { return BigNumber(std::span(&goldPerEnemy, 1)); }
    DESCRIBE(CampaignGoldDropLevelCsv, mapId, (goldPerEnemy, Columns("gold_per_enemy_{0}")))
};

struct CampaignGoldDropConfig {
    std::vector<CampaignGoldDropLevelCsv> levels;
    std::map<int, BigNumber> goldDropLevelMap;  // by stage: the gold that each foe drops

    void Convert();  // called after loading: fills the maps from the rows
    BigNumber GetEnemyGoldDrop(int currentStage) const;
    DESCRIBE(CampaignGoldDropConfig, levels)
};

}  // namespace Gameplay::Campaign
