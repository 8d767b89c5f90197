#include "heroes/linking/item_linking_config_data.h"

#include <algorithm>

#include "foundation/load_resource_service.h"
#include "foundation/singleton.h"

namespace ItemLinking {

EffectData ItemLinkingConfigCsv::GetEffectStatData(int level) const {
    const ItemLinkingEffectStatCsv& effect = linkingEffectStatCsv;
    return {effect.effectType, static_cast<float>(std::max(level, 1)) * effect.effectValue, effect.calculationType, effect.effectTarget,
        EffectConstant::DURATION_ENDLESS, 0, effect.effectTargetId};
}

const ItemLinkingConfigData& ItemLinkingConfigData::Load() {
    return Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<ItemLinkingConfigData>();
}

void ItemLinkingConfigData::Convert() {
    FillMap(linkingGearConfigMap, weapons, &ItemLinkingConfigCsv::id);
    FillMap(linkingPetConfigMap, pets, &ItemLinkingConfigCsv::id);
    FillMap(linkingSkillConfigMap, skills, &ItemLinkingConfigCsv::id);
}

const ItemLinkingConfigData::Rows& ItemLinkingConfigData::GetDictItemLinkingConfigCsv(ItemLinkingType type) const {
    static const Rows none;
    switch (type) {
        case ItemLinkingType::gear_weapon: return linkingGearConfigMap;
        case ItemLinkingType::pet: return linkingPetConfigMap;
        case ItemLinkingType::skill: return linkingSkillConfigMap;
    }
    return none;
}

}  // namespace ItemLinking
