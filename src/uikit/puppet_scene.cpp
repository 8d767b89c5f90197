#include "uikit/puppet_scene.h"

#include <algorithm>

#include "engine/format.h"
#include "foundation/singleton.h"
#include "foundation/sound/audio_utility.h"

using engine::Object, engine::PuppetView, engine::Unscaled;

void SceneCue::Play(Object& scene, const std::string& voice) {
    Object* who = scene.Find(actor);
    if (!who) return engine::LogError("nobody called \"{}\" is on the stage", actor);
    if (auto* puppet = who->Get<PuppetView>(); puppet && !clip.empty()) puppet->Player().Play(0, clip, loop);
    if (moves && height > 0) engine::JumpTo(*who, to, height, 1, Unscaled{seconds}, {.ease = ease});
    else if (moves) engine::MoveTo(*who, to, Unscaled{seconds}, {.ease = ease});
    if (zoom > 0) engine::ScaleTo(*who, {zoom, zoom}, Unscaled{seconds}, {.ease = ease});
    if (shows || hides) engine::FadeTo(*who, shows ? 1 : 0, Unscaled{moves ? 0 : seconds});
    const bool isMute = sound.empty() || (voice.empty() && sound.starts_with("{0}"));
    if (!isMute) SingleBehaviour::Of<Sound::SoundManager>().PlayUISound(AudioUtility::LoadAudioClip(engine::Format(sound, {voice})));
}

void PuppetScene::Created() {
    for (const auto& cue : _cues) {
        _cuesByTime.push_back(cue);
        Object* who = Owner().Find(cue->actor);
        const bool isKnown = std::ranges::any_of(_actorStarts, [&](const ActorStart& s) { return s.actor == who; });
        if (!who || isKnown) continue;
        const auto* puppet = who->Get<PuppetView>();
        _actorStarts.push_back({who, who->Position(), who->Scale(), who->alpha, puppet ? puppet->clip : std::string()});
    }
    std::ranges::stable_sort(_cuesByTime, {}, &SceneCue::at);
}

void PuppetScene::Enabled() { Begin(); }

void PuppetScene::Begin() {
    _time = 0;
    _nextCue = 0;
    for (const ActorStart& s : _actorStarts) {
        if (!s.actor) continue;
        engine::StopTweens(*s.actor);
        s.actor->JumpTo(s.position);
        s.actor->SetScale(s.scale);
        s.actor->alpha = s.alpha;
        if (auto* puppet = s.actor->Get<PuppetView>(); puppet && !s.clip.empty()) puppet->Player().Play(0, s.clip, true, 0);
    }
}

void PuppetScene::Frame(float seconds) {
    _time += seconds;
    if (_time >= length) Begin();
    while (_nextCue < _cuesByTime.size() && _cuesByTime[_nextCue]->at <= _time) _cuesByTime[_nextCue++]->Play(Owner(), voice);
}
