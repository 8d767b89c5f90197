#include "economy/stat_calculator.h"

#include <algorithm>

using enum EffectSource;
using enum EffectType;
using SourceList = std::initializer_list<EffectSource>;

namespace {

constexpr int ANY_TARGET = -1;

int Id(StatType stat) { return static_cast<int>(stat); }
const EffectMap& Effects() { return PlayerService::Of<EffectService>().AllEffects; }

template <class Condition>
float Sum(const EffectList& effects, EffectType type, Condition condition) {
    float sum = 0;
    for (const EffectData& effect : effects)
        if (effect.effectType == type && condition(effect)) sum += effect.effectValue;
    return sum;
}

float SumOf(EffectSource source, EffectType type, int id = ANY_TARGET) { return StatExtension::SumEffect(Effects(), source, type, id); }
float SumForEnemies(EffectSource source, EffectType type) { return StatExtension::SumEffect(Effects(), source, type, EffectTarget::enemy); }

// 1 plus the sum of the source's bonuses; 0 for a source that has no list.
float Factor(const EffectMap& effects, EffectSource source, EffectType type, int id = ANY_TARGET) {
    return effects[source] ? 1 + StatExtension::SumEffectValue(*effects[source], type, id) : 0;
}

// The factor that all these sources together put on a value.
float Product(EffectType type, int id, SourceList sources) {
    const EffectMap& effects = Effects();
    float product = 1;
    for (const EffectSource source : sources) product *= Factor(effects, source, type, id);
    return product;
}

// `start` plus the bonuses of all these sources.
float AddBonuses(float start, EffectType type, int id, SourceList sources) {
    for (const EffectSource source : sources) start += SumOf(source, type, id);
    return start;
}

}  // namespace

// ---------------------------------------------------------------- sums over one source

float StatExtension::SumEffectValue(const EffectList& effects, EffectType type, int effectTargetId) {
    return Sum(effects, type, [=](const EffectData& effect) { return effectTargetId < 0 || effect.effectTargetId == effectTargetId; });
}

float StatExtension::SumEffectValue(const EffectList& effects, EffectType type, EffectTarget target) {
    return Sum(effects, type, [=](const EffectData& effect) { return effect.effectTarget == target; });
}

float StatExtension::SumEffectValue(const EffectList& effects, EffectType type, std::span<const PetType> petTypes) {
    return Sum(effects, type, [=](const EffectData& effect) {
        return std::ranges::find(petTypes, static_cast<PetType>(effect.effectTargetId)) != petTypes.end();
    });
}

float StatExtension::SumEffect(const EffectMap& effects, EffectSource source, EffectType type, int targetId) {
    return effects[source] ? SumEffectValue(*effects[source], type, targetId) : 0;
}

float StatExtension::SumEffect(const EffectMap& effects, EffectSource source, EffectType type, EffectTarget target) {
    return effects[source] ? SumEffectValue(*effects[source], type, target) : 0;
}

float StatExtension::SumPetTypeEffect(const EffectMap& effects, EffectSource source, EffectType type, std::span<const PetType> petTypes) {
    return effects[source] ? 1 + SumEffectValue(*effects[source], type, petTypes) : 0;
}

float StatExtension::SumEffectAttack(const EffectMap& effects, EffectSource source) {
    return Factor(effects, source, stat_change, Id(StatType::attack));
}
float StatExtension::SumEffectHealth(const EffectMap& effects, EffectSource source) {
    return Factor(effects, source, stat_change, Id(StatType::health));
}
float StatExtension::SumEffectHealthRegen(const EffectMap& effects, EffectSource source) {
    return Factor(effects, source, stat_change, Id(StatType::health_regen));
}
float StatExtension::SumEffectAttackSpeed(const EffectMap& effects, EffectSource source) {
    return SumEffect(effects, source, stat_change, Id(StatType::attack_speed));
}
float StatExtension::SumEffectCritChance(const EffectMap& effects, EffectSource source) {
    return SumEffect(effects, source, stat_change, Id(StatType::critical_chance));
}
float StatExtension::SumEffectCritDamage(const EffectMap& effects, EffectSource source) {
    return SumEffect(effects, source, stat_change, Id(StatType::critical_damage));
}
float StatExtension::SumEffectAllSkillDamage(const EffectMap& effects, EffectSource source) {
    return SumEffect(effects, source, all_skill_change_attack);
}
float StatExtension::SumEffectAllSkillCooldownReduction(const EffectMap& effects, EffectSource source) {
    return SumEffect(effects, source, all_skills_cooldown_change);
}
float StatExtension::SumEffectNormalAttackDamage(const EffectMap& effects, EffectSource source) {
    return Factor(effects, source, normal_attack_damage_buff);
}
float StatExtension::SumEffectDamageBonusBoss(const EffectMap& effects, EffectSource source) {
    return SumEffect(effects, source, boss_damaged_change);
}
float StatExtension::SumEffectAttackRange(const EffectMap& effects, EffectSource source) { return Factor(effects, source, attack_range); }

