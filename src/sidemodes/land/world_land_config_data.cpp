#include "sidemodes/land/world_land_config_data.h"

using namespace WorldLand;

// Moves the rows into a map by their key. Of two with the same key the later one counts.
template <class Row>
static void MoveIntoMap(std::vector<Row>& rows, std::map<int32_t, Row>& byKey, int32_t Row::*key) {
    byKey.clear();
    for (const Row& row : std::exchange(rows, {})) byKey[row.*key] = row;
}

void WorldLandConfigData::Convert() {
    if (!buffs.empty()) adConfig = buffs.back();
    MoveIntoMap(worldLevels, worldLevelMap, &WorldLevelDataCsv::level);
    MoveIntoMap(lands, landDataMap, &LandDataCsv::landId);
    MoveIntoMap(heroes, heroConfigMap, &WorldLandHeroConfigCsv::heroId);
    MoveIntoMap(quests, worldQuestMap, &WorldQuestCsv::id);
    MoveIntoMap(unlocks, worldLandUnlockRequiredMap, &WorldLandUnlockRequiredCsv::landId);
}

int WorldLandConfigData::GetLandUnlockLevelRequired(int landId) const {
    const auto* row = Find(worldLandUnlockRequiredMap, landId);
    return row ? row->worldLevelRequired : 0;
}
