#include "battle/character/bullet.h"

#include "battle/character/damage_detector.h"
#include "battle/game_play_helper.h"
#include "foundation/pool_service.h"
#include "foundation/singleton.h"

static constexpr float kLongestFlight = 20;  // units after which a flight ends
static constexpr float kHitDistance = 0.2f;  // a bullet so close to its target has arrived

static void Show(Object* look, std::string_view part, bool on) {
    if (Object* object = look ? look->Child(part) : nullptr) object->SetActive(on);
}

void Bullet::Created() {
    if (cleared == BulletCleared::FliesOn) return;
    Sub(this, MessageId::skill_remove_all_active_object, [this](const Message&) {
        if (!_flying) return;
        if (cleared == BulletCleared::Strikes) End();
        else EndWithoutDamage();
    });
}

void Bullet::Enabled() {
    _launched = _flying = false;
    _delivered = true;
    _left = 0;
    if (auto* detector = Get<DamageDetector>()) detector->OnEnterActionEvent.Add(this, [this](IDamageable* target) { Touch(*target); });
}

void Bullet::Disabled() {
    if (auto* detector = Get<DamageDetector>()) detector->OnEnterActionEvent.Remove(this);
    _flying = false;
    if (GetGame().World().IsActive()) DeliverHit();  // unless the whole world is being removed
}

void Bullet::Launch(Vec2 targetPosition, const DamageTransfer& damageTransfer, bool rotateToTarget) {
    _damageTransfer = damageTransfer;
    _start = Owner().Position();
    _aim = targetPosition;
    _targetX = targetPosition.x;
    const Vec2 way = _aim - _start;
    _direction = way.Length() > 1e-5f ? way.Normalized() : Vec2();
    _flownDistance = _time = 0;
    _speed = speed;
    _height = arcHeight + arcBend * way.x * way.x / 4;
    if (throwAngle > 0) ComputeThrow();
    _launched = _flying = true;
    _delivered = false;
    AnnounceHit();
    ChooseLook();
    const float angle = std::atan2(_direction.y, _direction.x) * 57.29578f;
    if (effectBullet) effectBullet->SetRotation(rotateToTarget ? angle : 0);
    if (_shownLook) _shownLook->SetRotation(rotateToTarget && turnsLook ? angle : 0);
    if (!startEffect.empty()) GamePlayHelper::SpawnEffect(startEffect, _start, effectBullet ? effectBullet->Rotation() : 0);
    Owner().SetActive(true);
}

// Works out speed and height of a throw at `throwAngle` degrees, or at a steeper angle if the target is too high for that.
void Bullet::ComputeThrow() {
    constexpr float kGravity = 9.81f, kRadians = 0.01745329f;
    const float length = std::abs(_aim.x - _start.x), rise = _aim.y - _start.y;
    if (length < kHitDistance) return;
    float slope = std::tan(throwAngle * kRadians);
    // If the target is too high for this slope, takes the one at which the least speed reaches it.
    if (slope * length <= rise) slope = std::tan(45 * kRadians + std::atan2(rise, length) / 2);
    const float fall = slope * length - rise;  // how far the target lies below the line of the throw
    _height = fall / 4;
    _speed = length * std::sqrt(kGravity / (2 * fall));
}

void Bullet::AnnounceHit() {
    CharacterBridge* target = _damageTransfer.specificTarget;
    if (target && target->CharacterDamageBridge && explosion.empty()) target->CharacterDamageBridge->OnDamageComingPredict(_damageTransfer);
}

void Bullet::ChooseLook() {
    if (!bullets) return;
    const auto looks = bullets->Children();
    _shownLook = looks[static_cast<size_t>(GetGame().GetRandom().Range(0, static_cast<int>(looks.size())))];
    for (Object* look : looks) look->SetActive(look == _shownLook.Get());
    Show(_shownLook, "bulletEffect", true);
    Show(_shownLook, "impactEffect", false);
}

// ---------------------------------------------------------------- flight

