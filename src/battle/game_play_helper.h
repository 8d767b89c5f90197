#pragma once
// Puts everything of the battle on the stage, from the pool of its key.
#include "battle/character/bullet.h"
#include "battle/gameplay_mode.h"
#include "economy/big_number.h"

class ExplosionObject;
class ManagerModeBase;
class SkillBase;

namespace GamePlayHelper {

// Fighters still have to hear ReloadData and what is particular about them.
CharacterBridge* SpawnPlayer(Vec2 position, int heroType);
CharacterBridge* SpawnEnemy(Vec2 position, EnemyType enemyType);
CharacterBridge* SpawnPet(Vec2 position, int petId);
// A skill's next cast, for which the fight is ready: still without its data. None while its condition does not hold; then nothing has left
// the pool.
SkillBase* SpawnSkill(int skillId);
SkillBase* SpawnHeroSkill(int heroId);
// Everybody's shots: takes a bullet from the pool, places it at `from` and launches it. It tells whom it will surely reach.
Bullet* Shoot(std::string_view bulletKey, Vec2 from, Vec2 aim, const DamageTransfer& damageTransfer);
// Something that goes off and strikes all around it, maybe some seconds later.
ExplosionObject* Explode(std::string_view key, Vec2 position, const DamageTransfer& damageTransfer, float delay = 0);
void SpawnEnemyDieEffect(Vec2 position, float size = 1);
void SpawnSpeedEffect(Vec2 heroPosition);
void ShowHpTextInGame(
    Vec2 position, const BigNumber& stat, bool isCritical, bool isAside = false, bool isTaken = false);  // taken by the hero
// Any other effect of the stage; it goes back by itself. None comes where nobody will ever look.
Object* SpawnEffect(std::string_view key, Vec2 position, float rotation = 0);

// The object of a mode. Throws when it has no template, or one without a manager.
bool HasStage(GameplayMode gameplayMode);  // none for places that are still to come
ManagerModeBase* OpenGameplayMode(GameplayMode gameplayMode);
void CloseGameplayMode(Object* mode);

}  // namespace GamePlayHelper
