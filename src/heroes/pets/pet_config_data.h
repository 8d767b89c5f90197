#pragma once
#include "economy/pet_type.h"
#include "heroes/collectible/collectible_config.h"

namespace PetConstant {
inline constexpr int PET_NONE = -1;
inline constexpr int PET_SLOT_START = 1;       // the first slot's number
inline constexpr int PET_SLOT_NUMBER = 5;      // how many pets the hero can have with him at once
inline constexpr float PET_ATTACK_RANGE = 10;  // used only while there is no hero, whose range pets share
}  // namespace PetConstant

namespace Pet {

struct PetCommonConfig {
    int32_t id = 0;
    RarityEnum rarity = RarityEnum::common;
    std::vector<PetType> petType;  // a pet can have several types
    DESCRIBE(PetCommonConfig, id, rarity, petType)
};

// The bonus that the hero gets as long as the player owns the pet.
struct PetOwnedEffectCsv {
    int32_t petId = 0;
    std::vector<OwnedEffectStatCsv> statDetails;
    DESCRIBE(PetOwnedEffectCsv, petId, statDetails)
};

struct PetStatCsv {
    StatType statType = StatType::none;
    BigNumber baseValue, enhanceValue;
    DESCRIBE(PetStatCsv, statType, baseValue, enhanceValue)
};

// The pet's stats in a fight. Its attack is a share of the hero's.
struct PetStatsDataCsv {
    int32_t petId = 0;
    std::vector<PetStatCsv> petStats;
    DESCRIBE(PetStatsDataCsv, petId, petStats)
};

// The tables of all pets: their types, their bonuses and their stats in a fight.
class PetConfigData {
public:
    static const PetConfigData& Load();  // returns empty tables when the files are missing
    void Convert();                      // called after loading: fills the maps from the rows

    std::vector<int> GetAllPetId() const { return CollectibleConfig::GetIds(petOwnedEffectMap); }
    std::vector<EffectData> GetPetOwnedEffect(int petId, int level) const;
    Stats GetPetOwnedEffectByStats(int petId, int level) const { return CollectibleConfig::ToStats(GetPetOwnedEffect(petId, level)); }
    Stats GetPetGameplayStat(int petId, int level) const;
    int GetFragmentRequireOfLevel(int level) const { return CollectibleConfig::GetFragmentRequireOfLevel(petLevelMap, level); }
    bool TryGetPetCommonConfig(int petId, PetCommonConfig& row) const;
    RarityEnum GetRarityType(int petId) const;
    std::vector<int> GetPetIdByType(PetType type) const;
    std::map<RarityEnum, std::vector<int>> GetPetRarityData() const { return CollectibleConfig::GetRarityData(petCommonConfigMap); }

    std::map<int32_t, CollectibleLevelCsv> petLevelMap;
    engine::Dictionary<int32_t, PetCommonConfig> petCommonConfigMap;
    engine::Dictionary<int32_t, PetOwnedEffectCsv> petOwnedEffectMap;
    engine::Dictionary<int32_t, PetStatsDataCsv> petGameplayStatMap;

private:
    std::vector<CollectibleLevelCsv> levels;
    std::vector<PetCommonConfig> commons;
    std::vector<PetOwnedEffectCsv> ownedEffects;
    std::vector<PetStatsDataCsv> gameplayStats;
    DESCRIBE(PetConfigData, levels, commons, ownedEffects, gameplayStats)
};

}  // namespace Pet
