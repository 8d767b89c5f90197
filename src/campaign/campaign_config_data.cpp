#include "campaign/campaign_config_data.h"

#include "campaign/campaign_helper.h"
#include "economy/row_of_level.h"
#include "engine/game.h"
#include "foundation/localize_service.h"

EnemyType CampaignSpawnMessage::GetEnemy() const {
    return enemies.empty() ? EnemyType::e1 : engine::Game::Current().GetRandom().Pick(enemies);
}

namespace Gameplay::Campaign {

// ---------------------------------------------------------------- stages past the end of the tables

static BigNumber GetValuePastTables(const CampaignConstantConfigData& data, const std::vector<Unit>& last, float factor, int stage) {
    return AmountAfterLevels(BigNumber(last), factor, CampaignHelper::GetLevelGap(data.lastMapId, stage));
}

CampaignSpawnMessage CampaignConstantConfigData::GetEnemySpawnMessage(int stage) const {
    return {{}, enemyNumber, GetValuePastTables(*this, lastAttackStat, numberUpAttack, stage),
        GetValuePastTables(*this, lastHealthStat, numberUpHealth, stage)};
}

CampaignSpawnMessage CampaignConstantConfigData::GetBossSpawnStat(int stage) const {
    return {{}, 0, GetValuePastTables(*this, lastBossAttackStat, numberUpBossAttack, stage),
        GetValuePastTables(*this, lastBossHealthStat, numberUpBossHealth, stage)};
}

BigNumber CampaignConstantConfigData::GetEnemyGoldDrop(int currentStage) const {
    return GetValuePastTables(*this, {goldPerEnemy}, numberGoldUp, currentStage);
}

// ---------------------------------------------------------------- scenery and foes

void CampaignConfigData::Convert() {
    for (const CampaignSpawnConfigCsv& row : spawns) spawnConfigData[row.startMap] = row;
    if (!constants.empty()) constantData = constants.back();
}

const CampaignSpawnConfigCsv& CampaignConfigData::GetSpawnConfigData(int stageId) const {
    static const CampaignSpawnConfigCsv none;
    if (const auto exact = spawnConfigData.find(stageId); exact != spawnConfigData.end()) return exact->second;
    if (spawns.empty()) return none;
    if (stageId <= spawns.back().startMap)
        for (const auto& [start, row] : spawnConfigData)
            if (start <= stageId && stageId <= row.endMap) return row;
    return spawns.back();
}

std::string CampaignConfigData::GetBackground(int stageId) const {
    if (CampaignHelper::IsMapOrderReversed(stageId)) return engine::Format("bg{0}", {CampaignHelper::GetPlaceNumber(stageId)});
    return GetSpawnConfigData(stageId).background;
}

// The name of the stage's scenery: its background, followed by its difficulty, as in "bg4 hard". On the first difficulty only the background.
std::string CampaignConfigData::GetScenery(int stageId) const {
    const CampaignDifficultLevel level = CampaignHelper::GetDifficultLevel(stageId);
    if (level == CampaignDifficultLevel::normal) return GetBackground(stageId);
    return engine::Format("{0} {1}", {GetBackground(stageId), engine::EnumName(level)});
}

std::string CampaignConfigData::GetLocalizePlace(int stageId) const {
    return LocalizeService::GetLocalizedString("place_" + GetBackground(stageId));
}

// ---------------------------------------------------------------- stage by stage

void CampaignSpawnLevelConfig::Convert() {
    for (const CampaignSpawnLevelCsv& row : levels) spawnLevelMap[row.mapId] = row;
}

CampaignSpawnMessage CampaignSpawnLevelConfig::GetEnemySpawnMessage(int stage) const {
    const auto row = spawnLevelMap.find(stage);
    if (row == spawnLevelMap.end()) return {};
    return {{}, row->second.enemyNumber, BigNumber(row->second.attackStat), BigNumber(row->second.healthStat)};
}

CampaignSpawnMessage CampaignSpawnLevelConfig::GetBossSpawnMessage(int stage) const {
    const auto row = spawnLevelMap.find(stage);
    if (row == spawnLevelMap.end()) return {};
    return {{}, 1, BigNumber(row->second.bossAttackStat), BigNumber(row->second.bossHealthStat)};
}

int CampaignSpawnLevelConfig::GetTotalEnemyNumber(int stage) const { return spawnLevelMap.at(stage).enemyNumber; }

void CampaignGoldDropConfig::Convert() {
    for (const CampaignGoldDropLevelCsv& row : levels) goldDropLevelMap[row.mapId] = row.GetGoldDrop();
}

BigNumber CampaignGoldDropConfig::GetEnemyGoldDrop(int currentStage) const { return goldDropLevelMap.at(currentStage); }

}  // namespace Gameplay::Campaign