// ---------------------------------------------------------------- the hero's stats

float StatCalculator::CalculateAttackBuff() {
    return Product(stat_change, Id(StatType::attack),
        {WEAPON, SKILL, PET, COLLECTION, RELIC, ALCHEMY, HERO, MASTERY, ASCENSION, TRAIT, TRAIT_SYNERGY, BLESSING, AD_VIP, RING,
            ZODIAC_LEVEL, ZODIAC, ARTIFACT});
}

float StatCalculator::CalculateHealthBuff() {
    return Product(stat_change, Id(StatType::health),
        {WEAPON, COLLECTION, RELIC, ALCHEMY, HERO, MASTERY, ASCENSION, TRAIT, TRAIT_SYNERGY, BLESSING, AD_VIP, RING, ZODIAC_LEVEL, ZODIAC,
            ARTIFACT});
}

float StatCalculator::CalculateHealthRegenBuff() { return Product(stat_change, Id(StatType::health_regen), {MASTERY, TRAIT_SYNERGY}); }

float StatCalculator::CalculateAttackSpeedBuff() {
    return AddBonuses(0, stat_change, Id(StatType::attack_speed), {MASTERY, TRAIT, RELIC, ARTIFACT, COLLECTION});
}

float StatCalculator::CalculateCritChanceBuff() { return SumOf(TRAIT, stat_change, Id(StatType::critical_chance)); }

float StatCalculator::CalculateCritDamageBuff() {
    return AddBonuses(0, stat_change, Id(StatType::critical_damage), {COLLECTION, TRAIT, TRAIT_SYNERGY, RING, ARTIFACT, ZODIAC});
}

Stats StatCalculator::CalculateStat(const StatsEnhance& base) {
    using Line = EnhanceStatType;
    const auto plain = [](float value) { return BigNumber(UnitType::normal, value); };
    Stats stats;
    stats.ReplaceStat(StatType::attack, base.GetAttack() * CalculateAttackBuff() * (1 + base.GetValueFloat(Line::ADVANCE_ATK, true)));
    stats.ReplaceStat(StatType::health, base.GetHealth() * CalculateHealthBuff());
    stats.ReplaceStat(StatType::health_regen, base.GetHealthRegen() * CalculateHealthRegenBuff());
    stats.ReplaceStat(StatType::attack_speed, plain(base.GetValueFloat(Line::ATTACK_SPEED, true) + CalculateAttackSpeedBuff()));
    stats.ReplaceStat(StatType::critical_chance, plain(base.GetValueFloat(Line::CRITICAL_CHANCE, true) + CalculateCritChanceBuff()));
    stats.ReplaceStat(StatType::critical_damage, BigNumber(UnitType::normal, base.GetCritDamage() + CalculateCritDamageBuff()));
    stats.ReplaceStat(StatType::double_shot, plain(base.GetValueFloat(Line::DOUBLE_SHOT, true)));
    stats.ReplaceStat(StatType::triple_shot, plain(base.GetValueFloat(Line::TRIPLE_SHOT, true)));
    stats.ReplaceStat(StatType::adv_atk, plain(base.GetValueFloat(Line::ADVANCE_ATK, true)));
    stats.ReplaceStat(StatType::damage_bonus_enemy, plain(base.GetValueFloat(Line::DAMAGE_ON_CREEP, true)));
    return stats;
}

// ---------------------------------------------------------------- everything else

float StatCalculator::CalculateAllSkillDamage() {
    return AddBonuses(1, all_skill_change_attack, ANY_TARGET, {HERO, TRAIT, RING, ZODIAC, ARTIFACT});
}

float StatCalculator::CalculateAllSkillCooldownReduction() {
    return std::min(AddBonuses(0, all_skills_cooldown_change, ANY_TARGET, {BLESSING, RELIC, RING}), 0.8f);
}

