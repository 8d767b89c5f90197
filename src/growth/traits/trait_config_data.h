#pragma once
#include <array>

#include "economy/effect_data.h"

ENUM(TraitRarity, SS, S, A, B, C, D, E, F)
ENUM(TraitSynergy, Dwarf, Tauren, Elf, Dragon, Human)

// A rank of traits, and the chance that a newly rolled trait has this rank.
struct TraitRateItem {
    TraitRarity rarity = TraitRarity::F;
    float rate = 0;  // the rank's chance
};

// A level of the table on which the player's masks stand: the progress that the next level takes, the number of open stands, and each rank's
// chance when a mask is rolled.
struct TraitRarityRateCsv {
    int32_t traitLevel = 0, traitPointRequire = 0, slotUnlock = 0;  // slotUnlock: how many slots are open at this level
    float f = 0, e = 0, d = 0, c = 0, b = 0, a = 0, s = 0, ss = 0;  // the chance of each rank

    std::array<TraitRateItem, 8> GetRates() const;  // the chance of each rank, from F to SS
    float GetTotalRate() const;
    TraitRarity GetRandomTraitRarity() const;
    DESCRIBE(TraitRarityRateCsv, traitLevel, traitPointRequire, slotUnlock, f, e, d, c, b, a, s, ss)
};

// What an effect of a mask does at one rank, with the range of its values.
struct TraitBuffDetailCsv {
    ::TraitRarity traitRarity = ::TraitRarity::F;
    EffectType effectType = EffectType::stat_change;
    EffectTarget effectTarget = EffectTarget::hero;
    float minEffectValue = 0, maxEffectValue = 0;
    CalculationType effectCalculation = CalculationType::multiply_add;
    int32_t effectTargetId = 0;  // its meaning depends on effectType: see EffectType

    EffectData GetEffectData(float effectValue) const;
    DESCRIBE(TraitBuffDetailCsv, traitRarity, effectType, effectTarget, minEffectValue, maxEffectValue, effectCalculation, effectTargetId)
};

// An effect that a mask can have, with the range of its values for each rank.
struct TraitBuffCsv {
    int32_t id = 0;
    std::vector<TraitBuffDetailCsv> buffDetails;

    const TraitBuffDetailCsv* GetTraitBuffDetail(TraitRarity rarity) const;  // the first rank's row if this rank has none
    DESCRIBE(TraitBuffCsv, id, buffDetails)
};

struct TraitSynergyBuffDetailCsv {
    EffectType effectType = EffectType::stat_change;
    float effectValue = 0;
    CalculationType effectCalculation = CalculationType::multiply_add;
    EffectTarget effectTarget = EffectTarget::hero;
    float effectInterval = 0;
    int32_t effectTargetId = 0;  // its meaning depends on effectType: see EffectType
    DESCRIBE(TraitSynergyBuffDetailCsv, effectType, effectValue, effectCalculation, effectTarget, effectInterval, effectTargetId)
};

// The bonus for a number of masks of one race.
struct TraitSynergyBuffRequireCsv {
    int32_t setRequired = 0;  // how many traits (masks) of the race the bonus takes
    std::vector<TraitSynergyBuffDetailCsv> buffDetails;

    std::vector<EffectData> GetEffectData() const;
    DESCRIBE(TraitSynergyBuffRequireCsv, setRequired, buffDetails)
};

// The bonuses for several masks of one race. Only the highest reached set counts.
struct TraitSynergyBuffCsv {
    ::TraitSynergy traitSynergy = ::TraitSynergy::Dwarf;
    std::vector<TraitSynergyBuffRequireCsv> buffRequired;  // the bonuses, each with the number of masks that it takes

    int IndexOfActiveSet(int numberHave) const;  // the index in buffRequired of the highest set that this number of masks reaches; -1: none
    std::vector<EffectData> GetEffectIfMeetRequired(int numberHave) const;  // the bonuses for this number of masks; empty if it is too low
    DESCRIBE(TraitSynergyBuffCsv, traitSynergy, buffRequired)
};

namespace Trait {

struct TraitConfigData {
    std::vector<TraitRarityRateCsv> rarityRates;  // one row for each level, from 1 on
    std::vector<TraitBuffCsv> buffs;
    std::vector<TraitSynergyBuffCsv> synergyBuffs;
    int32_t traitPointRequire = 0;  // the keys that a roll costs, and the progress towards the next TraitLevel that it adds
    int32_t traitOrbRequire = 0;    // orbs that a roll costs for each mask that the player has locked to keep it
    // When a save with a trait in every slot is loaded, its TraitLevel is raised to at least this. If it was lower, the traits get their
    // highest values.
    int32_t oldUserLevel = 0;

    const TraitRarityRateCsv& GetRarityRate(int level) const;
    const TraitBuffCsv* GetTraitBuff(int id) const;
    const TraitBuffDetailCsv* GetTraitBuffDetail(int id, TraitRarity rarity) const;
    bool TryGetEffectDataFromTrait(int id, TraitRarity rarity, float value, EffectData& effect) const;
    // The bonuses of this synergy for this number of masks; empty if the number is too low.
    std::vector<EffectData> GetActiveEffectDataFromSynergy(TraitSynergy synergy, int numberHave) const;
    void Convert() const;  // called after loading: reports levels whose chances do not add up to 1
    DESCRIBE(TraitConfigData, rarityRates, buffs, synergyBuffs, traitPointRequire, traitOrbRequire, oldUserLevel)
};

}  // namespace Trait
