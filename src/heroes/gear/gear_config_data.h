#pragma once
#include "heroes/collectible/collectible_config.h"
#include "heroes/gear/player_gear_collection.h"

namespace Gear {

// A bonus of a weapon or piece of armour: small as long as the player owns it, and much larger while the hero wears it.
struct GearEffectStatCsv : OwnedEffectStatCsv {
    float equipBaseValue = 0;     // the bonus of a worn piece at level 1
    float equipEnhanceValue = 0;  // what each level above the first adds to the bonus of a worn piece
    DESCRIBE(GearEffectStatCsv, equipBaseValue, equipEnhanceValue)
};

struct GearEffectCsv {
    int32_t id = 0;
    std::vector<GearEffectStatCsv> statDetails;
    DESCRIBE(GearEffectCsv, id, statDetails)

    std::vector<EffectData> GetOwnedEffect(int level) const { return CollectibleConfig::GetOwnedEffect(statDetails, level); }
    std::vector<EffectData> GetEquipEffect(int level) const;
};

struct GearRarityConfigData {
    int32_t id = 0;
    RarityEnum rarity = RarityEnum::none;
    DESCRIBE(GearRarityConfigData, id, rarity)
};

// A weapon or piece of armour that a summons can bring.
struct GearGachaData {
    int32_t id = 0;
    GearType type = GearType::weapon;
};

// The tables of all weapons and armour. A weapon and a piece of armour may have the same id.
class GearConfigData {
public:
    static const GearConfigData& Load();
    void Convert();  // called after loading: fills the maps from the rows

    int GetFragmentRequireOfLevel(int level) const { return CollectibleConfig::GetFragmentRequireOfLevel(gearLevelMap, level); }
    std::vector<int> GetAllId(GearType type) const { return CollectibleConfig::GetIds(Effects(type)); }
    RarityEnum GetRarity(GearType type, int id) const;  // none for an unknown id
    // The ids of all pieces, by their rarity.
    std::map<RarityEnum, std::vector<int>> GetRarityData(GearType type) const { return CollectibleConfig::GetRarityData(Rarities(type)); }
    std::map<RarityEnum, std::vector<GearGachaData>> GetGearsRarityData() const;     // weapons and armour together
    std::vector<EffectData> GetOwnedEffect(GearType type, int id, int level) const;  // the bonus of a piece that is owned, worn or not
    std::vector<EffectData> GetEquipEffect(GearType type, int id, int level) const;

    std::map<int32_t, CollectibleLevelCsv> gearLevelMap;
    // The bonuses and the rarity of each weapon and each piece of armour, by its id.
    engine::Dictionary<int32_t, GearEffectCsv> weaponEffectMap, armorEffectMap;
    engine::Dictionary<int32_t, GearRarityConfigData> weaponRarityMap, armorRarityMap;

private:
    const engine::Dictionary<int32_t, GearEffectCsv>& Effects(GearType type) const {
        return type == GearType::weapon ? weaponEffectMap : armorEffectMap;
    }
    const engine::Dictionary<int32_t, GearRarityConfigData>& Rarities(GearType type) const {
        return type == GearType::weapon ? weaponRarityMap : armorRarityMap;
    }

    std::vector<CollectibleLevelCsv> levels;
    std::vector<GearEffectCsv> weaponEffects, armorEffects;
    std::vector<GearRarityConfigData> weaponRarities, armorRarities;
    DESCRIBE(GearConfigData, levels, weaponEffects, armorEffects, weaponRarities, armorRarities)
};

}  // namespace Gear
