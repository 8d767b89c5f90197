#include "battle/skills/skill_deeds.h"

#include "battle/character/character_behaviour.h"
#include "battle/character/character_stats_bridge.h"
#include "battle/character/damage_detector.h"
#include "battle/game_play_helper.h"
#include "battle/skills/explosion_object.h"
#include "battle/skills/skill_marcher.h"
#include "foundation/pool_service.h"
#include "foundation/singleton.h"
#include "foundation/sound/audio_utility.h"

// ---------------------------------------------------------------- delays

bool SkillDeed::DoOrSchedule(SkillBase& cast) {
    if (after <= 0) return Do(cast);
    _delayLeft = after;
    return true;
}

void SkillDeed::Step(SkillBase& cast, float seconds) {
    if (_delayLeft > 0 && (_delayLeft -= seconds) <= 0) Do(cast);
}

// ---------------------------------------------------------------- bullets and explosions

bool SkillShot::Do(SkillBase& cast) {
    if (needsEnemy) {
        const CharacterBridge* enemy = cast.EnemyInReach();
        if (!enemy || enemy->CharacterStatsBridge->IsDead()) return false;
    }
    Vec2 aim = cast.PositionOf(to, atAnyDistance) + aimOffset;
    if (scatter > 0) aim.x += GetGame().GetRandom().Range(0.0f, scatter);
    const Vec2 start = from == SkillSpot::Aim ? aim : cast.PositionOf(from);
    GamePlayHelper::Shoot(_isOtherBulletNext ? otherBullet : bullet, start + offset, aim, cast.LoadDamage());
    _isOtherBulletNext = !_isOtherBulletNext && !otherBullet.empty();
    return true;
}

bool SkillBlast::Do(SkillBase& cast) {
    GamePlayHelper::Explode(explosion, cast.PositionOf(at, atAnyDistance) + offset, cast.LoadDamage(), arming);
    if (endsCast) cast.ExitStatus();
    return true;
}

// ---------------------------------------------------------------- areas

void SkillArea::Created() {
    damageDetector->OnEnterActionWithCharacterBridgeEvent.Add(
        this, [this](IDamageable* target, CharacterBridge* character) { Strike(*target, character); });
}

void SkillArea::Begin(SkillBase& cast) {
    _currentCast = &cast;
    _isImpactSoundDone = impactSound.empty();
    damageDetector->Owner().SetActive(false);
    if (rollsOnce) _damageTransfer = cast.LoadDamage();
}

void SkillArea::End(SkillBase&) { damageDetector->Owner().SetActive(false); }

bool SkillArea::Do(SkillBase&) {
    damageDetector->Owner().SetActive(false);  // so that foes who are still in the area are reported again
    damageDetector->Owner().SetActive(true);
    return true;
}

void SkillArea::Strike(IDamageable& target, CharacterBridge* character) {
    if (!_currentCast || _currentCast->StatusExited || !character || character->characterType != CharacterType::Enemy) return;
    if (!rollsOnce) _damageTransfer = _currentCast->LoadDamage();
    if (!mark.empty()) {
        if (auto* marked = GamePlayHelper::Explode(mark, character->SeenPosition(), _damageTransfer, arming)) marked->Follow(character);
        return;
    }
    if (!target.TakeDamage(_damageTransfer)) return;
    if (!impactEffect.empty())
        GamePlayHelper::SpawnEffect(impactEffect, showsAtFeet ? character->SeenPosition() : character->HitPosition());
    if (!std::exchange(_isImpactSoundDone, true))
        SingleBehaviour::Of<Sound::SoundManager>().PlaySound(AudioUtility::LoadAudioClip(impactSound));
    if (givesEffects) _currentCast->TriggerEffectForEnemy(character);
}

// ---------------------------------------------------------------- effects and pictures

bool SkillBoon::Do(SkillBase& cast) {
    if (all) cast.TriggerAllEffects();
    else cast.TriggerEffectForSelf();
    return true;
}

void SkillShow::Created() { _toggledObject = part.empty() ? nullptr : Owner().Find(part); }

