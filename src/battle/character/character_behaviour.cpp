#include "battle/character/character_behaviour.h"

#include "battle/character/character_state_controller.h"
#include "battle/character/character_stats_bridge.h"
#include "battle/character/custom_utilities.h"
#include "battle/manager_mode_base.h"

void CharacterBehaviour::SetAttackDistance(float value) {
    attackDistance = AttackDistance = value;
    LoadAttackRangeWithEffectBuff();
}

void CharacterBehaviour::LoadAttackRangeWithEffectBuff() {
    AttackDistance = EffectHelper::CalculateEffectValue(AttackDistance, attackRangeEffectBuff);
}

void CharacterBehaviour::OnAttackRangeEffectAdd(CalculationType calculationType, float value) {
    attackRangeEffectBuff.Add(calculationType, value);
    SetAttackDistance(attackDistance);
}

void CharacterBehaviour::OnAttackRangeEffectRemove(CalculationType calculationType, float value) {
    attackRangeEffectBuff.Remove(calculationType, value);
    SetAttackDistance(attackDistance);
}

bool CharacterBehaviour::CheckIfCurrentEnemyInRange() const { return Enemy && CheckIfInRangeAttack(Enemy->Position()); }
bool CharacterBehaviour::CheckIfInRangeAttack(Vec2 position) const {
    return CustomUtilities::IsCloseTo(CharacterBridge->Position(), position, AttackDistance);
}

// ---------------------------------------------------------------- choosing an enemy

static bool IsDeadOrPredictedDead(const CharacterBridge& enemy) {
    return enemy.CharacterStatsBridge->IsDead() || enemy.CharacterStatsBridge->IsPredictDead();
}

void SeekingBehaviour::FindEnemy() {
    constexpr float kFarthest = 1000;
    _timerFindEnemy = SearchInterval();
    Enemy = nullptr;
    ManagerModeBase* mode = ManagerModeBase::instance;
    if (!mode) return;
    float nearest = kFarthest;
    for (const auto& [id, enemy] : mode->aliveEnemies) {
        if (!enemy || IsDeadOrPredictedDead(*enemy)) continue;
        const float distance = (enemy->Position() - CharacterBridge->Position()).Length();
        if (distance > nearest) continue;
        nearest = distance;
        Enemy = enemy.Get();
    }
}

void SeekingBehaviour::CalculateAction(float dt) {
    if (_timerFindEnemy <= 0) FindEnemy();
    else _timerFindEnemy -= dt;
    if (!Enemy) OnNoEnemy();
    else if (IsDeadOrPredictedDead(*Enemy)) FindEnemy();
    else CheckIfCanAttack();
}

void SeekingBehaviour::Attack() {
    CharacterActions& actions = CharacterBridge->CharacterStateController->characterActions;
    actions.movement.value = {};
    actions.attack.value = true;
}
