#include "battle/character/character_spine_bridge.h"

#include "engine/camera.h"

void CharacterSpineBridge::Created() {
    _view = Get<engine::PuppetView>();
    if (!_view) return;
    _view->onHappening = [this](const engine::PuppetHappening& happening) {
        if (happening.kind == engine::PuppetHappening::Event) return AnimationEvent(happening);
        ClipEndAction& ending = _clipEndActions[static_cast<size_t>(happening.track)];
        if (ending.action && ending.entry == happening.entry) std::exchange(ending.action, {})();
    };
}

void CharacterSpineBridge::Enabled() {
    if (!_view) return;
    for (int track = 0; track < engine::PuppetPlayer::TrackCount; ++track) _view->Player().Fade(track, 0);
    for (ClipEndAction& ending : _clipEndActions) ending.action = {};
    _view->Player().ShowRestPose();
    SetTimeScale(1);
}

CharacterSpineBridge::TrackEntry CharacterSpineBridge::PlayAnimation(
    int trackIndex, std::string_view animationName, bool isLoop, float timeScale) {
    if (!_view || animationName.empty()) return 0;
    return _view->Player().Play(trackIndex, animationName, isLoop, engine::PuppetPlayer::DefaultMixSeconds, timeScale);
}

CharacterSpineBridge::TrackEntry CharacterSpineBridge::PlayAnimation(std::string_view animName, bool isLoop) {
    if (IsPlayingAnimation(animName, CharacterConstant::ANIM_TRACK_INDEX)) return 0;
    return PlayAnimation(CharacterConstant::ANIM_TRACK_INDEX, animName, isLoop, 1);
}

void CharacterSpineBridge::PlayIdle() {
    constexpr int body = CharacterConstant::ANIM_TRACK_INDEX;
    if (!_view || _view->Player().IsDone(body) || IsPlayingAnimation(idleAnim, body) || IsPlayingAnimation(runAnim, body))
        PlayAnimation(idleAnim, true);
    else AddAnimation(body, idleAnim, true, 0);
}

void CharacterSpineBridge::PlayHurt() {
    if (!_view || hurtAnim.empty()) return;
    _view->Player().Play(CharacterConstant::ANIM_HURT_TRACK_INDEX, hurtAnim, false, 0.01f);
    _view->Player().QueueFade(CharacterConstant::ANIM_HURT_TRACK_INDEX, 0, 0.01f);
}

bool CharacterSpineBridge::IsPlayingAnimation(std::string_view animationName, int trackIndex) const {
    return _view && _view->Player().IsPlaying(trackIndex, animationName);
}

void CharacterSpineBridge::AddAnimation(int trackIndex, std::string_view animationName, bool isLoop, float delay) {
    if (_view && !animationName.empty()) _view->Player().Queue(trackIndex, animationName, isLoop, delay);
}

void CharacterSpineBridge::SetTimeScale(float timeScale) {
    if (_view) _view->Player().SetTimeScale(timeScale);
}
void CharacterSpineBridge::ClearTrack() {
    if (_view) _view->Player().Fade(CharacterConstant::ANIM_TRACK_INDEX, 0);
}
void CharacterSpineBridge::StopAnimation(int trackIndex) {
    if (_view) _view->Player().Fade(trackIndex);
}

void CharacterSpineBridge::ChangeSkin(std::string_view skinName) {
    if (_view) _view->Player().SetSkin(skinName);
}

void CharacterSpineBridge::ApplySceneryLight() {
    if (!_view) return;
    for (const auto& backdrop : GetGame().Of<engine::Backdrops>().shown)
        if (backdrop) _view->color = backdrop->Light();
}

void CharacterSpineBridge::WhenComplete(TrackEntry entry, std::function<void()> action) {
    for (int track = 0; _view && track < engine::PuppetPlayer::TrackCount; ++track)
        if (_view->Player().Entry(track) == entry) _clipEndActions[static_cast<size_t>(track)] = {entry, std::move(action)};
}

Vec2 CharacterSpineBridge::BonePosition(std::string_view bone) const {
    if (!_view) return Owner().WorldPosition();
    return Owner().WorldPlace() * (_view->Player().Where(bone).Origin() * _view->scale / Object::kUnit);
}
