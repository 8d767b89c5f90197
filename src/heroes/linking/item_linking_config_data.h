#pragma once
#include "economy/effect_data.h"

// The kinds of things of which a set can consist.
ENUM(ItemLinkingType, gear_weapon, pet, skill)
inline constexpr std::array ITEM_LINKING_TYPES = {ItemLinkingType::gear_weapon, ItemLinkingType::pet, ItemLinkingType::skill};

namespace ItemLinking {

// The bonus that a set gives.
struct ItemLinkingEffectStatCsv {
    EffectType effectType = EffectType::stat_change;
    EffectTarget effectTarget = EffectTarget::hero;
    int32_t effectTargetId = 0;  // its meaning depends on effectType: see EffectType
    float effectValue = 0;       // for each level of the set
    CalculationType calculationType = CalculationType::none;
    DESCRIBE(ItemLinkingEffectStatCsv, effectType, effectTarget, effectTargetId, effectValue, calculationType)
};

// A set: the things that belong together, and the bonus that the set gives.
struct ItemLinkingConfigCsv {
    int32_t id = 0;
    ItemLinkingType type = ItemLinkingType::gear_weapon;
    std::vector<int32_t> itemId;
    ItemLinkingEffectStatCsv linkingEffectStatCsv;  // the set's bonus
    DESCRIBE(ItemLinkingConfigCsv, id, type, itemId, linkingEffectStatCsv)

    EffectData GetEffectStatData(int level) const;  // level 0, a set that was never raised, returns the bonus of level 1
};

// The sets of weapons, pets and skills that give a bonus together.
class ItemLinkingConfigData {
public:
    using Rows = engine::Dictionary<int32_t, ItemLinkingConfigCsv>;
    static const ItemLinkingConfigData& Load();
    void Convert();  // called after loading: fills the maps from the rows
    const Rows& GetDictItemLinkingConfigCsv(ItemLinkingType type) const;

private:
    std::vector<ItemLinkingConfigCsv> weapons, pets, skills;
    Rows linkingGearConfigMap, linkingPetConfigMap, linkingSkillConfigMap;  // the sets of weapons, of pets and of skills, by id
    DESCRIBE(ItemLinkingConfigData, weapons, pets, skills)
};

}  // namespace ItemLinking