float StatCalculator::CalculateAllSkillCooldownReduction(float baseValue) { return (1 - CalculateAllSkillCooldownReduction()) * baseValue; }

float StatCalculator::CalculateNormalAttackDamageBuff() {
    return Product(normal_attack_damage_buff, ANY_TARGET, {TRAIT, TRAIT_SYNERGY, ASCENSION, ZODIAC, MASTERY});
}

float StatCalculator::CalculateBossDamagedBuff() { return AddBonuses(1, boss_damaged_change, ANY_TARGET, {COLLECTION, RING, ZODIAC}); }

// Adds the mastery's factor to the distance. That is 1 without any mastery, so every hero reaches one unit farther than his table says.
float StatCalculator::CalculateAttackRangeBuff(float baseAttackDistance) {
    return baseAttackDistance + Factor(Effects(), MASTERY, attack_range);
}

float StatCalculator::CalculateKeyReplenish() { return SumOf(ALCHEMY, mini_game_key_replenish); }
float StatCalculator::CalculateKeyLimit(float baseValue) { return baseValue + SumOf(ALCHEMY, mini_game_key_limit); }
float StatCalculator::CalculateOreGain() { return SumOf(ALCHEMY, ore_obtain_amount); }
float StatCalculator::CalculateAlchemyUpdateTime() { return SumOf(ALCHEMY, research_speed); }
float StatCalculator::CalculateAlchemyUpdateTime(float value) { return (1 - CalculateAlchemyUpdateTime()) * value; }
float StatCalculator::CalculateHeroExpAcquisition(float value) {
    return AddBonuses(1, hero_exp_acquisition, ANY_TARGET, {MASTERY, ASCENSION}) * value;
}

float StatCalculator::CalculateSkillBuffId(float baseValue, int skillId) {
    const auto factor = [skillId](EffectSource source) { return 1 + SumOf(source, skill_damage_change, skillId); };
    return factor(RELIC) * baseValue * factor(ARTIFACT) * factor(ZODIAC) * factor(RING);
}

float StatCalculator::CalculateCampaignGoldEarn() {
    return SumOf(RING, campaign_gold_earn) + Product(campaign_gold_earn, ANY_TARGET, {BLESSING, HERO, TRAIT, MASTERY, ASCENSION, ZODIAC});
}

float StatCalculator::CalculatePlayerMoveSpeed(float baseValue) {
    return (1 + SumOf(HERO, move_speed)) * baseValue * (1 + SumOf(MASTERY, move_speed)) * (1 + SumOf(RING, move_speed));
}

float StatCalculator::CalculateEnemyMoveSpeed(float baseValue) {
    return (1 - SumForEnemies(HERO, move_speed)) * baseValue * (1 - SumForEnemies(MASTERY, move_speed)) *
           (1 - SumForEnemies(RING, move_speed));
}

float StatCalculator::CalculateHeroDodgeBuff(float baseValue) {
    return SumOf(TRAIT_SYNERGY, hero_dodge) + baseValue + SumOf(MASTERY, hero_dodge) + SumOf(RING, hero_dodge);
}

float StatCalculator::CalculateAllPetDamageBuff() { return AddBonuses(1, pet_stat_change, Id(StatType::attack), {RELIC, TRAIT, ZODIAC}); }

float StatCalculator::CalculatePetAttackSpeedBuff() {
    return AddBonuses(1, pet_stat_change, Id(StatType::attack_speed), {COLLECTION, MASTERY, RELIC, ZODIAC});
}

float StatCalculator::CalculatePetTypeAttackBuff(std::span<const PetType> petTypes) {
    const auto factor = [petTypes](EffectSource source) {
        return StatExtension::SumPetTypeEffect(Effects(), source, pet_type_attack_change, petTypes);
    };
    return factor(RELIC) * factor(ARTIFACT) * factor(ZODIAC);
}

float StatCalculator::CalculatePetTypeAttackSpeedBuff(std::span<const PetType> petTypes) {
    const auto factor = [petTypes](EffectSource source) {
        return StatExtension::SumPetTypeEffect(Effects(), source, pet_type_attack_speed_change, petTypes);
    };
    return factor(RELIC) * factor(ZODIAC);
}

float StatCalculator::CalculateBossTimeBuff(float value) {
    return SumOf(MASTERY, boss_battle_time) + value + SumOf(ZODIAC, boss_battle_time);
}
