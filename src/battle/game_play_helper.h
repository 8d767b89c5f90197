#pragma once
// Puts fighters, skills, bullets and effects on the stage. They are taken from the object pool of their template.
#include "battle/character/bullet.h"
#include "battle/gameplay_mode.h"
#include "economy/big_number.h"

class ExplosionObject;
class ManagerModeBase;
class SkillBase;

namespace GamePlayHelper {

// The caller still has to call ReloadData and to set what is particular about this fighter: see ManagerModeBase::SpawnFoe.
CharacterBridge* SpawnPlayer(Vec2 position, int heroType);
CharacterBridge* SpawnEnemy(Vec2 position, EnemyType enemyType);
CharacterBridge* SpawnPet(Vec2 position, int petId);
// Takes a skill from the pool for its next cast. The caller gives it its data and calls EnterStatus. Null, with nothing taken from the
// pool, if the skill cannot be cast now.
SkillBase* SpawnSkill(int skillId);
SkillBase* SpawnHeroSkill(int heroId);
// Takes a bullet from the pool, places it at `from` and launches it towards `aim`: see Bullet::Launch.
Bullet* Shoot(std::string_view bulletKey, Vec2 from, Vec2 aim, const DamageTransfer& damageTransfer);
// Places an explosion that strikes the foes in its area after `delay` seconds.
ExplosionObject* Explode(std::string_view key, Vec2 position, const DamageTransfer& damageTransfer, float delay = 0);
void SpawnEnemyDieEffect(Vec2 position, float size = 1);
void SpawnSpeedEffect(Vec2 heroPosition);  // for a hero who hurries to the next wave
// Shows the damage of a hit as a number. isAside: the damage was done by a pet or a skill. isTaken: the hero was hit.
void ShowHpTextInGame(Vec2 position, const BigNumber& stat, bool isCritical, bool isAside = false, bool isTaken = false);
// Shows the effect with this key, which goes back to the pool by itself. Null in a game that runs without a picture.
Object* SpawnEffect(std::string_view key, Vec2 position, float rotation = 0);

bool HasStage(GameplayMode gameplayMode);  // false for a mode that the game does not have yet
// Makes the object of a mode. Throws when the mode has no template, or one without a manager.
ManagerModeBase* OpenGameplayMode(GameplayMode gameplayMode);
void CloseGameplayMode(Object* mode);

}  // namespace GamePlayHelper
