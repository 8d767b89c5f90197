#include "growth/relics/curio_config.h"

#include "economy/pet_type.h"
#include "foundation/load_resource_service.h"
#include "foundation/localize_service.h"
#include "foundation/utility_game.h"

using enum EffectType;

std::vector<EffectData> CurioSkillCsv::GetEffectsOriginal(int level) const {
    std::vector<EffectData> all;
    for (const CurioSkillEffectCsv& row : effects)
        all.emplace_back(row.effectType, row.effectValue + row.effectEnhanceValue * static_cast<float>(level - 1), row.effectCalculation,
            row.effectTarget, row.effectDuration, row.effectInterval, row.effectTargetId);
    return all;
}

// ---------------------------------------------------------------- descriptions of skills

// The kind of things to which the target id of an effect refers.
static CurioTargetKind GetTargetKind(EffectType type) {
    switch (type) {
        case skill_damage_change:
        case use_skill: return CurioTargetKind::skill_id;
        case pet_type_attack_speed_change:
        case pet_type_attack_change: return CurioTargetKind::pet_type;
        case use_skill_type: return CurioTargetKind::skill_type;
        default: return CurioTargetKind::none;
    }
}

static CurioTargetKind GetTargetKind(CurioTrigger type) {
    switch (type) {
        case CurioTrigger::equip_pet_type: return CurioTargetKind::pet_type;
        case CurioTrigger::skill_active: return CurioTargetKind::skill_id;
        case CurioTrigger::equip_pet_id: return CurioTargetKind::pet_id;
        case CurioTrigger::none: break;
    }
    return CurioTargetKind::none;
}

std::string CurioLink::GetName() const {
    switch (kind) {
        case CurioTargetKind::pet_id: return Localized(fmt::format("pet_name_{}", targetId));
        case CurioTargetKind::pet_type: return Localized(fmt::format("pet_type_name_{}", engine::EnumName(static_cast<PetType>(targetId))));
        case CurioTargetKind::skill_id: return Localized(fmt::format("skill_name_{}", targetId));
        case CurioTargetKind::skill_type: return Localized(std::string(engine::EnumName(static_cast<RarityEnum>(targetId))));
        case CurioTargetKind::none: break;
    }
    return {};
}

CurioLink CurioSkillCsv::GetSkillDescriptionLink(int linkId) const {
    if (linkId == 0) return {GetTargetKind(triggerType), triggerTargetId};
    if (linkId == 1 && !effects.empty()) return {GetTargetKind(effects[0].effectType), effects[0].effectTargetId};
    return {};
}

std::string CurioSkillCsv::GetTriggerDescription() const { return GetSkillDescriptionLink(0).GetName(); }

ClickableTextDescriptionMessage CurioSkillCsv::GetSkillDescription(std::string_view key, int level) const {
    const float value = GetSkillValue(level);
    const std::string trigger = GetTriggerDescription(), target = GetSkillDescriptionLink(1).GetName();
    std::vector<engine::FormatArg> words{triggerValue, trigger, UtilityGame::GetValueInPercent(value), UtilityGame::FormatSeconds(value)};
    const std::vector<EffectData> given = GetEffectsOriginal(level);
    for (const EffectData& effect : given) {
        words.emplace_back(CurioLink{GetTargetKind(effect.effectType), effect.effectTargetId}.GetName());
        words.emplace_back(UtilityGame::GetValueInPercent(effect.effectValue));
        words.emplace_back(effect.effectValue);
    }
    if (given.empty()) words.insert(words.end(), {0, "0%", 0});
    if (given.size() == 1) words.emplace_back(UtilityGame::FormatSeconds(given[0].effectDuration));
    ClickableTextDescriptionMessage message{id, engine::Format(LocalizeService::GetLocalizedString(key), words), {}};
    if (!trigger.empty()) message.TextClickableMapping[trigger] = 0;
    if (!target.empty()) message.TextClickableMapping[target] = 1;
    return message;
}

// ---------------------------------------------------------------- finding rows by id

void CurioConfig::FillMaps() {
    FillMap(_ownedEffectMap, ownedEffects, &CurioOwnedEffectCsv::id);
    FillMap(_skillMap, skills, &CurioSkillCsv::id);
}

std::vector<int> CurioConfig::GetAllIdByType(int kind) const {
    std::vector<int> ids;
    for (const auto& [id, ofKind] : _kinds)
        if (ofKind == kind) ids.push_back(id);
    return ids;
}

int CurioConfig::GetTypeById(int id) const {
    const int32_t* kind = _kinds.Find(id);
    return kind ? *kind : NO_KIND;
}

std::vector<EffectData> CurioConfig::GetOwnedEffect(int id, int level) const {
    const CurioOwnedEffectCsv* row = _ownedEffectMap.Find(id);
    return row ? CollectibleConfig::GetOwnedEffect(row->statDetails, level) : std::vector<EffectData>();
}