void Bullet::Frame(float seconds) {
    if (!_flying) {
        if (_left > 0 && (_left -= seconds) <= 0) SingleBehaviour::Of<PoolService>().DeSpawn(this);
        return;
    }
    if (CharacterBridge* target = _damageTransfer.specificTarget) _targetX = target->HitPosition().x;
    if (HasArrived()) return End();
    Move(seconds);
    if (turnBackTime > 0 && _time < turnBackTime && _time + seconds >= turnBackTime) _direction = _direction * -1;
    _time += seconds;
    if (_flownDistance > kLongestFlight || (flyTime > 0 && _time >= flyTime)) End();
}

bool Bullet::HasArrived() const {
    const Vec2 at = Owner().Position();
    if (path == BulletPath::Arc) return std::abs(at.x - _aim.x) < 1e-4f;  // true at once for a shot at the bullet's own place
    switch (hit) {
        case BulletHit::Touch: return false;
        case BulletHit::Target: return CustomUtilities::IsContactedByX(at.x, _targetX, _direction.x, kHitDistance);
        case BulletHit::Aim: return CustomUtilities::IsContacted(at, _aim, _direction, kHitDistance);
    }
    return false;
}

void Bullet::Move(float seconds) {
    const float step = _speed * seconds;
    _flownDistance += step;
    if (path == BulletPath::Straight) {
        const float way = hit == BulletHit::Aim ? std::min(step, (_aim - Owner().Position()).Length()) : step;
        return Owner().SetPosition(Owner().Position() + _direction * way);
    }
    const float length = _aim.x - _start.x;
    const float left = _aim.x - Owner().Position().x;
    const float x = std::abs(left) <= step ? _aim.x : Owner().Position().x + std::copysign(step, left);
    const float t = std::clamp((x - _start.x) / length, 0.0f, 1.0f);
    Owner().SetPosition({x, engine::Lerp(_start.y, _aim.y, t) + 4 * _height * t * (1 - t)});
}

// ---------------------------------------------------------------- hits

void Bullet::Touch(IDamageable& target) {
    if (!_flying || !target.TakeDamage(_damageTransfer)) return;  // friends and the dead take no damage: the bullet flies on
    if (pierces) {
        if (!impactEffect.empty()) GamePlayHelper::SpawnEffect(impactEffect, Owner().Position());
        return;
    }
    _delivered = true;
    End();
}

void Bullet::EndWithoutDamage() {
    _delivered = true;
    if (_flying) End();
    else SingleBehaviour::Of<PoolService>().DeSpawn(this);
}

void Bullet::DeliverHit() {
    if (std::exchange(_delivered, true)) return;
    if (!explosion.empty()) GamePlayHelper::Explode(explosion, Owner().Position(), _damageTransfer);
    CharacterBridge* target = _damageTransfer.specificTarget;
    if (explosion.empty() && target && target->CharacterDamageBridge) target->CharacterDamageBridge->TakeDamage(_damageTransfer);
}

// Where the impact is shown: with `atEdge` at the near edge of the target's body instead of its middle.
Vec2 Bullet::ImpactPosition() const {
    const Vec2 at = Owner().Position();
    const CharacterBridge* target = atEdge ? _damageTransfer.specificTarget.Get() : nullptr;
    const auto* body = target ? target->Get<engine::ContactArea>() : nullptr;
    if (!body) return at;
    constexpr float kInside = 0.25f;
    const engine::Rect bounds = body->WorldBounds();
    return {_direction.x < 0 ? bounds.Right() - kInside : bounds.x + kInside, std::clamp(at.y, bounds.y, bounds.Top())};
}

void Bullet::End() {
    if (!std::exchange(_flying, false)) return;
    const Vec2 mark = ImpactPosition();
    if (!impactEffect.empty())
        if (Object* effect = GamePlayHelper::SpawnEffect(impactEffect, mark)) effect->SetScale({_direction.x < 0 ? -1.0f : 1.0f, 1});
    _left = stay;
    if (stay <= 0) return SingleBehaviour::Of<PoolService>().DeSpawn(this);  // then Disabled() delivers the hit
    DeliverHit();
    Owner().JumpTo(mark);
    Show(_shownLook, "bulletEffect", false);
    Show(_shownLook, "impactEffect", true);
}
