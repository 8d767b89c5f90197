#include "battle/game_play_helper.h"

#include <stdexcept>

#include "battle/character/battle_widgets.h"
#include "battle/manager_mode_base.h"
#include "battle/skills/explosion_object.h"
#include "battle/skills/skill_base.h"
#include "engine/format.h"
#include "engine/templates.h"
#include "foundation/pool_service.h"
#include "foundation/singleton.h"

namespace {

template <class T>
T* SpawnAt(std::string_view key, Vec2 position) {
    T* placed = SingleBehaviour::Of<PoolService>().Spawn<T>(key);
    if (!placed) return nullptr;
    placed->Owner().JumpTo(position);
    placed->Owner().SetScale(1);
    return placed;
}

SkillBase* SpawnCastableSkill(const std::string& key) {
    auto& pool = SingleBehaviour::Of<PoolService>();
    Object* next = ManagerModeBase::instance ? pool.Next(key) : nullptr;
    auto* skill = next ? next->Get<SkillBase>() : nullptr;
    return skill && skill->CanActiveSkill() ? pool.Spawn<SkillBase>(key) : nullptr;
}

}  // namespace

SkillBase* GamePlayHelper::SpawnSkill(int skillId) { return SpawnCastableSkill(fmt::format("skill_{}", skillId)); }
SkillBase* GamePlayHelper::SpawnHeroSkill(int heroId) { return SpawnCastableSkill(fmt::format("hero_skill_{}", heroId)); }

CharacterBridge* GamePlayHelper::SpawnPlayer(Vec2 position, int heroType) {
    return SpawnAt<CharacterBridge>(engine::Format("player_{0}", {heroType}), position);
}
CharacterBridge* GamePlayHelper::SpawnEnemy(Vec2 position, EnemyType enemyType) {
    return SpawnAt<CharacterBridge>(engine::Format("enemy_{0}", {engine::EnumName(enemyType)}), position);
}
CharacterBridge* GamePlayHelper::SpawnPet(Vec2 position, int petId) {
    return SpawnAt<CharacterBridge>(engine::Format("pet_{0}", {petId}), position);
}

Object* GamePlayHelper::SpawnEffect(std::string_view key, Vec2 position, float rotation) {
    if (!engine::Game::Current().IsPainted()) return nullptr;
    Object* effect = SingleBehaviour::Of<PoolService>().Spawn(key);
    if (!effect) return nullptr;
    effect->JumpTo(position);
    effect->SetRotation(rotation);
    return effect;
}

Bullet* GamePlayHelper::Shoot(std::string_view bulletKey, Vec2 from, Vec2 aim, const DamageTransfer& damageTransfer) {
    auto* bullet = SpawnAt<Bullet>(bulletKey, from);
    if (bullet) bullet->Launch(aim, damageTransfer, true);
    return bullet;
}

ExplosionObject* GamePlayHelper::Explode(std::string_view key, Vec2 position, const DamageTransfer& damageTransfer, float delay) {
    auto* explosion = SpawnAt<ExplosionObject>(key, position);
    if (explosion) explosion->SetDamageTransfer(damageTransfer, delay);
    return explosion;
}

void GamePlayHelper::SpawnEnemyDieEffect(Vec2 position, float size) {
    if (Object* effect = SpawnEffect("enemy_fx_die", position)) effect->SetScale(size);
}
void GamePlayHelper::SpawnSpeedEffect(Vec2 heroPosition) { SpawnEffect("speed_effect", heroPosition); }

void GamePlayHelper::ShowHpTextInGame(Vec2 position, const BigNumber& stat, bool isCritical, bool isAside, bool isTaken) {
    if (!engine::Game::Current().IsPainted()) return;
    if (auto* text = SpawnAt<TextHpInGame>("text_hp_in_game", position)) text->InitData(stat, isCritical, isAside, isTaken);
}

// The key of the template that holds the mode's stage.
static std::string TemplateKeyOf(GameplayMode gameplayMode) {
    return engine::Format("gameplay_mode_{0}", {engine::EnumName(gameplayMode)});
}

bool GamePlayHelper::HasStage(GameplayMode gameplayMode) { return engine::Game::Current().GetTemplates().Has(TemplateKeyOf(gameplayMode)); }

ManagerModeBase* GamePlayHelper::OpenGameplayMode(GameplayMode gameplayMode) {
    const std::string key = TemplateKeyOf(gameplayMode);
    engine::Game& game = engine::Game::Current();
    Object* mode = game.GetTemplates().Make(key, &game.World());
    if (!mode) throw std::runtime_error("The mode " + key + " cannot be opened");
    auto* manager = mode->Get<ManagerModeBase>();
    if (!manager) {
        mode->Destroy();
        throw std::runtime_error("The mode " + key + " has no manager");
    }
    return manager;
}

void GamePlayHelper::CloseGameplayMode(Object* mode) {
    if (mode) mode->Destroy();
}
