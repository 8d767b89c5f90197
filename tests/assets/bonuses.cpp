#include "bonuses.h"

#include <gtest/gtest.h>

#include "economy/stat_calculator.h"
#include "foundation/singleton.h"
#include "heroes/skills/skill_config_data.h"

// All numbers that bonuses can change, worked out for a fighter of whom no stat is 0.
static std::vector<double> AllValuesThatBonusesChange() {
    using namespace StatCalculator;
    StatsEnhance::Values values;
    values.fill(BigNumber(UnitType::normal, 10));
    StatsEnhance::BaseValues base;
    base.fill(1);
    const Stats stats = CalculateStat({values, base});
    std::vector<double> all;
    for (const StatType stat : stats.GetStatTypes()) all.push_back(stats.GetStat(stat).GetValueInDouble());
    for (const float value :
        {CalculateAllSkillDamage(), CalculateAllSkillCooldownReduction(), CalculateNormalAttackDamageBuff(), CalculateBossDamagedBuff(),
            CalculateAttackRangeBuff(1), CalculateKeyReplenish(), CalculateKeyLimit(1), CalculateOreGain(), CalculateAlchemyUpdateTime(),
            CalculateHeroExpAcquisition(1), CalculateCampaignGoldEarn(), CalculatePlayerMoveSpeed(1), CalculateEnemyMoveSpeed(1),
            CalculateHeroDodgeBuff(0), CalculateAllPetDamageBuff(), CalculatePetAttackSpeedBuff(), CalculateBossTimeBuff(1)})
        all.push_back(value);
    for (const auto& [skill, row] : Skill::SkillConfigData::Load().skillEffectConfigMap)
        all.push_back(CalculateSkillBuffId(row.skillDamage, skill));  // 0 for a skill without damage, whatever its bonus
    for (const auto& type : engine::EnumMembers<PetType>()) {
        const PetType one[] = {static_cast<PetType>(type.value)};
        all.push_back(CalculatePetTypeAttackBuff(one));
        all.push_back(CalculatePetTypeAttackSpeedBuff(one));
    }
    return all;
}

void ExpectEveryBonusCounts(EffectSource source, const std::string& row, const EffectList& bonuses) {
    EXPECT_FALSE(bonuses.empty()) << row << " gives nothing";
    EffectList present;
    EffectService::SetSource(source, [&present]() -> const EffectList& { return present; });
    auto& effects = PlayerService::Of<EffectService>();
    const auto with = [&](const EffectList& list) {
        present = list;
        effects.ReloadEffectSource(source);
        return AllValuesThatBonusesChange();
    };
    const auto without = with({});
    for (const EffectData& bonus : bonuses)
        EXPECT_NE(with({bonus}), without) << row << ": " << bonus.GetEffectName() << " counts for nothing";
    with({});
    EffectService::SetSource(source, [] { return EffectList(); });
    effects.ReloadEffectSource(source);
}
