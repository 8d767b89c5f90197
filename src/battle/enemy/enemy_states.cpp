#include "battle/enemy/enemy_states.h"

#include "battle/character/character_behaviour.h"

void EnemyMeleeAttackState::OnAttackEvent() {
    if (CharacterBridge* foe = characterBridge->CharacterBehaviour->Enemy; foe && foe->CharacterDamageBridge)
        foe->CharacterDamageBridge->TakeDamage(damageTransfer);
    StartWait();
}
