#include "battle/register.h"

#include "battle/character/battle_widgets.h"
#include "battle/character/bullet.h"
#include "battle/character/character_effect_bridge.h"
#include "battle/character/damage_detector.h"
#include "battle/character/effect_kinds.h"
#include "battle/enemy/boss_mark.h"
#include "battle/enemy/enemy_base_stat_data.h"
#include "battle/enemy/enemy_bridges.h"
#include "battle/enemy/enemy_states.h"
#include "battle/hero/player_behaviour.h"
#include "battle/hero/player_bridges.h"
#include "battle/hero/player_states.h"
#include "battle/manager_mode_base.h"
#include "battle/pets/pet_bridges.h"
#include "battle/pets/pet_manager.h"
#include "battle/skills/explosion_object.h"
#include "battle/skills/hero_skill.h"
#include "battle/skills/large_picture.h"
#include "battle/skills/shakes_stage.h"
#include "battle/skills/skill_deeds.h"
#include "battle/skills/skill_marcher.h"
#include "engine/templates.h"
#include "foundation/load_resource_service.h"
#include "foundation/singleton.h"

void RegisterBattle(engine::Game& game) {
    game.GetTemplates()
        .Register<ManagerModeBase, CharacterBridge, CharacterEffectBridge, CharacterStateController, IdleState, DieState, FreezeState,
            DamageDetector, Bullet, ExplosionObject, BackgroundLoop, BackgroundStatic, UiHealthBar, TextHpInGame, EnemyBehaviour, BossMark,
            EnemyStatsBridge, EnemyDamageBridge, EnemySpineBridge, EnemyRunState, EnemyMeleeAttackState, EnemyRangeAttackState,
            EnemyDieState, PlayerBehaviour, PlayerStatsBridge, PlayerDamageBridge, PlayerSpineBridge, PlayerRunState, PlayerAttackState,
            SkillBase, HeroSkillBase, HeroSkillController, GoesWithHero, SkillMarcher, SkillShot, SkillBlast, SkillArea, SkillBoon,
            SkillShow, SkillMagazine, SkillBattery, SkillThorns, SkillMarch, ShakesStage, LargePicture, PetStatsBridge, PetBehaviour,
            PetSpineBridge, PetRangeAttackState, PetHolder, PetManager>();
    RegisterEffectKinds();
    auto& resources = Singleton::Of<LoadResourceService>();
    resources.AddTableToPreload<Enemy::EnemyBaseStatData>();
    resources.AddTableToPreload<Enemy::EnemySpineNameData>();
}
