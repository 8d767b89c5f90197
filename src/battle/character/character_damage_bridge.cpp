#include "battle/character/character_damage_bridge.h"

#include "battle/character/character_stats_bridge.h"

bool CharacterDamageBridge::CheckIsAlly(CharacterType characterType) const {
    if (CharacterBridge->characterType == CharacterType::Enemy) return characterType == CharacterType::Enemy;
    return characterType != CharacterType::Enemy;
}

bool CharacterDamageBridge::CheckCanDealDamage(const DamageTransfer& damageTransfer) const {
    if (damageTransfer.specificTarget.WasSet()) return damageTransfer.specificTarget.Get() == CharacterBridge;
    const ::CharacterBridge* source = damageTransfer.sourceDamage.GetEvenIfLifeIsOver();
    return source && !CheckIsAlly(source->characterType);
}

bool CharacterDamageBridge::TakeDamage(const DamageTransfer& damageTransfer) {
    if (!CheckCanDealDamage(damageTransfer) || CharacterBridge->CharacterStatsBridge->IsDead()) return false;
    if (isImmortal) return true;
    ProcessTakeDamage(damageTransfer);
    TriggerEventOnTakeDamageAction(damageTransfer);
    TriggerDealDamageAction(damageTransfer);
    return true;
}

void CharacterDamageBridge::ProcessTakeDamage(const DamageTransfer& damageTransfer) {
    if (!damageTransfer.damageStat.IsGreaterThanZero()) return;
    TriggerEventBeforeTakeDamage(damageTransfer);
    const ::CharacterBridge* source = damageTransfer.sourceDamage.GetEvenIfLifeIsOver();
    CharacterBridge->CharacterStatsBridge->ChangeHealth(false, damageTransfer.damageStat, damageTransfer.isCritical,
        damageTransfer.isFromSkill || (source && source->characterType == CharacterType::Pet));
}

void CharacterDamageBridge::TriggerDealDamageAction(const DamageTransfer& damageTransfer) {
    if (damageTransfer.OnDealDamageAction) damageTransfer.OnDealDamageAction(damageTransfer);
}

void CharacterDamageBridge::OnDamageComingPredict(const DamageTransfer& damageTransfer) {
    if (!CharacterBridge->CharacterStatsBridge->IsDead() && !isImmortal)
        CharacterBridge->CharacterStatsBridge->ChangePredictHealth(false, damageTransfer.damageStat);
}
