#include "heroes/skills/skill_config_data.h"

#include "foundation/load_resource_service.h"
#include "foundation/singleton.h"

SkillEffectDataMessage::SkillEffectDataMessage(const Player::HeroSkillConfigCsv& row)
    : id(row.id),
      skillTarget(row.skillTarget),
      skillDamage(row.skillDamage),
      skillDuration(row.skillDuration),
      skillInterval(row.skillInterval),
      skillCooldown(row.skillCooldown) {
    for (const Player::HeroSkillEffectDataCsv& effect : row.effects) effects.push_back(effect.GetEffectData());
}

std::array<float, 5> SkillEffectDataMessage::GetParam() const {
    const auto tenths = [](float value) { return std::round(value * 10) / 10; };  // one decimal place is enough in a description
    std::array<float, 5> parameters = {tenths(skillDamage * 100), skillInterval, skillDuration, 0, 0};
    if (effects.empty()) return parameters;
    const EffectData& first = effects.front();
    parameters[3] = first.effectCalculation >= CalculationType::multiply_percent ? tenths(first.effectValue * 100) : first.effectValue;
    parameters[4] = first.effectDuration;
    return parameters;
}

namespace Skill {

SkillEffectDataMessage SkillEffectConfigCsv::AtLevel(int level) const {
    SkillEffectDataMessage message;
    message.id = skillId;
    message.skillTarget = skillTarget;
    message.skillDamage = CollectibleConfig::ValueOfLevel(skillDamage, enhanceSkillDamage, level);
    message.skillDuration = skillDuration;
    message.skillInterval = skillInterval;
    message.skillCooldown = skillCooldown;
    for (const SkillEffectDataCsv& row : effects) {
        message.effects.push_back(row.GetEffectData());
        message.effects.back().effectValue = CollectibleConfig::ValueOfLevel(row.effectValue, row.enhanceEffectValue, level);
    }
    return message;
}

const SkillConfigData& SkillConfigData::Load() { return Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<SkillConfigData>(); }

void SkillConfigData::Convert() {
    for (const CollectibleLevelCsv& row : levels) skillLevelMap[row.level] = row;
    FillMap(skillCommonConfigMap, commons, &SkillCommonConfigCsv::id);
    FillMap(skillOwnedEffectMap, ownedEffects, &SkillOwnedEffectCsv::id);
    FillMap(skillEffectConfigMap, casts, &SkillEffectConfigCsv::skillId);
}

RarityEnum SkillConfigData::GetRarityType(int skillId) const {
    const SkillCommonConfigCsv* row = skillCommonConfigMap.Find(skillId);
    return row ? row->rarity : RarityEnum::common;
}

bool SkillConfigData::TryGetSkillEffectConfig(int skillId, SkillEffectConfigCsv& row) const {
    const SkillEffectConfigCsv* found = skillEffectConfigMap.Find(skillId);
    row = found ? *found : SkillEffectConfigCsv();
    return found;
}

std::vector<EffectData> SkillConfigData::GetSkillOwnedEffect(int skillId, int level) const {
    const SkillOwnedEffectCsv* row = skillOwnedEffectMap.Find(skillId);
    return row ? CollectibleConfig::GetOwnedEffect(row->statDetails, level) : std::vector<EffectData>();
}

}  // namespace Skill
