#pragma once
#include "economy/effect_service.h"
#include "economy/pet_type.h"

// Sums over the bonuses of one source: 0.2 for two bonuses of +10 %. Those for attack, health, health regeneration, normal attacks, attack
// range and pet types are factors instead: 1.2. A bonus's own CalculationType plays no part here, nor does its target unless one is asked for.
namespace StatExtension {
float SumEffectValue(const EffectList& effects, EffectType type, int effectTargetId = -1);  // -1: any target
float SumEffectValue(const EffectList& effects, EffectType type, EffectTarget target);
float SumEffectValue(const EffectList& effects, EffectType type, std::span<const PetType> petTypes);

float SumEffect(const EffectMap& effects, EffectSource source, EffectType type, int targetId = -1);  // -1: any target
float SumEffect(const EffectMap& effects, EffectSource source, EffectType type, EffectTarget target);
float SumPetTypeEffect(const EffectMap& effects, EffectSource source, EffectType type, std::span<const PetType> petTypes);

float SumEffectAttack(const EffectMap& effects, EffectSource source);
float SumEffectHealth(const EffectMap& effects, EffectSource source);
float SumEffectHealthRegen(const EffectMap& effects, EffectSource source);
float SumEffectAttackSpeed(const EffectMap& effects, EffectSource source);
float SumEffectCritChance(const EffectMap& effects, EffectSource source);
float SumEffectCritDamage(const EffectMap& effects, EffectSource source);
float SumEffectAllSkillDamage(const EffectMap& effects, EffectSource source);
float SumEffectAllSkillCooldownReduction(const EffectMap& effects, EffectSource source);
float SumEffectNormalAttackDamage(const EffectMap& effects, EffectSource source);
float SumEffectDamageBonusBoss(const EffectMap& effects, EffectSource source);
float SumEffectAttackRange(const EffectMap& effects, EffectSource source);
}  // namespace StatExtension

// Everything that bonuses do to the numbers of the game, each worked out when it is asked for. Which sources count for what, and
// whether they add or multiply, is the heart of the balance: bonuses of one source add up, sources mostly multiply.
namespace StatCalculator {
Stats CalculateStat(const StatsEnhance& baseStat);  // the hero's stats: what the player has bought, with all bonuses

float CalculateAttackBuff();       // the factor of the hero's attack
float CalculateHealthBuff();       // the factor of the hero's health
float CalculateHealthRegenBuff();  // the factor of the hero's health regeneration
float CalculateAttackSpeedBuff();  // added to the hero's attack speed
float CalculateCritChanceBuff();   // added to the hero's chance of a critical hit
float CalculateCritDamageBuff();   // added to the factor of the hero's critical hits

float CalculateAllSkillDamage();                            // the factor of every skill's damage: 1.2 for bonuses of 20 %
float CalculateAllSkillCooldownReduction();                 // the share of every skill's cooldown that bonuses save, at most 0.8
float CalculateAllSkillCooldownReduction(float baseValue);  // what bonuses leave of a skill's cooldown of baseValue seconds
float CalculateNormalAttackDamageBuff();                    // the factor of the damage of the hero's normal attacks
float CalculateBossDamagedBuff();                           // the factor of the damage that bosses take
float CalculateAttackRangeBuff(float baseAttackDistance);   // the distance with the bonuses, and one unit more
float CalculateKeyReplenish();                              // the share of the wait for the tower's next torch that bonuses save
float CalculateKeyLimit(float baseValue);                   // adds the bonuses to the number of torches up to which new ones come with time
float CalculateOreGain();                                   // the share by which bonuses raise the ore that the player gets
float CalculateAlchemyUpdateTime();                         // the share of the research time that bonuses save
float CalculateAlchemyUpdateTime(float value);              // what bonuses leave of the research time `value`
float CalculateHeroExpAcquisition(float value);             // hero experience with the bonuses
float CalculateSkillBuffId(float baseValue, int skillId);   // a skill's damage with the bonuses for this one skill
float CalculateCampaignGoldEarn();                          // the factor of the gold that foes of the campaign drop
float CalculatePlayerMoveSpeed(float baseValue);            // the hero's speed with the bonuses
float CalculateEnemyMoveSpeed(float baseValue);             // a foe's speed, as far as the player's bonuses slow it down
float CalculateHeroDodgeBuff(float baseValue);              // the hero's chance to dodge, with the bonuses added
float CalculateAllPetDamageBuff();                          // the factor of every pet's attack
float CalculatePetAttackSpeedBuff();                        // the factor of every pet's attack speed
float CalculatePetTypeAttackBuff(std::span<const PetType> petTypes);       // the factor of the attack of a pet of these types
float CalculatePetTypeAttackSpeedBuff(std::span<const PetType> petTypes);  // the factor for a pet of these types
float CalculateBossTimeBuff(float value);                                  // the seconds that a boss fight may last, with the bonuses added
}  // namespace StatCalculator
