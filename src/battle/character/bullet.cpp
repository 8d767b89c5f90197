#include "battle/character/bullet.h"

#include "battle/character/damage_detector.h"
#include "battle/game_play_helper.h"
#include "foundation/pool_service.h"
#include "foundation/singleton.h"

static constexpr float kFarthest = 20;         // nobody is hit beyond that
static constexpr float kNear = 0.2f;

static void Show(Object* look, std::string_view part, bool on) {
    if (Object* object = look ? look->Child(part) : nullptr) object->SetActive(on);
}

void Bullet::Enabled() {
    _takeDamage = _flying = false;
    _damageTransfer.specificTarget = nullptr;
    if (auto* detector = Get<DamageDetector>(); detector && hit == BulletHit::Touch) detector->OnEnterActionEvent.Add(this, [this](IDamageable* target) { Touch(*target); });
}

void Bullet::Disabled() {
    if (auto* detector = Get<DamageDetector>()) detector->OnEnterActionEvent.Remove(this);
    _flying = false;
    if (GetGame().World().IsActive()) Deliver();  // unless the whole world ends
}

void Bullet::Launch(Vec2 targetPosition, const DamageTransfer& damageTransfer, bool rotateToTarget) {
    _damageTransfer = damageTransfer;
    _start = Owner().Position();
    _aim = targetPosition;
    _targetX = targetPosition.x;
    const Vec2 way = _aim - _start;
    _direction = way.Length() > 1e-5f ? way.Normalized() : Vec2();
    _flown = 0;
    _flying = true;
    ChooseLook();
    const float angle = std::atan2(_direction.y, _direction.x) * 57.29578f;
    if (effectBullet) effectBullet->SetRotation(rotateToTarget ? angle : 0);
    if (_look) _look->SetRotation(rotateToTarget && turnsLook ? angle : 0);
    if (!startEffect.empty()) GamePlayHelper::SpawnEffect(startEffect, _start, effectBullet ? effectBullet->Rotation() : 0);
    Owner().SetActive(true);
}

void Bullet::ChooseLook() {
    if (!bullets) return;
    const auto looks = bullets->Children();
    _look = looks[static_cast<size_t>(GetGame().Chance().Range(0, static_cast<int>(looks.size())))];
    for (Object* look : looks) look->SetActive(look == _look.Get());
    Show(_look, "bulletEffect", true);
    Show(_look, "impactEffect", false);
}

// ---------------------------------------------------------------- flight

void Bullet::Frame(float seconds) {
    if (!_flying) {
        if (_takeDamage && (_left -= seconds) <= 0) SingleBehaviour::Of<PoolService>().DeSpawn(this);
        return;
    }
    if (CharacterBridge* target = _damageTransfer.specificTarget) _targetX = target->HitPosition().x;
    if (HasArrived()) return Strike();
    Move(seconds);
    if (_flown > kFarthest) End();
}

bool Bullet::HasArrived() const {
    const Vec2 at = Owner().Position();
    if (path == BulletPath::Arc) return std::abs(at.x - _aim.x) < 1e-4f;  // one without any way to go has arrived, too
    return hit == BulletHit::Target && CustomUtilities::IsContactedByX(at.x, _targetX, _direction.x, kNear);
}

void Bullet::Move(float seconds) {
    const float step = speed * seconds;
    _flown += step;
    if (path == BulletPath::Straight) return Owner().SetPosition(Owner().Position() + _direction * step);
    const float length = _aim.x - _start.x;
    const float left = _aim.x - Owner().Position().x;
    const float x = std::abs(left) <= step ? _aim.x : Owner().Position().x + std::copysign(step, left);
    const float t = std::clamp((x - _start.x) / length, 0.0f, 1.0f);
    const float height = arcHeight + arcBend * length * length / 4;
    Owner().SetPosition({x, engine::Lerp(_start.y, _aim.y, t) + 4 * height * t * (1 - t)});
}

// ---------------------------------------------------------------- the end

void Bullet::Touch(IDamageable& target) {
    if (!_flying || !target.TakeDamage(_damageTransfer)) return;  // flies on through friends and the dead
    _takeDamage = true;
    End();
}

void Bullet::Strike() {
    Deliver();
    End();
}

void Bullet::Deliver() {
    if (std::exchange(_takeDamage, true)) return;
    CharacterBridge* target = _damageTransfer.specificTarget;
    if (target && target->CharacterDamageBridge) target->CharacterDamageBridge->TakeDamage(_damageTransfer);
}

void Bullet::End() {
    if (!std::exchange(_flying, false)) return;
    if (!impactEffect.empty()) GamePlayHelper::SpawnEffect(impactEffect, Owner().Position());
    _left = stay;
    if (stay <= 0) return SingleBehaviour::Of<PoolService>().DeSpawn(this);
    Deliver();
    Show(_look, "bulletEffect", false);
    Show(_look, "impactEffect", true);
}
