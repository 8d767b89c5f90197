#pragma once
#include <map>

#include "economy/effect_data.h"
#include "economy/resource_item.h"
#include "foundation/rarity_enum.h"

ENUM(ZodiacType, aries, taurus, gemini, cancer, leo, virgo, libra, scorpio, sagittarius, capricorn, aquarius, pisces)

// What can be equipped on a star: one certain thing, or anything of a rarity or type.
ENUM(ZodiacEquipType, skill_id, skill_rarity, pet_id, pet_type, pet_rarity, weapon_id, weapon_rarity, armor_id, armor_rarity, hero_id)

struct ZodiacConstant {
    // A star's level is the number of its copies. Rolls give no more than STAR_LEVEL_MAX.
    static constexpr int STAR_LEVEL_DEFAULT = 1, STAR_LEVEL_MAX = 100;
    static constexpr int STAR_EQUIPPED_ITEM_NONE = -1;
    static constexpr int ZODIAC_TICKET_NEW_DAY_REFRESH_NUMBER = 4, ZODIAC_PACK_BUFF_TICKET = 2;  // tickets a day, and what a pack adds
    static constexpr int ZODIAC_WATCH_AD_TICKET_NUMBER = 2;  // how many tickets a day the player can get by watching ads
    // How many rolls one tap makes: on the small button, and on the large one.
    static constexpr int ZODIAC_ROLL_MIN_NUMBER = 1, ZODIAC_ROLL_MAX_NUMBER = 20;
    static constexpr int ZODIAC_EXP_PER_ROLL = 15;
    static constexpr int ROLL_FIRST_STAR_GUARDIAN = 1;  // the id of the star that the first roll always brings
};

// A level of the player's zodiac, which rises with the number of rolls, and its bonus.
struct ZodiacLevelCsv {
    int32_t level = 0, expRequire = 0;  // expRequire: to rise from the level before to this one
    float attackBuff = 0, hpBuff = 0;   // parts of the base value: 0.1 adds a tenth

    std::vector<EffectData> GetEffectData() const;
    DESCRIBE(ZodiacLevelCsv, level, expRequire, attackBuff, hpBuff)
};

struct ZodiacStarConfigCsv {
    int32_t id = 0;
    ::ZodiacType zodiacType = ::ZodiacType::aries;
    RarityEnum starRarity = RarityEnum::common;
    ZodiacEquipType equipItemType = ZodiacEquipType::skill_id;
    int32_t equipItemId = 0;     // the id of a thing, a RarityEnum or a PetType, depending on equipItemType
    int32_t equipItemLevel = 0;  // the lowest level that the star accepts
    DESCRIBE(ZodiacStarConfigCsv, id, zodiacType, starRarity, equipItemType, equipItemId, equipItemLevel)
};

// The effect of a star while a thing is equipped on it.
struct ZodiacStarBuffCsv {
    int32_t id = 0;
    EffectType effectType = EffectType::stat_change;
    float effectValue = 0, enhanceEffectValue = 0;
    CalculationType effectCalculation = CalculationType::multiply_add;
    EffectTarget effectTarget = EffectTarget::hero;
    int32_t effectTargetId = 0;  // its meaning depends on effectType: see EffectType

    EffectData GetEffectData(int level) const;
    DESCRIBE(ZodiacStarBuffCsv, id, effectType, effectValue, enhanceEffectValue, effectCalculation, effectTarget, effectTargetId)
};

// The effect of a figure whose stars are all found.
struct ZodiacTypeBuffCsv {
    ::ZodiacType zodiacType = ::ZodiacType::aries;
    EffectType effectType = EffectType::stat_change;
    float effectValue = 0;
    CalculationType effectCalculation = CalculationType::multiply_add;
    EffectTarget effectTarget = EffectTarget::hero;
    int32_t effectTargetId = 0;  // its meaning depends on effectType: see EffectType

    EffectData GetEffectData() const {
        return {effectType, effectValue, effectCalculation, effectTarget, EffectConstant::DURATION_ENDLESS, 0, effectTargetId};
    }
    DESCRIBE(ZodiacTypeBuffCsv, zodiacType, effectType, effectValue, effectCalculation, effectTarget, effectTargetId)
};

// A reward that a roll can bring, and its chance.
struct ZodiacRollRateCsv {
    int32_t id = 0;
    float rate = 0;
    ResourceItemCsv2 reward;
    DESCRIBE(ZodiacRollRateCsv, id, rate, reward)
};

namespace Zodiac {

struct ZodiacConfigData {
    std::vector<ZodiacLevelCsv> levels;
    std::vector<ZodiacStarConfigCsv> stars;
    std::vector<ZodiacStarBuffCsv> starBuffs;
    std::vector<ZodiacTypeBuffCsv> typeBuffs;
    std::vector<ZodiacRollRateCsv> rollRates;
    std::map<ZodiacType, std::vector<int>> zodiacTypeStarMap;  // the ids of each figure's stars, in the order of the table

    const ZodiacLevelCsv* GetZodiacMainBuffByLevel(int level) const;
    const ZodiacStarConfigCsv* GetStarConfigData(int starId) const;
    const ZodiacStarBuffCsv* GetStarBuffData(int starId) const;
    const ZodiacTypeBuffCsv* GetZodiacTypeBuffData(ZodiacType zodiacType) const;
    const std::vector<int>& GetStars(ZodiacType zodiacType) const;  // the ids of this figure's stars
    std::vector<int> GetStarsByRarity(RarityEnum rarity) const;     // in ascending order
    std::map<RarityEnum, int> TotalStarRarityCanEarn() const;       // how many copies of stars of each rarity rolls can give in all
    float GetTotalRate() const;
    int GetMaxLevel() const { return levels.empty() ? 0 : levels.back().level; }
    void Convert();  // called after loading: sorts the rows and fills zodiacTypeStarMap
    DESCRIBE(ZodiacConfigData, levels, stars, starBuffs, typeBuffs, rollRates)
};

}  // namespace Zodiac
