#pragma once
// What the tables of relics and artifacts have in common: what a thing gives by being owned, and what it does while it is worn.
#include "foundation/ui/clickable_text.h"
#include "growth/relics/curio_types.h"
#include "heroes/collectible/collectible_config.h"

// What has to hold for the skill of an equipped thing to work. The thing is called awake then.
ENUM(CurioTrigger, none, equip_pet_type, skill_active, equip_pet_id)
// What a tapped word of its sentence stands for.
ENUM(CurioWord, none, pet_id, pet_type, skill_id, skill_type)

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
    float effectDuration = 0, effectInterval = 0;
    int32_t effectTargetId = 0;
    DESCRIBE(CurioSkillEffectCsv, effectValue, effectEnhanceValue, effectType, effectTarget, effectCalculation, effectDuration,
        effectInterval, effectTargetId)
};

struct CurioLink {
    CurioWord kind = CurioWord::none;
    int targetId = -1;
    std::string GetName() const;  // "Owls", "Falling Anvil"; empty for none
};

// The skill of a thing. The effects of a passive one count all the time while the thing is awake; any other has a deed, which uses them in
// a fight.
struct CurioSkillCsv {
    int32_t id = 0;
    CurioTrigger triggerType = CurioTrigger::none;
    int32_t triggerTargetId = 0;  // a PetType, a skill or a pet
    int32_t triggerValue = 0;     // so many pets of that type
    bool isPassive = true;
    CurioDeedType deed = CurioDeedType::none;
    float skillValue = 0, skillEnhanceValue = 0;  // what its deed goes by: seconds, or a share of the hero's health
    std::vector<CurioSkillEffectCsv> effects;
    DESCRIBE(CurioSkillCsv, id, triggerType, triggerTargetId, triggerValue, isPassive, deed, skillValue, skillEnhanceValue, effects)

    float GetSkillValue(int level) const { return skillValue + skillEnhanceValue * static_cast<float>(level - 1); }
    std::vector<EffectData> GetEffectsOriginal(int level) const;
    std::string GetTriggerDescription() const;  // "Owls"; empty without a trigger
    CurioLink GetSkillDescriptionLink(int linkId) const;
    // The sentence below this key, with the numbers of that level. Link 0 is its trigger, 1 what it changes.
    ClickableTextDescriptionMessage GetSkillDescription(std::string_view key, int level) const;
};

// Things by their ids. They are of kinds: tiers of relics, the gods of artifacts.
class CurioConfig {
public:
    static constexpr int NO_KIND = -1;

    std::vector<int> GetAllId() const { return CollectibleConfig::GetIds(_ownedEffectMap); }  // all that have a row of owned effects
    std::vector<int> GetAllIdByType(int kind) const;
    int GetTypeById(int id) const;  // NO_KIND for one that is unknown
    std::vector<EffectData> GetOwnedEffect(int id, int level) const;
    const CurioSkillCsv* GetSkillData(int id) const { return _skillMap.Find(id); }

private:
    std::vector<CurioOwnedEffectCsv> ownedEffects;
    std::vector<CurioSkillCsv> skills;
    DESCRIBE(CurioConfig, ownedEffects, skills)

protected:
    void FillMaps();
    engine::Dictionary<int32_t, int32_t> _kinds;  // by id, in the order of the table

private:
    engine::Dictionary<int32_t, CurioOwnedEffectCsv> _ownedEffectMap;
    engine::Dictionary<int32_t, CurioSkillCsv> _skillMap;
};
