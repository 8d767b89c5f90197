#include "battle/character/character_behaviour.h"

#include "battle/character/custom_utilities.h"

void CharacterBehaviour::SetAttackDistance(float value) {
    attackDistance = AttackDistance = value;
    LoadAttackRangeWithEffectBuff();
}

void CharacterBehaviour::LoadAttackRangeWithEffectBuff() { AttackDistance = EffectHelper::CalculateEffectValue(AttackDistance, attackRangeEffectBuff); }

void CharacterBehaviour::OnAttackRangeEffectAdd(CalculationType calculationType, float value) {
    attackRangeEffectBuff.Add(calculationType, value);
    SetAttackDistance(attackDistance);
}

void CharacterBehaviour::OnAttackRangeEffectRemove(CalculationType calculationType, float value) {
    attackRangeEffectBuff.Remove(calculationType, value);
    SetAttackDistance(attackDistance);
}

bool CharacterBehaviour::CheckIfCurrentEnemyInRange() const { return Enemy && CheckIfInRangeAttack(Enemy->Position()); }
bool CharacterBehaviour::CheckIfInRangeAttack(Vec2 position) const { return CustomUtilities::IsCloseTo(CharacterBridge->Position(), position, AttackDistance); }
