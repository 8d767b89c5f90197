#include "battle/skills/hero_skill.h"

#include "battle/character/character_stats_bridge.h"
#include "battle/game_play_helper.h"
#include "foundation/pool_service.h"
#include "foundation/singleton.h"
#include "heroes/hero_service.h"

void HeroSkillBase::Created() {
    SkillBase::Created();
    Sub(this, MessageId::hero_skill_force_end, [this](const Message& m) {
        if (IsActive()) OnSkillHeroForceEnd(m.As<int>());
    });
}

void HeroSkillBase::OnSkillHeroForceEnd(int heroId) {
    if (heroId == -1 || heroId == skillId) ExitStatus();
}

std::string HeroSkillBase::SoundName() const { return fmt::format("hero_{}_skill", skillId - 100); }

void GoesWithHero::Created() {
    Sub(this, MessageId::hero_skill_force_end, [this](const Message& m) {
        if (!IsActive() || m.As<int>() != heroId) return;
        if (auto* bullet = Get<Bullet>()) bullet->EndWithoutDamage();
        else SingleBehaviour::Of<PoolService>().DeSpawn(this);
    });
}

// ---------------------------------------------------------------- the hero

void HeroSkillController::Started() {
    CharacterBridge* hero = Owner().GetAbove<CharacterBridge>();
    Player::HeroSkillConfigCsv row;
    if (!hero || hero->characterType != CharacterType::Player || !PlayerService::Of<HeroService>().TryGetHeroSkillConfig(hero->heroId, row))
        return SwitchOn(false);
    _characterBridge = hero;
    CheckSkillIsUnlocked();
    Sub(this, MessageId::hero_skill_exit, [this](const Message& m) {
        if (_skillChecker && m.As<int>() == _characterBridge->heroId) _skillChecker->canCount = true;
    });
    Sub(this, MessageId::hero_enhance_level_success, [this](const Message&) { CheckSkillIsUnlocked(); });
}

// Checks the skill's lock again: the player may have chosen another copy of his saved game since the hero was last on the stage.
void HeroSkillController::Enabled() {
    if (_characterBridge) CheckSkillIsUnlocked();
}

void HeroSkillController::CheckSkillIsUnlocked() {
    _isSkillUnlocked = PlayerService::Of<HeroService>().IsHeroSkillUnlocked(_characterBridge->heroId);
}

void HeroSkillController::PhysicsStep(float seconds) {
    if (!_characterBridge) return;
    UpdateAutoSkill(seconds);
    UpdateCooldown(seconds);
}

void HeroSkillController::UpdateAutoSkill(float dt) {
    constexpr float kInterval = 0.25f;
    if (!_isSkillUnlocked) return;
    if (_autoSkillTimer > 0) {
        _autoSkillTimer -= dt;
        return;
    }
    if (_characterBridge->CharacterStatsBridge->IsDead()) return;
    ActiveSkill();
    _autoSkillTimer = kInterval;
}

bool HeroSkillController::ActiveSkill() {
    if (!_characterBridge || !IsSkillCooldown()) return false;
    SkillBase* skill = GamePlayHelper::SpawnHeroSkill(_characterBridge->heroId);
    if (!skill) return false;
    Player::HeroSkillConfigCsv row;  // with the damage and cooldown that the player's bonuses give it now
    PlayerService::Of<HeroService>().TryGetHeroSkillConfig(_characterBridge->heroId, row);
    skill->InitData(SkillEffectDataMessage(row));
    _skillChecker = SkillChecker{skill->skillId, false, skill->GetCooldownTime(), skill->GetCooldownTime()};
    skill->EnterStatus();
    return true;
}

void HeroSkillController::UpdateCooldown(float dt) {
    if (_skillChecker && !_skillChecker->CountDown(dt)) _skillChecker.reset();
}

void HeroSkillController::Disabled() {
    if (_characterBridge) Pub(this, MessageId::hero_skill_force_end, _characterBridge->heroId);
    _skillChecker.reset();
}
