#include "battle/skills/skill_marcher.h"

#include "battle/character/character_stats_bridge.h"
#include "battle/game_play_helper.h"
#include "battle/skills/skill_base.h"
#include "foundation/pool_service.h"
#include "foundation/singleton.h"

void SkillMarcher::Created() {
    spine->onHappening = [this](const engine::PuppetHappening& happening) {
        if (_slash && !_isBoom && happening.kind == engine::PuppetHappening::Event && happening.name == attackEvent) Explosion();
        if (happening.kind == engine::PuppetHappening::Completed && happening.clip == attackAnim)
            SingleBehaviour::Of<PoolService>().DeSpawn(this);
    };
    if (auto* detector = Get<DamageDetector>())
        detector->OnEnterActionWithCharacterBridgeEvent.Add(
            this, [this](IDamageable*, CharacterBridge* character) { StartAttack(character); });
}

void SkillMarcher::Enabled() { spine->Owner().SetActive(false); }

void SkillMarcher::InitData(const SkillBase& cast, float delay, Vec2 offset, float spread) {
    _damageTransfer = cast.LoadDamage();
    _hero = cast.GetCaster();
    _offset = offset + Vec2{0, spread > 0 ? GetGame().GetRandom().Range(-spread, spread) : 0};
    _secondsToWait = delay;
    _walkedDistance = 0;
    _slash = _isBoom = false;
    Owner().JumpTo(cast.PositionOf(SkillSpot::Hero) + _offset);
    if (delay <= 0) Appear();
}

void SkillMarcher::Appear() {
    if (_hero) Owner().JumpTo(_hero->Position() + _offset);
    Owner().order = _offset.y < 0 ? 1 : -2;  // a helper on a row nearer to the viewer is drawn in front of the hero
    spine->Owner().JumpTo({0, _offset.y * (CharacterConstant::DRAWN_SHARE_OF_ROW_DISTANCE - 1)});
    spine->Owner().SetActive(true);
    spine->Player().ShowRestPose();
    spine->Player().Play(0, runAnim, true, 0);
}

void SkillMarcher::Frame(float seconds) {
    if (_secondsToWait > 0) {
        if ((_secondsToWait -= seconds) <= 0) Appear();
        return;
    }
    if (_slash) return;
    Owner().SetPosition(Owner().Position() + Vec2{moveSpeed * seconds, 0});
    if ((_walkedDistance += moveSpeed * seconds) > farthest) SingleBehaviour::Of<PoolService>().DeSpawn(this);
}

void SkillMarcher::StartAttack(CharacterBridge* character) {
    if (_secondsToWait > 0 || _slash || !character || character->characterType != CharacterType::Enemy) return;
    if (character->CharacterStatsBridge->IsDead() || character->CharacterStatsBridge->IsPredictDead()) return;
    _slash = true;
    spine->Player().Play(0, attackAnim, false);
}

void SkillMarcher::Explosion() {
    _isBoom = true;
    GamePlayHelper::Explode(explosion, Owner().Position() + reach, _damageTransfer);
}
