#pragma once
#include "heroes/collectible/collectible_config.h"
#include "economy/hero_config_data.h"

namespace SkillConstant {
inline constexpr int SKILL_NONE = -1;
inline constexpr int SKILL_SLOT_START = 1;  // the first slot's number
inline constexpr int SKILL_SLOT_MAX = 6;    // the last slot's number
inline constexpr float DURATION_ENDLESS = -1.0f;
}  // namespace SkillConstant

// The damage, times and effects of a cast, with the skill's level and the player's bonuses applied.
struct SkillEffectDataMessage {
    int32_t id = 0;  // the id of the skill, or of the hero for a hero's own skill
    SkillTarget skillTarget = SkillTarget::none;
    float skillDamage = 0;    // 1.5 is 150 % of the hero's attack
    float skillDuration = 0;  // seconds; -1 has no end
    float skillInterval = 0;  // seconds between two hits or other actions of a cast; with SkillBase::isRate, how many come a second
    float skillCooldown = 0;
    std::vector<EffectData> effects;

    SkillEffectDataMessage() = default;
    explicit SkillEffectDataMessage(const Player::HeroSkillConfigCsv& row);
    // The numbers for the placeholders of the description: damage in percent, interval, duration, the first effect's value and its
    // duration.
    std::array<float, 5> GetParam() const;
};

namespace Skill {

// The rarity of a skill. There is a row for each skill, not only for those of the rarity "common".
struct SkillCommonConfigCsv {
    int32_t id = 0;
    RarityEnum rarity = RarityEnum::common;
    DESCRIBE(SkillCommonConfigCsv, id, rarity)
};

// The bonus that the hero gets as long as the player owns the skill.
struct SkillOwnedEffectCsv {
    int32_t id = 0;
    std::vector<OwnedEffectStatCsv> statDetails;
    DESCRIBE(SkillOwnedEffectCsv, id, statDetails)
};

struct SkillEffectDataCsv : Player::HeroSkillEffectDataCsv {
    float enhanceEffectValue = 0;  // what each level above the first adds to the effect's value
    DESCRIBE(SkillEffectDataCsv, enhanceEffectValue)
};

// The damage, the times and the effects of a skill's casts.
struct SkillEffectConfigCsv {
    int32_t skillId = 0;
    SkillTarget skillTarget = SkillTarget::none;
    float skillDamage = 0;
    float enhanceSkillDamage = 0;  // what each level above the first adds to skillDamage
    float skillDuration = 0;
    float skillInterval = 0;  // seconds between two hits or other actions of a cast; with SkillBase::isRate, how many come a second
    float skillCooldown = 0;
    std::vector<SkillEffectDataCsv> effects;

    SkillEffectDataMessage AtLevel(int level) const;
    DESCRIBE(
        SkillEffectConfigCsv, skillId, skillTarget, skillDamage, enhanceSkillDamage, skillDuration, skillInterval, skillCooldown, effects)
};

// The tables of all skills: their bonuses and the effects of their casts.
class SkillConfigData {
public:
    static const SkillConfigData& Load();  // returns empty tables when the files are missing
    void Convert();                        // called after loading: fills the maps from the rows

    int GetFragmentRequireOfLevel(int level) const { return CollectibleConfig::GetFragmentRequireOfLevel(skillLevelMap, level); }
    RarityEnum GetRarityType(int skillId) const;
    std::vector<int> GetAllSkillId() const { return CollectibleConfig::GetIds(skillOwnedEffectMap); }
    std::map<RarityEnum, std::vector<int>> GetSkillRarityData() const { return CollectibleConfig::GetRarityData(skillCommonConfigMap); }
    std::vector<int> GetSkillIdByRarity(RarityEnum rarity) const { return GetSkillRarityData()[rarity]; }
    bool TryGetSkillEffectConfig(int skillId, SkillEffectConfigCsv& row) const;
    std::vector<EffectData> GetSkillOwnedEffect(int skillId, int level) const;
    Stats GetSkillOwnedEffectByStats(int skillId, int level) const {
        return CollectibleConfig::ToStats(GetSkillOwnedEffect(skillId, level));
    }

    std::map<int32_t, CollectibleLevelCsv> skillLevelMap;                    // by level; the same for all skills
    engine::Dictionary<int32_t, SkillCommonConfigCsv> skillCommonConfigMap;  // the rarity of every skill, by its id
    engine::Dictionary<int32_t, SkillOwnedEffectCsv> skillOwnedEffectMap;    // the bonus for owning each skill, by its id
    engine::Dictionary<int32_t, SkillEffectConfigCsv> skillEffectConfigMap;  // what a cast of each skill does, by its id

private:
    std::vector<CollectibleLevelCsv> levels;
    std::vector<SkillCommonConfigCsv> commons;
    std::vector<SkillOwnedEffectCsv> ownedEffects;
    std::vector<SkillEffectConfigCsv> casts;  // what a cast of each skill does
    DESCRIBE(SkillConfigData, levels, commons, ownedEffects, casts)
};

}  // namespace Skill
