#include "battle/enemy/boss_mark.h"

#include "battle/character/character_stats_bridge.h"
#include "battle/gameplay_mode.h"
#include "engine/camera.h"
#include "foundation/singleton.h"
#include "foundation/sound/audio_utility.h"

using engine::Scaled, engine::Vec2;

void BossMark::Created() {
    _character = Owner().GetAbove<CharacterBridge>();
    _usualBarAt = healthBar->Position();
    Sub(this, MessageId::boss_instance_id, [this](const Message& m) {
        if (m.As<BossInstanceIdMessage>().bossInstanceId == _character->InstanceId()) healthBar->SetActive(false);
    });
}

void BossMark::Wear(bool isBoss) {
    _isBoss = _hasCrown = _isFresh = isBoss;
    _fall.Stop();
    crown->SetActive(isBoss);
    healthBar->SetActive(true);
    healthBar->JumpTo(isBoss ? barAt : _usualBarAt);
    if (!isBoss) return;
    crown->alpha = 1;
    crown->SetRotation(0);
    _x = _character->Position().x;
    _walked = 0;
}

void BossMark::Frame(float) {
    if (!_isBoss) return;
    if (_character->CharacterStatsBridge->IsDead()) return LoseCrown();
    if (!GetGame().IsWatched()) return;
    const Vec2 at = spine->Player().Where(bone).Origin() * spine->scale / engine::Object::kUnit;
    if (std::exchange(_isFresh, false)) _boneAt = at;
    crown->SetPosition(crownAt + at - _boneAt);
    const float x = _character->Position().x;
    _walked += std::abs(x - std::exchange(_x, x));
    if (_walked < step) return;
    _walked = 0;
    Step();
}

void BossMark::Step() {
    dust->Emit(puffs);
    SingleBehaviour::Of<Sound::SoundManager>().PlaySound(AudioUtility::LoadAudioClip("boss_step"));
    engine::Camera* camera = engine::Camera::Of(GetGame());
    if (!camera) return;
    // Others shake the stage as well: each takes back only what it has pushed.
    engine::Animate(camera->Owner(), 1, 0, Scaled{0.22}, [camera, strength = shake, pushed = 0.0f](float rest) mutable {
        const float way = -strength * rest * std::cos(18 * rest);
        camera->shift.y += way - std::exchange(pushed, way);
    });
}

// The boards feel his fall, and it rolls off his head.
void BossMark::LoseCrown() {
    if (!std::exchange(_hasCrown, false)) return;
    Step();
    const Vec2 ground{crown->Position().x + 0.9f, 0.15f};
    _fall = engine::JumpTo(*crown, ground, 0.6f, 1, Scaled{0.6}, {.ease = engine::EaseType::SineEaseIn});
    engine::RotateTo(*crown, -200, Scaled{0.6});
    engine::FadeTo(*crown, 0, Scaled{0.3}, {.delay = 0.9f});
}
