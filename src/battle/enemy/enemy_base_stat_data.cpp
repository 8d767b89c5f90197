#include "battle/enemy/enemy_base_stat_data.h"

#include "foundation/load_resource_service.h"
#include "foundation/singleton.h"

namespace Enemy {

namespace {

std::vector<StatData> ToStatData(const std::vector<EnemyStat>& stats, bool isBoss) {
    std::vector<StatData> data;
    for (const EnemyStat& stat : stats) data.emplace_back(stat.statType, std::vector<Unit>{isBoss ? stat.bossStat : stat.normalStat});
    return data;
}

template <class Row>
const Row& FindOrFirst(const engine::Dictionary<EnemyType, Row>& map, EnemyType enemyType) {
    static const Row none;
    if (const Row* row = map.Find(enemyType)) return *row;
    return map.empty() ? none : map.begin()->second;
}

}  // namespace

std::vector<StatData> EnemyStatsBaseData::GetStatData(bool isBoss) const { return ToStatData(stats, isBoss); }
std::vector<StatData> EnemyStatsEnhanceData::GetStatData(bool isBoss) const { return ToStatData(stats, isBoss); }

const EnemyBaseStatData& EnemyBaseStatData::Load() { return Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<EnemyBaseStatData>(); }

void EnemyBaseStatData::Convert() {
    FillMap(enemyBaseStatsMap, needConvertData, &EnemyStatsBaseData::enemyType);
    FillMap(enemyIncrementStatsMap, needConvertDataEnhance, &EnemyStatsEnhanceData::enemyType);
}

const EnemyStatsBaseData& EnemyBaseStatData::GetEnemyBaseStats(EnemyType enemyType) const {
    return FindOrFirst(enemyBaseStatsMap, enemyType);
}
const EnemyStatsEnhanceData& EnemyBaseStatData::GetEnemyIncrementStats(EnemyType enemyType) const {
    return FindOrFirst(enemyIncrementStatsMap, enemyType);
}

const EnemySpineNameData& EnemySpineNameData::Load() { return Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<EnemySpineNameData>(); }

const EnemySpineName& EnemySpineNameData::GetEnemySpineName(EnemyType enemyType) const {
    static const EnemySpineName none;
    for (const EnemySpineName& row : data)
        if (row.enemyType == enemyType) return row;
    return data.empty() ? none : data.front();
}

}  // namespace Enemy
