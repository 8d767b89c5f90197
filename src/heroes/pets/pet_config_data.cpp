#include "heroes/pets/pet_config_data.h"

#include <algorithm>

#include "foundation/load_resource_service.h"
#include "foundation/singleton.h"

namespace Pet {

const PetConfigData& PetConfigData::Load() { return Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<PetConfigData>(); }

void PetConfigData::Convert() {
    for (const CollectibleLevelCsv& row : levels) petLevelMap[row.level] = row;
    FillMap(petCommonConfigMap, commons, &PetCommonConfig::id);
    FillMap(petOwnedEffectMap, ownedEffects, &PetOwnedEffectCsv::petId);
    FillMap(petGameplayStatMap, gameplayStats, &PetStatsDataCsv::petId);
}

std::vector<EffectData> PetConfigData::GetPetOwnedEffect(int petId, int level) const {
    const PetOwnedEffectCsv* row = petOwnedEffectMap.Find(petId);
    return row ? CollectibleConfig::GetOwnedEffect(row->statDetails, level) : std::vector<EffectData>();
}

Stats PetConfigData::GetPetGameplayStat(int petId, int level) const {
    Stats stats;
    if (const PetStatsDataCsv* row = petGameplayStatMap.Find(petId))
        for (const PetStatCsv& stat : row->petStats)
            stats.ReplaceStat(stat.statType, stat.baseValue + stat.enhanceValue * std::max(level - 1, 0));
    return stats;
}

bool PetConfigData::TryGetPetCommonConfig(int petId, PetCommonConfig& row) const {
    const PetCommonConfig* found = petCommonConfigMap.Find(petId);
    row = found ? *found : PetCommonConfig();
    return found;
}

RarityEnum PetConfigData::GetRarityType(int petId) const {
    PetCommonConfig row;
    TryGetPetCommonConfig(petId, row);
    return row.rarity;
}

std::vector<int> PetConfigData::GetPetIdByType(PetType type) const {
    std::vector<int> ids;
    for (const auto& [id, row] : petCommonConfigMap)
        if (std::ranges::find(row.petType, type) != row.petType.end()) ids.push_back(id);
    return ids;
}

}  // namespace Pet
