#include "battle/enemy/boss_mark.h"

#include <numbers>

#include "battle/character/character_stats_bridge.h"
#include "battle/gameplay_mode.h"
#include "engine/camera.h"
#include "foundation/singleton.h"
#include "foundation/sound/audio_utility.h"

using engine::Scaled, engine::Vec2;

// kHatHeight: of a hat as large as the crown, in units of the world.
static constexpr float kHatHeight = 0.75f, kDegreesPerRadian = 180 / std::numbers::pi_v<float>;

void BossMark::Created() {
    _character = Owner().GetAbove<CharacterBridge>();
    _usualBarPosition = healthBar->Position();
    _crownSprite = crown->sprite;
    Sub(this, MessageId::boss_instance_id, [this](const Message& m) {
        if (m.As<BossInstanceIdMessage>().bossInstanceId == _character->InstanceId()) healthBar->SetActive(false);
    });
}

// The hat of ordinary foes on a stage whose background has a second word in its name, such as hat_hard for "bg4 hard". Null on others.
const engine::Sprite* BossMark::HatOfDifficulty() const {
    for (const auto& stage : GetGame().Of<engine::Backdrops>().shown)
        if (const size_t gap = stage ? stage->background.find(' ') : std::string::npos; gap != std::string::npos)
            return GetGame().GetAtlases().FindOrNone("dressing", "hat_" + stage->background.substr(gap + 1));
    return nullptr;
}

// Gives a boss the crown, and other foes the hat of the stage's difficulty if it has one.
void BossMark::PutOnHat(bool isBoss) {
    const engine::Sprite* const worn = isBoss ? GetGame().GetAtlases().Find(_crownSprite) : HatOfDifficulty();
    Object& hat = crown->Owner();
    _isBoss = isBoss;
    _hasCrown = worn;
    _hatFall.Stop();
    hat.SetActive(worn);
    healthBar->SetActive(true);
    healthBar->JumpTo(isBoss ? barAt : worn ? _usualBarPosition + Vec2{0, kHatHeight * hatSize} : _usualBarPosition);
    if (!worn) return;
    crown->SetSprite(worn);
    hat.SetScale(isBoss ? 1 : hatSize);
    hat.alpha = 1;
    if (const auto& figure = spine->Player().Data()) {
        const float lower = isBoss ? 0 : kHatHeight * (1 - hatSize) / 2;  // a smaller hat sits lower, so that it touches the head
        const engine::Vec2 joint = figure->Bones()[static_cast<size_t>(std::max(0, figure->FindBone(bone)))].joint;
        _hatPositionOnBone = (crownAt - Vec2{0, lower}) * (engine::Object::kUnit / spine->scale) - joint;
    }
    _lastX = _character->Position().x;
    _walked = 0;
}

void BossMark::Frame(float) {
    if (!_hasCrown) return;
    if (_character->CharacterStatsBridge->IsDead()) return DropHat();
    if (!GetGame().IsPainted()) return;
    const engine::Matrix head = spine->Player().Where(bone);
    crown->Owner().SetPosition(spine->Owner().Position() + head * _hatPositionOnBone * (spine->scale / engine::Object::kUnit));
    crown->Owner().SetRotation(std::atan2(head.b, head.a) * kDegreesPerRadian);
    if (!_isBoss) return;
    const float x = _character->Position().x;
    _walked += std::abs(x - std::exchange(_lastX, x));
    if (_walked < step) return;
    _walked = 0;
    StompGround();
}

void BossMark::StompGround() {
    dust->Emit(puffs);
    SingleBehaviour::Of<Sound::SoundManager>().PlaySound(AudioUtility::LoadAudioClip("boss_step"));
    engine::Camera* camera = engine::Camera::Of(GetGame());
    if (!camera) return;
    // Other objects shift the camera, too. So this animation takes back only its own shift.
    engine::Animate(camera->Owner(), 1, 0, Scaled{0.22}, [camera, strength = shake, pushed = 0.0f](float rest) mutable {
        const float way = -strength * rest * std::cos(18 * rest);
        camera->shift.y += way - std::exchange(pushed, way);
    });
}

// Lets the crown or hat roll off the head of a dying foe. A boss shakes the stage once more.
void BossMark::DropHat() {
    if (!std::exchange(_hasCrown, false)) return;
    if (_isBoss) StompGround();
    Object& hat = crown->Owner();
    const float seconds = _isBoss ? 0.75f : 0.45f;  // the hat has to be off before the dying foe disappears
    const Vec2 ground{hat.Position().x + 2 * seconds, 0.15f};
    _hatFall = engine::JumpTo(hat, ground, 1.6f * seconds, 1, Scaled{seconds});
    engine::RotateTo(hat, -200, Scaled{seconds});
    engine::FadeTo(hat, 0, Scaled{0.3f * seconds}, {.delay = 1.2f * seconds});
}