void SkillShow::Begin(SkillBase&) {
    if (_toggledObject && on) _toggledObject->SetActive(false);
}

void SkillShow::End(SkillBase&) {
    if (_toggledObject && untilEnd) _toggledObject->SetActive(!on);
}

bool SkillShow::Do(SkillBase& cast) {
    if (_toggledObject) _toggledObject->SetActive(on);
    if (!effect.empty()) GamePlayHelper::SpawnEffect(effect, cast.PositionOf(at) + offset);
    return true;
}

// ---------------------------------------------------------------- magazine

void SkillMagazine::Begin(SkillBase&) {
    _bullets.clear();
    for (Object* place : bulletPositions->Children()) {
        auto* parked = SingleBehaviour::Of<PoolService>().Spawn<Bullet>(bullet, place);
        if (!parked) return;
        parked->Owner().JumpTo({});
        _bullets.insert(_bullets.begin(), parked);
    }
}

bool SkillMagazine::Do(SkillBase& cast) {
    if (_bullets.empty()) {
        cast.ExitStatus();
        return false;
    }
    const CharacterBridge* enemy = cast.EnemyInReach();
    if (!enemy || enemy->CharacterStatsBridge->IsPredictDead()) return false;
    Bullet* next = _bullets.back();
    _bullets.pop_back();
    if (!next) return false;
    next->Owner().SetParent(&GetGame().World(), true);
    next->Owner().SetRotation(0);
    next->Launch(enemy->HitPosition(), cast.LoadDamage(), true);
    return true;
}

void SkillMagazine::End(SkillBase&) {
    for (const auto& left : std::exchange(_bullets, {})) {
        if (left && !leave.empty()) GamePlayHelper::SpawnEffect(leave, left->Owner().WorldPosition(), left->Owner().Parent()->Rotation());
        SingleBehaviour::Of<PoolService>().DeSpawn(left.Get());
    }
}

// ---------------------------------------------------------------- shooters

bool SkillBattery::Do(SkillBase& cast) {
    _isShooting = true;
    _timer = 0;
    return true;
}

void SkillBattery::Step(SkillBase& cast, float seconds) {
    SkillDeed::Step(cast, seconds);
    if (!_isShooting || (_timer -= seconds) > 0 || cast.skillData.skillInterval <= 0) return;
    _timer = 1 / cast.skillData.skillInterval;
    for (const Object* shooter : shooters->Children())
        if (const CharacterBridge* enemy = cast.EnemyInReach())
            GamePlayHelper::Shoot(bullet, shooter->WorldPosition(), enemy->HitPosition(), cast.LoadDamage());
}

// ---------------------------------------------------------------- thorns

void SkillThorns::Begin(SkillBase& cast) {
    startEffect->SetActive(false);
    _hero = cast.GetCaster() ? cast.GetCaster()->CharacterDamageBridge : nullptr;
    if (_hero) _hero->OnTakenDamageAction.Add(this, [this, &cast](const DamageTransfer& hit) { OnTakeDamage(cast, hit); });
}

void SkillThorns::End(SkillBase&) {
    if (CharacterDamageBridge* hero = std::exchange(_hero, nullptr)) hero->OnTakenDamageAction.Remove(this);
}

void SkillThorns::OnTakeDamage(SkillBase& cast, const DamageTransfer& hit) {
    CharacterBridge* attacker = hit.sourceDamage;
    if (!attacker) return;
    startEffect->SetActive(true);
    DamageTransfer back = cast.LoadDamage();
    back.specificTarget = cast.skillData.skillTarget == SkillTarget::single ? attacker : nullptr;
    if (attacker->CharacterDamageBridge) attacker->CharacterDamageBridge->TakeDamage(back);
}

// ---------------------------------------------------------------- helpers

bool SkillMarch::Do(SkillBase& cast) {
    for (int i = 0; i < count; ++i)
        if (auto* marcher = SingleBehaviour::Of<PoolService>().Spawn<SkillMarcher>(helper))
            marcher->InitData(cast, static_cast<float>(i) * gap, offset, spread);
    return true;
}
