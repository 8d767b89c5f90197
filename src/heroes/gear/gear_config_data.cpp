#include "heroes/gear/gear_config_data.h"

#include "foundation/load_resource_service.h"
#include "foundation/singleton.h"

namespace Gear {

std::vector<EffectData> GearEffectCsv::GetEquipEffect(int level) const {
    std::vector<EffectData> effects;
    for (const GearEffectStatCsv& line : statDetails)
        effects.push_back(CollectibleConfig::LastingEffect(
            line.statType, CollectibleConfig::ValueOfLevel(line.equipBaseValue, line.equipEnhanceValue, level), line.calculationType));
    return effects;
}

const GearConfigData& GearConfigData::Load() { return Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<GearConfigData>(); }

void GearConfigData::Convert() {
    for (const CollectibleLevelCsv& row : levels) gearLevelMap[row.level] = row;
    FillMap(weaponEffectMap, weaponEffects, &GearEffectCsv::id);
    FillMap(armorEffectMap, armorEffects, &GearEffectCsv::id);
    FillMap(weaponRarityMap, weaponRarities, &GearRarityConfigData::id);
    FillMap(armorRarityMap, armorRarities, &GearRarityConfigData::id);
}

RarityEnum GearConfigData::GetRarity(GearType type, int id) const {
    const GearRarityConfigData* row = Rarities(type).Find(id);
    return row ? row->rarity : RarityEnum::none;
}

std::map<RarityEnum, std::vector<GearGachaData>> GearConfigData::GetGearsRarityData() const {
    std::map<RarityEnum, std::vector<GearGachaData>> pool;
    for (const GearType type : {GearType::weapon, GearType::armor})
        for (const auto& [id, row] : Rarities(type)) pool[row.rarity].push_back({id, type});
    return pool;
}

std::vector<EffectData> GearConfigData::GetOwnedEffect(GearType type, int id, int level) const {
    const GearEffectCsv* row = Effects(type).Find(id);
    return row ? row->GetOwnedEffect(level) : std::vector<EffectData>();
}

std::vector<EffectData> GearConfigData::GetEquipEffect(GearType type, int id, int level) const {
    const GearEffectCsv* row = Effects(type).Find(id);
    return row ? row->GetEquipEffect(level) : std::vector<EffectData>();
}

}  // namespace Gear
