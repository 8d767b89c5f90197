#pragma once
// The tables that relics and artifacts have in common: the bonuses of owned things, and the skills of equipped ones.
#include "foundation/ui/clickable_text.h"
#include "growth/relics/curio_types.h"
#include "heroes/collectible/collectible_config.h"

// The condition under which the skill of an equipped thing works. While it holds, the thing is called awake.
ENUM(CurioTrigger, none, equip_pet_type, skill_active, equip_pet_id)
// What a tappable word in the description of a skill stands for.
ENUM(CurioTargetKind, none, pet_id, pet_type, skill_id, skill_type)

struct CurioOwnedEffectCsv {
    int32_t id = 0;
    std::vector<OwnedEffectStatCsv> statDetails;
    DESCRIBE(CurioOwnedEffectCsv, id, statDetails)
};

struct CurioSkillEffectCsv {
    float effectValue = 0, effectEnhanceValue = 0;  // at level 1, and for each level more
    EffectType effectType = EffectType::stat_change;
    EffectTarget effectTarget = EffectTarget::hero;
    CalculationType effectCalculation = CalculationType::none;
    float effectDuration = 0, effectInterval = 0;  // in seconds
    int32_t effectTargetId = 0;                    // its meaning depends on effectType: see EffectType
    DESCRIBE(CurioSkillEffectCsv, effectValue, effectEnhanceValue, effectType, effectTarget, effectCalculation, effectDuration,
        effectInterval, effectTargetId)
};

// What a word that can be tapped in the description of a skill stands for: a pet, a skill, or all pets or skills of a type.
struct CurioLink {
    CurioTargetKind kind = CurioTargetKind::none;
    int targetId = -1;
    std::string GetName() const;  // such as "Owls" or "Falling Anvil"; empty for CurioTargetKind::none
};

// The skill of a relic or artifact. It works while the thing is equipped and the condition in triggerType holds. A passive skill gives its effects
// all that time. Any other skill has a CurioDeed, which uses the effects in a fight.
struct CurioSkillCsv {
    int32_t id = 0;
    CurioTrigger triggerType = CurioTrigger::none;
    int32_t triggerTargetId = 0;  // a PetType, a skill's id or a pet's id, depending on triggerType
    int32_t triggerValue = 0;     // for equip_pet_type: the number of pets of the type
    bool isPassive = true;
    CurioDeedType deed = CurioDeedType::none;
    // Seconds or a share of the hero's health, depending on `deed`: the value at level 1, and what each further level adds.
    float skillValue = 0, skillEnhanceValue = 0;
    std::vector<CurioSkillEffectCsv> effects;
    DESCRIBE(CurioSkillCsv, id, triggerType, triggerTargetId, triggerValue, isPassive, deed, skillValue, skillEnhanceValue, effects)

    float GetSkillValue(int level) const { return skillValue + skillEnhanceValue * static_cast<float>(level - 1); }
    std::vector<EffectData> GetEffectsOriginal(int level) const;  // the skill's effects at this level
    std::string GetTriggerDescription() const;            // the name of the trigger's target, such as "Owls"; empty without a trigger
    CurioLink GetSkillDescriptionLink(int linkId) const;  // where link 0 or 1 of GetSkillDescription leads
    // The localized text of `key`, with the numbers of `level`. Link 0 is the trigger's target, link 1 the target of the first effect.
    ClickableTextDescriptionMessage GetSkillDescription(std::string_view key, int level) const;
};

// The tables of relics or of artifacts, by id. Each thing belongs to a kind: a relic to its tier, an artifact to its god.
class CurioConfig {
public:
    static constexpr int NO_KIND = -1;

    std::vector<int> GetAllId() const { return CollectibleConfig::GetIds(_ownedEffectMap); }  // ids of all things, owned or not
    std::vector<int> GetAllIdByType(int kind) const;
    int GetTypeById(int id) const;  // NO_KIND for an unknown id
    std::vector<EffectData> GetOwnedEffect(int id, int level) const;
    const CurioSkillCsv* GetSkillData(int id) const { return _skillMap.Find(id); }

private:
    std::vector<CurioOwnedEffectCsv> ownedEffects;
    std::vector<CurioSkillCsv> skills;
    DESCRIBE(CurioConfig, ownedEffects, skills)

protected:
    void FillMaps();                              // called after loading: fills the maps from ids to rows
    engine::Dictionary<int32_t, int32_t> _kinds;  // the tier of each relic, or the god of each artifact, by its id

private:
    engine::Dictionary<int32_t, CurioOwnedEffectCsv> _ownedEffectMap;
    engine::Dictionary<int32_t, CurioSkillCsv> _skillMap;
};
